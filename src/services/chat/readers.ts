import { Connection } from '@/core/connection'
import { quietly, type ErrorBody } from '@/core/http'
import { refuseAs } from '@/core/refusals'
import { Channel } from './channel'
import { findConversation } from './conversation'

/** Waits for the line, and asks who reads a conversation by now. */
async function readMembers(channelId: number) {
  for (;;) {
    await Connection.untilThere()
    const askedAt = Date.now()
    try {
      const info = await quietly(Channel.readChannelInfo(channelId))
      await findConversation(channelId)?.takeInfo(info, askedAt)
      return info.users.map(({ id }) => Number(id))
    } catch (failure) {
      if ((failure as ErrorBody).status || !(await Connection.check())) throw failure
    }
  }
}

/**
 * Rejects if somebody has come whom the writer doesn't know of: they would read what was written to the others. The writer
 * then reads of them, so the next try is for all.
 */
export async function checkReaders(channelId: number, known: { readers: number[] }) {
  const readers = await readMembers(channelId)
  const isKnown = readers.every((id) => known.readers.includes(id))
  known.readers = readers
  if (!isKnown) throw refuseAs('UI_MESSAGE_OTHER_READERS')
}
