/*
 * Brings files and shared documents into a post, or into the answer of one field of a workspace's
 * own form. The functions that take an editor change its form directly and end by settling the
 * cover, since the lists it depends on have just changed. Those that take an input leave the given
 * answer alone and return a new one, or null when nothing was chosen. Pasted and dropped files go
 * through the same path as other files of the device, after those already joined are sorted out.
 */
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { sendFiles } from '@/components/files/joinDocument/joinFiles'
import type { JoinOptions } from '@/components/files/joinDocument/options'
import { noticeUpload } from '@/components/files/joinDocument/uploadNotice'
import { ask, tell } from '@/core/alert/questions'
import { hasAction, runAction } from '@/core/navbar/actions'
import { t } from '@/core/translations/translate'
import { isAmongCovers, settleCover, workspaceAllowDisplayAttachmentInStackedView } from '@/services/composer/covers'
import { workspaceHasCustomForm } from '@/services/composer/options'
import type { FilesAnswer } from '@/services/composer/records'
import type { FileAttachment } from '@/services/files/attachment/records'
import { isStored, toAttachment } from '@/services/files/uploads/toAttachment'
import { isUpload } from '@/services/files/uploads/joinedFiles'
import { settleFiles, withoutFile } from '@/services/files/uploads/uploads'
import type { SharedResource } from '@/services/knowledge/resources/records'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { setFolder, type Editor } from './editor'

/** Whether there is a shared library to choose from. */
export const hasVisualCollectionRootCategory = () => hasAction('selectSharedDocuments')

const chooseFiles = (options: Partial<JoinOptions>) =>
  ask(JoinDocument.createPanel({ invisibleAtStartup: true, ...options }))
/**
 * A dismissed choice becomes an empty list, so callers need only look at the length.
 */
const chooseResources = async (options: { multiple: boolean; onlyImages?: boolean }) =>
  ((await ask(Promise.resolve(runAction('selectSharedDocuments', options)))) ?? []) as SharedResource[]

/** New files come first. A cover isn't listed among the files. */
function attach({ form }: Editor, files: FileAttachment[], isCover: boolean) {
  // The key isOnlyCover is left out for ordinary files, not set to false.
  const marks = { thumbnail: isCover, ...(isCover && { isOnlyCover: true }) }
  form.attachments = [...files.map((file) => ({ ...file, ...marks })), ...(form.attachments ?? [])]
}

export async function addAttachment(editor: Editor, asPicture = false) {
  const folders = editor.workspace?.folders
  // A picture is chosen alone. Otherwise several files may be, and folders are offered only where
  // the workspace has some: a length of 0 or undefined spreads to nothing.
  const answer = await chooseFiles({
    multiple: !asPicture,
    ...(asPicture ? { accept: 'image/*' } : folders?.length && { folders, forceFolder: editor.folder?.id }),
  })
  if (!answer?.files.length) return
  const files = answer.files.map(toAttachment)
  attach(editor, files, asPicture)
  // A post has one chosen cover, either a file or a shared resource, so setting one clears the
  // other.
  if (asPicture) Object.assign(editor.form, { stacked_attachment: files[0], stacked_shared_resource: null })
  if (answer.folder) setFolder(editor, answer.folder)
  settleCover(editor)
}

export async function openSelectSharedDocuments(editor: Editor, asPicture = false) {
  const { form } = editor
  const chosen = await chooseResources({ multiple: !asPicture, onlyImages: asPicture })
  if (!chosen.length) return
  if (asPicture) {
    const [{ attachment, ...resource }] = chosen
    // Marks a copy, so the record handed over by the library stays as it was. The same copy then
    // serves as cover and as list entry.
    chosen[0] = { ...resource, attachment: attachment && { ...attachment, thumbnail: true } }
    Object.assign(form, { stacked_attachment: null, stacked_shared_resource: chosen[0] })
  }
  // Unlike files, which are put in front, resources are added at the end.
  form.shared_resources = [...(form.shared_resources ?? []), ...chosen]
  settleCover(editor)
}

export function removeAttachment(editor: Editor, file: FileAttachment) {
  editor.form.attachments = withoutFile(editor.form.attachments ?? [], file)
  settleCover(editor)
}

export function removeSharedResource(editor: Editor, resource: SharedResource) {
  // Compares by identity, not by id: pass the very entry of the list, as an equal copy would
  // remove nothing.
  editor.form.shared_resources = editor.form.shared_resources?.filter((each) => each !== resource)
  settleCover(editor)
}

