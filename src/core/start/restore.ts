import { Config } from '@/core/config/config'
import type { ErrorBody } from '@/core/http'
import { loadArea } from '@/core/router/areas'
import { go, match, router } from '@/core/router/router'
import { preloadScreens } from '@/core/router/states'
import { LastingStore } from '@/core/storage'
import { Session } from '@/core/user/session'
import { User } from '@/core/user/user'
import { dropAnswers } from './answersAhead'
import { Application } from './application'
import { Init } from './init'

/** Finds out who is still signed in, and only then lets the router act on the address. */
export async function restoreUser() {
  const token = LastingStore.get<string>('token')
  const refreshToken = LastingStore.get<string>('refreshToken')
  // Somebody who was signed in probably still is: load the code of their screen at the same time.
  if (LastingStore.get('isSignedIn')) preloadTarget().catch(() => {}) // tried again, and told, on the way there
  try {
    await Session.saveLoginHistory(true, token)
      // A second refusal means that nobody is signed in; other failures end the start.
      .catch((failure: ErrorBody) => {
        dropAnswers()
        return Session.refreshTokenOrCheckConnectivity({ status: failure?.status, refreshToken })
      })
    User.setIsLoggedIn(true)
    forgetTokens()
    await Init.boot()
  } catch {
    forgetTokens()
    await Session.softLogout()
  }
  startRouter()
}

async function preloadTarget() {
  await loadArea(findTarget() ?? '')
  preloadScreens(findTarget() ?? Config.getHomeStateName())
}

const findTarget = () => (Application.isFromNotification ?? match(router.urlService.parts()))?.state

function forgetTokens() {
  LastingStore.remove('token')
  LastingStore.remove('refreshToken')
}

function startRouter() {
  router.urlService.listen()
  const { isFromNotification: target } = Application
  if (target) go(target.state, target.params)
  else if (wantsOwnFeedView()) go(Config.getFeedDefaultViewState())
  else followAddress()
  Application.isRouterListening = true
}

function followAddress() {
  try {
    router.urlService.sync()
  } catch {
    go(Config.getHomeStateName(), {}, { replace: true }) // an address that nobody can read
  }
}

function wantsOwnFeedView() {
  return (
    User.isLoggedIn() &&
    Config.homeStateName === 'posts.feed' &&
    User.hasAtLeastOneRole(['HAS_STACKED_VIEW_DEFAULT', 'HAS_ESSENTIAL_VIEW_DEFAULT']) &&
    findTarget() === 'auth.posts.feed'
  )
}
