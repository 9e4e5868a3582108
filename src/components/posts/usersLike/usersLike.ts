import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import { onlyLatest } from '@/core/request'
import type { LikerEntry, ReactorEntry } from '@/services/reactions/records'

type Opening = { likesResolver: Promise<LikerEntry[]> } | { reactionsResolver: Promise<ReactorEntry[]> }
type ReactionGroup = Pick<ReactorEntry, 'rId' | 'name' | 'color' | 'icon'> & { count: number }

/** Each kind of reaction with its number, in the order in which they first occur. */
export function groupReactions(rows: ReactorEntry[]) {
  const groups = new Map<number, ReactionGroup>()
  for (const { rId, name, color, icon } of rows) {
    const group = groups.get(rId)
    if (group) group.count++
    else groups.set(rId, { rId, name, color, icon, count: 1 })
  }
  return [...groups.values()]
}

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

export const UsersLike = reactive(new UsersLikeService('users_like')) as UsersLikeService
