import { NotedStore } from '@/core/storage'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { isSuccessor } from '@/services/people/successor'
import type { ChatMessage } from './records'

type Named = Pick<UserRef, 'id' | 'first_name' | 'last_name'>

/** Who reads a conversation since then, or no longer does. */
export interface MemberChange {
  /** The id of the newest message at that time. */
  after: number
  joined: Named[]
  left: Named[]
}

interface Known {
  /** When somebody asked for these members. */
  askedAt: number
  members: Named[]
  changes: MemberChange[]
}

const key = 'channel.members'
const mostConversations = 100
const mostChanges = 20

const toNamed = ({ id, first_name, last_name }: Named): Named => ({ id: Number(id), first_name, last_name })
const getMissing = (some: Named[], others: Named[]) =>
  some.filter(
    (person) => !User.isMe(person.id) && !others.some((other) => other.id === person.id && !isSuccessor(person, other)),
  )

/**
 * No server tells who has come or gone, so this browser compares the members with those that it last knew, also at an
 * earlier visit. Returns what has changed until now.
 */
export function noteMembers(channelId: number, users: Named[], askedAt: number, newest: number): MemberChange[] {
  const { [channelId]: known, ...others } = NotedStore.get<Record<string, Known>>(key) ?? {}
  // Another window may know better, and some servers leave the list out.
  if ((known && known.askedAt > askedAt) || !users.some(({ id }) => User.isMe(id))) return known?.changes ?? []
  const members = users.map(toNamed)
  const [joined, left] = known ? [getMissing(members, known.members), getMissing(known.members, members)] : [[], []]
  const isChanged = joined.length + left.length > 0
  const changes = [...(known?.changes ?? []), ...(isChanged ? [{ after: newest, joined, left }] : [])]
  const now: Known = { askedAt, members, changes: changes.slice(-mostChanges) }
  const kept = Object.entries(others).sort(([, one], [, other]) => other.askedAt - one.askedAt)
  NotedStore.set(key, { ...Object.fromEntries(kept.slice(0, mostConversations - 1)), [channelId]: now })
  return now.changes
}

/** What stands between two messages. Without the first, it belongs to older ones unless there are none. */
export const getChangesBetween = (
  changes: MemberChange[],
  previous: Pick<ChatMessage, 'id'> | undefined,
  next: Pick<ChatMessage, 'id'> | undefined,
  hasOlder = false,
) => changes.filter(({ after }) => (previous ? after >= previous.id : !hasOlder || !next) && (!next || after < next.id))
