/**
 * Moves between screens. `go(state, params)` and `RouterLink` make the target anew, and so do back and forward; only a
 * state with `isFrame` keeps its component, which gets anew what the state loads.
 *
 * - Whoever chooses a filter stays where they are: with `reload: 'list'`, a state with `isList` keeps its component, too.
 *   One that shows the same list in another way begins where the page was.
 * - After a request the person may be elsewhere: `settle: whileHere(reloadState)`, or `watchPage()` (`./currentPage`).
 * - Whoever goes back finds scrolling and focus as they were (`components/shell/auth/returning`); what scrolls by
 *   itself has the class `scrollable`. What a screen holds, such as a list with its pages, comes back with
 *   `keepForReturn` (`./kept`).
 */
import {
  pushStateLocationPlugin,
  servicesPlugin,
  UIRouter,
  type MatchResult,
  type RawParams,
  type StateObject,
  type UrlParts,
} from '@uirouter/core'
import { shallowReactive } from 'vue'
import { otherStates } from '@/core/otherAreas'
import { goBackTo, isOtherScreen, markEntry } from './history'
import { endOlderMoves, isMoving, isReloading, isSilent, staysOnPage } from './moves'
import { createViewConfig, describeView } from './views'

export const router = new UIRouter()
router.plugin(servicesPlugin)
router.plugin(pushStateLocationPlugin)
// After a move has written its own address, the router needn't search all states for it.
Object.assign(router.locationService, { fireAfterUpdate: false })
// The router ignores the address until it is known who is signed in.
router.urlService.deferIntercept()
router.urlService.config.strictMode(false) // "/posts/" is "/posts"
router.stateRegistry.decorator('views', describeView)
router.viewService._pluginapi._viewConfigFactory('vue', createViewConfig)
endOlderMoves(router)
// The guards handle failed transitions.
router.stateService.defaultErrorHandler(() => {})

export type Params = RawParams

/** The current state, for components that follow it. */
export const Route = shallowReactive({
  name: '',
  params: {} as Params,
  previous: { name: '', params: {} as Params },
  /** Increases when more states are registered. */
  areas: 0,
  /** How many moves are under way. */
  awaited: 0,
  /** Increases as a screen is created anew. */
  screens: 0,
})

router.transitionService.onStart({}, ({ promise }) => {
  Route.awaited++
  const end = () => void Route.awaited--
  promise.then(end, end)
})

// The library updates its state at priority 10000, and the views follow at 0.
router.transitionService.onSuccess(
  {},
  (transition) => {
    markEntry(transition)
    if (!isSilent(transition))
      Route.previous = { name: transition.from().name ?? '', params: { ...transition.params('from') } }
    Route.name = transition.to().name ?? ''
    Route.params = { ...transition.params('to') }
  },
  { priority: 9000 },
)

// Back and forward create the screen anew, as every link does, unless `setParams` has led from one entry to the other.
router.transitionService.onBefore(
  { from: (state) => Boolean(state?.name) },
  (transition) => {
    const isFromAddress = transition.options().source === 'url'
    const isNew = transition.entering().length || (transition.dynamic() && isOtherScreen())
    if (isFromAddress && isNew) return redirect(transition.to().name!, transition.params())
  },
  { priority: 100 },
)

/** The target to return from a transition hook to lead elsewhere. */
export const redirect = (state: string, params: Params = {}) =>
  router.stateService.target(state, params, { reload: true })

export interface GoOptions {
  /** Creates the target's components anew (default), or only what the open screen lists. */
  reload?: boolean | 'list'
  /** Carries the current parameters over. */
  inherit?: boolean
  /** Replaces the current entry of the browser's history. */
  replace?: boolean
}

export function go(state: string, params: Params = {}, { reload = true, inherit = false, replace }: GoOptions = {}) {
  // The address was matched before its area was loaded.
  const found = params.address && !router.stateRegistry.get(state) ? match(params.address as UrlParts) : null
  if (found) return go(found.state, found.params, { reload, inherit, replace })
  // The first screen takes the place of the address that has led to it.
  const location = replace || !Route.name ? 'replace' : true
  const isList = reload === 'list'
  const again = isList ? !isWithin(`${state}.**`) || state : reload
  return router.stateService.go(state, params, { reload: again, inherit, location, custom: { isList } })
}

