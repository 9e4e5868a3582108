import { Http } from '@/core/http'
import { load } from '@/services/load'
import type { ReactorEntry, UserPostReaction } from './records'

/** How people react to posts: each person in one way at a time. */
class PostReactionService {
  /** Takes the place of the reader's earlier reaction. */
  async add(post: { id: number }, reaction: { id: number }) {
    return (await Http.post<UserPostReaction>('/posts/reactions', { post_id: post.id, reaction_id: reaction.id })).data
  }

  /** The address wants the reaction's id, not the post's. */
  delete({ id }: Pick<UserPostReaction, 'id'>) {
    return Http.delete(`/posts/${id}/reaction`)
  }

  getReactionsByPost(postId: number) {
    return load<ReactorEntry[]>(`/posts/reactions/${postId}`)
  }
}

export const PostReaction = new PostReactionService()
