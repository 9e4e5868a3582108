import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { quietly } from '@/core/http'
import { t } from '@/core/translations/translate'
import { findAddresses } from '@/presentation/html/findLinks'
import type { BoxMessage } from '@/services/chat/boxMessage'
import { Posts } from '@/services/posts/posts'
import { joinFiles, sendFiles } from '@/components/files/joinDocument/joinFiles'

/** Where something is being written: a conversation's box, or a forward. */
interface Target {
  message: BoxMessage
}

export const takesFiles = () => Config.allow_files_in_channels !== false

export async function addDocument(target: Target) {
  const files = await joinFiles({ multiple: true })
  target.message.attachments.unshift(...files) // of the next message, if the one before has left meanwhile
}

export function takeDropped(event: DragEvent, target: Target) {
  event.preventDefault()
  target.message.attachments.unshift(...sendFiles([...(event.dataTransfer?.files ?? [])]))
}

/** Of several pictures, the first one. */
function uploadPastedImage({ clipboardData }: ClipboardEvent, target: Target) {
  const files = [...(clipboardData?.items ?? [])].map((item) => item.getAsFile())
  const image = files.find((file) => file?.type.includes('image/'))
  if (image) target.message.attachments.unshift(...sendFiles([image]))
}

/** The last address of a pasted text gets its preview, in place of an earlier one. */
async function linkifyPastedText({ clipboardData }: ClipboardEvent, { message }: Target) {
  const address = findAddresses(clipboardData?.getData('text/plain') ?? '').at(-1)
  if (!address) return
  Alert.showToast({ text: t('CHAT_CHANNEL_GENERATE_LINK'), duration: -1 })
  const preview = quietly(Posts.getLinkInfo(address)).catch(() => null)
  message.preview = preview // a message that leaves meanwhile waits for it
  const link = await preview
  Alert.hideToast()
  if (message.preview !== preview) return // another one was pasted since
  message.preview = undefined
  if (link) message.link = link
}

export function onTextareaPaste(event: ClipboardEvent, target: Target) {
  if (takesFiles()) uploadPastedImage(event, target)
  linkifyPastedText(event, target)
}
