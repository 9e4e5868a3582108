import type { Campaign } from './records'

/** The campaign as it is sent to the server, without the contributions of others: they may be thousands. */
export function toBody({
  statistics: _statistics,
  comments: _comments,
  likes: _likes,
  likers: _likers,
  ...campaign
}: Campaign): Campaign {
  return campaign
}
