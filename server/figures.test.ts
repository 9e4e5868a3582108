/*
 * Checks the figures the server gives on posts, likes, comments, people, sessions, readers and
 * points against numbers that can be counted by hand. `startSmallWorld` gives each test a server
 * of its own, whose clock stands at noon on 17 June 2026, with three people, a unit, two feeds and
 * a tag beside the demo data. A test writes dated records through its helpers or straight into the
 * server's collections, then reads the HTTP addresses and compares. The results hang on where a
 * date lies between the clock and the bounds of a period, so moving one record can change several
 * expected numbers.
 */
import { expect, test } from 'vitest'
import type {
  CategoryMetrics,
  LevelMetrics,
  MetricsData,
  TagMetrics,
  UsersRankingRow,
} from '../src/services/metrics/records'
import { blankComment } from './records/discussions'
import { storeAnswers } from './records/postAnswers'
import type { VisitDay } from './records/usage'
import type { Connection } from './session'
import { startServer } from './testing'

/**
 * Parsed as local time, since it names no zone. Noon puts a record of today, at 10:00 by default,
 * already in the past, and cuts yesterday in two for a period counted in hours.
 */
const noon = Date.parse('2026-06-17T12:00')
/**
 * The day is padded to two digits: `dayOf(1)` gives "2026-06-01 10:00:00". The month is fixed, so
 * only 1 to 30 make sense.
 */
const dayOf = (day: number, time = '10:00:00') => `2026-06-${`${day}`.padStart(2, '0')} ${time}`

/** A user group, a data feed and a tag in which only that happens of which a test knows. */
async function startSmallWorld() {
  // The server gets a function that reads this variable, not its value, so `wait` can move the
  // time of a server that is already running.
  let time = noon
  const { server, visitor } = await startServer({ clock: () => time })
  const { workspaces, people, organisation, posts, discussions } = server
  const admin = await visitor('admin@demo.test')
  // `id: undefined` keeps the id of the copied demo unit out of the new record. The id used from
  // here on is the one that `insert` returns.
  const { id } = organisation.units.insert({ ...organisation.units.all()[0], id: undefined, name: 'Essai' })
  const unit = {
    id,
    name: 'Essai',
    position: 0,
    staff_count: '3',
    entity: false,
    for_externals: false,
    targetable: true,
  }
  const feed = workspaces.all.insert({ ...workspaces.all.get(1)!, id: undefined, name: 'Essai' })
  const direct = workspaces.all.insert({ ...feed, id: undefined, name: 'Essai direct', subscription_less: true })
  // The `admin` in the callback is a property of the tag and hides the signed-in visitor of the
  // same name.
  const tag = posts.tags.insert({ ...posts.tags.find(({ admin }) => admin)!, id: undefined, name: 'Essai' })
  const [ana, luc, eva] = ['Ana', 'Luc', 'Eva'].map((first_name) =>
    people.add({
      first_name,
      last_name: 'Essai',
      email: `${first_name}@essai.test`,
      roles: ['ROLE_INTERNAL'],
      created_at: '2026-01-05 09:00:00',
      organizational_units: [unit],
    }),
  )
  // `posts.add` is told only the feed and the writer; the update sets the dates, the tag and
  // whatever else a test needs. `more` is spread last and so wins: `{ workspaceId: direct.id }`
  // moves the post out of `feed`.
  const write = (userId: number, created_at: string, more: object = {}) => {
    const post = posts.add({ workspaceId: feed.id, userId })
    return posts.all.update(post.id, { created_at, updated_at: created_at, tagIds: [tag.id], ...more })!
  }
  const like = (personId: number, subjectId: number, created_at?: string) =>
    discussions.likes.insert({ kind: 'post', subjectId, personId, created_at })
  const comment = (personId: number, subjectId: number, created_at: string, more: object = {}) =>
    discussions.comments.insert({
      ...blankComment,
      kind: 'post',
      subjectId,
      personId,
      content: 'Oui',
      created_at,
      updated_at: created_at,
      attachmentIds: [],
      reports: [],
      ...more,
    })
  const read = async <Body>(path: string) => (await admin.get(path)).body as Body
  // Moves nothing but the clock. Records keep their dates, so what was recent before the call may
  // fall out of a period after it.
  const wait = (days: number) => (time += days * 86_400_000)
  return { server, admin, visitor, unit, feed, direct, tag, ana, luc, eva, write, like, comment, read, wait }
}

