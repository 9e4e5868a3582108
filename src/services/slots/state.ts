import type { PublicationSlot } from './records'

/** What decisions about a slot rest on: its booking. */
export const toSlotState = ({ status, user, title, description }: PublicationSlot) => [
  status,
  user?.id ?? null,
  title || null,
  description || null,
]
