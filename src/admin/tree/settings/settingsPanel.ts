import { reactive, shallowRef } from 'vue'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { ask } from '@/core/alert/questions'
import { ofPerson } from '@/core/user/person'
import { copyRecord } from '@/services/copyRecord'
import type { Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration, workspaceSettingsShape } from '@/services/workspaces/administration'
import { confirmSettings } from '@/services/workspaces/newReaders'
import { refresh } from '@/admin/tree/content'
import { areSubscribersLeaving, removeSubscribers } from '@/admin/tree/subscribers'
import { completeStatuses, completeViews, type WorkspaceModel } from './viewRules'

/** The workspace whose settings are open. */
export class OpenWorkspace {
  /** As it was when somebody opened them. */
  record: WorkspaceModel

  /** It becomes secret, and its subscribers leave. */
  isEmptied = false

  /** `listed` is the record of the page. */
  constructor(private readonly listed: WorkspaceModel) {
    this.record = copyRecord(listed)
  }

  /** What another dialog has stored of it. The settings below that keep what was changed in them. */
  takeStored(fields: WorkspaceModel) {
    Object.assign(this.listed, fields)
    this.record = { ...this.record, ...fields }
    if (settingsPanel.about === this) settingsPanel.complete(completeStatuses(fields))
  }
}

const complete = (workspace: WorkspaceModel) => completeViews(workspace) as Workspace

class SettingsPanel extends EditPanel<WorkspaceModel, Workspace, OpenWorkspace> {
  override async save() {
    const { about, model } = this
    if (model?.id) {
      const isEmptied = await ask(areSubscribersLeaving(about!.record, model))
      if (isEmptied === undefined) return
      about!.isEmptied = isEmptied
    }
    await super.save()
  }
}

export const settingsPanel = new SettingsPanel({
  name: 'admin_workspace_form',
  load: ({ id }) => WorkspaceAdministration.getWorkspace(id!),
  async save(workspace, about) {
    if (!workspace.id) return WorkspaceAdministration.postWorkspace(complete(workspace))
    const saved = await WorkspaceAdministration.putWorkspace(complete(workspace))
    if (about.isEmptied) await removeSubscribers(complete(workspace))
    return saved
  },
  toForm: completeViews,
  confirm: confirmSettings,
  parts: ['post_status', 'reactions'],
  lost: 'UI_PEOPLE_AND_POSTS_GONE',
  done: ({ name }) => ['ADMIN_TREE_DIALOG_WORKSPACE_EDIT_SUCCESS', { name }],
})

/** The workspace that was just made: the page says what can come next. */
export const added = ofPerson(shallowRef<Workspace | null>(null))

export async function editSettings(workspace: WorkspaceModel = { only_owner_folder_create: true }) {
  workspaceSettingsShape.read(workspace) // the page's list doesn't need all of it
  const about = reactive(new OpenWorkspace(workspace)) as OpenWorkspace
  const savedCallback = ({ category }: WorkspaceModel) => void refresh(category?.id)
  const saved = await ask(settingsPanel.edit(workspace, { about, savedCallback }))
  if (saved?.id && !workspace.id) added.value = saved
}
