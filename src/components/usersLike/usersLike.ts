/*
 * Holds the state of one shared panel that opens before its rows have come. `createPanel` empties
 * the list, starts the load without waiting for it and returns what `ask` gives; `loaded` tells an
 * empty list from one that is still on its way.
 */
import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import type { LikerEntry } from '@/services/like/records'
import type { ReactorEntry } from '@/services/postReaction/records'

type Opening = { likesResolver: Promise<LikerEntry[]> } | { reactionsResolver: Promise<ReactorEntry[]> }

/** The list of who likes something, or of who reacted to a post and how. */
class UsersLikeService extends Panel<never> {
  type: 'likes' | 'reactions' = 'likes'
  data: (LikerEntry | ReactorEntry)[] = []
  loaded = false

  createPanel(opening: Opening) {
    this.type = 'likesResolver' in opening ? 'likes' : 'reactions'
    this.data = []
    this.loaded = false
    this.load('likesResolver' in opening ? opening.likesResolver : opening.reactionsResolver)
    return this.ask()
  }

  private async load(rows: Promise<(LikerEntry | ReactorEntry)[]>) {
    // A request that fails gives an empty list, which counts as loaded too.
    this.data = await rows.catch(() => [])
    this.loaded = true
  }
}

export const UsersLike = reactive(new UsersLikeService('users_like')) as UsersLikeService
