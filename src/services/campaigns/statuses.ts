export const CampaignStatuses = { draft: 1, running: 2, closed: 3 } as const
export type CampaignStatus = (typeof CampaignStatuses)[keyof typeof CampaignStatuses]

/** What managers' decisions about a campaign rest on. */
export const toCampaignState = ({ status }: { status?: CampaignStatus }) => status
