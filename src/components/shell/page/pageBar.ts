import { onScopeDispose, watchEffect } from 'vue'
import { Alert } from '@/core/alert/alert'
import { getEntryId } from '@/core/router/history'
import { Route } from '@/core/router/router'
import { Top, type BackButton, type BackButtonOptions, type TopButton } from '@/core/shell/top'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'

export interface PageAction {
  label: string
  /** Its class in the icon set. On a phone the icon stands alone. */
  icon?: string
  run: () => void
  /** What most people come for: one at most. */
  isMain?: boolean
  /** Only its icon is shown. */
  isShort?: boolean
}

interface PageBar {
  title?: string | null
  back?: BackButtonOptions | boolean
  actions?: PageAction[]
}

/** What fits beside a title on a narrow screen. */
const maxButtons = 2

/** If there are more, the main action stays, and a menu has the others. */
export function gatherActions(actions: PageAction[]): PageAction[] {
  if (actions.length <= maxButtons) return actions
  const main = actions.find(({ isMain }) => isMain) ?? actions[0]
  const others = actions.filter((action) => action !== main)
  const showOthers = () =>
    Alert.showActionSheet({ buttons: others.map(({ label, run }) => ({ label, callback: run })) })
  return [
    main,
    { label: t('UI_CHOOSE_ACTION'), icon: 'icon-navigation-menu-horizontal', isShort: true, run: showOthers },
  ]
}

/** Where the arrow of each entry of the history leads: whoever comes back finds it as it was. */
const kept = ofPerson(new Map<string, BackButton>())

function addBackButton(options: BackButtonOptions) {
  if (options.targetState || options.targetParams) return Top.addBackButton(options)
  const entry = `${getEntryId()} ${Route.name}`
  const known = kept.get(entry)
  if (known) Top.backButton = known
  else kept.set(entry, Top.addBackButton(options))
}

/** A button that only the top bar of phones has. */
export function useTopButton(button: TopButton) {
  const added = Top.addActionButton(button)
  onScopeDispose(() => (Top.actionButtons = Top.actionButtons.filter((each) => each !== added)))
}

/** Gives a page's title, way back and actions to the top bar of phones, and its title to the window. */
export function usePageBar(page: PageBar) {
  watchEffect(() => {
    if (page.title) Top.setTitle(page.title)
  })
  watchEffect(() => {
    if (page.back) addBackButton(page.back === true ? {} : page.back)
    else Top.backButton = null
  })

  let buttons: TopButton[] = []
  const removeButtons = () => (Top.actionButtons = Top.actionButtons.filter((button) => !buttons.includes(button)))
  watchEffect(() => {
    const wanted = gatherActions(page.actions ?? [])
    removeButtons()
    // The one added last comes first.
    buttons = [...wanted]
      .reverse()
      .map(({ label, icon, run }) => Top.addActionButton({ icon, text: label, callback: run }))
  })
  onScopeDispose(removeButtons)
}
