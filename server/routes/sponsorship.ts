import { defineRoutes, found, refuse } from '../requests'

/** New people name the colleague who has brought them, once. */
export default defineRoutes(({ api, people }) => {
  api.post<{ Body: { email?: string } }>('/sponsorship', ({ user, body }) => {
    if (!user.allow_sponsorship) refuse(409)
    const sponsor = found(people.byName(body.email?.trim() ?? ''))
    if (sponsor.id === user.id) refuse(403)
    people.all.update(user.id, { allow_sponsorship: false, sponsorId: sponsor.id })
  })
})
