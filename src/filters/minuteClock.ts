import { onScopeDispose, shallowRef } from 'vue'

const minute = shallowRef(0)
let listeners = 0
let timer: ReturnType<typeof setInterval> | undefined

/** One clock for everything on the page that grows older. Reading it in a computed value renews that every minute. */
export function useMinuteClock() {
  if (!listeners++) timer = setInterval(() => minute.value++, 60_000)
  onScopeDispose(() => {
    if (!--listeners) clearInterval(timer)
  })
  return minute
}
