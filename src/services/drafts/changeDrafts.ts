import { User } from '@/core/user/user'
import { resumeChanges, type Changes } from '@/services/changes'
import { Drafts } from './drafts'

/**
 * Drafts that only hold the fields which the person has changed, so that later changes of others to the rest are kept.
 */
export class ChangeDrafts extends Drafts<Changes> {
  /** The current record with and without the changes of the draft, or null if there is no draft. */
  resume<Model extends object>(id: number | string, now: Model) {
    const begun = this.get(id)
    return begun?.after ? resumeChanges(now, begun) : null
  }

  keep(id: number | string, changes: Changes | null) {
    if (changes) this.set(id, changes)
    else this.remove(id)
  }

  /**
   * Called when the page is left. The draft is deleted if the person chose to leave, and kept if their session ended.
   */
  leave(id: number | string, changes: Changes | null) {
    this.keep(id, User.isLoggedIn() ? null : changes)
  }
}
