import { isConfirmed, warning } from '@/core/alert/questions'
import { Panel } from '@/core/modal/panel'
import { t } from '@/core/translations/translate'
import type { Request } from '@/core/request'
import type { Workspace } from '@/services/workspaces/records'

/** A dialog that changes something of the workspace on the screen. It works on fields of its own. */
export class WorkspaceEditor<Fields extends object> extends Panel {
  /** What the screen shows of it; asked for anew after a change. */
  request: Request<Workspace> | null = null
  fields: Fields | null = null
  private before = ''

  get workspace() {
    return this.request?.value ?? null
  }

  protected edit(fields: Fields) {
    this.fields = fields
    this.before = JSON.stringify(fields)
  }

  hasChanges() {
    return this.fields !== null && JSON.stringify(this.fields) !== this.before
  }

  /** Nobody throws away by a slip what they have typed. */
  async mayClose() {
    if (!this.hasChanges()) return true
    const cancelButtonLabel = t('DIALOG_CANCEL')
    return isConfirmed({ text: t('UI_DISCARD_CHANGES'), button: warning('UI_CLOSE'), cancelButtonLabel })
  }

  forget() {
    this.fields = null
  }
}
