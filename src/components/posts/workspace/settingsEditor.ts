/*
 * Lets the owner of a workspace edit a handful of its fields in a panel. show copies these fields
 * out of the workspace on the screen, load fetches them anew, and store lays the edited ones over
 * the whole record before sending it. The answer then goes back into the screen's request and onto
 * the loaded posts of that workspace.
 */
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
/**
 * The id goes along with the editable fields because load needs it to fetch the workspace again.
 */
const toSettings = (workspace: Workspace) =>
  Object.fromEntries((['id', ...names] as const).map((name) => [name, workspace[name]])) as unknown as Settings

/** Shows the new name and picture on cards of posts. */
function tellOthers({ id, name, icon_name }: Workspace) {
  // Posts without a workspace give undefined here and are passed over. The others are changed in
  // place, so whatever shows them keeps its object.
  for (const { workspace } of Posts.filter((post) => post.workspace?.id === id))
    Object.assign(workspace, { name, icon_name })
}

async function store(settings: Settings, { request, stored }: Shown) {
  // The settings come last so that they win: a stored name "Jardin" and an edited "Serre" give
  // "Serre", while fields that the panel doesn't know keep their stored value.
  const changed = { ...stored, ...settings }
  const workspace = await savedRecord(WorkspaceAdministration.putWorkspaceByOwner(changed), changed, workspaceShape)
  request.value = workspace
  tellOthers(workspace)
  return workspace
}

interface Shown {
  /** What the screen shows of the workspace. */
  request: Request<Workspace>
  /** As it is by now. */
  stored: Workspace
}

class SettingsEditorService extends EditPanel<Settings, Workspace, Shown> {
  constructor() {
    super({
      name: 'workspace_edit',
      onlyExisting: true,
      // Also replaces the stored record, so that a later save builds on the fetched state and
      // doesn't send older values for fields that aren't edited here.
      load: async ({ id }, shown) => toSettings((shown.stored = await Workspaces.getWorkspaceInfos(id))),
      save: store,
      done: ({ name }) => ['ADMIN_TREE_DIALOG_WORKSPACE_EDIT_SUCCESS', { name }],
      labels: () => Object.fromEntries(names.map((name) => [name, t(fields[name])])),
    })
  }

  show(request: Request<Workspace>) {
    // The request must have its value by now. Until load has run, that value is also the record
    // that a save builds on.
    return this.edit(toSettings(request.value!), { about: { request, stored: request.value! } })
  }
}

export const SettingsEditor = new SettingsEditorService()
