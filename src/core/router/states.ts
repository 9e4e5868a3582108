/**
 * To add a screen, describe its state in the nearest `states.ts`. `pending(load)` hands the screen a promise,
 * `awaited(load)` a value, as a prop of the same name. `only` says who may enter, on top of what the states around it
 * ask.
 *
 * - `Page` (`components/shell/page`) frames it: title, way back, actions, tabs and width. A phone's top bar shows the
 *   first three; `useTopButton` adds a button there.
 * - What a state has asked for: `settled` and `settledOrFailed` (`./settled`).
 * - Add it to `tests/screens.ts`: it must stand still while it loads, fit a phone and a desktop, have one `h1` and no
 *   serious accessibility finding.
 */
import { ResolveContext } from '@uirouter/core'
import type { ParamDeclaration, ResolvableLiteral, StateDeclaration, TargetState, Transition } from '@uirouter/core'
import { firstScreen } from '@/core/firstScreen'
import { quietly } from '@/core/http'
import type { NavbarDescriptor } from '@/core/navbar/records'
import { loadPart, PartUnavailable } from '@/core/parts'
import { t } from '@/core/translations/translate'
import { createStandIn } from './areas'
import { Route, router, type Params } from './router'
import { Pending, type ComponentLoader } from './views'

type Load<Result = unknown> = (params: Params, transition: Transition) => Result | Promise<Result>

interface Resolve {
  load: Load
  isAwaited?: boolean
}

/** The screen opens only once the value is loaded. */
export const awaited = (load: Load): Resolve => ({ load, isAwaited: true })
/** What the address asks for, for the screen of a list, which stays while that changes. */
export const address = awaited((params) => params)
/** The screen opens at once and gets the promise. */
export const pending = (load: Load): Resolve => ({ load })
/** Like `pending`, but loaded after the first screen, which can be drawn without it. */
export const secondary = (load: Load) =>
  pending(async (params, transition) => {
    await firstScreen
    return load(params, transition)
  })

/** A state is data: its address, its screen, what it loads, who may see it, its entry in the navigation bar. */
export interface State {
  name: string
  url?: string
  abstract?: boolean
  component?: ComponentLoader
  /** Its component stays when the person moves within the state, and gets the newly loaded data. */
  isFrame?: boolean
  /** Its component stays while somebody chooses what it lists, and gets the newly loaded data. */
  isList?: boolean
  /** For an address that leads on to another state, always or for some parameters. */
  redirectTo?: (transition: Transition) => TargetState | undefined | Promise<TargetState | undefined>
  params?: Record<string, ParamDeclaration | unknown>
  resolve?: Record<string, Resolve>
  /** Lets in who holds one of the roles and meets the condition; everybody else goes to the other state. */
  only?: { roles: string[]; isMet?: () => boolean; otherwise: string }
  navbar?: NavbarDescriptor
  /**
   * What the state's screen needs to know about it. Menus show its `hint`, where the entry's name alone doesn't tell.
   * An area that loads later names its states in `hints`.
   */
  data?: Record<string, unknown>
  /** Loads the real states of a part that is not on the first page; the name ends in ".**". */
  lazyStates?: () => Promise<{ states: State[] }>
}

function toDeclaration({ resolve = {}, lazyStates, only, navbar, data, ...rest }: State): StateDeclaration {
  const resolvables = Object.entries(resolve).map(([token, { load, isAwaited }]): ResolvableLiteral => ({
    token,
    deps: ['$transition$'],
    // A screen that is open shows what could not be loaded. One that waits for its data doesn't open, so there the
    // request layer shows the failure.
    resolveFn: async (transition: Transition) => {
      const value = (async () => load(transition.params('to'), transition))()
      if (!isAwaited) return new Pending(quietly(value))
      try {
        return await value
      } catch (failure) {
        // The screen opens although its code is missing, and says so.
        if (failure instanceof PartUnavailable) return failure
        throw failure
      }
    },
  }))
  const standIn = lazyStates && createStandIn(async () => registerStates((await loadPart(lazyStates)).states))
  return {
    ...rest,
    ...standIn,
    resolve: resolvables,
    data: { ...data, ...standIn?.data, ...(only && { only }) },
    ...(navbar && { navbar }),
  } as StateDeclaration
}

export function registerStates(states: State[]) {
  for (const state of states) router.stateRegistry.register(toDeclaration(state))
}

/** Fetches the code of a state's screens, so that it is there when somebody goes there. */
export function preloadScreens(name: string) {
  for (let path = name; path; path = path.slice(0, Math.max(0, path.lastIndexOf('.')))) {
    const declaration = router.stateRegistry.get(path) as { component?: ComponentLoader } | null
    if (declaration?.component) loadPart(declaration.component).catch(() => {}) // the move itself tries again
  }
}

// Once all redirects are done, everything that the target needs is loaded at the same time: its code, and its data and
// that of the states around it. Failures are handled where the results are used.
router.transitionService.onStart(
  {},
  (transition) => {
    preloadScreens(transition.to().name!)
    new ResolveContext(transition.treeChanges('to')).resolvePath('LAZY', transition).catch(() => {})
  },
  { priority: -1 },
)

export function getHint(name: string) {
  const { hint, hints } = router.stateRegistry.get(name)?.data ?? {}
  const key = hint ?? hints?.[name]
  return key && t(key)
}

/** Also true for a state whose area isn't loaded yet. */
export const hasState = (name: string) => (void Route.areas, Boolean(router.stateRegistry.get(name)))
