/*
 * Lists the states of the entrance, each with a view that loads on demand. Three are reached by an
 * address whose parameters are named after the "?"; "mailed-link" has no address and takes its
 * values from params alone.
 */
import type { State } from '@/core/router/states'

export const states: State[] = [
  {
    name: 'login',
    url: '/login?view&ssoFail&validation_token&user_token&askChangePassword&openSSO',
    component: () => import('./Login.vue'),
  },
  {
    name: 'sso-redirect',
    url: '/redirect?access_token&state&code',
    component: () => import('./sso-redirect/SsoRedirect.vue'),
  },
  {
    name: 'magic-redirect',
    url: '/magic?user_token&ask&instance',
    component: () => import('./MagicRedirect.vue'),
  },
  // Where somebody is signed in, the links of mails lead here first.
  {
    name: 'mailed-link',
    params: { state: '', params: null },
    component: () => import('./MailedLink.vue'),
  },
]
