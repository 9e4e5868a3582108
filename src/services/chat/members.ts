import { compareTexts } from '@/core/compareTexts'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { ChannelInfo, ChannelMember } from './records'

export const isOwner = ({ channel }: ChannelInfo, { id, is_owner }: ChannelMember) =>
  Boolean(is_owner) || Number(channel.owner?.id) === Number(id)

export const isAdministrator = (info: ChannelInfo, member: ChannelMember) =>
  isOwner(info, member) || Boolean(member.is_admin)

type Named = Pick<UserRef, 'id' | 'first_name' | 'last_name'>

const toMark = ({ id, first_name, last_name }: Named) => `${id} ${first_name ?? ''} ${last_name ?? ''}`

/** Differs once somebody has come or gone, or has another name. */
export const toMembersMark = (users: Named[]) => String(users.map(toMark).sort())

/**
 * Most servers don't say that somebody was added, or has another name: the first sign of them does. `asked` keeps who is
 * unknown although the members were read anew: they have left since, and aren't asked for again.
 */
export function isNewcomer(person: Named, members: Named[], asked: Set<string>, about = '') {
  const hasName = Boolean(person.first_name || person.last_name) // whoever is typing comes without
  const mark = hasName ? toMark : ({ id }: Named) => `${id}`
  const key = `${about}/${mark(person)}`
  const isKnown = !Number(person.id) || User.isMe(person.id) || members.some((member) => mark(member) === mark(person))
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
