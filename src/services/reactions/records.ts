import { flag, id, needed, number, person, shape, text } from '@/core/answerShapes'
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

export const reactionShape = shape<WorkspaceReaction>({
  id,
  order: number,
  enabled: flag,
})

export interface UserLike {
  id: number
  user: Pick<UserRef, 'id'> & Partial<UserRef>
}

export const likeShape = shape<UserLike>({
  id,
  user: person,
})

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

export const userReactionShape = shape<UserPostReaction>({
  id,
  reaction: needed(reactionShape),
  user: person,
})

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

export const reactorEntryShape = shape<ReactorEntry>({ name: text })
