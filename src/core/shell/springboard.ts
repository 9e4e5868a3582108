import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'
import { Viewport } from '@/core/viewport'

/** Phones have the springboard. On a wide screen it stands beside the page, on platforms that open it there. */
export const isSpringboardOffered = () =>
  User.isInternal() &&
  User.hasRole('HAS_SPRINGBOARD') &&
  (Viewport.is('xs') || User.hasRole('HAS_SPRINGBOARD_AUTO_OPEN_DESKTOP'))

/**
 * Whether it opens by itself when somebody starts on this state: at home, and never over what they have opened by its
 * address, as the home with filters.
 */
export const opensSpringboard = (state?: string) =>
  state === Config.getHomeStateName() &&
  !location.search &&
  isSpringboardOffered() &&
  User.hasRole(Viewport.is('xs') ? 'HAS_SPRINGBOARD_AUTO_OPEN' : 'HAS_SPRINGBOARD_AUTO_OPEN_DESKTOP')
