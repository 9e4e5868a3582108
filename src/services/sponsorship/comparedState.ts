import type { SponsorshipLead } from './records'

/** What decisions about a lead rest on: who works on it, and how far they are. */
export const toLeadState = ({ owner, status }: Pick<SponsorshipLead, 'owner' | 'status'>) => [
  Number(owner?.id) || null,
  Number(status),
]
