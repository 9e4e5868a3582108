import { ref, shallowRef } from 'vue'
import { onlyLatest } from '@/core/request'
import { dropDecided } from '@/presentation/decided'

/** A short list that is asked for when it shows, and says when it doesn't come. */
export function createList<Item extends object>(ask: () => Promise<Item[] | null | undefined>) {
  const items = shallowRef<Item[]>([])
  const state = ref<'loading' | 'ready' | 'failed'>('loading')
  const latest = onlyLatest()

  function load() {
    state.value = 'loading'
    return latest(
      ask(),
      (answer) => {
        items.value = answer ?? []
        state.value = 'ready'
      },
      () => (state.value = 'failed'),
    )
  }

  const remove = (gone: Item) => dropDecided(gone, () => (items.value = items.value.filter((item) => item !== gone)))
  return { items, state, load, remove }
}
