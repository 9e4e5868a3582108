/*
 * Checks which rights the reader, who has id 1, gets over a comment, and how many older comments
 * stay hidden after each press. User, route and roles are shared state that getCommentRights
 * reads. The hook resets only the first two, so each test of rights replaces the roles itself
 * before it asks.
 */
import { beforeEach, expect, test } from 'vitest'
import { RoleStore } from '@/core/roles'
import { Route } from '@/core/router/router'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { getPage } from './pages'
import { getCommentRights } from './permissions'
import type { Comment, Commented } from './records'

beforeEach(() => {
  User.user = { id: 1 } as UserRecord
  Route.name = 'auth.posts.feed'
})

const post = { workspace: { id: 4, owner: { id: 9 } } }
const ownPlace = { workspace: { id: 4, owner: { id: 1 } } }
const closed = { ...post, post_status: { final: true } }
const internal = ['ROLE_INTERNAL']

// The expected names follow the order of the keys that getCommentRights returns, because they are
// compared as one string.
test.each([
  ['a colleague', 2, post, internal, ''],
  ['a colleague who runs the workspace', 2, post, [...internal, '4_ADMIN'], 'canPin'],
  ['a colleague where everybody may report', 2, post, [...internal, 'HAS_REPORT_FOR_ALL_USERS'], 'canReport'],
  ['somebody from outside', 2, post, [], 'hasMenu canReport'],
  ['the author', 1, post, internal, 'hasMenu canEdit canDelete'],
  ['the author after the final status', 1, closed, internal, 'hasMenu'],
  ["the workspace's owner", 2, ownPlace, internal, 'hasMenu canPin canDelete'],
  ['an administrator', 2, post, [...internal, 'ROLE_ADMIN'], 'hasMenu canPin canDelete'],
  ["a campaign's owner from outside", 2, { type: 'survey', owner: { id: 1 } }, [], 'hasMenu canReport canDelete'],
  ['somebody at a slot', 1, { type: 'slot' }, [], 'canEdit canDelete'],
  ['somebody where nobody owns anything', 2, { workspace: { id: 4 } }, internal, ''],
])('%s', (_who, authorId, object, roles, expected) => {
  RoleStore.replace(roles)
  const rights = getCommentRights({ user: { id: authorId } } as Comment, object as unknown as Commented)
  const given = Object.entries(rights).flatMap(([name, isGiven]) => (isGiven ? name : []))
  expect(given.join(' ')).toBe(expected)
})

test('nothing is pinned in the blog, and who has signed out owns nothing', () => {
  // An administrator could pin elsewhere, so here the route alone denies it.
  RoleStore.replace(['ROLE_ADMIN'])
  Route.name = 'auth.blog.article'
  expect(getCommentRights({ user: { id: 1 } } as Comment, { id: 5, type: 'article' }).canPin).toBe(false)
  RoleStore.replace([])
  User.user = null
  expect(getCommentRights({ user: { id: 1 } } as Comment, { id: 5 })).toMatchObject({ canPin: false, canDelete: false })
})

test.each([
  [3, [0]],
  [5, [2, 0]],
  [9, [6, 0]],
  [10, [7, 4, 1, 0]],
])('of %i comments, each press leaves %j hidden', (count, expected) => {
  const hidden = []
  // Bounded by the expected length, since `next` goes back to 1 once nothing is hidden. With 9
  // comments, page 1 hides 6 and leads straight to page 3; with 10, pages open one by one and hide
  // 7, 4, 1 and 0.
  for (let page = 1; hidden.length < expected.length; page = getPage(count, page).next)
    hidden.push(getPage(count, page).hidden)
  expect(hidden).toEqual(expected)
})
