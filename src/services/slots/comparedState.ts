import type { PublicationSlot, SlotSchedule } from './records'

/** What decisions about a slot rest on: its booking. */
export const toSlotState = ({ status, user, title, description }: PublicationSlot) => [
  status,
  user?.id ?? null,
  title || null,
  description || null,
]

/** What the deletion of a weekly slot rests on: when it is. */
export const toScheduleState = (schedule: SlotSchedule) => [
  schedule.startDay,
  schedule.endDay,
  ...[schedule.startHour, schedule.startMinute, schedule.endHour, schedule.endMinute].map(Number),
]
