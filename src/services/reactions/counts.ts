import type { Post } from '@/services/posts/records'
import type { Workspace } from '@/services/workspaces/records'

export type Reacted = Pick<Post, 'post_reactions' | 'post_reaction_current_user'>

export const toNumber = (count: number | string) => parseInt(`${count}`, 10) || 0

/** The kinds that people can give here; without any, posts have likes. Those that were switched off stay in the list. */
export const getOffered = ({ reactions }: Pick<Workspace, 'reactions'>) =>
  reactions?.filter(({ deleted_at }) => !deleted_at) ?? []

export const getKinds = ({ post_reactions }: Reacted) =>
  post_reactions && !Array.isArray(post_reactions) ? post_reactions : {}

export const getReactionCount = (post: Reacted, reactionId: number) => toNumber(getKinds(post)[reactionId]?.count ?? 0)

export const getReactionsCount = (post: Pick<Post, 'post_reactions' | 'workspace'>) =>
  post.workspace.reactions?.length
    ? Object.values(getKinds(post)).reduce((total, { count }) => total + toNumber(count), 0)
    : 0
