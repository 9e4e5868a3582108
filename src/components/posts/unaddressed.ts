import { User } from '@/core/user/user'
import { readMentions } from '@/components/ui/controls/richText/contents'

type Mention = { id: number | string; value?: string }

/** Whom texts mention although a post for chosen people isn't for them: their names, in a row. */
export function findUnaddressed(texts: (string | null | undefined)[], readers: ({ id: number } | null | undefined)[]) {
  const isReader = (id: number) => User.isMe(id) || readers.some((reader) => Number(reader?.id) === id)
  const mentions = texts
    .flatMap((text) => (text ? readMentions(text).ops : []))
    .map(({ insert }) => (insert as { mention: Mention }).mention)
  const names = mentions.filter(({ id }) => !isReader(Number(id))).map(({ value }) => value)
  return [...new Set(names)].filter(Boolean).join(', ')
}
