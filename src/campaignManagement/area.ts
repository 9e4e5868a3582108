import type { State } from '@/core/router/states'

export const states: State[] = [{ name: 'auth.dashboard.**', url: '/dashboard', lazyStates: () => import('./states') }]
