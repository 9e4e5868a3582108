import { beyond } from '@/core/sending/beyond'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { later, wait } from '@/core/later'
import { list, shape } from '@/core/answerShapes'
import type { WriteId } from '@/core/sending/writes'
import { ofPerson } from '@/core/user/person'
import { setSwitch, withdraw } from '@/services/actions'
import { see } from '@/services/decisions'
import { postShape } from '@/services/posts/records'
import { commentShape, withdrawnShape, type Comment, type CommentForm, type CommentReport } from './records'
import { toCommentState } from './comparedState'

function getTarget({ post_id, blog_article_id }: CommentForm) {
  if (post_id) return 'posts'
  return blog_article_id ? 'blog-article' : 'campaigns'
}

/** Under review, each names the record that it belongs to. */
const reviewed = list(shape<Comment>({ post: postShape }, commentShape))

/** Options of a request that changes a comment. */
const write = { changes: ['posts', 'tiles', 'campaigns'] } satisfies RequestOptions

/** Of the page: settles once all that this window has written is answered. */
let sent: Promise<unknown> = Promise.resolve()
/** The ids that the answers have just brought: the live channel tells of them as well. */
const answered = ofPerson(new Set<number>())
function noteOwn(answer: Promise<Comment>) {
  const note = (comment?: Comment) => {
    if (!comment?.user) return // some servers answer only "ok"
    answered.add(Number(comment.id))
    later(() => answered.delete(Number(comment.id)), 2000)
  }
  sent = Promise.all([sent, answer.then(note, () => {})])
  return answer
}

/** Comments, whatever they are written on. */
class CommentsService {
  /** With `isKept`, its sender sees to it that it goes out from another page if this one is closed. */
  add(comment: CommentForm & WriteId, isKept = false) {
    const options = { ...write, doubles: true, isKept }
    return noteOwn(Http.post(apiPath`/${getTarget(comment)}/comments`, comment, options))
  }

  /** Adds a comment that announces a post's new status. */
  addPostStatus(body: { post_id: number; post_status_id: number } & WriteId) {
    return noteOwn(Http.post('/comments/posts/statuses', body, { ...write, doubles: true, isKept: true }))
  }

  get(id: number) {
    return Http.get(apiPath`/comments/${id}`, { reads: commentShape })
  }

  /** Whether a live event tells only what an answer brings to this window, which the event often overtakes. */
  async isAnswered(id: number) {
    await Promise.race([sent, wait(1000)])
    return answered.delete(Number(id))
  }

  edit(comment: CommentForm) {
    return noteOwn(Http.put(apiPath`/comments/${comment.id}`, comment, write))
  }

  getCommentsWaitingForReview(after = 0) {
    return Http.get('/users/comments/review', { params: { ...beyond({ after }) }, reads: reviewed })
  }

  getOrphanCommentsWaitingForReview(after = 0) {
    return Http.get('/admin/comments/review', { params: { ...beyond({ after }) }, reads: reviewed })
  }

  publish(id: number, seen?: string) {
    return Http.put(apiPath`/comments/${id}/publish`, undefined, { ...write, seen })
  }

  /** Pins it, or takes the pin away. */
  sticky(id: number, isPinned: boolean) {
    return setSwitch(
      isPinned,
      () => this.get(id),
      'sticky',
      () => Http.put(apiPath`/comments/${id}/sticky`, undefined, write),
    )
  }

  /** What somebody decides about, as they have read it. */
  see(comment: Comment) {
    return see(comment, toCommentState, { load: () => this.get(comment.id) })
  }

  delete({ id }: Pick<Comment, 'id'>, seen?: string) {
    return withdraw(Http.delete(apiPath`/comments/${id}`, { ...write, seen }))
  }

  /** Reports a comment. If the reader has already reported it, this withdraws the report and returns its id. */
  report(id: number) {
    return Http.post<CommentReport | { removed: number }>(
      '/comments/reports',
      { comment_id: id },
      { ...write, doubles: false, reads: withdrawnShape },
    )
  }
}

export const Comments = new CommentsService()
