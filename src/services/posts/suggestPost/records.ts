import { flag, id, listIfSent, needed, number, person, shape, text } from '@/core/answerShapes'
import type { Post } from '@/services/posts/records'
import type { Workspace } from '@/services/workspaces/records'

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

/** Of the post, there is only what describes the state of the suggestion. */
export interface PostSuggestion {
  post: Pick<Post, 'id' | 'suggest' | 'created_at' | 'updated_at' | 'deleted_at' | 'expired_at'> & {
    workspace: Pick<Workspace, 'name' | 'icon_name' | 'icon_color' | 'owner'>
  }
}

export const postSuggestionShape = shape<PostSuggestion>({
  post: needed(shape({ id, suggest: flag, workspace: needed(shape({ name: text, owner: person })) })),
})
