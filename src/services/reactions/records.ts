import type { UserRef } from '@/core/user/records'

/** A kind of reaction that a workspace offers in place of likes. */
export interface WorkspaceReaction {
  id: number
  workspace?: { id: number }
  name: string
  /** An icon's name. */
  icon: string
  color: string
  order?: number
  /** Set while the kind is switched off. */
  deleted_at?: string | null
  enabled?: boolean
}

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

/** One person's reaction to one post. */
export interface UserPostReaction {
  id: number
  reaction: WorkspaceReaction
  user: UserRef
}

/** A person in the list of reactions. */
export interface ReactorEntry {
  /** The kind of reaction. */
  rId: number
  name: string
  color: string
  icon: string
  firstName: string
  lastName: string
  imageProfileName?: string | null
}
