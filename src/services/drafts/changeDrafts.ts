import { User } from '@/core/user/user'
import { resumeChanges, type Changes } from '@/services/differences'
import { isUpload, isWithServer, type JoinedFile } from '@/services/files/uploads/joinedFiles'
import { Drafts } from './drafts'

const isTravelling = (value: unknown) =>
  Boolean(value) && typeof value === 'object' && isUpload(value as JoinedFile) && !isWithServer(value as JoinedFile)

/** Files that haven't arrived can't be found again after a reload. */
export const withoutTravelling = (changes: Changes): Changes =>
  JSON.parse(
    JSON.stringify(changes, function (this: Record<string, unknown>, key, value) {
      if (isTravelling(this[key])) return null
      return Array.isArray(value) ? value.filter((entry) => !isTravelling(entry)) : value
    }),
  )

/**
 * Drafts that only hold the fields which the person has changed, so that later changes of others to the rest are kept.
 */
export class ChangeDrafts extends Drafts<Changes> {
  /** The current record with and without the changes of the draft, or null if there is no draft. */
  resume<Model extends object>(id: number | string, now: Model) {
    const begun = this.get(id)
    return begun?.after ? resumeChanges(now, begun) : null
  }

  /** Returns false where a file stays out. */
  keep(id: number | string, changes: Changes | null) {
    if (!changes) return void this.remove(id)
    const kept = withoutTravelling(changes)
    this.set(id, kept)
    return JSON.stringify(kept) === JSON.stringify(changes)
  }

  /**
   * Called when the page is left. The draft is deleted if the person chose to leave, and kept if their session ended.
   */
  leave(id: number | string, changes: Changes | null) {
    this.keep(id, User.isLoggedIn() ? null : changes)
  }
}
