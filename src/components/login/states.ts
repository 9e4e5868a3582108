/*
 * Declares the sign-in route; its component loads when it is needed.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'login',
    url: '/login?view&ssoFail&validation_token&user_token&askChangePassword&openSSO',
    component: () => import('./Login.vue'),
  },
]
