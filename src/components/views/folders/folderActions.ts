/*
 * Lets a reader create, rename, describe, move and delete the folders of a workspace, and tells
 * who may do so. Each change goes through act, either directly or by way of changeText, with a
 * prompt, panel or question before it. Moving and deleting reload the page afterwards, whereas a
 * new folder is normally added to the list in memory. Name and description share one path, change,
 * and differ only in how the text is asked for.
 */
import { Alert } from '@/core/alert/alert'
import { ask, choice, warning } from '@/core/alert/questions'
import { toChecksum } from '@/core/checksum'
import { RoleStore } from '@/core/roles'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { askForTexts } from '@/components/ui/alert/askUntilSent'
import { askUntilStored, tellOutcome } from '@/components/views/askUntilStored'
import { changeText } from '@/components/views/changeText'
import { MoveFolder } from '@/components/views/moveFolder/moveFolder'
import { act, type Action } from '@/services/actions'
import { see } from '@/services/decisions'
import { Folders } from '@/services/workspaces/folders/folders'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Workspace } from '@/services/workspaces/records'
import { toFolderState } from '@/services/workspaces/comparedState'

/** Whether the reader may make, change and move folders. */
export function mayArrange(workspace?: Workspace | null) {
  // Comes before the role check, so without a workspace even an administrator gets false.
  if (!workspace) return false
  if (User.hasRole('ROLE_ADMIN')) return true
  // The role carries the workspace's id: for workspace 12 it is "12_WRITE".
  if (!RoleStore.has(`${workspace.id}_WRITE`)) return false
  // Where only the owner may create folders, the write role alone isn't enough. Administrators
  // have returned already and aren't bound by this.
  return !workspace.only_owner_folder_create || User.isMe(workspace.owner?.id)
}

/** In another folder, or at the top of the workspace. */
export function createFolder(workspace: Workspace, parent: Folder | null = null) {
  const question = (defaultValue: string, error: string | null) =>
    Alert.showPrompt({
      title: t('FOLDER_CREATE_TITLE_DIALOG'),
      subject: parent?.name,
      text: t('FOLDER_CREATE_CONTENT_DIALOG'),
      placeholder: t('FOLDER_CREATE_PLACEHOLDER_DIALOG'),
      defaultValue,
      error,
      button: { label: t('FOLDER_CREATE_OK_DIALOG'), classes: ['green', 'bold'] },
    })
  return askUntilStored('', 'FOLDER_CREATE_FAIL', question, async (name, outcome) => {
    // A blank name creates nothing and leaves before act is called.
    if (!name.trim()) return true
    const reload = whileHere(reloadState)
    // Each new folder is a record of its own, so that the next one needn't wait for the answer.
    return act({ name }, 'creation', {
      // Without a parent the folder goes to the top, which the request expresses as null.
      send: () => Folders.add(name, workspace.id, parent?.id ?? null),
      settle(stored) {
        // Without an id there is no record to add to the list, so the page is read anew instead.
        if (!stored?.id) return reload() // some servers answer only "ok"
        // The record is listed without its own parent field; its place follows from the holder
        // whose list it joins.
        const { parent: _parent, ...folder } = stored
        const holder = parent ?? workspace
        // Builds a new array instead of pushing, and treats a missing list as empty: [A, B]
        // becomes [A, B, new], and undefined becomes [new].
        holder.folders = [...(holder.folders ?? []), folder]
      },
      done: 'FOLDER_CREATE_OK',
      ...outcome,
    })
  })
}

/**
 * Stores one text field of a folder. Callers supply only what to do on failure or refusal;
 * reading, saving and the success message are the same for both fields.
 */
const change = (
  folder: Folder,
  field: 'name' | 'description',
  text: string,
  outcome: Pick<Action, 'failed' | 'refused'>,
) =>
  changeText(folder, field, text, {
    subject: `folder ${folder.id}`,
    labels: () => ({
      name: t('ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL'),
      description: t('FOLDER_DESCRIPTION_LABEL'),
    }),
    // Reads the folder by its id, apart from the copy that the page holds.
    load: () => Folders.getFolder(folder.id),
    save: (joined) => Folders.update(joined),
    done: 'FOLDER_UPDATE_OK',
    ...outcome,
  })

