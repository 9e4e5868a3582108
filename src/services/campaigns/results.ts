import type { SurveyQuestionStats } from './records'

/** Share of an answer in percent, the width of its bar, and whether none was chosen more often. */
export function getShare(
  { total_checked = 0, total = 0 }: NonNullable<SurveyQuestionStats['answers']>[number],
  most?: number,
) {
  const share = total > 0 ? (100 * total_checked) / total : 0
  // Whatever was chosen at all can be seen.
  return { share, width: share > 0 ? 17 + 0.83 * share : 0, isLeader: share > 0 && total_checked === most }
}
