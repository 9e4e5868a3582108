import { NotedStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { frameKey } from '@/services/posts/postFrame'

interface Found {
  userId?: number
  hasSome: boolean
}

/** Of the page: it is drawn anew at its next start. */
let hasNews = false

/** The next start keeps other places above the posts than this one. */
export const willLookDifferent = () => hasNews

/**
 * Remembers whether there was something the last time. If so, the feed keeps a place for it above the posts, so that
 * nothing moves while somebody reads.
 */
export class LastLook {
  /** The name is the key in the browser's storage. */
  constructor(private readonly name: string) {}

  /** Undefined before the first look. */
  get hadSome() {
    const found = NotedStore.get<Found>(this.name)
    return found?.userId === User.getUserObject()?.id ? found?.hasSome : undefined
  }

  note(hasSome: boolean) {
    if (Boolean(this.hadSome) !== hasSome) {
      hasNews = true
      NotedStore.remove(frameKey)
    }
    NotedStore.set(this.name, { userId: User.getUserObject()?.id, hasSome } satisfies Found)
  }
}
