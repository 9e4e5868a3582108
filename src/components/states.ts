import { loadOtherAreas, otherStates } from '@/core/otherAreas'
import type { State } from '@/core/router/states'
import { states as auth } from './shell/auth/states'
import { states as blog } from './knowledge/blog/states'
import { states as login } from './entrance/login/states'
import { states as posts } from './posts/states'
import { states as reset } from './entrance/reset/states'
import { states as welcome } from './entrance/welcome/states'

/** What people begin with: signing in, the posts, a public article. All other states come with their areas. */
export const states: State[] = [
  ...login,
  ...reset,
  ...welcome,
  ...auth,
  ...posts,
  ...blog,
  { name: otherStates, lazyStates: loadOtherAreas },
]
