import { computed, reactive, shallowRef, toRaw } from 'vue'
import { sendRequest, type Request } from '@/core/request'

/** Figures that are asked for again with each choice: the former ones stay until the latest answer is there. */
export function useFigures<Value>(load: () => Promise<Value>) {
  const request = shallowRef<Request<Value>>()
  const value = shallowRef<Value>()

  async function refresh() {
    const current = sendRequest(load)
    request.value = current
    await current.opening
    if (request.value === current && !current.failure) value.value = toRaw(current).value ?? undefined
  }

  return reactive({
    value,
    failure: computed(() => request.value?.failure),
    isPending: computed(() => request.value?.isPending ?? false),
    refresh,
  })
}
