import { User } from '@/core/user/user'
import { slotStatuses, type PublicationSlot } from '@/services/slots/records'

export const isMySlot = ({ user }: Pick<PublicationSlot, 'user'>) => Boolean(user && User.isMe(user.id))

const booked = slotStatuses.filter((status) => !['free', 'posted', 'expired'].includes(status))

/** What comes next for whoever has booked the slot: the key of a sentence. */
export const getNextStep = (slot: PublicationSlot) =>
  isMySlot(slot) && booked.includes(slot.status) ? `UI_SLOT_NEXT_${slot.status.toUpperCase()}` : null
