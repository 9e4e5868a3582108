import { loadOtherAreas, otherStates } from '@/core/otherAreas'
import type { State } from '@/core/router/states'

const files = import.meta.glob<{ states: State[] }>(['./**/firstStates.ts', '/src/landing/firstStates.ts'], {
  eager: true,
})

/**
 * What people begin with, from each `firstStates.ts`: signing in, the posts, a public article. All other states come with
 * their areas.
 */
export const states: State[] = [
  ...Object.values(files).flatMap((file) => file.states),
  { name: otherStates, lazyStates: loadOtherAreas },
]
