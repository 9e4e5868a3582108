import type { ProfileContent } from '../../src/services/people/profile/records'
import { hasRole } from '../records/people'
import { defineRoutes, found, refuse } from '../requests'

/** What people tell of themselves, and what others see of them. */
export default defineRoutes(({ api, people, profiles }) => {
  api.get<{ Querystring: { id?: string } }>('/user', ({ user, query }) => {
    const id = Number(query.id)
    if (id === user.id) return people.information(user)
    if (hasRole(user, 'ROLE_HIDE_LIST_USERS')) refuse(403)
    return profiles.card(found(people.all.get(id)))
  })

  api.get('/profile/contents', ({ user }) => profiles.contentsOf(user))
  api.put<{ Body: { profile_contents?: ProfileContent[] } }>('/profile/contents', ({ user, body }) => {
    if (!Array.isArray(body.profile_contents)) refuse(400)
    profiles.save(user, body.profile_contents)
  })
})
