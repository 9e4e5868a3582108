/*
 * Builds the demo data on a server whose clock stands still, describes what came out, and checks
 * that the description doesn't depend on the day it was made. Records are compared without dates
 * or random members, while the order of the feeds and the unread posts stands in for the dates.
 * The second test uses the current time and collects the shortcuts on the home pages that lead to
 * a feed their reader may not open.
 */
import { expect, it, vi } from 'vitest'
import { createServer } from '../app'
import { isTargeted } from '../../src/services/widgets/targeting'
import type { KeyValue, PickedItem } from '../../src/services/widgets/settings/records'
import { dateText } from '../dates'
import { Widgets } from '../records/widgets'

/** Members that depend on the season or are created at random, and are left out. */
const words = ['content', 'text', 'title', 'name', 'custom_name', 'hard_name', 'securedId', 'hash', 'visits']
/**
 * Only in these collections are the members above dropped. A title elsewhere, such as that of a
 * widget, still has to be the same in every run.
 */
const wordy = ['posts', 'comments', 'attachments', 'people', 'credentials', 'visit_days']

type Settings = Partial<Record<'organizationUnits' | 'excludedOrganizationUnits' | 'feed', PickedItem[]>> & {
  title?: string
  shortcuts?: KeyValue[][]
}
/**
 * Turns a list of key and value pairs into one object. When a key occurs twice, the last value
 * wins.
 */
const toRecord = (fields: KeyValue[]): Settings => Object.fromEntries(fields.map(({ key, value }) => [key, value]))

async function describeDemo(date: string) {
  const time = new Date(date).getTime()
  const server = await createServer({ clock: () => time })
  const { store, posts, discussions, people } = server
  const accounts = ['employee', 'manager', 'external'].map((name) => people.byName(`${name}@demo.test`)!)
  const now = dateText(new Date(time))
  const description = {
    // All records, without their dates.
    records: Object.fromEntries(
      store.copy().map(([name, records]) => {
        // The reviver runs at every depth, and a member for which it returns undefined is removed
        // from its parent.
        const lasting = JSON.parse(records, (key, value) =>
          wordy.includes(name) && words.includes(key) ? undefined : value,
        )
        // Both "2026-06-10" and "2026-06-10T14:00:00.000Z" become "date", also in the middle of a
        // text.
        return [name, JSON.stringify(lasting).replace(/\d{4}-\d\d-\d\d([T ]\d\d:\d\d(:\d\d(\.\d+)?)?Z?)?/g, 'date')]
      }),
    ),
    // The feeds show whether the dates keep their order.
    feeds: accounts.map((person) => posts.homeFeed(person).map(({ id }) => id)),
    unread: accounts.map((person) => posts.unreadPosts(person).map(({ id }) => id)),
    sinceLastVisit: accounts.map(
      (person) => posts.homeFeed(person, ({ updated_at }) => updated_at > posts.lastVisit(person)!).length,
    ),
    fromTheFuture: [
      posts.all.filter((post) => post.created_at > now && !posts.isScheduled(post)),
      discussions.comments.filter(({ created_at }) => created_at > now),
    ],
  }
  await server.close()
  return description
}

it('is the same whenever it is made', async () => {
  // Dates without a Z are read in this zone, so it must be set before the first one is parsed, or
  // the clock changes below would not be met.
  vi.stubEnv('TZ', 'Europe/Paris')
  const usual = await describeDemo('2026-06-10T14:00:00')
  // Checked once here. The other dates are compared with this result, so their lists must be empty
  // too.
  expect(usual.fromTheFuture).toEqual([[], []])
  for (const date of [
    '2025-12-25T08:00:00',
    '2026-01-01T00:30:00', // just after midnight, in another year
    '2026-03-29T03:10:00', // the day on which an hour is skipped
    '2026-10-25T01:30:00Z', // the day on which an hour occurs twice
    '2028-02-29T23:55:00',
    '2026-08-03T06:00:00', // a Monday
  ]) {
    expect(await describeDemo(date), date).toEqual(usual)
  }
})

it('offers nobody a shortcut to a data feed that is closed to them', async () => {
  const { people, workspaces, store, organisation, clock, close } = await createServer()
  const widgets = new Widgets(store, organisation, clock)
  // Gathers a line such as "employee: title" for each offending widget or shortcut, so that a
  // failure tells whose page to look at. Shortcuts are lists of pairs themselves and pass through
  // the same filters as their widget. One without a feed drops out, because its list is empty.
  const closed = ['employee', 'manager', 'admin', 'external'].flatMap((name) => {
    const person = people.byName(`${name}@demo.test`)!
    const groups = person.organizational_units.map(({ id }) => id)
    // The phone's home is for colleagues only.
    const pages = name === 'external' ? [1, 2] : [1, 2, 3]
    return pages
      .flatMap((page) => widgets.listFor(person, 'homepage', page))
      .map(({ fields }) => toRecord(fields))
      .flatMap((widget) => [widget, ...(widget.shortcuts ?? []).map(toRecord)])
      .filter(({ organizationUnits, excludedOrganizationUnits }) =>
        isTargeted(groups, organizationUnits, excludedOrganizationUnits),
      )
      .filter(({ feed = [] }) => feed.some(({ value }) => !workspaces.mayOpen(workspaces.all.get(+value)!, person)))
      .map(({ title }) => `${name}: ${title}`)
  })
  await close()
  expect(closed).toEqual([])
})
