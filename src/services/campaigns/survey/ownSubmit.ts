import { User } from '@/core/user/user'
import type { Campaign } from '@/services/campaigns/records'

/** What the person has answered. Whoever assists them doesn't learn it if it bears no name. */
export function findOwnSubmit({ submits = [], answer_anonymously }: Campaign) {
  if (User.isSwitched() && answer_anonymously) return undefined
  return submits.find(({ user }) => user && User.isMe(user.id))
}
