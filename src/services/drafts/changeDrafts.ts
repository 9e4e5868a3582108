import { User } from '@/core/user/user'
import { resumeChanges, type Changes } from '@/services/changes'
import { Drafts } from './drafts'

/** What somebody has changed in a record and not saved: others may change the rest until it is taken up again. */
export class ChangeDrafts extends Drafts<Changes> {
  /** The record with what was begun, and without it; nothing when nothing was. */
  resume<Model extends object>(id: number | string, now: Model) {
    const begun = this.get(id)
    return begun?.after ? resumeChanges(now, begun) : null
  }

  keep(id: number | string, changes: Changes | null) {
    if (changes) this.set(id, changes)
    else this.remove(id)
  }

  /** The page has gone: with the consent of the person, or because their session has ended. */
  leave(id: number | string, changes: Changes | null) {
    this.keep(id, User.isLoggedIn() ? null : changes)
  }
}
