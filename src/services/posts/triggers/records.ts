/*
 * Describes a tagging rule and the form fields it depends on. triggers.ts reads rules with
 * triggerShape and sends them back when they are added or changed, while comparedState.ts reduces
 * a rule to plain values, with defaults for what is absent.
 */
import { flag, id, listIfSent, maybe, person, records, shape, text } from '@/core/answerShapes'
import type { Tag } from '@/services/posts/tags/records'
import type { Category } from '@/services/workspaces/categories/records'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'

/** A post must have this value in a field of the form. */
export interface TriggerWorkspaceInput {
  id?: number
  workspaceFormInputValue: string
  workspaceFormInput: { id: number; label: string; workspaceForm: { id: number; name?: string } }
}

const triggerWorkspaceInputShape = shape<TriggerWorkspaceInput>({
  workspaceFormInput: shape({ id, label: text, workspaceForm: shape({ id }) }),
})

/** A rule by which the server tags posts. */
export interface Trigger {
  /**
   * `add` works without it, but `put` and `delete` build their address from it, so a stored rule
   * must carry it.
   */
  id?: number
  name?: string
  enabled?: boolean
  tags?: (Pick<Tag, 'id' | 'name'> & Partial<Tag>)[]
  categories?: Pick<Category, 'id' | 'name'>[]
  workspaces?: (Pick<Workspace, 'id' | 'name'> & Partial<Workspace>)[]
  /**
   * Only id and name are sent: `toNamed` turns { id: 3, name: 'RH', workspace_name: 'Paris' } into
   * { id: 3, name: 'RH' }.
   */
  folders?: (Pick<Folder, 'id' | 'name'> & { workspace_name?: string })[]
  triggerWorkspaceInputs?: TriggerWorkspaceInput[]
}

export const triggerShape = shape<Trigger>({
  enabled: flag,
  tags: listIfSent(
    shape({ id, name: text, admin: flag, user: maybe(person), tagUsers: listIfSent(shape({ id, email: text })) }),
  ),
  categories: listIfSent(shape({ id, name: text })),
  workspaces: records,
  folders: listIfSent(shape({ id, name: text })),
  triggerWorkspaceInputs: listIfSent(triggerWorkspaceInputShape),
})
