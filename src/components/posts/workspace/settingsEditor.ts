import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { quietly } from '@/core/http'
import { askBeforeLeaving } from '@/core/start/leaving'
import { t } from '@/core/translations/translate'
import { chooseSquareImage } from '@/filters/images/chooseFiles'
import { act } from '@/services/actions'
import { copyRecord } from '@/services/copy'
import { Posts } from '@/services/posts/posts'
import type { Workspace } from '@/services/workspaces/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { Request } from '@/core/request'
import { WorkspaceEditor } from './editor'

type Fields = Pick<
  Workspace,
  'name' | 'description' | 'icon' | 'only_owner_folder_create' | 'allow_force_push' | 'only_writer_can_comment'
>

/** Cards name the workspace of their post, and so does the tree. */
function tellOthers({ id, name, icon_name }: Workspace) {
  for (const { workspace } of Posts.filter((post) => post.workspace?.id === id))
    Object.assign(workspace, { name, icon_name })
  Posts.resetCache()
  quietly(Tree.getTreeFromServer()).catch(() => {})
}

/** What the owner of a workspace may change where it is read. */
class SettingsEditorService extends WorkspaceEditor<Fields> {
  show(request: Request<Workspace>) {
    this.request = request
    const { name, description, icon } = request.value!
    const { only_owner_folder_create, allow_force_push, only_writer_can_comment } = request.value!
    this.edit(
      copyRecord({ name, description, icon, only_owner_folder_create, allow_force_push, only_writer_can_comment }),
    )
    this.open()
  }

  async uploadIcon() {
    const { fields } = this
    const file = await chooseSquareImage(150)
    if (!file) return
    try {
      const { hard_name } = await quietly(Workspaces.postIcon(file))
      fields!.icon = { ...fields!.icon, hard_name }
    } catch {
      Alert.showToast({ text: 'err workspaceDialog  uploadIcon', duration: 1500 })
    }
  }

  async save() {
    const { request, fields } = this
    await act(this, 'save', {
      send: () => Workspaces.putWorkspaceByOwner({ ...copyRecord(request!.value!), ...copyRecord(fields!) }),
      settle: (workspace) => {
        request!.value = workspace
        tellOthers(workspace)
        Alert.showToast({
          text: t('ADMIN_TREE_DIALOG_WORKSPACE_EDIT_SUCCESS', { name: workspace.name }),
          duration: 1500,
        })
        if (this.fields === fields) this.send()
      },
    })
  }
}

export const SettingsEditor = reactive(new SettingsEditorService('workspace_edit')) as SettingsEditorService

askBeforeLeaving({
  isThere: () => SettingsEditor.hasChanges(),
  question: 'UI_DISCARD_CHANGES',
  forget: () => SettingsEditor.forget(),
})
