import { compareTexts } from '../../src/core/compareTexts'
import { type Person, hasRole, matchesWords, searchedIn } from '../records/people'
import type { Workspace } from '../records/workspaces'
import { defineRoutes, isTrue, queryNumbers } from '../requests'

const longestAnswer = 30

/** The search of all fields in which a colleague is chosen. */
export default defineRoutes(({ api, people, workspaces }) => {
  /** Who reads along in a secret workspace is for its own people to know, in a hidden one for those who read there too. */
  const isClosedTo = (workspace: Workspace, person: Person) => {
    if (workspaces.mayEnrol(workspace, person)) return false
    if (workspace.hidden) return !people.readsWorkspace(person, workspace.id)
    return Boolean(workspace.is_secret) && !workspaces.mayOpen(workspace, person)
  }

  api.get<{ Querystring: Record<string, string> }>('/users/autocomplete', (request) => {
    if (hasRole(request.user, 'ROLE_HIDE_LIST_USERS')) return []
    const { criteria = '', onlyEnabledUsers, workspaceId } = request.query
    const workspace = workspaces.all.get(Number(workspaceId))
    if (workspace && isClosedTo(workspace, request.user)) return []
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
