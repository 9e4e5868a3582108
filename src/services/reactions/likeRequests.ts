/*
 * Gives likes, takes them back and lists the people who gave them. The writes share one set of
 * options, which names posts, tiles and campaigns as changed whatever was liked. A like is given
 * with the id of the liked item but deleted by its own id, so toggleLike has to find that one
 * first.
 */
import { list, shape } from '@/core/answerShapes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import type { LikerEntry, UserLike } from './records'

interface Liked {
  id: number
  /** "article", or the kind of a campaign. Posts have no type. */
  type?: string
}

const likers = list(shape<LikerEntry>({}))
const write = { changes: ['posts', 'tiles', 'campaigns'], doubles: false } satisfies RequestOptions

/** Likes of posts, articles, campaigns and comments. */
class LikeService {
  add({ id, type = 'post' }: Liked) {
    const requests: Record<string, [address: string, body: object]> = {
      post: ['/posts/likes', { post_id: id }],
      article: ['/blog-article/likes', { articleId: id }],
    }
    // A type outside the table goes to the campaigns, together with its name. Without a type, {
    // id: 5 } counts as a post and sends { post_id: 5 }.
    const [address, body] = requests[type] ?? ['/campaigns/likes', { id, type }]
    return Http.post<UserLike>(address, body, write)
  }

  addCommentLike(comment: { id: number }) {
    return Http.post<UserLike>('/comments/post/likes', { comment_id: comment.id }, write)
  }

  delete(likeId: number) {
    return Http.delete(apiPath`/likes/${likeId}`, write)
  }

  getLikesByPost(postId: number) {
    return Http.get(apiPath`/likes/posts/${postId}`, { reads: likers })
  }

  getLikesByComment(commentId: number) {
    return Http.get(apiPath`/likes/comments/${commentId}`, { reads: likers })
  }

  getLikesByCampaign(campaignId: number) {
    return Http.get(apiPath`/likes/campaigns/${campaignId}`, { reads: likers })
  }
}

export const Like = new LikeService()