function editFolder(folder: Folder) {
  const question = (defaultValue: string, error: string | null) =>
    Alert.showPrompt({
      title: t('FOLDER_UPDATE_TITLE_DIALOG'),
      text: t('FOLDER_UPDATE_CONTENT_DIALOG'),
      placeholder: t('FOLDER_CREATE_PLACEHOLDER_DIALOG'),
      defaultValue,
      error,
      button: choice('UI_EDIT'),
    })
  // A blank name gives true straight away; anything else gives the result of the change. The
  // prompt starts with the present name.
  return askUntilStored(
    folder.name,
    'FOLDER_UPDATE_FAIL',
    question,
    async (name, outcome) => !name.trim() || change(folder, 'name', name, outcome),
  )
}

/** What is written there is offered again, unless somebody else has changed the description since. */
function editFolderDescription(folder: Folder) {
  const value = folder.description ?? ''
  // The key joins the folder's id with a checksum of the present description, so a changed
  // description leads to another key. A null description and an empty one share the same key.
  const draft = { name: 'folder.drafts', key: `${folder.id} ${toChecksum(value)}` }
  const dialog = {
    title: t('FOLDER_UPDATE_DESCRIPTION_DIALOG'),
    subject: folder.name,
    button: choice('UI_EDIT'),
    textAreas: [{ label: t('FOLDER_DESCRIPTION_LABEL'), value }],
  }
  // Unlike a name, a description may be blank: there is no check here, so emptying the text area
  // clears it.
  return askForTexts(draft, dialog, ([description], { failed }) =>
    change(folder, 'description', description, tellOutcome(failed, 'FOLDER_UPDATE_FAIL')),
  )
}

async function moveFolder(folder: Folder, workspace: Workspace) {
  // Passing the folder lets the panel leave it out of the choices, which keeps it from being moved
  // into itself.
  const answer = await ask(MoveFolder.createPanel({ workspace, folder }))
  if (!answer) return
  // A null folder in the answer is the top of the workspace; closing without an answer has already
  // returned.
  const send = () => Folders.moveFolder(folder.id, workspace.id, answer.folder?.id ?? null)
  const reload = whileHere(reloadState)
  await act(folder, 'move', { send, settle: reload, done: 'FOLDER_MOVED', refused: reload })
}

async function removeFolder(folder: Folder) {
  // The folder's state is taken through toFolderState, and load gives the current record to hold
  // against it.
  const seen = see(folder, toFolderState, { load: () => Folders.getFolder(folder.id) })
  const question = {
    title: t('REMOVE_FOLDER_TITTLE'),
    subject: folder.name,
    text: t('REMOVE_FOLDER_TEXT'),
    button: warning('REMOVE_FOLDER_OK'),
  }
  // The state that act hands over, if there is one, goes along with the request to delete.
  const send = (state?: string) => Folders.delete(folder, state)
  const reload = whileHere(reloadState)
  const messages = { done: 'REMOVE_FOLDER_DONE', failed: 'REMOVE_FOLDER_FAIL' }
  // Both outcomes that can leave the page out of date, a removal and a refusal, end in the same
  // reload.
  await act(folder, 'removal', { question, seen, send, settle: reload, ...messages, refused: reload })
}

export function showFolderActions(folder: Folder, workspace: Workspace) {
  // The callbacks discard their promises, as the sheet doesn't wait for them. The description
  // entry serves for adding one and for changing one that exists.
  const buttons = [
    { label: t('ACTION_RENAME_FOLDER'), callback: () => void editFolder(folder) },
    { label: t('ACTION_ADD_FOLDER_DESCRIPTION'), callback: () => void editFolderDescription(folder) },
    { label: t('ACTION_MOVE_FOLDER'), callback: () => void moveFolder(folder, workspace) },
    { label: t('POST_DELETE_FOLDER'), classes: ['red', 'bold'], callback: () => void removeFolder(folder) },
  ]
  Alert.showActionSheet({ title: folder.name, buttons })
}
