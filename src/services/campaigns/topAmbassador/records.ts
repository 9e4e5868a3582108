import type { Post } from '@/services/posts/records'

/** Workspaces that somebody often suggests posts to, under a name. */
export interface TopAmbassadorTarget {
  id: number
  name: string
  workspace_ids?: (number | string)[]
}

export interface PostSuggestion {
  post: Pick<Post, 'id' | 'suggest' | 'created_at' | 'updated_at' | 'deleted_at' | 'expired_at' | 'workspace'>
}
