import { Http } from '@/core/http'
import type { ReactorEntry, UserPostReaction } from './records'

/** How people react to posts: each person in one way at a time. */
class PostReactionService {
  /** Takes the place of the reader's earlier reaction. */
  add(post: { id: number }, reaction: { id: number }) {
    return Http.post<UserPostReaction>('/posts/reactions', { post_id: post.id, reaction_id: reaction.id })
  }

  /** The address wants the reaction's id, not the post's. */
  delete({ id }: Pick<UserPostReaction, 'id'>) {
    return Http.delete(`/posts/${id}/reaction`)
  }

  getReactionsByPost(postId: number) {
    return Http.get<ReactorEntry[]>(`/posts/reactions/${postId}`)
  }
}

export const PostReaction = new PostReactionService()
