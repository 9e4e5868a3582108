/*
 * Checks where notifications lead: to a page through getTarget, to something above the page
 * through getDialog, or to another window through openSubject. The first table follows the rules
 * of targets.ts, with rows that carry several ids to pin down which rule wins. Roles and
 * registered states are shared between the tests, so what a case needs is set up in it or before
 * it.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { RoleStore } from '@/core/roles'
import { registerStates } from '@/core/router/states'
import type { Notification } from '@/services/notifications/records'
import { openSubject } from './openSubject'
import { getDialog, getTarget } from './targets'

// The roles that the administrator test puts into the store would otherwise still count in the
// tests after it.
beforeEach(() => RoleStore.replace([]))

// The order of the rules shows in rows that fit more than one: the first has channelId 9 as well
// as postId 4, and must lead to the post.
test.each<[Partial<Notification>, string, object]>([
  [{ postId: 4, categoryId: 1, workspaceId: 2, channelId: 9 }, 'posts.post', { category: 1, workspace: 2, post: 4 }],
  [{ channelId: 9 }, 'chat.channel', { id: 9 }],
  [{ type: 'surveyComment', campaignComment: true, campaignId: 3 }, 'campaigns.campaign', { type: 'survey', id: 3 }],
  [
    { type: 'recruitingSubmitComment', campaignComment: true, campaignId: 3 },
    'campaigns.campaign',
    { type: 'recruiting', id: 3 },
  ],
  [{ activity: { id: 5 }, submitId: 6 }, 'dashboard.activities.home.view', { activity: 6 }],
  [{ activity: { id: 5 }, submitId: 6, user: {} }, 'ranking.activity', { id: 6 }],
  [{ post_suggest_id: 1 }, 'posts.feed', {}],
  [{ sharedDocumentCategoryId: 7 }, 'sharedDocuments.categories', { categoryId: 7 }],
  [
    { sharedDocumentCategoryId: 7, sharedDocumentArticleId: 8 },
    'sharedDocuments.categories.article',
    { categoryId: 7, articleId: 8 },
  ],
  [{ commentReviewId: 2 }, 'posts.review', { tab: 'comments' }],
  [
    { type: 'slot_taken', slotId: 1, week: 3, trackId: 2, year: 2031 },
    'slots.slot',
    { slot: 1, week: 3, track: 2, year: 2031 },
  ],
  [{ type: 'slot_deleted', week: 3, trackId: 2, year: 2031 }, 'slots', { week: 3, track: 2, year: 2031 }],
  [{ postReviewId: 2 }, 'posts.review', {}],
  [{ blogArticleId: 2, slug: 'a-b' }, 'blog.article', { slug: 'a-b', article: 2 }],
  [{ blogArticleId: 2 }, 'blog.article', { slug: '-', article: 2 }], // any address does
  [{ type: 'sponsorship', sponsorshipClientLeadId: 2 }, 'sponsorshipClient-lead', { id: 2 }],
  [{ type: 'new', campaignType: 'social', campaignId: 3 }, 'campaigns.campaign', { type: 'social', id: 3 }],
  [{ type: 'product', campaignId: 3 }, 'campaigns.campaign', { type: 'product', id: 3 }],
  [{ type: 'came_later' }, 'notifications', {}],
])('%j leads to %s', (notice, state, params) => {
  // The default type comes before the spread, so a row's own type replaces it.
  const target = getTarget({ type: 'post', ...notice } as Notification)
  expect([target.state, target.params]).toEqual([`auth.${state}`, params])
})

test('an administrator reviews elsewhere what they don’t look after themselves', () => {
  // toReview asks hasState for the back office's page; unless it is registered, even ROLE_ADMIN
  // would lead to 'auth.posts.review'.
  registerStates([
    { name: 'auth', abstract: true },
    { name: 'auth.admin', abstract: true },
    { name: 'auth.admin.review' },
  ])
  const notice = { type: 'post', commentReviewId: 2, workspaceId: 5 } as Notification
  RoleStore.replace(['ROLE_ADMIN'])
  expect(getTarget(notice).state).toBe('auth.admin.review')
  RoleStore.replace(['ROLE_ADMIN', '5_ADMIN'])
  expect(getTarget(notice).state).toBe('auth.posts.review')
})

// A postId meets one of the first rules and so rules out the dialog, whereas a slotId belongs to
// the last rules and doesn't.
test.each<[Partial<Notification>, string | null]>([
  [{ type: 'new_achievement' }, 'achievement'],
  [{ type: 'mission_wizz', campaignId: 3 }, 'mission'],
  [{ type: 'realization', postId: 3 }, null],
  [{ type: 'mission', slotId: 3 }, 'mission'],
  [{ type: 'social' }, null],
])('above the page, %j opens %s', (notice, dialog) => expect(getDialog(notice as Notification)).toBe(dialog))

test('a route outside the pages of this window opens in another', () => {
  setUpPlatform()
  const openUrl = vi.spyOn(Config, 'openUrl').mockResolvedValue()
  // Needs no await: openSubject reaches openUrl before it first waits for anything.
  for (const route of ['/admin/tree', 'https://elsewhere.test/a'])
    openSubject({ type: 'information', route } as Notification)
  expect(openUrl.mock.calls).toEqual([[`${location.origin}/admin/tree`], ['https://elsewhere.test/a']])
})
