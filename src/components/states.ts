import type { State } from '@/core/router/states'
import { states as auth } from './auth/states'
import { states as login } from './login/states'
import { states as posts } from './posts/states'

/** Every state that the client knows at its start. Parents come before their children. */
export const states: State[] = [...login, ...auth, ...posts]
