import { simplify } from '@/core/simplify'
import type { ChatChannel } from './records'

/** Whether the conversation itself has these words in its name, and not just a member. */
export const isNamed = ({ name }: Pick<ChatChannel, 'name'>, text: string) =>
  simplify(name ?? '').includes(simplify(text))

/** Conversations whose name, or a member's name, contains the text, whatever the case and accents. */
export function filterBy(channels: ChatChannel[], text?: string | null) {
  const wanted = simplify(text ?? '')
  if (!wanted) return channels
  return channels.filter(({ name, users = [] }) =>
    [name, ...users.flatMap(({ first_name, last_name }) => [first_name, last_name])].some((each) =>
      simplify(each ?? '').includes(wanted),
    ),
  )
}
