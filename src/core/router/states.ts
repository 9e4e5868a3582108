import { ResolveContext } from '@uirouter/core'
import type { ParamDeclaration, ResolvableLiteral, StateDeclaration, TargetState, Transition } from '@uirouter/core'
import { firstScreen } from '@/core/firstScreen'
import { quietly } from '@/core/http'
import type { NavbarDescriptor } from '@/core/navbar/records'
import { loadPart, PartUnavailable } from '@/core/parts'
import { createStandIn } from './areas'
import { Route, router, type Params } from './router'
import type { ComponentLoader } from './views'

type Load<Result = unknown> = (params: Params, transition: Transition) => Result | Promise<Result>

export interface Resolve {
  load: Load
  isAwaited?: boolean
}

/** The screen opens when the value is there. */
export const awaited = (load: Load): Resolve => ({ load, isAwaited: true })
/** The screen opens at once and gets the promise. */
export const pending = (load: Load): Resolve => ({ load })
/** The same, for what the first screen after a start can be drawn without. */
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
  /** Its component stays while one moves within the state, and gets anew what the state loads. */
  isFrame?: boolean
  /** For an address that leads on to another state, always or for some parameters. */
  redirectTo?: (transition: Transition) => TargetState | undefined
  params?: Record<string, ParamDeclaration | unknown>
  resolve?: Record<string, Resolve>
  /** Lets in who holds one of the roles and meets the condition; everybody else goes to the other state. */
  only?: { roles: string[]; isMet?: () => boolean; otherwise: string }
  navbar?: NavbarDescriptor
  /** What the state's screen needs to know about it. */
  data?: Record<string, unknown>
  /** Loads the real states of a part that is not on the first page; the name ends in ".**". */
  lazyStates?: () => Promise<{ states: State[] }>
}

function toDeclaration({ resolve = {}, lazyStates, only, navbar, data, ...rest }: State): StateDeclaration {
  const resolvables = Object.entries(resolve).map(([token, { load, isAwaited }]): ResolvableLiteral => ({
    token,
    deps: ['$transition$'],
    // A screen shows what could not be loaded. One that waits for it doesn't open, so the request layer says why.
    resolveFn: async (transition: Transition) => {
      const value = (async () => load(transition.params('to'), transition))()
      try {
        return await (isAwaited ? value : quietly(value))
      } catch (failure) {
        // A screen that lacks its code is drawn all the same: it says so.
        if (isAwaited && failure instanceof PartUnavailable) return failure
        throw failure
      }
    },
    policy: { async: isAwaited ? 'WAIT' : 'NOWAIT' },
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
    if (declaration?.component) loadPart(declaration.component).catch(() => {}) // tried again, and told, on the way there
  }
}

// Once nothing leads elsewhere, all that the target needs is asked for together: its code, and what it and the states
// around it load. Whoever waits for it tells a failure.
router.transitionService.onStart(
  {},
  (transition) => {
    preloadScreens(transition.to().name!)
    new ResolveContext(transition.treeChanges('to')).resolvePath('LAZY', transition).catch(() => {})
  },
  { priority: -1 },
)

/** A state whose area is still to come counts. */
export const hasState = (name: string) => (void Route.areas, Boolean(router.stateRegistry.get(name)))
