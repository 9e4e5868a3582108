import { Http } from '@/core/http'
import { load } from '@/services/load'
import type { Comment, CommentForm, CommentReport } from './records'

/** For calls whose screens say themselves what did not work. */
const quiet = { tellsFailure: true }

function getTarget({ post_id, blog_article_id }: CommentForm) {
  if (post_id) return 'posts'
  return blog_article_id ? 'blog-article' : 'campaigns'
}

/** Comments, whatever they are written on. */
class CommentsService {
  async add(comment: CommentForm) {
    return (await Http.post<Comment>(`/${getTarget(comment)}/comments`, comment, quiet)).data
  }

  /** The comment that tells of a post's new status. */
  async addPostStatus(body: { post_id: number; post_status_id: number }) {
    return (await Http.post<Comment>('/comments/posts/statuses', body)).data
  }

  get(id: number) {
    return load<Comment>(`/comments/${id}`)
  }

  async edit(comment: CommentForm) {
    return (await Http.put<Comment>(`/comments/${comment.id}`, comment, quiet)).data
  }

  getCommentsWaitingForReview() {
    return load<Comment[]>('/users/comments/review')
  }

  getOrphanCommentsWaitingForReview() {
    return load<Comment[]>('/admin/comments/review')
  }

  async publish(id: number) {
    return (await Http.put(`/comments/${id}/publish`, undefined, quiet)).data
  }

  /** Pins it, or takes the pin away. */
  async sticky(id: number) {
    return (await Http.put(`/comments/${id}/sticky`, undefined, quiet)).data
  }

  delete({ id }: Pick<Comment, 'id'>) {
    return Http.delete(`/comments/${id}`, quiet)
  }

  /** Answers the new report, or the id of the reader's earlier one, which this call withdraws. */
  async report(id: number) {
    return (await Http.post<CommentReport | { removed: number }>('/comments/reports', { comment_id: id }, quiet)).data
  }
}

export const Comments = new CommentsService()
