import { onScopeDispose, shallowRef } from 'vue'

const minute = shallowRef(0)
let listeners = 0
let timer: ReturnType<typeof setInterval> | undefined

/** One clock for all relative times on the page. A computed value that reads it is updated every minute. */
export function useMinuteClock() {
  if (!listeners++) timer = setInterval(() => minute.value++, 60_000)
  onScopeDispose(() => {
    if (!--listeners) clearInterval(timer)
  })
  return minute
}
