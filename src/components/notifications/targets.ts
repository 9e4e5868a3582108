/*
 * Decides what a notification opens, from the ids and the type that it carries. openSubject asks
 * getDialog first, and getTarget when that returns null. Both read the same ordered rules:
 * getTarget goes through all of them until one holds, while getDialog looks at the first list
 * alone, since those subjects take precedence over a dialog. Moving a rule within a list or from
 * one to the other therefore changes where notifications lead.
 */
import type { GoOptions, Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { User } from '@/core/user/user'
import type { Notification } from '@/services/notifications/records'

export interface Target {
  state: string
  params: Params
  options?: GoOptions
}

/**
 * Whether a rule holds is judged by truthiness, so an id of 0 counts as none.
 */
type Rule = [isMeant: (notice: Notification) => unknown, getTarget: (notice: Notification) => Target]

const to = (state: string, params: Params = {}, options?: GoOptions): Target => ({ state, params, options })
const plain = { reload: false, inherit: true }

/** Administrators review the posts of workspaces that they don't manage in the back office. */
function toReview({ workspaceId }: Notification, params?: Params) {
  // For workspaceId 5 the role sought is '5_ADMIN'. Without a workspace this is falsy, and the
  // review stays on the page under posts.
  const isForeign = workspaceId && !User.hasRole(`${workspaceId}_ADMIN`) && User.hasRole('ROLE_ADMIN')
  // The state is looked up first because openSubject would answer an unregistered one with
  // tellGone.
  return to(isForeign && hasState('auth.admin.review') ? 'auth.admin.review' : 'auth.posts.review', params)
}

/** The first rule that holds decides. What opens above the page comes between these and the others. */
const firstRules: Rule[] = [
  [
    ({ postId }) => postId,
    ({ categoryId, workspaceId, postId }) =>
      to('auth.posts.post', { category: categoryId, workspace: workspaceId, post: postId }),
  ],
  [({ channelId }) => channelId, ({ channelId }) => to('auth.chat.channel', { id: channelId })],
  [
    ({ campaignComment }) => campaignComment,
    ({ type = '', campaignId }) =>
      to('auth.campaigns.campaign', { type: type.replace(/(Submit)?Comment/, ''), id: campaignId }),
  ],
  [
    ({ activity, user }) => activity && !user,
    ({ submitId }) => to('auth.dashboard.activities.home.view', { activity: submitId }),
  ],
  [({ activity }) => activity, ({ submitId }) => to('auth.ranking.activity', { id: submitId })],
  [({ post_suggest_id }) => post_suggest_id, () => to('auth.posts.feed')],
  [
    ({ sharedDocumentCategoryId, sharedDocumentArticleId }) => sharedDocumentCategoryId && !sharedDocumentArticleId,
    ({ sharedDocumentCategoryId }) => to('auth.sharedDocuments.categories', { categoryId: sharedDocumentCategoryId }),
  ],
  [
    ({ sharedDocumentCategoryId }) => sharedDocumentCategoryId,
    ({ sharedDocumentCategoryId, sharedDocumentArticleId }) =>
      to('auth.sharedDocuments.categories.article', {
        categoryId: sharedDocumentCategoryId,
        articleId: sharedDocumentArticleId,
      }),
  ],
  [({ commentReviewId }) => commentReviewId, (notice) => toReview(notice, { tab: 'comments' })],
]
/**
 * These give way to a dialog: a 'mission' with slotId 3 opens the mission. The rule for slotId has
 * to stay before that for trackId, as a slot that still exists carries both and would otherwise
 * lead to its week.
 */
const lastRules: Rule[] = [
  [
    ({ slotId }) => slotId,
    ({ slotId, week, trackId, year }) =>
      to('auth.slots.slot', { slot: slotId, week, track: trackId, year }, { inherit: true }),
  ],
  // The slot was deleted: leads to its week.
  [({ trackId }) => trackId, ({ week, trackId, year }) => to('auth.slots', { week, track: trackId, year })],
  [({ postReviewId }) => postReviewId, (notice) => toReview(notice)],
  [
    ({ blogArticleId }) => blogArticleId,
    ({ blogArticleId, slug }) => to('auth.blog.article', { slug: slug || '-', article: blogArticleId }, plain),
  ],
  [
    ({ sponsorshipClientLeadId }) => sponsorshipClientLeadId,
    ({ sponsorshipClientLeadId }) => to('auth.sponsorshipClient-lead', { id: sponsorshipClientLeadId }, plain),
  ],
]

/** Where a notification leads; without a subject of its own, to the campaign that it tells of, if there is one. */
export function getTarget(notice: Notification): Target {
  const rule = [...firstRules, ...lastRules].find(([isMeant]) => isMeant(notice))
  if (rule) return rule[1](notice)
  const { campaignType, type, campaignId } = notice
  // campaignType goes before type, which may name the event instead: type 'new' with campaignType
  // 'social' and campaignId 3 leads to the 'social' campaign 3.
  return campaignId
    ? to('auth.campaigns.campaign', { type: campaignType || type, id: campaignId })
    : to('auth.notifications')
}

const missionTypes = ['realization', 'mission', 'mission_wizz', 'revival_realization']

/** What opens above the page instead of another page. */
export function getDialog(notice: Notification): 'achievement' | 'mission' | null {
  // A 'realization' with postId 3 ends here, and getTarget then leads to the post.
  if (firstRules.some(([isMeant]) => isMeant(notice))) return null
  if (notice.type === 'new_achievement') return 'achievement'
  // Types are compared whole, so a new kind of mission needs an entry of its own in the list.
  return missionTypes.includes(notice.type) ? 'mission' : null
}
