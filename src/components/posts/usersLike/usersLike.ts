/*
 * Fills a panel from a promise that its opener hands over. `createPanel` clears the state, follows
 * that promise and returns `ask()` without waiting for the data, so `loaded` and `hasFailed` tell
 * how far it is.
 */
import { Panel } from '@/core/modal/panel'
import { onlyLatest } from '@/core/request'
import type { LikerEntry, ReactorEntry } from '@/services/reactions/records'

type Opening = { likesResolver: Promise<LikerEntry[]> } | { reactionsResolver: Promise<ReactorEntry[]> }

/**
 * One for all openings: with a new one per call, a late earlier answer could overwrite the current
 * list.
 */
const latest = onlyLatest()

/** The list of who likes something, or of who reacted to a post and how. */
class UsersLikeService extends Panel<never> {
  type: 'likes' | 'reactions' = 'likes'
  data: (LikerEntry | ReactorEntry)[] = []
  loaded = false
  hasFailed = false

  createPanel(opening: Opening) {
    this.type = 'likesResolver' in opening ? 'likes' : 'reactions'
    Object.assign(this, { data: [], loaded: false, hasFailed: false })
    latest<(LikerEntry | ReactorEntry)[], unknown>(
      'likesResolver' in opening ? opening.likesResolver : opening.reactionsResolver,
      (data) => Object.assign(this, { data: data ?? [], loaded: true }),
      () => (this.hasFailed = true),
    )
    return this.ask()
  }
}

export const UsersLike = new UsersLikeService('users_like')
