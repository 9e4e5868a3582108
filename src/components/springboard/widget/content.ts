import { shallowReactive } from 'vue'
import { quietly } from '@/core/http'
import { User } from '@/core/user/user'

/** What a widget asks the server for. */
export interface Content<Data> {
  data: Data | null
  isLoading: boolean
  hasFailed: boolean
  /** Asks anew. What was there stays until the answer comes, and stays if none comes. */
  load(): Promise<void>
}

/** What was there the last time, by name. */
const kept = new Map<string, unknown>()
User.onPersonChange(() => kept.clear())

/**
 * Asks at once. Only the answer to the latest question counts. Every change of screen makes the columns anew: with a name,
 * such as `posts-${widget.id}`, what was there last shows until the answer comes.
 */
export function useContent<Data>(ask: () => Promise<Data>, name?: string): Content<Data> {
  let latest = 0
  const content: Content<Data> = shallowReactive({
    data: ((name && kept.get(name)) ?? null) as Data | null,
    isLoading: false,
    hasFailed: false,
    async load() {
      const turn = ++latest
      content.isLoading = true
      try {
        const data = await quietly(ask())
        if (turn !== latest) return
        Object.assign(content, { data, hasFailed: false })
        if (name) kept.set(name, data)
      } catch (failure) {
        if (turn === latest) content.hasFailed = true
        if (failure instanceof Error) throw failure // a fault of the client, not of the call
      } finally {
        if (turn === latest) content.isLoading = false
      }
    },
  })
  content.load()
  return content
}
