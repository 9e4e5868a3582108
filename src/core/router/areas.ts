import type { StateDeclaration } from '@uirouter/core'
import { PartUnavailable } from '@/core/parts'
import { match, redirect, Route, router } from './router'

/** Creates a state that stands for all states of an area until somebody needs them. Its name ends in ".**". */
export const createStandIn = (register: () => Promise<void>) => ({
  params: { address: null },
  data: { register },
  component: async () => {
    throw new PartUnavailable('An area of the client could not be loaded')
  },
})

const findStandIn = (name: string) => {
  const state = router.stateRegistry.get(name) as StateDeclaration | null
  return state?.name?.endsWith('.**') ? state : null
}

const arrivals = new Map<string, Promise<void>>()

async function replace({ name, data }: StateDeclaration) {
  try {
    await data.register()
    if (router.stateRegistry.get(name!)) router.stateRegistry.deregister(name!)
    Route.areas++
  } finally {
    arrivals.delete(name!)
  }
}

/** Whether the state's area still has to be loaded. */
export const isAwaited = (state: string) => findStandIn(state) !== null

/** Loads the area of a state and registers all of its states. */
export async function loadArea(state: string) {
  const standIn = findStandIn(state)
  if (!standIn) return
  const name = standIn.name!
  if (!arrivals.has(name)) arrivals.set(name, replace(standIn))
  await arrivals.get(name)
}

router.transitionService.onBefore({ to: (state) => Boolean(state && findStandIn(state.name!)) }, async (transition) => {
  const target = transition.targetState()
  try {
    await loadArea(transition.to().name!)
  } catch {
    return // the router view shows the failure
  }
  const wanted = String(target.identifier())
  const found = wanted.endsWith('.**')
    ? match(transition.params().address ?? router.urlService.parts())
    : router.stateRegistry.get(wanted) && { state: wanted, params: target.params() }
  if (!found) throw new Error('No screen has this address')
  return redirect(found.state, found.params)
})