const isPicture = ({ type }: Pick<File, 'type'>) => type.startsWith('image/')

/**
 * Sends files of this device for the post. A picture becomes a cover where there are covers. Beside answers, readers see
 * nothing but what is marked like one.
 */
export function takeFiles(editor: Editor, chosen: File[]) {
  const files = sendFiles(chosen)
  const hasCovers = workspaceAllowDisplayAttachmentInStackedView(editor)
  for (const file of files) file.thumbnail = workspaceHasCustomForm(editor) || (hasCovers && isPicture(file))
  // Refused files stay out of the form but are still returned, so that the caller can report on
  // them.
  editor.form.attachments = [...files.filter(({ refusal }) => !refusal), ...(editor.form.attachments ?? [])]
  settleCover(editor)
  return files
}

async function isSameContent(one: File, other: File) {
  // Spares reading files that can't be equal. It also guards the comparison below, which runs over
  // the first file only: 3 bytes would otherwise match a file of 5 that begins with them.
  if (one.size !== other.size) return false
  const [bytes, others] = (await Promise.all([one.arrayBuffer(), other.arrayBuffer()])).map(
    (each) => new Uint8Array(each),
  )
  return bytes.every((byte, index) => byte === others[index])
}

/**
 * Covers stand far below the text: people are told, and what they paste once more to be sure is joined once. Of several
 * pictures in the clipboard, the first one counts.
 */
export async function handlePastedFiles(editor: Editor, given: File[], areDropped = false) {
  const picture = given.find(isPicture)
  // With two pictures and a PDF, pasting keeps the first picture and the PDF, while dropping keeps
  // all three.
  const wanted = areDropped ? given : given.filter((file) => file === picture || !isPicture(file))
  // Only uploads of this device carry a native file whose bytes can be compared.
  const joined = (editor.form.attachments ?? []).filter(isUpload)
  async function findSame(file: File) {
    for (const each of joined) if (await isSameContent(each.native, file)) return each
  }
  // Keeps the order of the wanted files, with undefined for a new one, so that the index below
  // finds the right entry.
  const known = await Promise.all(wanted.map(findSame))
  const added = takeFiles(
    editor,
    wanted.filter((_, index) => !known[index]),
  )
  // Files joined earlier count too, so pasting one again still gets an answer.
  const files = [...known.filter((file) => file !== undefined), ...added]
  const isThere = await noticeUpload(settleFiles(files))
  const stored = files.filter(isStored)
  if (!isThere || !stored.length) return
  const section = t('EDITOR_OPTIONS_SECTIONS_STACKED')
  // One cover among several files is enough to name the section where it stands.
  if (stored.some((file) => isAmongCovers(editor, file))) tell(['UI_PICTURE_JOINED_BELOW', { section }])
  else tell('JOIN_DOCUMENT_FILE_UPLOAD_DONE_TOAST')
}

/** The answer with files or documents added, or in place of the one that a single field holds. */
const extend = <Entry>(known: Entry[] = [], added: Entry[], isMultiple: boolean) =>
  isMultiple ? [...known, ...added] : added.slice(0, 1)

type FilesInput = Pick<WorkspaceFormInput, 'type' | 'extensions'>

export async function addCustomAttachment(input: FilesInput, value?: Partial<FilesAnswer> | null) {
  const multiple = input.type === 'files'
  // An empty list of extensions is passed on as null, like a missing one.
  const allowedExtensions = input.extensions?.length ? input.extensions : null
  const answer = await chooseFiles({ multiple, allowedExtensions })
  const { attachments, sharedResources = [] } = value ?? {}
  if (!answer?.files.length) return null
  // With a known file a and the new files b and c, a field of type files holds a, b, c, and any
  // other holds b alone. Shared documents are kept either way.
  return { sharedResources, attachments: extend(attachments, answer.files.map(toAttachment), multiple) }
}

export async function openSelectCustomSharedDocuments(input: FilesInput, value?: Partial<FilesAnswer> | null) {
  const multiple = input.type === 'files'
  const chosen = await chooseResources({ multiple })
  const { attachments = [], sharedResources } = value ?? {}
  return chosen.length ? { attachments, sharedResources: extend(sharedResources, chosen, multiple) } : null
}
