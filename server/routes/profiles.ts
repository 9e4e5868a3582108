import type { ProfileContent } from '../../src/services/people/profile/records'
import { hasRole } from '../records/people'
import type { ProfileField } from '../records/profiles'
import { defineRoutes, found, needs, only, refuse } from '../requests'

/** People's profiles. */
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

  const admins = only('ROLE_ADMIN')
  interface Sent {
    setting?: Omit<ProfileField, 'type'> & { type?: { value: ProfileField['type'] } }
  }
  /** The client sends the whole entry of the field's type. */
  function read({ setting }: Sent) {
    if (!setting?.field_name || !setting.type?.value) return refuse(400)
    return { ...setting, type: setting.type.value }
  }
  api.get('/profile/settings', admins, () => profiles.fields.all())
  api.post<{ Body: Sent }>('/profile/setting', admins, ({ body }) => profiles.fields.insert(read(body)))
  api.put<{ Body: Sent; Params: { id: number } }>(
    '/profiles/:id(\\d+)/setting',
    needs({ id: 'administer profileField' }),
    ({ named, body }) => profiles.fields.update(named.profileField.id, read(body)),
  )
  api.delete('/profile/setting/:id(\\d+)', needs({ id: 'administer profileField' }), ({ named }) => {
    profiles.fields.remove(named.profileField.id)
  })
})
