import { shallowReactive } from 'vue'
import { quietly } from '@/core/http'

/** What a widget asks the server for. */
export interface Content<Data> {
  data: Data | null
  isLoading: boolean
  hasFailed: boolean
  /** Asks anew. What was there stays until the answer comes, and stays if none comes. */
  load(): Promise<void>
}

/** Asks at once. Only the answer to the latest question counts. */
export function useContent<Data>(ask: () => Promise<Data>): Content<Data> {
  let latest = 0
  const content: Content<Data> = shallowReactive({
    data: null as Data | null,
    isLoading: false,
    hasFailed: false,
    async load() {
      const turn = ++latest
      content.isLoading = true
      try {
        const data = await quietly(ask())
        if (turn === latest) Object.assign(content, { data, hasFailed: false })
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
