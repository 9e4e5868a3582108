import { Config } from '@/core/config/config'
import { matchesGlob, router, type Params } from '@/core/router/router'
import { onPersonChange } from '@/core/user/person'

const area = 'auth.dashboard.**'
let origin: { targetState: string; targetParams: Params } | null = null
onPersonChange(() => (origin = null))

// Known from the first step into the area on, however far one goes in it.
router.transitionService.onSuccess({ to: area }, (transition) => {
  const { name } = transition.from()
  if (name && !matchesGlob(name, area)) origin = { targetState: name, targetParams: { ...transition.params('from') } }
})

/** Where somebody was before they came to manage campaigns. */
export const getOrigin = () => origin ?? { targetState: Config.getHomeStateName(), targetParams: {} }
