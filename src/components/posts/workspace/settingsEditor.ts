import { savedRecord } from '@/core/answerShapes'
import type { Request } from '@/core/request'
import { t } from '@/core/translations/translate'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { Posts } from '@/services/posts/posts'
import { workspaceShape, type Workspace } from '@/services/workspaces/records'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { Workspaces } from '@/services/workspaces/workspaces'

/** What the owner of a workspace may change where it is read, with its label. */
const fields = {
  name: 'WORKSPACE_ADD_INPUT_NAME',
  description: 'WORKSPACE_ADD_INPUT_DESCRIPTION',
  icon: 'WORKSPACE_ADD_ICON',
  only_owner_folder_create: 'WORKSPACE_ONLY_OWNER_CREATE_FOLDER',
  allow_force_push: 'WORKSPACE_ALLOW_FORCE_PUSH',
  only_writer_can_comment: 'WORKSPACE_ONLY_CONTRIBUTORS_COMMENTS',
} as const
type Name = keyof typeof fields
type Settings = Pick<Workspace, 'id' | Name>

const names = Object.keys(fields) as Name[]
const toSettings = (workspace: Workspace) =>
  Object.fromEntries((['id', ...names] as const).map((name) => [name, workspace[name]])) as unknown as Settings

/** Shows the new name and picture on cards of posts. */
function tellOthers({ id, name, icon_name }: Workspace) {
  for (const { workspace } of Posts.filter((post) => post.workspace?.id === id))
    Object.assign(workspace, { name, icon_name })
}

class SettingsEditorService extends EditPanel<Settings, Workspace> {
  /** What the screen shows of the workspace. */
  private shown: Request<Workspace> | null = null
  private stored: Workspace | null = null

  constructor() {
    super({
      name: 'workspace_edit',
      onlyExisting: true,
      load: async ({ id }) => toSettings((this.stored = await Workspaces.getWorkspaceInfos(id))),
      save: (settings) => this.store(settings),
      done: ({ name }) => ['ADMIN_TREE_DIALOG_WORKSPACE_EDIT_SUCCESS', { name }],
      labels: () => Object.fromEntries(names.map((name) => [name, t(fields[name])])),
    })
  }

  show(shown: Request<Workspace>) {
    this.shown = shown
    return this.edit(toSettings(shown.value!))
  }

  private async store(settings: Settings) {
    const { shown, stored } = this
    const changed = { ...stored!, ...settings }
    const workspace = await savedRecord(WorkspaceAdministration.putWorkspaceByOwner(changed), changed, workspaceShape)
    shown!.value = workspace
    tellOthers(workspace)
    return workspace
  }
}

export const SettingsEditor = new SettingsEditorService()
