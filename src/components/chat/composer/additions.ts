import { Alert } from '@/core/alert/alert'
import { ask } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { quietly } from '@/core/http'
import { t } from '@/core/translations/translate'
import { findAddresses } from '@/filters/html/findAddresses'
import type { BoxFile, BoxMessage } from '@/services/chat/outbox'
import type { UploadedFile } from '@/services/files/uploads/records'
import { toAttachment } from '@/services/files/uploads/toAttachment'
import { sendWithNotice, tellProblems, toUploads } from '@/services/files/uploads/uploads'
import { Posts } from '@/services/posts/posts'
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'

/** Where something is being written: a conversation's box, or a forward. */
export interface Target {
  message: BoxMessage
  /** What is still being fetched for it. */
  pending: number
}

export const takesFiles = () => Config.allow_files_in_channels !== false

export async function addDocument(target: Target) {
  // The message may have left meanwhile: then they go with the next one.
  const attach = (files: BoxFile[]) => target.message.attachments.unshift(...files)
  const onChosen = (files: UploadedFile[]) => attach(files.filter(({ size }) => size > 0))
  const answer = await ask(JoinDocument.createPanel({ invisible: true, multiple: true, onChosen }))
  // On Android a dialog opens instead, and hands the files over only once they are uploaded.
  const isNew = ({ hard_name }: UploadedFile) =>
    !target.message.attachments.some((file) => file.hard_name === hard_name)
  if (answer) attach(answer.files.filter(isNew).map(toAttachment))
}

/** Of several pictures, the first one. */
export async function uploadPastedImage({ clipboardData }: ClipboardEvent, target: Target) {
  const files = [...(clipboardData?.items ?? [])].map((item) => item.getAsFile())
  const image = files.find((file) => file?.type.includes('image/'))
  if (!image) return
  const uploads = toUploads([image])
  target.message.attachments.unshift(...uploads)
  await sendWithNotice(uploads)
  tellProblems(uploads)
}

/** The last address of a pasted text gets its preview, in place of an earlier one. */
export async function linkifyPastedText({ clipboardData }: ClipboardEvent, target: Target) {
  const address = findAddresses(clipboardData?.getData('text/plain') ?? '').at(-1)
  if (!address) return
  target.pending++
  Alert.showToast({ text: t('CHAT_CHANNEL_GENERATE_LINK'), duration: -1 })
  const link = await quietly(Posts.getLinkInfo(address)).catch(() => null)
  Alert.hideToast()
  if (link) target.message.link = link
  target.pending--
}

export function onTextareaPaste(event: ClipboardEvent, target: Target) {
  if (takesFiles()) uploadPastedImage(event, target)
  linkifyPastedText(event, target)
}
