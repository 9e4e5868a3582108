import { toMoment, type DateInput } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { getUserName } from '@/presentation/userName'
import type { PublicationSlot } from '@/services/slots/records'
import { Track } from '@/services/slots/tracks'

/** Together on one line. */
const blank = '\u00a0'
const formatDay = (date: DateInput) => toMoment(date).format('dddd DD MMM').replaceAll(' ', blank)
const formatHour = (date: DateInput) => toMoment(date).format('HH:mm')
const formatMoment = (date: DateInput) => `${formatDay(date)}${blank}${formatHour(date)}`

/** Tells one slot from the others. */
export const getSlotName = ({ track, startsAt, title, user }: PublicationSlot) =>
  [track.name, formatMoment(startsAt), title || (user && getUserName(user))].filter(Boolean).join(', ')

const isSameDay = ({ startsAt, endsAt }: Pick<PublicationSlot, 'startsAt' | 'endsAt'>) =>
  toMoment(startsAt).isSame(toMoment(endsAt), 'day')

/** Without a wish of its own, a post comes out as soon as it may. */
const getPostDate = ({ post }: PublicationSlot) => post?.postdated_at ?? post?.created_at

const postLabels: Partial<Record<PublicationSlot['status'], string>> = {
  waiting_for_review: 'SLOT_DATE_WAITING_FOR_REVIEW',
  ready_to_post: 'SLOT_DATE_READY_TO_POST',
}

/** The key of its label, and the dates in the reader's language. */
export function getSlotDate(slot: PublicationSlot) {
  const { status, startsAt, endsAt, post } = slot
  if (status === 'posted') return { label: 'SLOT_DATE_POSTED', text: post ? formatMoment(post.created_at) : '' }
  const label = postLabels[status]
  if (label) return { label, text: post ? formatMoment(getPostDate(slot)) : '' }
  const text = isSameDay(slot)
    ? `${formatDay(startsAt)} ${t('UI_HOURS_FROM_TO', { start: formatHour(startsAt), end: formatHour(endsAt) })}`
    : t('UI_DAYS_FROM_TO', { start: formatMoment(startsAt), end: formatMoment(endsAt) })
  return { label: status === 'expired' ? 'SLOT_DATE_EXPIRED' : 'SLOT_DATE', text }
}

/** The post would come out before its slot or after it. */
function needsDateChange(slot: PublicationSlot) {
  const date = getPostDate(slot)
  if (!date || !(slot.status in postLabels)) return false
  return toMoment(date).isBefore(toMoment(slot.startsAt)) || toMoment(date).isAfter(toMoment(slot.endsAt))
}
const canAdminChangeDate = ({ status }: PublicationSlot) => status === 'ready_to_post' && Track.isTrackAdmin()
export const canChangeDate = (slot: PublicationSlot) => needsDateChange(slot) || canAdminChangeDate(slot)
