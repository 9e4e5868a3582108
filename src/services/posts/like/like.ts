/*
 * Adds and removes likes and lists who gave them. What is liked decides the address and the name
 * of the id in the body. Adding returns the data of the server's answer, while `delete` passes on
 * what `Http.delete` gives.
 */
import { Http } from '@/core/http'
import { load } from '@/services/load'
import type { LikerEntry, UserLike } from './records'

interface Liked {
  id: number
  /** "article", or a campaign's kind; posts have none. */
  type?: string
}

/** Likes of posts, articles, campaigns and comments. */
class LikeService {
  async add({ id, type = 'post' }: Liked) {
    const requests: Record<string, [address: string, body: object]> = {
      post: ['/posts/likes', { post_id: id }],
      article: ['/blog-article/likes', { articleId: id }],
    }
    // Any type without an entry above is taken for a campaign's kind and sent along, since the
    // address is the same for all kinds.
    const [address, body] = requests[type] ?? ['/campaigns/likes', { id, type }]
    return (await Http.post<UserLike>(address, body)).data
  }

  async addCommentLike(comment: { id: number }) {
    return (await Http.post<UserLike>('/comments/post/likes', { comment_id: comment.id })).data
  }

  /**
   * Takes the id of the like, not of what was liked.
   */
  delete(likeId: number) {
    return Http.delete(`/likes/${likeId}`)
  }

  getLikesByPost(postId: number) {
    return load<LikerEntry[]>(`/likes/posts/${postId}`)
  }

  getLikesByComment(commentId: number) {
    return load<LikerEntry[]>(`/likes/comments/${commentId}`)
  }

  getLikesByCampaign(campaignId: number) {
    return load<LikerEntry[]>(`/likes/campaigns/${campaignId}`)
  }
}

export const Like = new LikeService()
