import type { State } from '@/core/router/states'
import { feedStates } from './feed/feedStates'
import { createView } from './view'

export const states: State[] = Object.entries(feedStates).flatMap(([view, states]) => [createView(view), ...states])
