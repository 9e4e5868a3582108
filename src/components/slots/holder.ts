import { User } from '@/core/user/user'
import type { PublicationSlot } from '@/services/slots/records'

export const isMySlot = ({ user }: Pick<PublicationSlot, 'user'>) => Boolean(user && User.isMe(user.id))
