import type { State } from '@/core/router/states'
import { states as auth } from './auth/states'
import { states as login } from './login/states'
import { states as notifications } from './notifications/states'
import { states as posts } from './posts/states'
import { states as reset } from './reset/states'
import { states as welcome } from './welcome/states'

/** Every state that the client knows at its start. Parents come before their children. */
export const states: State[] = [...login, ...reset, ...welcome, ...auth, ...posts, ...notifications]
