import { apiPath, Http } from '@/core/http'
import { count, number, savedRecord, shape } from '@/core/answerShapes'
import { consultationShape } from './records'

interface FeedbackStats {
  /** How many readers confirmed the action, and how many readers there are. */
  confirmed: number
  workspaceReaders: number
  percent: number
  /** The average rating. */
  starAVG: number | string
}

const feedbackStatsShape = shape<FeedbackStats>({ confirmed: number, workspaceReaders: number, percent: count })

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
