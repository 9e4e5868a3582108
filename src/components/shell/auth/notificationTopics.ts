/*
 * Turns a message of the live channel into the subjects it makes stale and the work that follows
 * from it. The exported function looks the topic up in a table of rules, lets the rule refuse the
 * message, notes the rule's subjects as changed and then runs its follow-up. Follow-ups work on
 * shared state: the unread counter and lists of the signed-in user, the counts of new posts, and
 * listeners reached by broadcast. Changes of rights and menus go through a stagger instead, spread
 * by how many people they concern.
 */
import { number, shape } from '@/core/answerShapes'
import { noteChanges, type Subject } from '@/core/changes'
import { Broadcast } from '@/core/dispatcher'
import { later } from '@/core/later'
import { runAction } from '@/core/navbar/actions'
import { whenQuiet } from '@/core/page/quiet'
import { RoleStore } from '@/core/roles'
import { stagger } from '@/core/stagger'
import type { NotificationRecord } from '@/core/user/records'
import { watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { Posts } from '@/services/posts/posts'
import { countNewPost, countRemovedPost } from '@/services/workspaces/tree/newPosts'

export interface LiveNotification {
  id?: number
  /**
   * Some messages wrap the record to be listed in here; others are that record themselves, and
   * count() takes either.
   */
  notification?: LiveNotification
  workspace_id?: number
  /** Not every server names it. */
  post_id?: number
  user_id?: number | string
  /**
   * Stretches the time over which rights and menus are noted as changed; a missing one counts as
   * 1.
   */
  people?: number
  params?: { id?: number; push?: unknown } | null
  [key: string]: unknown
}

// Some servers write an empty record as a list, which has a `push` of its own.
const notificationShape = shape<LiveNotification>({ people: number, params: shape({ id: number }) })

interface Rule {
  topics: string[]
  /**
   * May be empty where the follow-up notes the changes itself, as for rights and menus.
   */
  changes: Subject[]
  follow?: (notification: LiveNotification) => void
  /**
   * Asked before anything is noted: on false, neither the changes nor the follow-up happen. A rule
   * without it takes every message.
   */
  isMeant?: (notification: LiveNotification) => boolean
}

const maximumShown = 40

/**
 * Counts a notification that has an identity of its own, and puts it first in the person's list. To whoever doesn't want to
 * be disturbed, it comes as read.
 */
function count(notification: LiveNotification) {
  const user = User.getUserObject()
  const notice = notification.notification ?? notification
  if (!user || !notice.id) return
  // The counter rises at once, while the list gets its entry in a later step.
  if (!notice.read) user.unread_notifications++
  later(() => {
    user.notificationsData.unshift(notice as NotificationRecord)
    // Cuts in place from index 40 on: a list of 40 that has just got a new first entry loses its
    // last one.
    user.notificationsData.splice(maximumShown)
  })
}

/** Whoever is no longer in a conversation doesn't keep its name, which the invitation holds. */
function forgetChannel({ channelId }: LiveNotification) {
  const user = User.getUserObject()
  if (!user) return
  // Both sides become numbers, so "12" matches 12. A missing id becomes NaN, which equals nothing,
  // so such notices stay.
  const isInvitation = (notice: LiveNotification) => Number(notice.channelId) === Number(channelId)
  const seen = user.last_notification_id_viewed_from_panel ?? 0
  // Only what is unread and newer than the last one viewed in the panel is taken off the counter.
  const isNew = ({ id, read }: NotificationRecord) => !read && id > seen
  const invitations = user.notificationsData.filter(isInvitation)
  // With 3 unread and two notices of this channel, one of them already read, 2 remain. The counter
  // never falls below 0.
  user.unread_notifications = Math.max(0, user.unread_notifications - invitations.filter(isNew).length)
  user.notificationsData = user.notificationsData.filter((notice) => !isInvitation(notice))
}

const refreshPosts = (notification: LiveNotification) => Broadcast.dispatch('posts:update-tree', notification)

/** Whoever changes a post gets the list anew by themselves: to them it is no news. */
function tellOthers(notification: LiveNotification) {
  // Asked first, so that a change made here neither marks the posts as outdated nor refreshes the
  // tree.
  if (Posts.isChangedHere(notification.post_id)) return
  Posts.noteOutdated()
  refreshPosts(notification)
}

function receivePost(notification: LiveNotification) {
  const { workspace_id: id, post_id } = notification
  // A workspace with the SILENT role adds nothing to the count, but its tree is still refreshed.
  if (id && !RoleStore.has(`${id}_SILENT`)) countNewPost(id, post_id)
  refreshPosts(notification)
}

function dropPost(notification: LiveNotification) {
  const { workspace_id: id, post_id } = notification
  // The count is corrected even when the post was removed here, since only tellOthers() makes that
  // distinction.
  if (id) countRemovedPost(id, post_id)
  tellOthers(notification)
}

/**
 * One topic serves two purposes: with params.push it is a notification for the person's list,
 * without it just a sign that a post has changed.
 */
const countOrRefresh = (notification: LiveNotification) =>
  notification.params?.push ? count(notification) : tellOthers(notification)

function countComment(notification: LiveNotification) {
  const id = notification.params?.id
  const unread = User.getUserObject()?.unread_comments
  // Each id enters the list once, so a comment announced twice doesn't stand there twice. The
  // notification is counted either way.
  if (id && unread && !unread.includes(id)) unread.push(id)
  count(notification)
}

/** Of the page: each badge is seen before the next one. */
let celebrations = Promise.resolve()

function countAndCelebrate(notification: LiveNotification) {
  count(notification)
  // Taken before any waiting, so that a celebration still queued when somebody else signs in isn't
  // shown to them.
  const isSame = watchPerson()
  async function celebrate() {
    await whenQuiet()
    if (isSame()) await runAction('showAchievement', notification)
  }
  if (!notification.read) celebrations = celebrations.then(celebrate)
}

const isForeignAndReadable = ({ workspace_id, user_id }: LiveNotification) =>
  RoleStore.has(`${workspace_id}_READ`) && !User.isMe(user_id)

/**
 * Noted here and not in the rule's own list of changes, which would take effect without any delay.
 */
const rights = stagger(() => noteChanges(['workspaces', 'tree', 'posts', 'feeds', 'user', 'rights', 'widgets']))

/** The more people it concerns, the longer their windows take turns. */
const followRights = ({ people = 1 }: LiveNotification) => rights.ask({ within: people * 10 })

const menus = stagger(() => noteChanges(['workspaces', 'tree', 'posts']))
/**
 * For 200 people, within is 2000; for a message that doesn't say how many, it is 10.
 */
const followMenus = ({ people = 1 }: LiveNotification) => menus.ask({ within: people * 10 })

/** What each topic of the live channel makes stale, and what follows. */
const rules: Rule[] = [
  { topics: ['new_post'], changes: ['posts', 'user'], follow: receivePost, isMeant: isForeignAndReadable },
  { topics: ['delete_post_notification'], changes: ['posts'], follow: dropPost },
  { topics: ['update_post_notification'], changes: ['notifications', 'posts'], follow: countOrRefresh },
  { topics: ['update_workspace_rules'], changes: [], follow: followRights },
  { topics: ['update_tree'], changes: [], follow: followMenus },
  {
    topics: ['post_status_changed'],
    changes: ['posts'],
    // The id comes from the message, not from the number at the end of the topic.
    follow: ({ post_status_id: id }) => Broadcast.dispatch('posts:status', Number(id)),
  },
  { topics: ['add_like', 'delete_like', 'add_post_reaction', 'delete_post_reaction'], changes: ['posts'] },
  {
    topics: [
      'add_comment_notification',
      'add_blog_article_comment_notification',
      'add_mission_notification',
      'add_slot_notification',
    ],
    changes: ['posts', 'notifications', 'user'],
    follow: countComment,
  },
  {
    topics: ['new_like', 'new_blog_article_like', 'new_reaction', 'post_added_to_admin_tag_notification'],
    changes: ['posts', 'notifications', 'user'],
    follow: count,
  },
  { topics: ['delete_comment_posts', 'delete_comment_blog_article'], changes: ['posts', 'notifications', 'user'] },
  { topics: ['post_message', 'post_message_reaction'], changes: ['channel.message'] },
  { topics: ['update_channel'], changes: ['channels', 'channel.message'] },
  {
    topics: ['leave_channel'],
    changes: ['channels', 'channel.message', 'notifications', 'user'],
    follow: forgetChannel,
  },
  {
    topics: ['new_channel_invitation'],
    changes: ['channels', 'channel.message', 'notifications', 'user'],
    follow: count,
  },
  { topics: ['add_like_campaign', 'delete_like_campaign', 'update_campaign'], changes: ['campaigns'] },
  {
    topics: [
      'new_campaign',
      'new_campaign_submit',
      'new_campaign_submit_update',
      'new_campaign_or_campaign_submit_comment',
    ],
    changes: ['campaigns', 'notifications', 'user'],
    follow: count,
  },
  { topics: ['delete_comment_campaigns'], changes: ['campaigns', 'notifications', 'user'] },
  {
    topics: [
      'new_post_notification',
      'new_suggestion_notification',
      'new_post_for_review_notification',
      'new_comment_for_review_notification',
      'new_instructions_for_review_notification',
      'new_instructions_comment_for_review_notification',
      'sponsorship_new_lead',
      'sponsorship_need_news',
    ],
    changes: ['notifications'],
    follow: count,
  },
  { topics: ['new_achievements'], changes: ['notifications', 'achievements'], follow: countAndCelebrate },
]

/** Does what the topic asks for; one that no rule names changes nothing here. */
export function applyTopic(topic: string, notification: LiveNotification) {
  // Has to come before the rule is applied: countOrRefresh() asks for params.push, which an empty
  // list would answer with its own method.
  notificationShape.read(notification)
  // "post_status_changed_12" becomes "post_status_changed", the name in the table. Other topics
  // stay as they are.
  const name = topic.replace(/^(post_status_changed)_\d+$/, '$1')
  // The first match wins, so a topic belongs in one rule only.
  const rule = rules.find(({ topics }) => topics.includes(name))
  if (!rule || rule.isMeant?.(notification) === false) return
  noteChanges(rule.changes)
  rule.follow?.(notification)
}
