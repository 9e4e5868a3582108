import type { Campaign } from './records'

/** The campaign as it goes back to the server, without what others have said about it: that may be thousands. */
export function toBody({
  statistics: _statistics,
  comments: _comments,
  likes: _likes,
  likers: _likers,
  ...campaign
}: Campaign): Campaign {
  return campaign
}
