import type { Workspace, WorkspaceForm, WorkspaceFormInput } from '@/services/workspaces/records'

/** A field in the form's editor. New fields have no id. */
export type EditedField = Omit<WorkspaceFormInput, 'id'> & {
  id?: number
  /** The new names of its values, by those under which they are stored. */
  renamed?: Record<string, string>
}

/** The members of a workspace that come with its form. */
export type LinkedWorkspace = Pick<Workspace, 'id' | 'name' | 'icon_color'> & Partial<Workspace>

export interface EditedForm extends Omit<WorkspaceForm, 'id' | 'workspaces' | 'workspace_form_inputs'> {
  id?: number
  workspaces: LinkedWorkspace[]
  workspace_form_inputs: EditedField[]
}

/** A form with the workspaces that use it. */
export type GatheredForm = WorkspaceForm & { workspaces: Workspace[] }
