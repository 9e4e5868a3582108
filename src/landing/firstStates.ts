import { loadPart } from '@/core/parts'
import { awaited, type State } from '@/core/router/states'

const screen = {
  component: () => import('./Landing.vue'),
  resolve: {
    sponsorshipClient: awaited(async ({ id }) =>
      (await loadPart(() => import('./loads'))).loadClient(String(id ?? '')),
    ),
  },
}

/** What somebody sees whom a client has recommended: they come from a message, and have no account. */
export const states: State[] = [
  { name: 'public.landing', url: '/landing?id', ...screen },
  { name: 'public.refuse', url: '/refuse/sponsor?id', ...screen },
]