test('each figure counts what it names, on every page and in every period', async () => {
  const { server, admin, unit, feed, tag, ana, luc, write, like, comment, read } = await startSmallWorld()
  const old = write(ana.id, dayOf(11, '09:00:00'))
  write(ana.id, dayOf(10, '23:59:00'))
  write(luc.id, dayOf(16, '11:00:00'))
  const late = write(luc.id, dayOf(16, '13:00:00'))
  // Three posts that no figure may count: a draft, a deleted one and one waiting for review. Being
  // dated today, they would raise the day, the week and the month if one slipped through.
  write(luc.id, dayOf(17), { drafted_at: dayOf(17) })
  write(luc.id, dayOf(17), { deleted_at: dayOf(17) })
  write(luc.id, dayOf(17), { waiting_for_review: true })
  like(luc.id, old.id, dayOf(11))
  like(luc.id, late.id, dayOf(17))
  comment(ana.id, late.id, dayOf(17))
  // An instruction given in a review stays out of the counts, yet it appears in the exported table
  // below.
  comment(luc.id, late.id, dayOf(17), { isReviewInstruction: true })
  server.people.close(luc)

  const ofUnit = async (query: string) => {
    const { activity, activation } = await read<Record<string, Record<string, number>>>(
      `/metrics?organizational_unit=${unit.id}&${query}`,
    )
    return [activity.total_posts, activity.total_likes, activity.total_comments, activation.total_users]
  }
  const ofFeed = async (query: string) => {
    const categories = await read<CategoryMetrics[]>(`/metrics/workspace?${query}`)
    // In each category `workspaces` is an object, hence `Object.values`. The whole name is
    // compared, so "Essai direct" isn't taken for "Essai".
    const own = categories
      .flatMap(({ workspaces }) => Object.values(workspaces))
      .find(({ name }) => name === feed.name)!
    return [own.numberPosts, own.numberLikes, own.numberComments]
  }
  const ofTag = async (query: string) => {
    const own = (await read<TagMetrics[]>(`/metrics/tags?${query}`)).find(({ id }) => id === tag.id)!
    return [own.numberPosts, own.numberLikes, own.numberComments]
  }
  // The last day reaches back 24 hours from noon: the post of the 16th at 13:00 counts, the one at
  // 11:00 doesn't. The week is made of whole days and starts on the 11th, so the post of the 10th
  // at 23:59 is out, though less than seven times 24 hours old, and 3 remain. The month has all 4.
  // The custom period includes its last day: the posts of the 10th and 11th make 2, with the like
  // of the 11th.
  for (const [query, posts, likes, comments] of [
    ['period=last_day', 1, 1, 1],
    ['period=last_week', 3, 2, 1],
    ['period=last_month', 4, 2, 1],
    ['period=custom&startDate=2026-06-10&endDate=2026-06-11', 2, 1, 0],
  ] as const) {
    const expected = [posts, likes, comments]
    // The query stands on both sides so that a failure shows which period went wrong.
    expect([query, await ofUnit(query), await ofFeed(query), await ofTag(query)]).toEqual([
      query,
      [...expected, 3], // Luc has left today: he was there
      expected,
      expected,
    ])
  }
  expect(await admin.getTable(`/posts/${late.id}/export/comments`)).toHaveLength(2) // below its titles
  const tiles = await read<{ posts: object[] }>(`/tile/workspace/${feed.id}/posts`)
  expect(tiles.posts).toContainEqual(expect.objectContaining({ id: late.id, commentsCount: 1 }))
  const tree = await read<object>('/full/tree')
  expect(tree).toMatchObject({
    [`cat_${feed.categoryId}`]: {
      workspaces: { [`workspace_${feed.id}`]: { workspace_data: { total_posts: 4, total_comments: 1 } } },
    },
  })
  await server.close()
})

