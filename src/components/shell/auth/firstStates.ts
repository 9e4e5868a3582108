/*
 * Declares the two abstract root states, one for visitors and one for the signed-in shell, which
 * also resolves the user, the channels and the navbar settings.
 */
import { pending, secondary, type State } from '@/core/router/states'
import { Translate } from '@/core/translations/translate'
import { User } from '@/core/user/user'

async function loadUser() {
  const user = User.getUserObject()
  // The user is handed on only when this wait is over, with or without a language of their own.
  if (user?.lang) await Translate.useOrFrench(user.lang)
  else await Translate.ready
  return user
}

/** Comes with the signed-in shell: visitors need none of it. */
async function loadChannels() {
  // The role is checked before the import, so whoever lacks it doesn't load the navbar code
  // either.
  if (!User.hasRole('HAS_CHANNELS')) return []
  const bar = await import('@/components/shell/navbar/context')
  return bar.loadChannels()
}

async function loadNavbar() {
  // Here, too, nothing is imported without the role; the result is then null.
  if (!User.hasRole('HAS_DYNAMIC_NAV')) return null
  const { NavbarWidgets } = await import('@/services/widgets/settings/navbarWidgets')
  return NavbarWidgets.getUserWidgetConfigs(NavbarWidgets.position.authenticated)
}

export const states: State[] = [
  { name: 'public', url: '/public', abstract: true, component: () => import('@/components/shell/Public.vue') },
  {
    name: 'auth',
    url: '?askChangePassword',
    params: { askChangePassword: { dynamic: true } },
    abstract: true,
    component: () => import('./Auth.vue'),
    isFrame: true,
    resolve: {
      userResolver: pending(loadUser),
      channelsResolver: secondary(loadChannels),
      navbarResolver: pending(loadNavbar),
    },
  },
]
