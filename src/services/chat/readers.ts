import { quietly } from '@/core/http'
import { refuseAs } from '@/core/refusals'
import { User } from '@/core/user/user'
import { askThere } from '@/services/askThere'
import { isSuccessor } from '@/services/people/successor'
import { Channel } from './channel'
import { findConversation } from './conversation'
import { toReader } from './members'

/** Who reads a conversation by now. */
async function readMembers(channelId: number) {
  const askedAt = Date.now()
  const info = await Channel.readChannelInfo(channelId)
  await findConversation(channelId)?.takeInfo(info, askedAt)
  return info.users
}

/** By the ids in what `toReader` has written. Drafts of earlier releases hold ids alone. */
const toNames = (readers: (string | number)[]) =>
  new Map(
    readers.map((reader) => {
      const [id, ...names] = `${reader}`.split(' ')
      return [Number(id), { first_name: names.join(' ') }]
    }),
  )

/**
 * Rejects if somebody has come whom the writer doesn't know of: they would read what was written to the others. The writer
 * then reads of them, so the next try is for all.
 */
export async function checkReaders(channelId: number, known: { readers: string[] }) {
  const members = await quietly(askThere(() => readMembers(channelId)))
  const names = toNames(known.readers)
  const isKnown = members.every((member) => {
    const before = names.get(Number(member.id))
    return User.isMe(member.id) || (before && !isSuccessor(member, before))
  })
  known.readers = members.map(toReader)
  if (!isKnown) throw refuseAs('UI_MESSAGE_OTHER_READERS')
}
