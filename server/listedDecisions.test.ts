/*
 * Checks that a deletion goes through only while the record is still as the person saw it in a
 * list. For each row of `kinds` the test loads the list, changes the last record behind the
 * client's back, and sends the deletion with a checksum of the old state, which must be refused;
 * after loading again, the same deletion must succeed. A separate test does likewise for free
 * slots, where a number takes the place of the record. All of them share one server, so what one
 * test inserts or deletes is seen by those after it.
 */
import { afterAll, beforeAll, expect, test } from 'vitest'
import { list as listOf, shape, type Shape } from '../src/core/answerShapes'
import { toChecksum } from '../src/core/checksum'
import { toListedState } from '../src/services/comparedState'
import { blogCategoryShape } from '../src/services/knowledge/blog/records'
import { toHelpPageState } from '../src/services/knowledge/helpdesk/comparedState'
import { resourceArticleShape } from '../src/services/knowledge/resources/records'
import { toBinderState } from '../src/services/knowledge/resources/comparedState'
import * as organisation from '../src/services/people/organisation/records'
import { toHidingState, toLevelsState } from '../src/services/people/organisation/comparedState'
import { toExportState } from '../src/services/posts/exportState'
import { adminTagShape, tagShape } from '../src/services/posts/tags/records'
import { triggerShape } from '../src/services/posts/triggers/records'
import { toTriggerState } from '../src/services/posts/triggers/comparedState'
import { publicationTrackShape, slotScheduleShape } from '../src/services/slots/records'
import { toScheduleState } from '../src/services/slots/comparedState'
import { workspaceShape } from '../src/services/workspaces/records'
import { querySubscriptionRuleShape } from '../src/services/workspaces/workspaceQuerySubscription/records'
import { toFollowRuleState } from '../src/services/workspaces/workspaceQuerySubscription/comparedState'
import type { Entity } from './store'
import { startServer, type Visitor } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
// Started once for the whole file, so each row must find a record that earlier rows have left
// over.
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
})
afterAll(() => started.server.close())

// Records of every kind.
// eslint-disable-next-line @typescript-eslint/no-explicit-any
type Any = any
/**
 * One row of the table below. What is left out falls back to the defaults at the top of the test:
 * an empty shape, `toListedState` and the method DELETE.
 */
interface Kind {
  collection: string
  list: string
  /** How the client makes the answer true. */
  reads?: Shape<Any>
  /**
   * Picks what goes into the checksum. It has to yield the same state as the server computes for
   * its own record, or even an up-to-date deletion would be refused.
   */
  toState?: (record: Any) => unknown
  /** Its address with the id in place of "ID", and what else the request says. */
  remove: string
  method?: string
  /**
   * Needed where the address has no "ID" in it and the request body names the record instead.
   */
  toBody?: (id: number) => object
  /** What a colleague changes meanwhile. */
  changes: object
  /** Where the demo has none. */
  record?: object
}

const name = 'Autre'
const contents = { en: { name: 'Other', content: '', attachments: [] } }
/**
 * The `changes` of a row must alter something that its state contains, and to a value the listed
 * record doesn't have yet. Otherwise both checksums are equal and the first deletion, meant to be
 * refused, would go through. Two rows may use one collection, as with tags and help pages, when
 * two lists show it differently; each of them uses up a record.
 */
