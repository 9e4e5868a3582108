/*
 * Declares the outermost states, `public` and `auth`, and loads the person for the second.
 */
import { pending, type State } from '@/core/router/states'
import { Translate } from '@/core/translations/translate'
import { User } from '@/core/user/user'

async function loadUser() {
  const user = User.getUserObject()
  // The person is returned only after the texts are there, in their own language if they have one.
  if (user?.lang) await Translate.use(user.lang)
  else await Translate.ready
  return user
}

export const states: State[] = [
  { name: 'public', url: '/public', abstract: true, component: () => import('../public/Public.vue') },
  {
    name: 'auth',
    url: '?askChangePassword',
    abstract: true,
    component: () => import('./Auth.vue'),
    resolve: { userResolver: pending(loadUser) },
  },
]
