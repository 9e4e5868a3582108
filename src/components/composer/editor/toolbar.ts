/*
 * Decides which formatting buttons posts and events offer, group by group, and where suggestions
 * for a mention come from. The role is checked when the source is made, the user's own id read at
 * each search.
 */
import type { Toolbar } from '@/components/ui/controls/richText/toolbar'
import { User } from '@/core/user/user'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { Editor } from './editor'

export const postToolbar: Toolbar = [
  ['bold', 'italic', 'underline', 'color'],
  ['ordered', 'bullet'],
  ['link', 'emoji'],
]
export const eventToolbar: Toolbar = [['bold', 'italic', 'underline']]

/** Who can be mentioned in a post, for those who may. */
export const getMentionSource = ({ workspace }: Editor) =>
  User.hasRole('ALLOW_MENTION_POST_COMMENT')
    ? (name: string) => Workspaces.findUsersByCriteria(name, [User.getUserObject()!.id], workspace?.id)
    : undefined
