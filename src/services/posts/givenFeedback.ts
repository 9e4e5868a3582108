import type { Post } from './records'

/** Whether the reader has given all the feedback that the post asks for. */
export function hasGivenFeedback({ has_feedback_action, has_feedback_rating, post_consultation_history: given }: Post) {
  return (
    (!has_feedback_action || Boolean(given?.feedback_confirmed)) &&
    (!has_feedback_rating || Boolean(given?.feedback_rating))
  )
}
