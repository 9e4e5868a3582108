import { id, listIfSent, number, shape, text } from '@/core/answerShapes'
import type { Post } from '@/services/posts/records'

/** A named selection of workspaces to which somebody often suggests posts. */
export interface TopAmbassadorTarget {
  id: number
  name: string
  workspace_ids?: (number | string)[]
}

export const topAmbassadorTargetShape = shape<TopAmbassadorTarget>({
  id,
  name: text,
  workspace_ids: listIfSent(number),
})

export interface PostSuggestion {
  post: Pick<Post, 'id' | 'suggest' | 'created_at' | 'updated_at' | 'deleted_at' | 'expired_at' | 'workspace'>
}
