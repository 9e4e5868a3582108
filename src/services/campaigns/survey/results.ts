import type { SurveyQuestionStats } from '@/services/campaigns/records'

/** An answer's share in percent, the width of its bar, and whether it is (or shares) the most frequent one. */
export function getShare(
  { total_checked = 0, total = 0 }: NonNullable<SurveyQuestionStats['answers']>[number],
  most?: number,
) {
  const share = total > 0 ? (100 * total_checked) / total : 0
  // Even the smallest share gets a visible bar.
  return { share, width: share > 0 ? 17 + 0.83 * share : 0, isLeader: share > 0 && total_checked === most }
}
