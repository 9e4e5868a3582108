import { RejectType, type Transition } from '@uirouter/core'
import build from '@build-config'
import { Config } from '@/core/config/config'
import { announceFirstScreen } from '@/core/firstScreen'
import type { ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { RoleStore } from '@/core/roles'
import { isFinal } from '@/core/refusals'
import { isSilent } from './moves'
import { go, matchesGlob, redirect, Route, router } from './router'
import { hasState, type State } from './states'
import { opensSpringboard } from '@/core/shell/springboard'
import { Top } from '@/core/shell/top'
import { WindowTitle } from '@/core/shell/windowTitle'
import { Sockets, unixNow } from '@/core/sockets'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'
import { Application } from '@/core/start/application'
import { Init } from '@/core/start/init'
import { rememberAddress, takeAddress } from '@/core/page/returnAddress'

const isSignInState = (name = '') => [Config.loginStateName, 'login', 'sso-redirect', 'magic-redirect'].includes(name)
const takesMailedLink = (state?: { name?: string }) => isSignInState(state?.name) || state?.name === 'reset'
const isWithinTree = (tree: string) => (state?: { name?: string }) =>
  state?.name === tree || Boolean(state?.name?.startsWith(`${tree}.`))

/** False, which ends the move, when a fingerprint was refused. */
const boot = async () => (await Init.boot()) || false

let isFallingBack = false

/** What runs around every change of state: who may enter, what is tidied up, where a failure leads. */
export function installGuards() {
  const { transitionService, stateService } = router
  const beforeLazyParts = { priority: 10 } // code is loaded only for people who may enter

  transitionService.onBefore({ to: takesMailedLink }, askWhoseLink, { priority: 1 })
  transitionService.onBefore({ to: (state) => isSignInState(state?.name) }, (transition) => {
    if (!User.isLoggedIn()) return boot()
    const { user_token, askChangePassword } = transition.params()
    if (user_token && askChangePassword) return redirect(Config.getHomeStateName(), { askChangePassword: true })
    const { state, params } = takeAddress()
    return redirect(state, params)
  })

  transitionService.onBefore({ to: 'reset' }, boot) // the platform sets the rules for passwords
  transitionService.onBefore({ to: isWithinTree('auth') }, enterSignedIn, beforeLazyParts)
  transitionService.onBefore({ to: isWithinTree('public') }, boot, beforeLazyParts)

  transitionService.onBefore({ to: (state) => Boolean(state?.data?.only) }, checkRoles, { priority: 5 })

  // Before the views change, so that the new screen can set up the top bar and the title.
  transitionService.onSuccess({}, tidyUp, { priority: 5000 })

  transitionService.onError({}, fallBack)
  stateService.onInvalid(() => redirect(Config.getHomeStateName()))
}

/** People share computers: a link from a mail may be for somebody else than the one whose account is open. */
function askWhoseLink(transition: Transition) {
  const { user_token, validation_token, token } = transition.params()
  const isAnswered = transition.from().name === 'mailed-link'
  if (!User.isLoggedIn() || isAnswered || !(user_token || validation_token || token)) return
  return redirect('mailed-link', { state: transition.to().name, params: transition.params() })
}

async function enterSignedIn(transition: Transition) {
  if (isSilent(transition)) return
  if (User.isLoggedIn()) {
    Sockets.lastChangeTS = unixNow()
    if (!(await boot())) return false
  }
  return User.isLoggedIn() || redirectSignedOut(transition)
}

/** Each state's rule must be met, and those of the states around it. */
function checkRoles(transition: Transition) {
  const path = transition.treeChanges('to').map(({ state }) => state.self.data)
  for (const data of path) {
    const only = data && Object.hasOwn(data, 'only') && (data.only as State['only'])
    if (only && !(RoleStore.hasAny(only.roles) && (only.isMet?.() ?? true))) return redirect(only.otherwise)
  }
}

function redirectSignedOut(transition: Transition) {
  const twin = (transition.to().name ?? '').replace(/^auth\./, 'public.')
  if (twin.startsWith('public.') && hasState(twin)) return redirect(twin, transition.params())
  rememberAddress(transition)
  return redirect(Config.loginStateName)
}

/** Another filter, or the same page loaded again. What the person sees stays true, and the same may succeed later. */
function isWithinPage(transition: Transition) {
  const { source } = transition.originalTransition().options()
  const isSamePage = matchesGlob(transition.from().name ?? '', `${transition.to().name}.**`)
  return isSamePage && source !== 'url' && !isFinal(transition.error().detail as ErrorBody)
}

/**
 * A failed move leads to the home state. If that fails too and there is no screen yet, the person is asked to reload.
 */
function fallBack(transition: Transition) {
  const { type } = transition.error()
  if (type !== RejectType.INVALID && type !== RejectType.ERROR) return
  if (isWithinPage(transition)) return
  console.warn(transition.error().detail)
  if (isFallingBack && !Route.name) Session.checkConnectivity()
  if (isFallingBack) return
  isFallingBack = true
  go(Config.getHomeStateName())
}

function tidyUp(transition: Transition) {
  isFallingBack = false
  if (isSilent(transition)) return
  announceFirstScreen()
  if (transition.options().reload === true) {
    Top.removeAllButtons()
    WindowTitle.reset()
    Route.screens++
  }
  turnSpringboard(transition)
  if (build.matomo_site_id) later(async () => (await import('@/core/start/afterwards')).trackPage(), 1000)
}

function turnSpringboard(transition: Transition) {
  const { name, abstract } = transition.from()
  if (isSignInState(name)) {
    const mayOpen = User.isLoggedIn() && !Application.isFromNotification
    if (mayOpen && opensSpringboard(transition.to().name)) Modal.open('springboard', true)
  } else if (name && !abstract) Modal.close('springboard')
}
