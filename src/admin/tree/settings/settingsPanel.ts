import { shallowRef } from 'vue'
import { EditPanel } from '@/components/ui/editing/editPanel'
import type { FormField } from '@/components/ui/form/fields'
import { ask } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { ofPerson } from '@/core/user/person'
import { copyRecord } from '@/services/copy'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration, workspaceSettingsShape } from '@/services/workspaces/administration'
import { refresh } from '@/admin/tree/content'
import { getSettingsFields } from './settingsFields'
import { completeStatuses, completeViews, type WorkspaceModel } from './viewRules'

/** The workspace as it was when somebody opened its settings. */
export const opened = ofPerson(shallowRef<WorkspaceModel>({}))

function getLabels() {
  const flatten = (fields: FormField[]): FormField[] => fields.flatMap((each) => [each, ...flatten(each.fields ?? [])])
  const fields = flatten(getSettingsFields(opened.value, { categories: [], units: [] }))
  return Object.fromEntries(fields.map(({ name, label }) => [name.split('.')[0], t(label)]))
}

const complete = (workspace: WorkspaceModel) => completeViews(workspace) as Workspace

export const settingsPanel = new EditPanel<WorkspaceModel, Workspace>({
  name: 'admin_workspace_form',
  load: ({ id }) => WorkspaceAdministration.getWorkspace(id!),
  save: (workspace) =>
    workspace.id
      ? WorkspaceAdministration.putWorkspace(complete(workspace))
      : WorkspaceAdministration.postWorkspace(complete(workspace)),
  toForm: completeViews,
  parts: ['post_status', 'reactions'],
  lost: 'UI_PEOPLE_AND_POSTS_GONE',
  labels: getLabels,
  done: ({ name }) => ['ADMIN_TREE_DIALOG_WORKSPACE_EDIT_SUCCESS', { name }],
})

/** The record of the page, which the settings are a copy of. */
const listed = ofPerson(shallowRef<WorkspaceModel>({}))
/** The workspace that was just made: the page says what can come next. */
export const added = ofPerson(shallowRef<Workspace | null>(null))

export async function editSettings(workspace: WorkspaceModel = { only_owner_folder_create: true }) {
  workspaceSettingsShape.read(workspace) // the page's list doesn't need all of it
  listed.value = workspace
  opened.value = copyRecord(workspace)
  const savedCallback = () => void refresh(settingsPanel.model?.category?.id)
  const saved = await ask(settingsPanel.edit(workspace, { savedCallback }))
  if (saved?.id && !workspace.id) added.value = saved
}

/** What another dialog has stored of the workspace. The settings below it keep what was changed in them. */
export function takeStored(fields: WorkspaceModel) {
  Object.assign(listed.value, fields)
  opened.value = { ...opened.value, ...fields }
  settingsPanel.complete(completeStatuses(fields))
}
