/*
 * Describes the rows of a document list, by their sort orders and type labels, and offers what the
 * reader may do with one of them. showDocumentActions works out the rights once, drops the entries
 * that aren't offered and binds the rest to the document. A row stands for an attachment, a link
 * or the post itself, yet moving, editing and deleting act on the whole post behind it. Moving and
 * deleting go through act with that post as their record, while a rename goes through changeText
 * with the file.
 */
import { openFile } from '@/components/files/openFile'
import { Alert } from '@/core/alert/alert'
import { ask, choice, warning } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { keepEnding } from '@/core/fileEnding'
import { hasAction, runAction } from '@/core/navbar/actions'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { changeText } from '@/components/views/changeText'
import { askUntilStored } from '@/components/views/askUntilStored'
import { MoveFolder } from '@/components/views/moveFolder/moveFolder'
import { getBeginning } from '@/presentation/beginning'
import { act } from '@/services/actions'
import { see } from '@/services/decisions'
import { Attachment } from '@/services/files/attachment/attachment'
import { SecurityLevels } from '@/services/files/attachment/records'
import { getAnswerFiles } from '@/services/posts/answers'
import { createCardContext, rules } from '@/services/posts/permissions'
import { toRemovalFailure } from '@/services/posts/decisions'
import { Posts } from '@/services/posts/posts'
import type { DocumentItem, Post } from '@/services/posts/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'

export const orders = [
  { label: 'FOLDERS_ORDER_FILENAME_ASC', orderBy: 'filename', orderDirection: 'asc' },
  { label: 'FOLDERS_ORDER_FILENAME_DESC', orderBy: 'filename', orderDirection: 'desc' },
  { label: 'FOLDERS_ORDER_DATE_DESC', orderBy: 'created_at', orderDirection: 'desc' },
  { label: 'FOLDERS_ORDER_DATE_ASC', orderBy: 'created_at', orderDirection: 'asc' },
]
/**
 * The list isn't declared `as const`, so the fields here are plain strings: the type doesn't tell
 * the four orders from other text.
 */
export type DocumentOrder = (typeof orders)[number]

const types = {
  attachment: 'FOLDERS_DOCUMENT_TYPE_ATTACHMENT',
  custom_post_attachment: 'FOLDERS_DOCUMENT_TYPE_ATTACHMENT',
  link: 'FOLDERS_DOCUMENT_TYPE_LINK',
  post: 'FOLDERS_DOCUMENT_TYPE_POST',
  custom_post: 'FOLDERS_DOCUMENT_TYPE_POST',
}
/**
 * A type without an entry above gets the label of the key OTHER.
 */
export const getType = ({ type }: DocumentItem) => t(types[type] ?? 'OTHER')
/**
 * True for custom_post and for custom_post_attachment alike.
 */
export const isCustomPost = ({ type }: DocumentItem) => type.startsWith('custom_post')

/** The author of the post and who manages its data feed, as far as the data feed lets them. */
function getRights({ post }: DocumentItem) {
  const context = createCardContext(post)
  const isAdministrator = User.hasRole('ROLE_ADMIN')
  // Administrators count as managers of every workspace; others must pass the workspace rule,
  // which is asked before the rights in the context are replaced below.
  const isManager = isAdministrator || rules.isWorkspaceAdmin(post, context)
  const isManaged = isManager || User.isMe(post.user.id)
  // The owner of a data feed manages it without being named among its managers.
  if (isManager) context.rights = { read: true, write: true, admin: true }
  // Must come after the rights are set on the context, because these rules receive that same
  // context.
  const isEditable = isAdministrator || rules.canEdit(post, context) || rules.allowToEdit(post, context)
  // An author who manages nothing may still rename and move, but edits only where the rules allow
  // it. Deleting doesn't hang on isManaged: either the rule grants it, or a manager has it as long
  // as the workspace isn't marked not_editable.
  return {
    isManaged,
    mayEdit: isManaged && isEditable,
    mayDelete: rules.canDelete(post, context) || (isManager && !post.workspace.not_editable),
  }
}

/**
 * Needs a document with an attachment; the action sheet offers this entry only for those.
 */
export const openAttachment = ({ attachment, post }: DocumentItem, isSaved = false) =>
  openFile(attachment!, post.security_level, isSaved)

const openLink = ({ link }: DocumentItem) =>
  Config.openUrl(`${Config.apiUrl}/download/links/${link!.id}/user/${User.getUserObject()!.id}`)

/**
 * Files can hang on the post itself or on the answers to its form, so a lookup by id has to go
 * through both.
 */
const getFiles = (post: Post) => [...post.attachments, ...post.workspace_form_input_values.flatMap(getAnswerFiles)]