/** The way back of a page: to the entry that one came from, if that is it, so that it appears as it was left. */
export function goBack(state: string, params: Params = {}, options?: GoOptions) {
  if (!goBackTo(href(state, params, options?.inherit))) go(state, params, options)
}

/** Writes parameters into the address without creating the screen anew. They must be dynamic in their state. */
export async function setParams(params: Params, { replace = false } = {}) {
  if (isMoving() && !(await staysOnPage())) return
  const endsReload = isReloading()
  await router.stateService.go('.', params, {
    inherit: true,
    location: replace ? 'replace' : true,
    custom: { silent: true },
  })
  if (endsReload) void reloadState()
}

/** Gives the open screen the address of a state that shares it, as when a new record is stored. Their parent draws it. */
export async function changeAddress(state: string, params: Params) {
  if (isMoving() && !(await staysOnPage())) return
  return router.stateService.go(state, params, { inherit: false, location: 'replace', custom: { reloads: true } })
}

/** Removes a token from the address once it has been read, so that it stays in no history, log or copied link. */
export function clearAddress() {
  history.replaceState(history.state, '', location.pathname)
  router.urlRouter.update(true) // otherwise a refused move would restore the old address
}

/** Creates the screen anew after a change. Lists that support it keep their scroll position. */
export async function reloadState() {
  if (isMoving() && !(await staysOnPage())) return
  return router.stateService.go(Route.name, Route.params, { reload: true, inherit: false, custom: { reloads: true } })
}

/** Repeats the last move. */
export function tryMoveAgain() {
  const target = router.globals.successfulTransitions.peekTail().targetState()
  return router.stateService.go(target.identifier(), target.params(), {
    reload: true,
    inherit: false,
    location: 'replace',
  })
}

/** Empty until the state's area is loaded. It is reactive, so a link then gets its address. */
export const href = (state: string, params: Params = {}, inherit = false) =>
  (void Route.areas, router.stateService.href(state, params, { inherit })) ?? ''

export interface StateMatch {
  state: string
  params: Params
}

// The root leads to the home state; files and the server's own addresses are no screens.
const isScreen = (path: string) => /^\/(?!api\/)./.test(path) && !/\.\w{2,5}$/.test(path)

/** An address that no state knows may belong to an area that isn't loaded yet. */
const matchOthers = (address: UrlParts): StateMatch | null =>
  router.stateRegistry.get(otherStates)?.name === otherStates && isScreen(address.path ?? '')
    ? { state: otherStates, params: { address } }
    : null

/** Sets the state for addresses that no state knows. */
export const setFallbackState = (state: string) =>
  router.urlService.rules.otherwise((_match, parts) => {
    const others = parts && matchOthers(parts)
    return { state, params: {}, ...others, options: { location: 'replace', source: others ? 'url' : 'otherwise' } }
  })

/** The state that an address leads to, without going there. Parts are passed still encoded: the router decodes them. */
export function match(parts: UrlParts): StateMatch | null {
  void Route.areas
  try {
    const result: MatchResult | null = router.urlService.match({ ...parts, path: parts.path || '/' })
    if (result?.rule.type !== 'STATE') return matchOthers(parts)
    const state = (result.rule as unknown as { state: StateObject }).state.name
    // The rest of the address can only be read once the area's own states are there.
    const address = state.endsWith('.**') && { address: parts }
    return { state, params: { ...(result.match as Params), ...address } }
  } catch {
    return null // the address holds a "%" that encodes nothing
  }
}

const patterns = new Map<string, RegExp>()

function toPattern(glob: string) {
  let pattern = patterns.get(glob)
  if (!pattern) {
    const source = glob
      .split('.')
      .map((part) => (part === '**' ? '(\\.[^.]+)*' : `\\.${part === '*' ? '[^.]+' : part}`))
      .join('')
    pattern = new RegExp(`^${source}$`)
    patterns.set(glob, pattern)
  }
  return pattern
}

export const matchesGlob = (name: string, glob: string) => toPattern(glob).test(`.${name}`)

/** Whether the current state lies within one of the globs; cheap enough for every redraw. */
export const isWithin = (...globs: string[]) => globs.some((glob) => matchesGlob(Route.name, glob))
