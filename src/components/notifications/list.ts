import { computed, nextTick, reactive, watch } from 'vue'
import { quietly } from '@/core/http'
import { runAction } from '@/core/navbar/actions'
import { Navbar } from '@/core/navbar/navbar'
import { onlyLatest } from '@/core/request'
import { User } from '@/core/user/user'
import { act, isActing } from '@/services/actions'
import { choose } from '@/services/choices'
import type { RecruitingRating } from '@/services/campaigns/activities/records'
import { RecruitingCampaignSubmit } from '@/services/campaigns/recruiting/recruitingCampaignSubmit'
import { hasAttention } from '@/core/windowFocus'
import { Notifications } from '@/services/notifications/notifications'
import type {
  FollowedPost,
  Notification,
  NotificationGroup,
  StackedNotification,
} from '@/services/notifications/records'
import { Posts, SubscriptionTypes } from '@/services/posts/posts'
import { openSubject, tellGone } from './openSubject'

const groupSize = 30

/** Some platforms group notifications by subject. */
const isStacked = () => User.hasRole('NEW_NOTIFICATIONS_FORMAT')

/** The person's latest notifications. Whoever sees the list has seen them: the counter goes back to zero. */
class NotificationList {
  /** One by one; nothing until they have come, nor while the rows below show. */
  notifications: Notification[] | null = null
  rows: StackedNotification[] | null = null
  /** The group that somebody has opened. */
  group: NotificationGroup | null = null
  hasFailed = false
  /** How often it has been loaded. */
  answers = 0
  private readonly latest = onlyLatest()

  constructor(readonly limit: number) {}

  get mode() {
    return isStacked() && !this.group ? 'stacked' : 'default'
  }

  get isLoaded() {
    return Boolean(this.mode === 'stacked' ? this.rows : this.notifications)
  }

  load() {
    const { group, limit, latest } = this
    const fail = () => (this.hasFailed = !this.isLoaded)
    this.hasFailed = false
    if (this.mode === 'stacked') {
      const showRows = (rows: StackedNotification[]) => {
        this.rows = rows
        this.answers++
      }
      return latest(Notifications.getAllStackedByUser(limit), showRows, fail)
    }
    const show = (notifications: Notification[]) => {
      this.notifications = notifications.slice(0, limit)
      this.answers++
    }
    const { key } = group ?? {}
    return latest(key ? Notifications.getAllByUserByKey(key, groupSize) : Notifications.getAllByUser(limit), show, fail)
  }

  /** What is loaded. While the list holds still under a hand, it shows older records of the same: all of them change. */
  private get loaded() {
    const grouped = (this.rows ?? []).map(({ data }) => data)
    return [...(this.notifications ?? []), ...grouped] as (Notification & Partial<NotificationGroup>)[]
  }
  private recordsOf(group: NotificationGroup) {
    return [group, ...this.loaded.filter(({ key }) => key === group.key)]
  }

  /** Shows what a group holds, one by one. */
  unStack(group: NotificationGroup) {
    group.read = true
    Object.assign(this, { group, notifications: null })
    return this.load()
  }

  /** Back to the group that somebody has looked into. */
  async stack() {
    const key = `${this.group?.key}`
    Object.assign(this, { group: null, notifications: null, rows: null })
    await this.load()
    await nextTick()
    document.querySelector(`[data-group="${CSS.escape(key)}"]`)?.scrollIntoView({ block: 'center' })
  }

  goToPage(notice: Notification) {
    if (!notice.read) {
      notice.read = true
      if (notice.id) {
        for (const record of this.loaded) record.read ||= record.id === notice.id
        void Notifications.markNotificationAsRead(notice)
      }
    }
    Navbar.isModalNotificationsDisplayed = false
    return openSubject(notice)
  }

  /** Shows the post above the page, and marks its notifications as read. */
  async openPostModal({ id }: FollowedPost, group: NotificationGroup) {
    const [post] = await Posts.getPostById(id)
    if (!post) return tellGone()
    const [first] = group.notifications ?? []
    if (first) void Notifications.markNotificationAsRead(first, group.key)
    for (const record of this.recordsOf(group)) record.read = true
    runAction('previewPost', post)
  }

  toggleFollowing(group: NotificationGroup) {
    const post = group.post!
    const isFollowed = Boolean(group.notification_subscription?.length)
    const user = User.getUserObject()!
    return choose(group, 'follow', {
      from: isFollowed,
      to: !isFollowed,
      show: (isFollowed) => {
        for (const record of this.recordsOf(group))
          record.notification_subscription = isFollowed ? [{ pId: post.id }] : []
        const known = Posts.find(post.id)
        if (known) known.user_is_subscribed = isFollowed
      },
      send: (isFollowed) =>
        isFollowed
          ? Posts.addPostUserSubscription(post, user, SubscriptionTypes.comments)
          : Posts.removePostUserSubscription(post, user),
    })
  }

  processRating(notice: Notification, rating: RecruitingRating) {
    const { id } = notice.activity!
    return act(notice.activity!, 'rating', {
      send: () => RecruitingCampaignSubmit.putSubmitRating({ id, rating }),
      settle: () => {
        for (const { activity } of [notice, ...this.loaded]) if (activity?.id === id) activity.rating = rating
      },
    })
  }

  /** Those that come while it is being sent are read with the next press. */
  async markAllAsRead() {
    const unread = [...this.loaded, ...(User.getUserObject()?.notificationsData ?? [])].filter(({ read }) => !read)
    if (!unread.length && isActing(this, 'reading')) return false
    return choose(this, 'reading', {
      from: null, // older ones may be unread, too
      to: unread,
      show(read: object[] | null) {
        for (const notice of unread) notice.read = Boolean(read?.includes(notice))
      },
      send: () => Notifications.markAllNotificationsAsRead(),
    })
  }

  /** Groups don't tell which notification is the newest of all: those after it would count as new again. */
  noteSeen() {
    const newest = isStacked() ? undefined : this.notifications?.[0]
    // After a failure it is sent again when the list is opened next.
    quietly(Notifications.resetPanelNotificationsCount(newest)).catch(() => {})
  }
}
export type { NotificationList }

export const createNotificationList = (limit: number) => reactive(new NotificationList(limit)) as NotificationList

/** Loads the list, and again when something new has come, or is taken back. */
export function useNotifications(list: NotificationList, isPreview = false) {
  list.load()
  const live = computed(() => String(User.getUserObject()?.notificationsData?.map(({ id }) => id)))
  // While a group is open, the list isn't loaded again.
  watch([live, () => Notifications.otherChanges], () => list.group || list.load())
  if (isPreview) return list
  // What comes while they use another window is still new to them.
  let seen = 0
  watch(
    () => (hasAttention() ? list.answers : seen),
    (answers) => {
      seen = answers
      list.noteSeen()
    },
  )
  return list
}
