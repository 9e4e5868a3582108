import type { Transition, UrlParts } from '@uirouter/core'
import { Config } from '@/core/config/config'
import { href, Route, type StateMatch } from '@/core/router/router'
import { LastingStore, TabStore } from '@/core/storage'
import { User } from '@/core/user/user'
import { matchAddress } from './links'

interface ReturnAddress {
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
export function rememberAddress(transition?: Transition) {
  const userId = LastingStore.get<number>('userId')
  const address = transition ? getTarget(transition) : location.pathname + location.search
  const isLink = transition && !transition.from().name
  if (userId || isLink) TabStore.set('place', { userId, address } satisfies ReturnAddress)
}

/** After signing in from a public page, the visitor sees the same page inside. */
export const rememberPublicAddress = () =>
  TabStore.set('place', {
    userId: null,
    address: href(Route.name.replace('public.', 'auth.'), Route.params),
  } satisfies ReturnAddress)

/**
 * Where a sign-in leads: back to the remembered address if it belongs to this person or to nobody, otherwise home. It is
 * used once.
 */
export function takeAddress(): StateMatch {
  const kept = TabStore.get<ReturnAddress>('place')
  TabStore.remove('place')
  const isOwn = kept && (!kept.userId || kept.userId === User.user?.id)
  const found = isOwn ? matchAddress(new URL(kept.address, location.origin)) : null
  return found ?? { state: Config.getHomeStateName(), params: {} }
}
