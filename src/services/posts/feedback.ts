import { apiPath, Http } from '@/core/http'
import { count, number, savedRecord, shape } from '@/core/answerShapes'
import { consultationShape, type Post } from './records'

interface FeedbackStats {
  /** How many readers confirmed the action, and how many readers there are. */
  confirmed: number
  workspaceReaders: number
  percent: number
  /** The average rating. */
  starAVG: number | string
}

const feedbackStatsShape = shape<FeedbackStats>({ confirmed: number, workspaceReaders: number, percent: count })

/** Whether the reader has given all the feedback that the post asks for. */
export function hasGivenFeedback({ has_feedback_action, has_feedback_rating, post_consultation_history: given }: Post) {
  return (
    (!has_feedback_action || Boolean(given?.feedback_confirmed)) &&
    (!has_feedback_rating || Boolean(given?.feedback_rating))
  )
}

/** Readers' answers to posts that ask for an action or a rating. */
class FeedbackService {
  postRating(rating: number, post: { id: number }) {
    const options = { doubles: false, reads: consultationShape }
    const answer = Http.post(apiPath`/feedback/rating/${post.id}`, { rating }, options)
    return savedRecord(answer, { feedback_rating: rating })
  }

  postConfirm(post: { id: number }) {
    const answer = Http.post(apiPath`/feedback/action/${post.id}`, undefined, {
      doubles: false,
      reads: consultationShape,
    })
    return savedRecord(answer, { feedback_confirmed: true })
  }

  getStats(post: { id: number }) {
    return Http.get(apiPath`/feedback/stats/${post.id}`, { reads: feedbackStatsShape })
  }
}

export const Feedback = new FeedbackService()
