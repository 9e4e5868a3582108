import type { Entity, Store } from '../store'
import { type Discussions, isForAll } from './discussions'
import type { Posts } from './posts'

interface Records {
  posts: Posts
  discussions: Discussions
  store: Store
}

/** What somebody has contributed, as others see it: the ranking counts that, and badges are earned by it. */
export function findActivities({ posts, discussions, store }: Records) {
  const written = posts.all.groupedBy(({ userId }) => userId)
  const comments = discussions.comments.groupedBy(({ personId }) => personId)
  const likes = discussions.likes.groupedBy(({ personId }) => personId)
  const recommended = store
    .collection<Entity & { ownerId: number; created_at: string }>('sponsored_clients')
    .groupedBy(({ ownerId }) => ownerId)
  /** What is said of a deleted post, nobody reads any more. */
  const isThere = ({ kind, subjectId }: { kind: string; subjectId: number }) =>
    kind !== 'post' || Boolean(posts.present(subjectId))
  return {
    posts: (id: number) => written(id).filter((post) => posts.isPublished(post)),
    comments: (id: number) => comments(id).filter((comment) => isForAll(comment) && isThere(comment)),
    likes: (id: number) => likes(id).filter(isThere),
    recommendations: recommended,
  } satisfies Record<string, (id: number) => { created_at?: string }[]>
}
export type Activities = ReturnType<typeof findActivities>
