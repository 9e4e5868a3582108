import { quietly } from '@/core/http'
import { refuseAs } from '@/core/refusals'
import { askThere } from '@/services/askThere'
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
 * then reads of them, so the next try is for all.
 */
export async function checkReaders(channelId: number, known: { readers: string[] }) {
  const readers = (await quietly(askThere(() => readMembers(channelId)))).map(toReader)
  const newcomers = findNewcomers(readers, known.readers)
  known.readers = readers
  if (newcomers.length) throw refuseAs('UI_MESSAGE_OTHER_READERS')
}
