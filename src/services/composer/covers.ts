import { User } from '@/core/user/user'
import { Attachment } from '@/services/files/attachment/attachment'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { SharedResource } from '@/services/knowledge/resources/records'
import { toAttachments } from '@/services/files/uploads/joinedFiles'
import { getOwnFiles, isCoverAlone } from '@/services/posts/answers'
import type { Post } from '@/services/posts/records'
import type { EditedPost, FilesAnswer, Writing } from './records'

/** The picture that stands for a post in the condensed view. */

const isShowable = (file?: FileAttachment | null) =>
  Attachment.isImageAttachment(file) || Attachment.isVideoAttachment(file)

const getAnswers = ({ workspace }: Writing) =>
  (workspace?.workspace_form?.workspace_form_inputs ?? [])
    .filter(({ type }) => type === 'file' || type === 'files')
    .map(({ type, value }) => ({ type, ...(value as Partial<FilesAnswer> | null) }))

/** A file that is still on its way has no name with the server. */
export const isSameFile = (one?: FileAttachment | null, other?: FileAttachment | null) =>
  one === other || Boolean(one?.hard_name && one.hard_name === other?.hard_name)

/** The files of the answers, then those of the post itself. */
export const getVideosAndImages = (writing: Writing): FileAttachment[] =>
  [...getAnswers(writing).flatMap(({ attachments = [] }) => attachments), ...(writing.form.attachments ?? [])].filter(
    isShowable,
  )

export const getSharedResourcesVideosAndPhotos = (writing: Writing): SharedResource[] =>
  [
    ...getAnswers(writing).flatMap(({ sharedResources = [] }) => sharedResources),
    ...(writing.form.shared_resources ?? []),
  ].filter(({ attachment }) => isShowable(attachment))

export const workspaceAllowDisplayAttachmentInStackedView = ({ workspace }: Writing) =>
  Boolean(workspace?.allow_display_attachment_in_stacked_view) || User.hasRole('HAS_AUTO_MEDIA_THUMBNAIL_STACKED_VIEW')

/** The cover as the server expects it, once it is there. */
export const toStoredCover = ({ stacked_attachment: cover }: EditedPost) => cover && (toAttachments([cover])[0] ?? null)

/**
 * What goes with the post. Readers who open it see no marked cover, so one that was pasted or joined leaves without the mark.
 * What was added as a cover alone, and has given way to another one, stays behind.
 */
export function toSentFiles(writing: Writing) {
  const { attachments, shared_resources, stacked_shared_resource: resource } = writing.form
  const hasCovers = workspaceAllowDisplayAttachmentInStackedView(writing)
  const cover = toStoredCover(writing.form)
  const isSent = (file: FileAttachment) => !hasCovers || !file.isOnlyCover || isSameFile(file, cover)
  const toSent = ({ isOnlyCover, ...file }: FileAttachment): FileAttachment =>
    file.thumbnail && isSameFile(file, cover) ? { ...file, thumbnail: hasCovers && Boolean(isOnlyCover) } : file
  return {
    attachments: attachments && toAttachments(attachments).filter(isSent).map(toSent),
    shared_resources: shared_resources?.filter(
      ({ id, attachment }) => !hasCovers || !attachment?.thumbnail || id === resource?.id,
    ),
    stacked_attachment: cover && toSent(cover),
  }
}

/** Gives the cover of a stored post the marks that it has in the form. */
export function openCover(post: EditedPost) {
  const cover = post.attachments?.find((file) => isSameFile(file, post.stacked_attachment))
  if (cover && isCoverAlone(post as Post, cover)) cover.isOnlyCover = true
  else if (cover && post.workspace_form_input_values?.length && getOwnFiles(post as Post).includes(cover))
    cover.thumbnail = true
}

/** Whether a file of the post itself is shown among its covers. All others are listed below what is written. */
export const isAmongCovers = (writing: Writing, file?: FileAttachment | null) =>
  Boolean(file?.thumbnail) && workspaceAllowDisplayAttachmentInStackedView(writing) && isShowable(file)

export const hasCustomFieldWithAttachment = (writing: Writing) =>
  getAnswers(writing).some(({ type, attachments }) => type === 'file' && Boolean(attachments?.length))

/** Whether there is a new video: the server has to convert it before the post can be shown. */
export const hasVideoAttachment = (writing: Writing) =>
  [...getAnswers(writing).flatMap(({ attachments = [] }) => attachments), ...(writing.form.attachments ?? [])].some(
    ({ id, type }) => !id && type.startsWith('video/'),
  )

/**
 * Keeps the chosen cover if its file is still there. Otherwise takes the first picture, then the first video, or none.
 */
export function settleCover(writing: Writing) {
  const { form } = writing
  const files = getVideosAndImages(writing)
  const resources = getSharedResourcesVideosAndPhotos(writing)
  const file = files.find((each) => isSameFile(each, form.stacked_attachment))
  const resource = resources.find(({ id }) => id === form.stacked_shared_resource?.id)
  form.stacked_attachment = file ?? (resource ? null : (files.find(Attachment.isImageAttachment) ?? files[0] ?? null))
  form.stacked_shared_resource = form.stacked_attachment ? null : (resource ?? resources[0] ?? null)
  if (workspaceAllowDisplayAttachmentInStackedView(writing))
    form.display_attachment_in_stacked_view = files.length + resources.length > 0
}
