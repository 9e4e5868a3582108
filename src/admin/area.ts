/*
 * Registers the `/admin` area, whose own states are imported on demand.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [{ name: 'auth.admin.**', url: '/admin', lazyStates: () => import('./states') }]
