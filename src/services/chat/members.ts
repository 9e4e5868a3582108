import { compareTexts } from '@/core/compareTexts'
import { User } from '@/core/user/user'
import type { ChannelInfo, ChannelMember } from './records'

export const isOwner = ({ channel }: ChannelInfo, { id, is_owner }: ChannelMember) =>
  Boolean(is_owner) || Number(channel.owner?.id) === Number(id)

export const isAdministrator = (info: ChannelInfo, member: ChannelMember) =>
  isOwner(info, member) || Boolean(member.is_admin)

/**
 * Most servers don't say that somebody was added: the first sign of them does. `asked` keeps who is unknown although the
 * members were read anew: they have left since, and aren't asked for again.
 */
export function isNewcomer(id: number, members: { id: number }[], asked: Set<string>, about = '') {
  const key = `${about}/${id}`
  const isKnown = !id || User.isMe(id) || members.some((member) => Number(member.id) === id)
  if (isKnown) asked.delete(key)
  return !isKnown && asked.size < asked.add(key).size
}

const shortList = 5

/** By first name; the first five until somebody asks for all. */
export function getParticipants(users: ChannelMember[], isExpanded: boolean) {
  const sorted = [...users].sort((one, other) => compareTexts(one.first_name ?? '', other.first_name ?? ''))
  return isExpanded ? sorted : sorted.slice(0, shortList)
}

export const isLongList = (users: ChannelMember[]) => users.length > shortList
