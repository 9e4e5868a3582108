/*
 * Lists badges and categories, lets administrators edit them, gives badges to people, and shows
 * ranks and activities. Badges, earnings and points live in `badges`, while activities that people
 * have handed in come from `CampaignActivities`. The activity routes bring both sources together:
 * earnings are turned into records by `toActivity`, handed-in ones by `handedIn`.
 */
import { Colour, Each, Fields, Figure, Flag, Known, List, LongText, Named, OneOf, Text } from '../bodies'
import { CampaignActivities } from '../records/campaignActivities'
import type { Earning, StoredBadge } from '../records/badges'
import { type Person, hasRole } from '../records/people'
import { defineRoutes, found, needs, only, pageOf, paging, refuse, takes } from '../requests'

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')
const activitiesOnPage = 20

const form = {
  id: Known('administer badge'),
  category: Known('know badgeCategory'),
  ...Each(Text, 'name', 'icon', 'condition', 'progress'),
  description: LongText,
  color: Colour,
  shape: OneOf('octagram', 'hexagon'),
  target: OneOf(0, 1, 2),
  ...Each(Figure, 'position', 'points'),
  ...Each(Flag, 'unlockable', 'enabled'),
  routes_name: List(Text),
}
const categoryForm = Fields({ id: Known('administer badgeCategory'), name: Text, position: Figure })

/** Badges and points. */
export default defineRoutes((server) => {
  const { api, badges, people, notices } = server
  const handedIn = new CampaignActivities(server)
  const someone = (id: unknown) => found(people.all.get(Number(id)))

  // A missing, zero or non-numeric `userId` means the person who asks.
  api.get<{ Querystring: { userId?: string } }>('/achievements/list', ({ user, query }) =>
    badges.listFor(Number(query.userId) ? someone(query.userId) : user),
  )
  api.get('/random/achievement/locked', ({ user }) => {
    const locked = badges.listFor(user).filter(({ unlocked, unlockable }) => !unlocked && unlockable)
    // With nothing locked the index is 0 of an empty list, which gives undefined, so the answer is
    // an empty object.
    return locked[Math.floor(Math.random() * locked.length)] ?? {}
  })
  api.get('/achievement/categories', ({ user }) =>
    badges.categories
      .all()
      .sort((one, other) => one.position - other.position)
      .map((category) => ({
        ...category,
        achievements: badges.all
          .filter(({ categoryId }) => categoryId === category.id)
          .map((one) => badges.toWire(one, user)),
      })),
  )
  api.post('/achievements', takes(form, editors), ({ body: { category, id, ...sent }, user }) => {
    // Only a new badge needs a name and a category. A change may leave them out, and `categoryId`
    // is then not among the changes, so that the stored one stays.
    if (!id && (!sent.name?.trim() || !category)) refuse(400)
    const changes = { ...sent, ...(category && { categoryId: category }) } as StoredBadge
    return badges.toWire(found(id ? badges.all.update(id, changes) : badges.all.insert(changes)), user)
  })
  api.post('/achievements/categories', takes({ category: categoryForm }, editors), ({ body: { category } }) => {
    const { id, name, position } = category ?? refuse(400)
    if (!name?.trim()) refuse(400)
    // A missing position counts as the number of categories: with 5 stored it is 5. An explicit
    // null becomes 0.
    const changes = { name, position: position === undefined ? badges.categories.size : (position ?? 0) }
    return id ? found(badges.categories.update(id, changes)) : badges.categories.insert(changes)
  })
  // The addresses to which a badge can be linked. This server doesn't evaluate them.
  api.get('/all/routes', editors, () => ({
    post: ['post_comment', 'post_post', 'post_like', 'post_reaction', 'post_campaign_share', 'post_survey_answer'],
  }))
  api.get('/suggested/ambassadors', editors, () =>
    badges.ranking(8, 'ALL').map(({ user, points }) => {
      // Each unlocked badge weighs as much as 10 points: 120 points and 3 badges give a score of
      // 150.
      const earned = badges.listFor(found(people.all.get(user.id))).filter(({ unlocked }) => unlocked).length
      const details = [
        { criterion: 'total_points', value: points ?? 0 },
        { criterion: 'total_achievements', value: earned },
      ]
      return { user, score: (points ?? 0) + 10 * earned, details }
    }),
  )
  const assigning = takes({ achievement_id: Named('administer badge'), user_id: Named('know person') })
  api.post('/assigns/achievements', assigning, ({ named: { badge, person } }) => {
    // Has to be read before `give`, after which the badge would be found in any case. Giving a
    // badge again therefore sends no second notice.
    const isNew = !badges.find(badge, person)
    badges.give(badge, person)
    if (!isNew) return
    const { name, description, icon, shape, color } = badge
    notices.give([person.id], 'new_achievements', {
      type: 'new_achievement',
      title: name,
      subtitle: 'Vous avez débloqué un badge',
      name,
      description,
      icon,
      shape,
      color,
    })
  })

  api.get<{ Querystring: { filter?: string } }>('/global/rank', ({ query }) => badges.ranking(100, query.filter))
  api.get('/my/position', ({ user }) => badges.positionOf(user))
  api.get('/position/user/:id(\\d+)', needs({ id: 'know person' }), ({ named }) => badges.positionOf(named.person))

  // Takes name, look and points from the badge as it is now, so an edited badge also changes in
  // older activities.
  const toActivity = ({ id, badgeId, created_at }: Earning) => {
    const { name, description, color, icon, shape, points } = found(badges.all.get(badgeId))
    return { id, type: 'achievement', created_at, name, description, color, icon, shape, points }
  }
  // People can always follow themselves. The role only closes the activities of others.
  const mayFollow = (reader: Person, id: number) => reader.id === id || !hasRole(reader, 'ROLE_HIDE_LIST_USERS')
  api.get<{ Querystring: { page?: string; user?: string } }>('/campaign/all/activities/with/trophies', (request) => {
    const id = Number(request.query.user) || request.user.id
    if (!mayFollow(request.user, id)) refuse(403)
    // `record` is a function so that sorting and paging need nothing but the date. The records are
    // built below for the 20 entries of the page, not for the whole history.
    const earned = badges.earnings
      .filter(({ personId }) => personId === id)
      .map((earning) => ({ created_at: earning.created_at, record: () => toActivity(earning) }))
    const all = [...earned, ...handedIn.timeline(someone(id), request.user)]
    // Newest first. The dates are compared as text, so both sources must write them in the same
    // form.
    all.sort((one, other) => other.created_at.localeCompare(one.created_at))
    const activities = pageOf<(typeof all)[number]>(all, request.query.page, null, activitiesOnPage)
    return { activities: activities.map(({ record }) => record()), paging: paging(all.length, activitiesOnPage) }
  })
  api.get('/campaign/activity/:id(\\d+)', needs({ id: 'read activity' }), ({ user, named: { activity } }) => {
    // An activity is either an earned badge, recognizable by `badgeId`, or something handed in.
    if ('badgeId' in activity) return toActivity(activity)
    // Somebody who can't manage the activity gets the answer of `own`, and no reading is noted.
    // For managers the reading is noted before the record is built.
    if (!handedIn.mayManage(activity, user)) return handedIn.own(activity, user)
    handedIn.noteRead(activity, user)
    return handedIn.record(activity, user)
  })
})
