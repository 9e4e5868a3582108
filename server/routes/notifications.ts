/*
 * Serves a person's own notifications in pages, marks them as read, and lets managers send one by
 * hand. Reading and marking go through `notices` for the person who asks. Sending settles the kind
 * of target first, refuses an empty choice, resolves the audience with `audienceOf`, checks the
 * sender's reach over it, and only then hands ids and content to `notices.give`.
 */
import { Fields, Figure, Flag, Id, List, LongText, OneOf, Scalar, Text } from '../bodies'
import { audienceOf } from '../records/audience'
import { type Person, hasRole } from '../records/people'
import { defineRoutes, only, pageOf, refuse, takes } from '../requests'

interface ListQuery {
  page?: string
  limit?: string
}

const notification = Fields({
  title: Text,
  message: LongText,
  only_uncompleted_profile: Flag,
  redirection: Fields({ value: Text }),
  custom_route: Text,
  missionId: Id('read mission'),
  /** Ids. For reminders of a mission, names. */
  levels: List(Scalar),
  workspaces: List(Id('know workspace')),
  organizationalUnitsIds: List(Id('know unit')),
  /** Nobody writes to everybody by mistake: that takes a "0". */
  notificationTarget: OneOf('0', '3', '4', '5'),
})

/**
 * The mission roles pass this door too, but their audience is checked person by person before
 * anything is sent.
 */
const senders = ['ROLE_ADMIN', 'ROLE_SUPER_ADMIN', 'ROLE_MISSION', 'ROLE_SUPER_MISSION']

/** The notifications of a person, and notifications that managers send by hand. */
export default defineRoutes(({ api, people, notices, missions }) => {
  api.get<{ Querystring: ListQuery }>('/notifications/by/user', ({ user, query }) =>
    pageOf(notices.for(user), query.page, query.limit, 40),
  )
  api.get<{ Querystring: ListQuery; Params: { key: string } }>('/notifications/by/user/:key', (request) => {
    const { user, query, params } = request
    return pageOf(notices.for(user, params.key), query.page, query.limit, 40)
  })
  api.get<{ Querystring: ListQuery }>('/notifications/stacked/by/user', ({ user, query }) =>
    notices.stackedFor(user, query.page, query.limit),
  )

  api.put('/notification', takes({ id: Figure, key: Text }), ({ user, body: { id, key } }) => {
    // With a key, the notices of that group are marked along with the one whose id is sent.
    // Without one the group stays empty and the id alone decides. `includes` compares by identity,
    // so `markRead` must pass the same objects that `for` returns.
    const group = key ? notices.for(user, key) : []
    notices.markRead(user.id, (notice) => notice.id === id || group.includes(notice))
  })
  api.put('/notifications', ({ user }) => notices.markRead(user.id))

  api.post('/users/send/notifications', takes({ notification }, only(...senders)), ({ body, user }) => {
    const sent = body.notification ?? {}
    if (!sent.title?.trim() || !sent.message?.trim()) refuse(400)
    // An empty list of levels is truthy, so `levels: []` without a target gives "4" and is then
    // refused for having no recipients.
    const target = sent.notificationTarget ?? (sent.levels ? '4' : '3')
    const lists = { 3: sent.workspaces, 4: sent.levels, 5: sent.organizationalUnitsIds }
    // Number keys of an object are strings at run time, so "4" finds the levels. "0" finds
    // nothing, which is why the next check leaves it out.
    const chosen = lists[target as unknown as keyof typeof lists]
    if (target !== '0' && !chosen?.length) refuse(400, { error: 'UI_CHOOSE_RECIPIENTS' })
    // Ids pass as they are. A name becomes the ids of all levels that bear it, so one name can
    // give several ids, and an unknown name gives none.
    const levels = (sent.levels ?? []).flatMap((level) =>
      typeof level === 'number' ? level : missions.levels.flatMap(({ id, name }) => (name === level ? id : [])),
    )
    const audience = audienceOf(people, {
      target,
      workspaces_target: sent.workspaces ?? [],
      levels_target: levels,
      user_organizational_units_target: sent.organizationalUnitsIds ?? [],
    })
    // Whoever runs the missions of some stores writes to these.
    const mayReach = (person: Person) => missions.reviews(user, missions.levelOf(person)?.id ?? 0)
    // One person out of reach refuses the whole sending. The check covers the audience before it
    // is narrowed to incomplete profiles.
    if (!hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN') && !audience.every(mayReach)) refuse(403)
    // With the flag, a missing job or a missing phone number is enough to stay in; whoever has
    // both drops out.
    const meant = audience.filter((person) => !sent.only_uncompleted_profile || !person.job || !person.phone_number)
    const route = sent.redirection?.value === 'custom_route' ? sent.custom_route : sent.redirection?.value
    notices.give(
      meant.map(({ id }) => id),
      'new_post_notification',
      {
        type: sent.missionId ? 'revival_realization' : 'information',
        title: sent.title,
        subtitle: sent.message,
        route,
        // All others lead to the feed, as notifications about suggestions do.
        ...(sent.missionId ? { campaignId: sent.missionId } : { post_suggest_id: -1 }),
      },
    )
  })
})
