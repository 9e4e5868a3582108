import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'

interface Found {
  userId?: number
  hasSome: boolean
}

/**
 * Whether there was something the last time that somebody looked. What stands above the feed shows from the start then,
 * and pushes down nothing that is being read.
 */
export class LastLook {
  /** The name is the key in the browser's storage. */
  constructor(private readonly name: string) {}

  /** Undefined before the first look. */
  get hadSome() {
    const found = LastingStore.get<Found>(this.name)
    return found?.userId === User.getUserObject()?.id ? found?.hasSome : undefined
  }

  note(hasSome: boolean) {
    LastingStore.set(this.name, { userId: User.getUserObject()?.id, hasSome } satisfies Found)
  }
}
