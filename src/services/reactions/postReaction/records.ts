import type { UserRef } from '@/core/user/records'
import type { WorkspaceReaction } from '@/services/reactions/reaction/records'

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