test('people who have left stay in the figures of their time, and leave those of today', async () => {
  const { server, unit, ana, luc, eva, read, wait } = await startSmallWorld()
  const level = server.organisation.levels.insert({ name: 'Essai', index: 1, created_at: dayOf(1) })
  for (const { id, employee } of [ana, luc, eva])
    server.people.all.update(id, { employee: { ...employee, levels: [level] } })
  // The order matters: Luc leaves on the 17th, and only then does the clock go on to the 27th.
  server.people.close(luc)
  wait(10)
  server.people.all.update(eva.id, { created_at: dayOf(25) })
  const count = async (query: string) => {
    const { activation } = await read<{ activation: { total_users: number; total_activations: number } }>(
      `/metrics?organizational_unit=${unit.id}&${query}`,
    )
    const levels = await read<LevelMetrics[]>(`/level/metrics?levelIndex=1&${query}`)
    const ofLevel = levels.find(({ id }) => id === level.id)!
    // Unit and level hold the same three people, so both addresses have to agree on who was there.
    expect(ofLevel.total_employees).toBe(activation.total_users)
    return [activation.total_users, activation.total_activations, ofLevel.activation_rate]
  }
  // Seen from the 27th, the week runs from the 21st. Luc had left by then; Ana and Eva are both
  // activated, 2 of 2.
  expect(await count('period=last_week')).toEqual([2, 2, 100])
  // Luc counts, as he left within this period. Eva counts as a user too, but her `created_at` of
  // the 25th lies after its end, so she isn't activated in it: 2 of 3 gives 66.67.
  expect(await count('period=custom&startDate=2026-06-01&endDate=2026-06-20')).toEqual([3, 2, 66.67])
  await server.close()
})

test('the average session leaves out days of which nobody has measured the minutes', async () => {
  const { server, unit, ana, read } = await startSmallWorld()
  const days = server.store.collection<VisitDay>('visit_days')
  // Visit days are looked up by their date: the first ten signs of "2026-06-16 10:00:00". The `!`
  // relies on the demo having a record for that day.
  const yesterday = days.get(dayOf(16).slice(0, 10))!
  days.update(yesterday.id, { visits: [...yesterday.visits, [ana.id, 1, 0, 12]] })
  // Today gets a connection but no minutes, which is the case under test.
  server.store.collection<Connection>('connections').insert({ personId: ana.id, at: dayOf(17), is_mobile: false })
  const ofPeriod = async (period: string) => {
    const { exploitation } = await read<MetricsData>(`/metrics?organizational_unit=${unit.id}&period=${period}`)
    return exploitation.sockets_data
  }
  // This goes in after `period=` and so brings a second parameter along.
  const today = 'custom&startDate=2026-06-17'
  // The 12 measured yesterday is the whole average. If today's connection counted as 0 minutes, it
  // would pull that down.
  expect(await ofPeriod('last_week')).toMatchObject({ average_socket_duration: [12, 0] })
  expect(await ofPeriod(today)).toMatchObject({ brut_connections: { total_connections: 1 } })
  // With nothing measured in the period the property is absent, not 0.
  expect(await ofPeriod(today)).not.toHaveProperty('average_socket_duration')
  await server.close()
})

test('the ranking counts what others can read, in the chosen days, and gives the same rank for as many points', async () => {
  const { server, visitor, ana, luc, eva, write, like, comment, read } = await startSmallWorld()
  const first = write(ana.id, dayOf(1))
  write(ana.id, dayOf(15))
  for (const more of [{ drafted_at: dayOf(2) }, { deleted_at: dayOf(2) }, { waiting_for_review: true }])
    write(ana.id, dayOf(15), more)
  like(ana.id, first.id, dayOf(1))
  like(ana.id, first.id, dayOf(15))
  // A like without a date counts only as long as no start is asked for.
  like(ana.id, first.id)
  comment(ana.id, first.id, dayOf(15))
  comment(ana.id, first.id, dayOf(15), { waiting_for_review: true })
  const count = async (query: string) => {
    const { users } = await read<{ users: UsersRankingRow[] }>(`/stats/users/ranking?filterBy=Ana Essai${query}`)
    return [users[0].total_posts, users[0].total_likes, users[0].total_comments]
  }
  expect(await count('')).toEqual([2, 3, 1])
  // From the 10th on, the post and the like of the 1st drop out, and so does the undated like: 2
  // posts become 1 and 3 likes become 1. The comment of the 15th stays.
  expect(await count('&startDate=2026-06-10')).toEqual([1, 1, 1])

  // The sums have to put these three ahead of everybody in the demo, as only the first three rows
  // are compared. Two people share rank 1, so the next one gets 3, not 2.
  for (const [person, points] of [
    [ana, 500_000],
    [luc, 500_000],
    [eva, 400_000],
  ] as const)
    server.badges.credit(person, points)
  const employee = await visitor('employee@demo.test')
  const { body } = await employee.get('/global/rank')
  expect(body.slice(0, 3).map(({ rank }: { rank: number }) => rank)).toEqual([1, 1, 3])
  expect(server.badges.positionOf(luc)).toMatchObject({ main: { rank: 1 } })
  await server.close()
})

