import { idsOf } from '@/services/comparedState'
import type { ChannelInfo } from './records'

/** What the deletion of a conversation rests on: its name, and who is in it. */
export const toChannelState = ({
  channel,
  users,
}: {
  channel: Pick<ChannelInfo['channel'], 'name'>
  users: { id: number }[]
}) => [channel.name, idsOf(users)]
