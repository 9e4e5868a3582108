import type { UserRef } from '@/core/user/records'

export interface UserLike {
  id: number
  user: Pick<UserRef, 'id'> & Partial<UserRef>
}

/** A person in the list of likes. */
export interface LikerEntry {
  firstName: string
  lastName: string
  imageProfileName?: string | null
}
