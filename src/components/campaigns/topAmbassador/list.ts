import { ref, shallowRef } from 'vue'
import { quietly } from '@/core/http'

/** A short list that is asked for when it shows, and says when it doesn't come. */
export function createList<Item>(ask: () => Promise<Item[] | null | undefined>) {
  const items = shallowRef<Item[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  let latest = 0

  async function load() {
    const current = ++latest
    state.value = 'loading'
    try {
      const answer = await quietly(ask())
      if (current !== latest) return
      items.value = answer ?? []
      state.value = 'ready'
    } catch {
      if (current === latest) state.value = 'failed'
    }
  }

  const remove = (gone: Item) => (items.value = items.value.filter((item) => item !== gone))
  return { items, state, load, remove }
}
