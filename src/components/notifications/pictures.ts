import type { Notification } from '@/services/notifications/records'

/** Their picture is that of the person who acted. */
const personal = ['comment', 'like', 'like_comment', 'comment_mention', 'post_mention']
export const isPersonal = ({ type }: Notification) => personal.includes(type)

/** The first part of the type that matches decides. */
const icons: [part: string, icon: string][] = [
  ['channel', 'messages-bubble-double'],
  ['sponsorship', 'award-trophy'],
  ['achievement', 'award-trophy'],
  ['slot_', 'calendar'],
  ['mission', 'flash-1'],
  ['realization', 'flash-1'],
  ['omment', 'messages-bubble-double'],
  ['like', 'like-shine'],
]

export const getIcon = ({ type }: Notification) =>
  `icon-${icons.find(([part]) => type.includes(part))?.[1] ?? 'alarm-bell'}`
