import type { CampaignQuestion } from '@/services/campaigns/records'

/** What somebody has answered so far: whoever changes it must have seen it. */
export const toAnswersState = ({ answers }: { answers?: CampaignQuestion[] | null }) =>
  answers?.map(({ answer, otherIndexValue }) => [answer ?? null, otherIndexValue || null]) ?? null
