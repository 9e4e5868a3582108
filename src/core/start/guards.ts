/*
 * Hooks on the router's transitions decide who may enter a state and what follows a move. Before a
 * move, sign-in states, the `auth` tree and the `public` tree each boot the client or redirect.
 * When it starts, the roles that the boot has stored are compared with those the state asks for. A
 * success tidies the shell, and a broken move leads home. `isFallingBack` links these last two: a
 * failure sets it and the next success clears it.
 */
import { RejectType, type Transition } from '@uirouter/core'
import build from '@build-config'
import { Config } from '../config/config'
import { Broadcast } from '../dispatcher'
import { later } from '../later'
import { Modal } from '../modal/modal'
import { RoleStore } from '../roles'
import { go, router } from '../router/router'
import { hasState } from '../router/states'
import { Top } from '../shell/top'
import { WindowTitle } from '../shell/windowTitle'
import { Sockets, unixNow } from '../sockets'
import { User } from '../user/user'
import { Application } from './application'
import { trackPage } from './externalScripts'
import { Init } from './init'

const isSignInState = (name = '') => [Config.loginStateName, 'login', 'sso-redirect', 'magic-redirect'].includes(name)
/**
 * The dot keeps `auth` from matching a mere prefix: `auth.posts` is within the tree, `authors`
 * isn't.
 */
const isWithinTree = (tree: string) => (state?: { name?: string }) =>
  state?.name === tree || Boolean(state?.name?.startsWith(`${tree}.`))
/**
 * Such a move skips the guard of `auth` and the tidying, but still has to pass the role check.
 */
const isSilent = (transition: Transition) => Boolean(transition.options().custom?.silent)

/** A refused fingerprint ends the move. */
const boot = async () => (await Init.boot()) || false

let isFallingBack = false

/** What runs around every change of state: who may enter, what is tidied up, where a failure leads. */
export function installGuards() {
  const { transitionService, stateService } = router

  transitionService.onBefore({ to: (state) => isSignInState(state?.name) }, (transition) => {
    if (!User.isLoggedIn()) return boot()
    // Somebody already signed in who follows a link with both parameters goes home with only the
    // wish for a new password; the token is dropped.
    const { user_token, askChangePassword } = transition.params()
    const params = user_token && askChangePassword ? { askChangePassword: true } : {}
    return stateService.target(Config.getHomeStateName(), params)
  })

  transitionService.onBefore({ to: isWithinTree('auth') }, (transition) => {
    if (isSilent(transition)) return
    if (User.isLoggedIn()) {
      Sockets.lastChangeTS = unixNow()
      // The boot itself may sign the person out when the server refuses the session, so this is
      // asked again afterwards.
      return boot().then((isReady) => isReady && (User.isLoggedIn() || redirectSignedOut(transition)))
    }
    return redirectSignedOut(transition)
  })

  transitionService.onBefore({ to: isWithinTree('public') }, boot)

  transitionService.onStart({ to: (state) => Boolean(state?.data?.only) }, (transition) => {
    const { roles, otherwise } = transition.to().data.only
    return RoleStore.hasAny(roles) || stateService.target(otherwise)
  })

  // Before the views follow: a new screen finds the top bar and the title clean.
  transitionService.onSuccess({}, tidyUp, { priority: 5000 })

  transitionService.onError({}, (transition) => {
    const { type } = transition.error()
    // A move that was cancelled, as after a refused fingerprint, or replaced by another isn't a
    // failure. If home fails too, the flag stops an endless loop.
    if (isFallingBack || (type !== RejectType.INVALID && type !== RejectType.ERROR)) return
    isFallingBack = true
    go(Config.getHomeStateName())
  })
}

function redirectSignedOut(transition: Transition) {
  // `auth.blog` becomes `public.blog` with the same parameters. Without a registered twin, the way
  // leads to the sign-in page.
  const twin = (transition.to().name ?? '').replace(/^auth\./, 'public.')
  if (twin.startsWith('public.') && hasState(twin))
    return router.stateService.target(twin, transition.params(), transition.options())
  return router.stateService.target(Config.loginStateName)
}

function tidyUp(transition: Transition) {
  isFallingBack = false
  if (isSilent(transition)) return
  if (transition.options().reload) {
    Top.removeAllButtons()
    WindowTitle.reset(true)
    Broadcast.dispatch('screen:change')
  }
  turnSpringboard(transition)
  const siteId = build.matomo_site_id
  if (siteId) later(trackPage, 1000)
}

function turnSpringboard(transition: Transition) {
  const { name, abstract } = transition.from()
  if (isSignInState(name)) {
    const opensByItself = !Application.isFromNotification && User.hasRole('HAS_SPRINGBOARD_AUTO_OPEN')
    if (opensByItself) Modal.open('springboard', true)
  } else if (name && !abstract) Modal.close('springboard')
}