function renameDocument({ attachment, post }: DocumentItem) {
  const file = attachment!
  // Reads the post anew and picks the file by its id. If the post no longer lists it, the copy at
  // hand stands in, so the result is never undefined.
  const load = async () => getFiles(await Posts.readPost(post.id)).find(({ id }) => id === file.id) ?? file
  const question = (defaultValue: string, error: string | null) =>
    Alert.showPrompt({
      title: t('ATTACHMENT_RENAME_PROMPT_TITLE'),
      text: t('ATTACHMENT_RENAME_PROMPT_TEXT'),
      placeholder: 'my_file.png',
      defaultValue,
      error,
      button: choice('UI_EDIT'),
    })
  return askUntilStored(file.name, 'ATTACHMENT_RENAME_PROMPT_FAIL', question, async (name, outcome) => {
    // A name of nothing but spaces ends here, and no request is made.
    if (!name.trim()) return true
    return changeText(file, 'name', keepEnding(name, file.name), {
      subject: `file ${file.id}`,
      labels: () => ({ name: t('ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL') }),
      load,
      // The new name goes into both name and custom_name, along with the other fields of the file
      // as the row knows them.
      save: ({ name }) => Attachment.update({ attachment: { ...file, name, custom_name: name } }),
      done: 'ATTACHMENT_RENAME_PROMPT_DONE',
      ...outcome,
    })
  })
}

/** The list may know less of a post than an editor needs. */
async function editPost({ post }: DocumentItem) {
  const [whole] = await Posts.getPostById(post.id)
  runAction('openComposer', { post: whole })
}

async function movePost({ post }: DocumentItem) {
  // The panel picks from workspace.folders and would show none if they were missing, so they are
  // fetched first. An empty list counts as known and isn't fetched again.
  const workspace = post.workspace.folders ? post.workspace : await Workspaces.getWorkspaceFolders(post.workspace.id)
  const answer = await ask(MoveFolder.createPanel({ workspace, post }))
  if (!answer) return
  // No folder in the answer means the top of the workspace, sent as null. That differs from no
  // answer at all, which has already returned above.
  const send = () => Posts.movePostToNewFolder(post.id, workspace.id, answer.folder?.id ?? null)
  const reload = whileHere(reloadState)
  // The page reloads after a stored move and after a refused one, so the row isn't patched by
  // hand.
  await act(post, 'folder', { send, settle: reload, done: 'ATTACHMENT_MOVED', refused: reload })
}

/** Whether the post still holds what the row of the list shows. */
function holds(now: Post, { attachment, link, post }: DocumentItem) {
  // Files are matched by id, so one that was merely renamed still counts as held.
  if (attachment) return getFiles(now).some(({ id }) => id === attachment.id)
  // A link is compared by its address, and a post that has lost its link doesn't match. For plain
  // posts, null and empty content are the same.
  return link ? now.link?.url === link.url : (now.content || '') === (post.content || '')
}

/**
 * Removes the whole post, even when the row shows just one of its files.
 */
async function deletePost(document: DocumentItem, onDeleted: () => void) {
  const { post, attachment, link } = document
  const load = async () => ({ now: await Posts.readPost(post.id) })
  // What is compared is a single yes or no. With nothing loaded it is true, and it turns false
  // only when the loaded post no longer holds the row's file, link or text. Other changes to the
  // post, such as a further attachment, leave it true.
  const seen = see<{ now?: Post }>({}, ({ now }) => !now || holds(now, document), { load })
  // The subject is the post's text, or else the file's name, or else the link's title; empty text
  // falls through just as null does.
  const question = {
    title: t('POST_DELETE_CONFIRM_TITLE'),
    subject: getBeginning({ ...post, content: post.content || attachment?.name || link?.title }),
    text: t('POST_DELETE_CONFIRM_TEXT'),
    button: warning('POST_DELETE_CONFIRM_YES'),
  }
  const send = () => Posts.delete(post.id)
  const messages = { done: 'POST_DELETE_DONE', failed: toRemovalFailure(post) }
  // The caller hears of the deletion only when act gives a truthy result; otherwise onDeleted
  // isn't run.
  if (!(await act(post, 'removal', { question, seen, send, ...messages, refused: whileHere(reloadState) }))) return
  onDeleted()
}

/** What one can do with a document, judged by the workspace of its own post. */
export function showDocumentActions(document: DocumentItem, onDeleted: () => void) {
  const { isManaged, mayEdit, mayDelete } = getRights(document)
  // Each isOffered may be a boolean or the attachment or link itself, since only its truthiness
  // counts. The related post is offered in every case, so the sheet is never empty.
  const entries = [
    {
      label: document.post.security_level === SecurityLevels.viewing ? 'UI_SEE_FILE' : 'DOWNLOAD_ATTACHMENT',
      isOffered: document.attachment,
      // Wrapped because run is given the document alone, while opening from the sheet also passes
      // isSaved as true.
      run: (given: DocumentItem) => openAttachment(given, true),
    },
    { label: 'QV_POST_VIEW_SHARE_LINK', isOffered: document.link, run: openLink },
    { label: 'ACTION_RENAME', isOffered: document.attachment && isManaged, run: renameDocument },
    { label: 'VIEW_RELATED_POST', isOffered: true, run: () => Tree.goToPost(document.post) },
    { label: 'POST_EDIT', isOffered: mayEdit && hasAction('openComposer'), run: editPost },
    { label: 'ACTION_MOVE', isOffered: isManaged, run: movePost },
    { label: 'POST_DELETE', isOffered: mayDelete, run: (given: DocumentItem) => deletePost(given, onDeleted) },
  ]
  const buttons = entries
    .filter(({ isOffered }) => isOffered)
    .map(({ label, run }) => ({
      label: t(label),
      classes: label === 'POST_DELETE' ? ['red', 'bold'] : [],
      callback: () => void run(document),
    }))
  Alert.showActionSheet({ title: t('CHAT_DETAILS_PANEL_ACTIONS_TITLE_LABEL'), buttons })
}