const kinds: Kind[] = [
  { collection: 'brands', list: '/brands', remove: '/brand/ID', changes: { name } },
  { collection: 'tips', list: '/tips', remove: '/tip/ID', changes: { description: name } },
  { collection: 'events', list: '/events', remove: '/event/ID', changes: { date: '2031-02-03 10:00:00' } },
  {
    collection: 'profile_fields',
    list: '/profile/settings',
    remove: '/profile/setting/ID',
    changes: { field_name: name },
  },
  {
    collection: 'organizational_units',
    list: '/organizational/units',
    reads: organisation.organizationalUnitShape,
    remove: '/organizational/unit/ID',
    changes: { name },
  },
  {
    collection: 'group_configs',
    list: '/group/configs/details',
    reads: organisation.groupConfigShape,
    remove: '/group/config/ID',
    changes: { description: name },
  },
  {
    collection: 'level_configs',
    list: '/levels/configs',
    reads: organisation.levelConfigShape,
    remove: '/levels/ID/configs',
    changes: { name },
  },
  {
    collection: 'level_rules',
    list: '/admin/levels/rights',
    reads: organisation.levelRightShape,
    remove: '/levels/ID/rights',
    changes: { name },
  },
  {
    collection: 'levels',
    list: '/admin/levels/stats',
    reads: organisation.levelStatsRowShape,
    // The state is made for a list of levels, as the request can name several, so the single level
    // is wrapped.
    toState: (level) => toLevelsState([level]),
    remove: '/levels/admin/delete',
    method: 'POST',
    toBody: (id) => ({ levels: [{ id }] }),
    changes: { name },
  },
  {
    collection: 'hide_rules',
    list: '/blacklist/rules',
    toState: toHidingState,
    remove: '/reset/role/hide/list/users',
    method: 'PUT',
    toBody: (ruleId) => ({ ruleId }),
    changes: { roles: ['ROLE_EXTERNAL'] },
    record: { role_to_apply: 'ROLE_HIDE_LIST_USERS', roles: ['ROLE_INTERNAL'], levels: [101] },
  },
  {
    collection: 'employee_imports',
    list: '/import/employee/configs',
    remove: '/import/employee/config/ID',
    changes: { name },
  },
  {
    collection: 'tags',
    list: '/admin/all/shared-tags',
    reads: adminTagShape,
    remove: '/tags/ID',
    changes: { isPostsStacked: true },
  },
  { collection: 'tags', list: '/user/tags', reads: tagShape, remove: '/tags/ID', changes: { name } },
  {
    collection: 'triggers',
    list: '/triggers',
    reads: triggerShape,
    toState: toTriggerState,
    remove: '/triggers/ID',
    changes: { workspaceIds: [5, 6] },
  },
  {
    collection: 'pdf_exports',
    list: '/exports/pdf',
    toState: toExportState,
    remove: '/exports/pdf/ID',
    changes: { workspaces_target: [5] },
  },
  {
    collection: 'helpdesk_articles',
    list: '/all/helpdesk/articles',
    toState: toHelpPageState,
    remove: '/helpdesk/article/ID',
    changes: { contents },
  },
  {
    collection: 'helpdesk_articles',
    list: '/all/helpdesk/homescreen/articles',
    toState: toHelpPageState,
    remove: '/helpdesk/article/ID',
    changes: { endsAt: '2031-02-03 10:00:00' },
  },
  {
    collection: 'blog_categories',
    list: '/blog/categories',
    reads: blogCategoryShape,
    remove: '/blog/categories/ID',
    changes: { name: { fr: name } },
  },
  {
    collection: 'resource_articles',
    list: '/all/shared/documents/articles',
    reads: resourceArticleShape,
    toState: toBinderState,
    remove: '/shared/documents/articles/ID',
    changes: { title: name },
  },
  {
    collection: 'tracks',
    list: '/admin/tracks',
    reads: publicationTrackShape,
    remove: '/tracks/ID',
    changes: { name },
  },
  {
    collection: 'slot_schedules',
    list: '/slot-config/1',
    reads: slotScheduleShape,
    toState: toScheduleState,
    remove: '/slot-config/1/ID',
    changes: { startMinute: 30 },
    record: {
      trackId: 1,
      startDay: 'monday',
      startHour: 9,
      startMinute: 0,
      endDay: 'friday',
      endHour: 9,
      endMinute: 0,
    },
  },
  {
    collection: 'follow_rules',
    list: '/workspaces/5/queries/subscription.json',
    reads: querySubscriptionRuleShape,
    toState: toFollowRuleState,
    remove: '/workspaces/ID/query/subscription.json',
    changes: { emails: ['manager@demo.test'] },
    record: { workspaceId: 5, query: [], statusIds: [1], emails: ['employee@demo.test'], push_type: '0' },
  },
  {
    collection: 'post_statuses',
    list: '/workspaces/5',
    reads: workspaceShape,
    remove: '/workspaces/ID/status',
    changes: { label: name },
  },
]

test.each(kinds)(
  '$list: a record is deleted as it is listed, and no longer once a colleague has changed it',
  async (kind) => {
    const { collection, list, reads = shape({}), toState = toListedState, remove, method = 'DELETE', toBody } = kind
    const records = started.server.store.collection<Entity>(collection)
    // Inserted before the first load, so that the list has at least this one record to offer.
    if (kind.record) records.insert(kind.record as Entity)
    // Gives the records as the client would read them. An answer that isn't an array is a single
    // workspace, whose statuses are the records in question.
    const load = async () => {
      const { body } = await admin.get(list)
      return Array.isArray(body) ? listOf(reads).read(body)! : reads.read(body).post_status
    }
    const send = (record: { id: number }) => {
      // The checksum comes from the record passed in, not from the store, so an old copy yields an
      // old checksum. "ID" is replaced by the id of the record even in addresses that begin with
      // `/workspaces/`; without "ID" the path stays as it is.
      const path = `/api${remove.replace('ID', `${record.id}`)}?seen=${toChecksum(toState(record))}`
      return admin.request(method, path, toBody?.(record.id))
    }
    // The last entry is taken, which spares the earlier ones for other rows.
    const [listed] = (await load()).slice(-1)
    // Written straight into the store, past the API, in place of a colleague's request. `listed`
    // was read from an answer and keeps the old values.
    records.update(listed.id, kind.changes)
    expect(await send(listed)).toMatchObject({ status: 409, body: { error: 'UI_CHANGED_MEANWHILE' } })
    // Finding the record again also shows that the refused request deleted nothing.
    const [now] = (await load()).filter(({ id }: Entity) => id === listed.id)
    expect((await send(now)).status).toBeLessThan(300)
    // A good status alone would not prove the deletion, so the store itself is asked.
    expect(records.get(listed.id)).toBeUndefined()
  },
)

test('the free slots of a period are deleted only if they are still as many as somebody has read', async () => {
  const { slots } = started.server
  const [track] = slots.tracks.all()
  // Has to come before the first count, which must find free slots.
  slots.provide()
  const path = `/api/slots/delete/${track.id}?start=0&end=4000000000`
  // With `dryRun` the same address only counts, so it can be asked again and again between the
  // real requests.
  const count = async () => (await admin.request('DELETE', `${path}&dryRun=true`)).body.total_slots
  // Here the checksum is made of the number alone, not of the slots.
  const send = (seen: number) => admin.request('DELETE', `${path}&seen=${toChecksum(seen)}`)
  const total = await count()
  // With 0 slots the final count of 0 would prove nothing.
  expect(total).toBeGreaterThan(0)
  // One fewer than there are stands for an outdated reading: with 8 slots it sends the checksum of
  // 7 and gets a 409.
  expect((await send(total - 1)).status).toBe(409)
  // The refusal must leave every slot in place, not delete part of them first.
  expect(await count()).toBe(total)
  expect((await send(total)).body).toEqual({ total_slots: total })
  expect(await count()).toBe(0)
})
