import { Text } from '../bodies'
import { defineRoutes, found, refuse, takes } from '../requests'

/** New people can say once which colleague recommended the platform to them. */
export default defineRoutes(({ api, people, badges, settings }) => {
  api.post('/sponsorship', takes({ email: Text }), ({ user, body }) => {
    if (!user.allow_sponsorship) refuse(409)
    const sponsor = found(people.byName(body.email?.trim() ?? ''))
    if (sponsor.id === user.id) refuse(403)
    people.all.update(user.id, { allow_sponsorship: false, sponsorId: sponsor.id })
    badges.credit(sponsor, settings.json('SPONSORSHIP_POINTS', 0), { sponsoredId: user.id })
  })
})
