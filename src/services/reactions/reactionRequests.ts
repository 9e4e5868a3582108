import { list } from '@/core/answerShapes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { reactorEntryShape, type UserPostReaction } from './records'

const write = { changes: ['posts', 'tiles'], doubles: false } satisfies RequestOptions

/** Reactions to posts. Each person has one for each post. */
class PostReactionService {
  /** Replaces the reader's earlier reaction. */
  add(post: { id: number }, reaction: { id: number }) {
    return Http.post<UserPostReaction>('/posts/reactions', { post_id: post.id, reaction_id: reaction.id }, write)
  }

  /** `id` is that of the reaction, not of the post. */
  delete({ id }: Pick<UserPostReaction, 'id'>) {
    return Http.delete(apiPath`/posts/${id}/reaction`, write)
  }

  getReactionsByPost(postId: number) {
    return Http.get(apiPath`/posts/reactions/${postId}`, { reads: list(reactorEntryShape) })
  }
}

export const PostReaction = new PostReactionService()
