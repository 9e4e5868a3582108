import { reactive } from 'vue'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import type { SpringboardOptions } from '@/core/navbar/actions'
import { Top } from '@/core/shell/top'
import { t } from '@/core/translations/translate'

/** The home of widgets: how it looks, opens and closes. */
class SpringboardService {
  displayMode: SpringboardOptions['displayMode'] = 'popup'
  hideHeader = false
  openDirection = 'from-bottom'

  reset() {
    this.setOptions({})
  }

  isPopup() {
    return this.displayMode === 'popup'
  }

  /** Returns whether the side from which it opens has changed. */
  setOptions({
    displayMode = 'popup',
    hideHeader = false,
    openDirection = 'from-bottom',
  }: Partial<SpringboardOptions>) {
    const isOther = openDirection !== this.openDirection
    Object.assign(this, { displayMode, hideHeader, openDirection })
    return isOther
  }

  show(options: Partial<SpringboardOptions>) {
    const isOther = this.setOptions(options)
    if (!this.isPopup()) {
      Top.removeAllButtons()
      Top.setTitle(t('SPRINGBOARD_FIXED_TITLE'))
    }
    // If that side has changed, the closed panel first has to move there.
    later(() => Modal.open('springboard', true), isOther ? 250 : 0)
  }

  toggle(options: Partial<SpringboardOptions>) {
    if (Modal.isOpen('springboard')) this.cancel()
    else this.show(options)
  }

  cancel() {
    Modal.close('springboard')
  }
}

export const Springboard = reactive(new SpringboardService()) as SpringboardService
