/*
 * Checks whose data decides when `User` is asked about rights: the store of roles, the signed-in
 * person's record or the assisted person's. The tests fill `RoleStore`, `User.user` and
 * `User.switchedUser` directly, then compare the answers.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import type { UserRecord } from './records'
import { User } from './user'

const rule = { id: 1, workspace_id: 4, is_readable: true, is_half_readable: false, is_writable: false, is_admin: false }
const createUser = (changes: Partial<UserRecord> = {}) => ({ id: 1, roles: [], ...changes }) as unknown as UserRecord

// A `switchedUser` left over from another test would make `userHasRole` ignore the roles in the
// record.
beforeEach(() => {
  setUpPlatform()
  RoleStore.replace([])
  User.user = createUser()
  User.switchedUser = null
})

test('one role, every role of a list, or any of a list', () => {
  User.user = createUser({ roles: ['ROLE_INTERNAL'] })
  RoleStore.replace(['HAS_BLOG'])
  expect([User.hasRole([]), User.hasAtLeastOneRole([])]).toEqual([true, false])
  // HAS_BLOG comes from the store and ROLE_INTERNAL from the record: one list may draw on both.
  expect([User.hasRole(['HAS_BLOG', 'ROLE_INTERNAL']), User.hasRole(['HAS_BLOG', 'HAS_QV'])]).toEqual([true, false])
  expect(User.hasAtLeastOneRole(['HAS_QV', 'HAS_BLOG'])).toBe(true)
})

// Internal people need HAS_QV and others HAS_QV_EXTERNAL; neither replaces the other. The ranking
// is expected to follow the campaigns unless a row has a third value.
test.each([
  [['HAS_QV', 'ROLE_INTERNAL'], true],
  [['HAS_QV'], false],
  [['HAS_QV_EXTERNAL'], true],
  [['HAS_QV_EXTERNAL', 'ROLE_INTERNAL'], false],
  [['HAS_QV_EXTERNAL', 'HAS_HIDE_REWARDS_COUNT'], true, false],
])('%j gives campaigns (%s) and a ranking', (roles, hasQV, hasRanking = hasQV) => {
  RoleStore.replace(roles)
  expect([User.hasQV(), User.hasRanking()]).toEqual([hasQV, hasRanking])
})

// A target of 0 means everybody, as a number or as text. `Number('')` is 0 too, so empty text has
// to be excluded separately.
test.each([
  [{}, false],
  [{ missions_manager_levels_ids: [3] }, true],
  [{ missions_manager_levels_ids: [] }, false],
  [{ campaign_restricted_targets: { ROLE_MISSION: 0 } }, true],
  [{ campaign_restricted_targets: { ROLE_MISSION: '0' } }, true],
  [{ campaign_restricted_targets: { ROLE_MISSION: '' } }, false],
  [{ campaign_restricted_targets: { ROLE_MISSION: 4 } }, false],
  [{ roles: ['ROLE_SUPER_MISSION'] }, true],
])('%j reviews missions: %s', (record, expected) => {
  User.user = createUser(record)
  expect(User.isReviewer()).toBe(expected)
})

test('during assistance, reading is asked of the assisted person and writing of the administrator', () => {
  // This rule is readable too, yet reading workspace 5 is refused below, because the
  // administrator's rules don't count for reading.
  User.user = createUser({ workspaces_rules: [{ ...rule, workspace_id: 5, is_writable: true }] })
  User.switchedUser = createUser({ id: 2, workspaces_rules: [rule] })
  expect([4, 5].map((id) => User.isAllowToRead(id))).toEqual([true, false])
  expect([4, 5].map((id) => User.isAllowToWrite(id))).toEqual([false, true])
  expect([User.isMe(2), User.isMe(1)]).toEqual([true, false])
  // All of this is the administrator's. Roles in their record don't count during assistance, and
  // the slots depend on the assisted person's flags.
  Object.assign(User.user, { roles: ['ROLE_SUPER_MISSION', 'ROLE_ADMIN'], isTrackAdmin: true })
  expect([User.isReviewer(), User.canSeeSlots(), User.isAdmin()]).toEqual([false, false, false])
})
