import { Panel, type Held } from '@/core/modal/panel'
import { Application } from '@/core/start/application'

/** The dialog in which the signed-in person chooses a new password. */
class ChangePasswordService extends Panel {
  /** The dialog shows and sends the current password. */
  needOldPswd = false

  /** Only somebody who has just come in by a mailed link may do without the current password. */
  createPanel({ needOldPswd = false } = {}) {
    this.cancel() // what was typed for another reason
    this.needOldPswd = needOldPswd || !Application.hasMagicSession
    return this.ask()
  }

  done(dialog: Held<void>) {
    Application.hasMagicSession = false
    dialog.send()
  }
}

export const ChangePassword = new ChangePasswordService('change_password')
