import { toMoment } from '@/core/moments'
import type { Post } from './records'

/** Whether the post has expired: its card then hides the content. */
export const isPostOutdated = ({ outdated_at }: Pick<Post, 'outdated_at'>) =>
  Boolean(outdated_at) && toMoment(outdated_at).valueOf() < Date.now()

/** Whether its day is still ahead: so far, only those who plan it can open it. */
export const isToCome = ({ postdated_at }: Pick<Post, 'postdated_at'>) =>
  Boolean(postdated_at) && toMoment(postdated_at).valueOf() > Date.now()

export const isModified = ({ edited_at, created_at }: Pick<Post, 'edited_at' | 'created_at'>) =>
  Boolean(edited_at) && edited_at !== created_at
