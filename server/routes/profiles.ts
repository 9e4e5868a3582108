/*
 * Lets people read profiles and fill in their own, and lets administrators define the fields that
 * profiles consist of. Answers are saved under field ids, while the definitions go through `read`,
 * which turns the client's form into a stored field for both creating and updating.
 */
import { toListedState } from '../../src/services/comparedState'
import { Fields, Figure, Id, List, OneOf, Scalar, type Sent, Text } from '../bodies'
import { hasRole } from '../records/people'
import type { ProfileField } from '../records/profiles'
import { checkSeen, defineRoutes, found, needs, only, refuse, takes } from '../requests'

const form = {
  setting: Fields({
    field_name: Text,
    /** The client sends the whole entry of the field's type. */
    type: Fields({ value: OneOf('text', 'long_text', 'select', 'numeric') }),
    values: List(Text),
    order: Figure,
  }),
}

/** People's profiles. */
export default defineRoutes(({ api, people, profiles, settings }) => {
  api.get<{ Querystring: { id?: string } }>('/user', ({ user, query }) => {
    // Without an id this is NaN, which equals no person's id, so the request goes on to the lookup
    // below.
    const id = Number(query.id)
    // Comes before the role check, so people who may not see others still get their own record.
    if (id === user.id) return people.information(user)
    if (hasRole(user, 'ROLE_HIDE_LIST_USERS')) refuse(403)
    return profiles.card(found(people.all.get(id)))
  })

  api.get('/profile/contents', ({ user }) => profiles.contentsOf(user))
  const answers = List(Fields({ id: Id('know profileField'), value: Scalar }))
  api.put('/profile/contents', takes({ profile_contents: answers }), ({ user, body }) => {
    if (settings.isProfileClosed(user)) refuse(403)
    profiles.save(user, body.profile_contents ?? refuse(400))
  })

  const admins = only('ROLE_ADMIN')
  const administering = needs({ id: 'administer profileField' })
  function read({ setting }: Sent<typeof form>) {
    // An empty name counts as missing too.
    if (!setting?.field_name || !setting.type?.value) refuse(400)
    return { ...setting, type: setting.type.value } as Omit<ProfileField, 'id'>
  }
  api.get('/profile/settings', admins, () => profiles.fields.all())
  api.post('/profile/setting', takes(form, admins), ({ body }) => profiles.fields.insert(read(body)))
  api.put('/profiles/:id(\\d+)/setting', takes(form, administering), ({ named, body }) =>
    profiles.fields.update(named.profileField.id, read(body)),
  )
  api.delete('/profile/setting/:id(\\d+)', administering, ({ named, query }) => {
    // Has to come before the removal, so that a refusal here leaves the field in place.
    checkSeen(query, toListedState(named.profileField))
    profiles.fields.remove(named.profileField.id)
  })
})
