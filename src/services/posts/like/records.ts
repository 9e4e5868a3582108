import type { UserRef } from '@/core/user/records'

export interface UserLike {
  id: number
  user: Pick<UserRef, 'id'> & Partial<UserRef>
}

/** A row of the list of who likes something. */
export interface LikerEntry {
  firstName: string
  lastName: string
  imageProfileName?: string | null
}
