import { ask } from '@/core/alert/questions'
import { go, Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import { askForPlace } from './place'

const engines = {
  HAS_MEILI_SEARCH: async () => (await import('./meiliSearch')).MeiliSearch,
  HAS_NEW_SEARCH: async () => (await import('./altSearch')).AltSearch,
}
type Engine = keyof typeof engines

/** By words and criteria: within a workspace only if one wants so, and always within a tag. */
async function searchByCriteria(q: string) {
  const { tag } = Route.params
  const { workspace } = await askForPlace(['workspace'])
  return go('auth.search.posts', { q, ...(tag && { tag }), ...(workspace && { workspace }) })
}

/** Searches in the way that the platform has switched on; where there are two, in the preferred one. */
export async function startSearch(query: string, preferred: Engine) {
  const others = (Object.keys(engines) as Engine[]).filter((name) => name !== preferred)
  const engine = [preferred, ...others].find((name) => User.hasRole(name))
  const search = async () => (engine ? (await engines[engine]()).search(query) : searchByCriteria(query))
  return ask(search()) // asks where; whoever closes that question searches nothing
}
