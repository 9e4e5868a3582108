import { vi } from 'vitest'
import { moment, moveClock, timeUntil } from './moment'
import { waits } from './waits.mjs'

moveClock(timeUntil(moment))

/** Nothing has a size here. */
globalThis.ResizeObserver ??= class {
  observe() {}
  unobserve() {}
  disconnect() {}
}
/** A wide window with a mouse. */
globalThis.matchMedia ??= () => ({ matches: false, addEventListener() {} }) as unknown as MediaQueryList

// Vitest has a setting for every timeout except that of `waitFor`.
const { waitFor } = vi
vi.waitFor = (check, options) => {
  const given = typeof options === 'number' ? { timeout: options } : options
  return waitFor(check, { interval: 10, ...given, timeout: Math.max(waits.one, given?.timeout ?? 0) })
}
