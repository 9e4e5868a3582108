import type { ChannelInfo, ChannelMember } from './records'

export const isOwner = ({ channel }: ChannelInfo, { id, is_owner }: ChannelMember) =>
  Boolean(is_owner) || Number(channel.owner?.id) === Number(id)

export const isAdministrator = (info: ChannelInfo, member: ChannelMember) =>
  isOwner(info, member) || Boolean(member.is_admin)

const shortList = 5

/** By first name; the first five until somebody asks for all. */
export function getParticipants(users: ChannelMember[], isExpanded: boolean) {
  const sorted = [...users].sort((one, other) => (one.first_name ?? '').localeCompare(other.first_name ?? ''))
  return isExpanded ? sorted : sorted.slice(0, shortList)
}

export const isLongList = (users: ChannelMember[]) => users.length > shortList
