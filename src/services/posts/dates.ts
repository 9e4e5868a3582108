import { toMoment } from '@/core/moments'
import type { Post } from './records'

/** Its time is over: the card hides it behind a note. */
export const isPostOutdated = ({ outdated_at }: Pick<Post, 'outdated_at'>) =>
  Boolean(outdated_at) && toMoment(outdated_at).valueOf() < Date.now()

export const isModified = ({ edited_at, created_at }: Pick<Post, 'edited_at' | 'created_at'>) =>
  Boolean(edited_at) && edited_at !== created_at
