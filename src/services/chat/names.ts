import { lookFor } from '@/core/simplify'
import type { ChatChannel } from './records'

/** Whether the conversation itself has these words in its name, and not just a member. */
export const isNamed = ({ name }: Pick<ChatChannel, 'name'>, text: string) => lookFor(text)(name)

/** Conversations whose name, or a member's name, contains the text, whatever the case and accents. */
export function filterBy(channels: ChatChannel[], text?: string | null) {
  if (!text?.trim()) return channels
  const fits = lookFor(text)
  return channels.filter(({ name, users = [] }) =>
    [name, ...users.map(({ first_name, last_name }) => `${first_name ?? ''} ${last_name ?? ''}`)].some(fits),
  )
}
