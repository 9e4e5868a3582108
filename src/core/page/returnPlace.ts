import type { Transition, UrlParts } from '@uirouter/core'
import { Config } from '@/core/config/config'
import { href, Route, type StateMatch } from '@/core/router/router'
import { LastingStore, TabStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { matchAddress } from './links'

interface Place {
  /** Null when a visitor, not yet signed in, has opened a link. */
  userId: number | null
  address: string
}

function toText({ path, search = {} }: UrlParts) {
  const pairs = Object.entries(search).flatMap(([name, values]) => [values].flat().map((value) => `${name}=${value}`))
  return [path, ...(pairs.length ? [pairs.join('&')] : [])].join('?')
}

/** The address that a move leads to, also when the area of its state isn't loaded yet. */
function getTarget(transition: Transition) {
  const { address } = transition.params() as { address?: UrlParts }
  return address ? toText(address) : href(transition.to().name!, transition.params())
}

/** Remembers for this tab where the person was, or was going, when their session ended. */
export function rememberPlace(transition?: Transition) {
  const userId = LastingStore.get<number>('userId')
  const address = transition ? getTarget(transition) : location.pathname + location.search
  const isLink = transition && !transition.from().name
  if (userId || isLink) TabStore.set('place', { userId, address } satisfies Place)
}

/** After signing in from a public page, the visitor sees the same page inside. */
export const rememberPublicPlace = () =>
  TabStore.set('place', {
    userId: null,
    address: href(Route.name.replace('public.', 'auth.'), Route.params),
  } satisfies Place)

/**
 * Where a sign-in leads: back to the remembered place if it belongs to this person or to nobody, otherwise home. The
 * place is used once.
 */
export function takePlace(): StateMatch {
  const place = TabStore.get<Place>('place')
  TabStore.remove('place')
  const isOwn = place && (!place.userId || place.userId === User.user?.id)
  const found = isOwn ? matchAddress(new URL(place.address, location.origin)) : null
  return found ?? { state: Config.getHomeStateName(), params: {} }
}
