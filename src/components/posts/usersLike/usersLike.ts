import { quietly } from '@/core/http'
import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import type { LikerEntry } from '@/services/posts/like/records'
import type { ReactorEntry } from '@/services/posts/postReaction/records'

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

/** The list of who likes something, or of who reacted to a post and how. */
class UsersLikeService extends Panel<never> {
  type: 'likes' | 'reactions' = 'likes'
  data: (LikerEntry | ReactorEntry)[] = []
  loaded = false
  hasFailed = false
  private openings = 0

  createPanel(opening: Opening) {
    this.type = 'likesResolver' in opening ? 'likes' : 'reactions'
    this.load('likesResolver' in opening ? opening.likesResolver : opening.reactionsResolver)
    return this.ask()
  }

  /** A slow answer doesn't take the place of what was asked for after it. */
  private async load(rows: Promise<(LikerEntry | ReactorEntry)[]>) {
    const opening = ++this.openings
    Object.assign(this, { data: [], loaded: false, hasFailed: false })
    const data = await quietly(rows).catch(() => null)
    if (opening === this.openings) Object.assign(this, { data: data ?? [], loaded: data !== null, hasFailed: !data })
  }
}

export const UsersLike = reactive(new UsersLikeService('users_like')) as UsersLikeService