test('a day of the blog has the same readings in each period', async () => {
  const { server, ana, read } = await startSmallWorld()
  const [{ id: articleId }] = server.blog.articles.all()
  // This is 28 hours before the clock's noon. A period cut off at 24 hours would miss it, and
  // yesterday would differ between the day and the week.
  server.blog.readings.insert({ articleId, personId: ana.id, at: dayOf(16, '08:00:00') })
  const ofYesterday = async (period: string) => {
    const { total_read_by_user } = await read<{ total_read_by_user: { data: number[] } }>(
      `/blog/admin/stats?period=${period}`,
    )
    // The series ends with today, so yesterday is the last entry but one, however long the period
    // is.
    return total_read_by_user.data.at(-2)
  }
  const inWeek = await ofYesterday('last_week')
  // Keeps the comparison that follows from passing with two zeros.
  expect(inWeek).toBeGreaterThan(0)
  expect(await ofYesterday('last_day')).toBe(inWeek)
  await server.close()
})

test('a post to chosen people has only them as readers, from the day on which they read it', async () => {
  const { server, direct, ana, luc, eva, write, read } = await startSmallWorld()
  const author = server.people.byName('manager@demo.test')!
  const post = write(author.id, dayOf(16), { workspaceId: direct.id, targetIds: [ana.id, luc.id, eva.id] })
  for (const [day, person] of [
    [16, ana],
    [17, luc],
  ] as const)
    server.posts.read(post, person, { confirmed_at: dayOf(day), feedback_confirmed: true })
  // Two of the three chosen people have confirmed: 66.67 is rounded to 67 here, while the reach
  // below keeps two decimals. The author isn't among the readers.
  expect(await read(`/feedback/stats/${post.id}`)).toMatchObject({ confirmed: 2, workspaceReaders: 3, percent: 67 })
  const ofPeriod = async (period: string) => {
    const categories = await read<CategoryMetrics[]>(`/metrics/workspace?period=${period}`)
    return categories.flatMap(({ workspaces }) => Object.values(workspaces)).find(({ name }) => name === direct.name)
  }
  expect(await ofPeriod('last_week')).toMatchObject({ numberPosts: 1, strictReach: 66.67 })
  // By the end of the 16th only Ana had read it, 1 of 3. Luc's confirmation of the 17th is stored
  // but lies after the period.
  expect(await ofPeriod('custom&endDate=2026-06-16')).toMatchObject({ numberPosts: 1, strictReach: 33.33 })
  await server.close()
})

test('the export of all posts has the text of each, also where a data feed has a form of its own', async () => {
  const { server, admin, ana, write } = await startSmallWorld()
  const { workspaces } = server
  // Both `!` here rely on the demo: it needs a feed with a form, and a text input in that form.
  const formed = workspaces.all.find(({ formId }) => Boolean(formId))!
  const input = workspaces.form(formed.formId)!.workspace_form_inputs.find(({ type }) => type === 'text')!
  write(ana.id, dayOf(16), { content: '<p>En toutes lettres</p>' })
  write(ana.id, dayOf(16), {
    workspaceId: formed.id,
    answers: storeAnswers([{ id: 1, inputId: input.id, order: 0, text: 'Dans un champ' }]),
  })
  const rows = await admin.getTable('/all/posts/download.json?period=last_week')
  // Columns are taken by position: the third is the author, the fifth the text. Filtering by Ana
  // leaves out the demo's own posts.
  const texts = rows.filter(([, , author]) => author === 'Ana Essai').map((row) => row[4])
  // Sorting both sides makes the order of the rows irrelevant.
  expect(texts.sort()).toEqual(['En toutes lettres', `${input.label} : Dans un champ`].sort())
  await server.close()
})
