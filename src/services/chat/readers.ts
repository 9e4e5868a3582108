import { quietly } from '@/core/http'
import { refuseAs } from '@/core/refusals'
import { askIfMissed } from '@/services/askIfMissed'
import { findNewcomers, toReader } from '@/services/people/readers'
import { Channel } from './channel'
import { findConversation } from './conversation'

/** Who reads a conversation by now. */
async function readMembers(channelId: number) {
  const askedAt = Date.now()
  const info = await Channel.readChannelInfo(channelId)
  await findConversation(channelId)?.takeInfo(info, askedAt)
  return info.users
}

/**
 * Rejects if somebody has come whom the writer doesn't know of: they would read what was written to the others. The writer
 * then reads of them, so the next try is for all. An open conversation knows who is there. For one that was left since, `at`
 * says when its message was pressed; of any other, the page knows nothing.
 */
export async function checkReaders(channelId: number, known: { readers: string[]; at?: number }) {
  const conversation = findConversation(channelId)
  const since = conversation ? conversation.membersKnownAt : known.at
  const members = (await quietly(askIfMissed(since, () => readMembers(channelId)))) ?? conversation?.users
  if (!members) return
  const readers = members.map(toReader)
  const newcomers = findNewcomers(readers, known.readers)
  known.readers = readers
  if (newcomers.length) throw refuseAs('UI_MESSAGE_OTHER_READERS')
}
