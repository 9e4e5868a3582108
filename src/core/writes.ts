import { toMark } from './checksum'
import { TabStore } from './storage'
import { person } from './user/person'

/** By what is sent: the ids of writes without an answer so far. The page may be loaded again meanwhile. */
const name = 'writes'
const sent: Record<string, string> = TabStore.get(name) ?? {}
const running = new Set<string>()

/** Its answer is known after all: the same thing is something new from now on. */
export function forgetWrite(id: string) {
  for (const mark in sent) if (sent[mark] === id) delete sent[mark]
  TabStore.set(name, sent)
}

const getWriter = () => person.getUserObject()?.id ?? 0

/** An id for a write that is sent until it has arrived, also from another page. */
export const newWrite = () =>
  `${getWriter()}.${[...crypto.getRandomValues(new Uint32Array(3))].map((part) => part.toString(36)).join('')}`

/**
 * The id with which a write travels: the person who writes, and a number of its own. Where no answer comes, the server
 * may have done it all the same. So the same thing, sent again, has the same id: a server that keeps its answers gives
 * the first one again, and does nothing twice. `end` is called with whether an answer has come.
 */
export function nameWrite(content: unknown[], isOnce: boolean, known?: string) {
  const writer = getWriter()
  const mark = toMark([writer, content])
  const id = known ?? ((isOnce && !running.has(mark) && sent[mark]) || newWrite())
  // Visitors send passwords: not even a mark of those is stored.
  const keep = () => void (writer && TabStore.set(name, sent))
  if (isOnce) {
    sent[mark] = id
    running.add(mark)
    keep()
  }
  return {
    id,
    end(isAnswered: boolean) {
      if (!isOnce) return
      running.delete(mark)
      if (isAnswered) delete sent[mark]
      keep()
    },
  }
}
