import { User } from '@/core/user/user'
import type { PublicationSlot } from '@/services/slots/records'

export const isMySlot = ({ user }: Pick<PublicationSlot, 'user'>) => Boolean(user && User.isMe(user.id))

const ended = ['free', 'posted', 'expired']

/** What comes next for whoever has booked the slot: the key of a sentence. */
export const getNextStep = (slot: PublicationSlot) =>
  isMySlot(slot) && !ended.includes(slot.status) ? `UI_SLOT_NEXT_${slot.status.toUpperCase()}` : null
