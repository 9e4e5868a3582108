import { ask } from '@/core/alert/questions'
import { go, Route } from '@/core/router/router'
import { User } from '@/core/user/user'
import { askForScope } from './scope'

const engines = {
  HAS_MEILI_SEARCH: async () => (await import('./meiliSearch')).MeiliSearch,
  HAS_NEW_SEARCH: async () => (await import('./altSearch')).AltSearch,
}
type Engine = keyof typeof engines

/**
 * Searches by words and criteria. On the page of a tag, only within that tag; on that of a workspace, the person is
 * asked.
 */
async function searchByCriteria(q: string) {
  const { tag } = Route.params
  const { workspace } = await askForScope(['workspace'])
  return go('auth.search.posts', { q, ...(tag && { tag }), ...(workspace && { workspace }) })
}

/** Uses the search engine that the platform has switched on. If there are several, the preferred one. */
export async function startSearch(query: string, preferred: Engine) {
  const others = (Object.keys(engines) as Engine[]).filter((name) => name !== preferred)
  const engine = [preferred, ...others].find((name) => User.hasRole(name))
  const search = async () => (engine ? (await engines[engine]()).search(query) : searchByCriteria(query))
  return ask(search()) // asks where; whoever closes that question searches nothing
}
