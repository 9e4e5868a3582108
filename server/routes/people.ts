import { compareTexts } from '../../src/core/compareTexts'
import { hasRole, matchesWords, searchedIn } from '../records/people'
import { defineRoutes, isTrue, queryNumbers } from '../requests'

const longestAnswer = 30

/** The search of all fields in which a colleague is chosen. */
export default defineRoutes(({ api, people }) => {
  api.get<{ Querystring: Record<string, string> }>('/users/autocomplete', (request) => {
    if (hasRole(request.user, 'ROLE_HIDE_LIST_USERS')) return []
    const { criteria = '', onlyEnabledUsers, workspaceId } = request.query
    const excluded = queryNumbers(request, 'excludedUserIds')
    const mayRead = (id: number) => people.readsWorkspace(people.all.get(id)!, Number(workspaceId))
    return people.all
      .filter(({ id, enabled }) => !excluded.includes(id) && (enabled || !isTrue(onlyEnabledUsers ?? true)))
      .filter((person) => matchesWords(criteria, person.full_name, searchedIn(person.email, criteria)))
      .filter(({ id }) => !Number(workspaceId) || mayRead(id))
      .sort((one, other) => compareTexts(one.full_name, other.full_name))
      .slice(0, longestAnswer)
      .map((person) => ({
        ...people.ref(person),
        name: person.full_name,
        image: `/api/download/user/avatar/${person.image_profile_name}`,
      }))
  })
})
