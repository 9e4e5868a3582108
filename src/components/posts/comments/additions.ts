import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import { findAddresses } from '@/filters/html/findAddresses'
import { striptags } from '@/filters/text'
import type { UploadedFile } from '@/services/files/uploads/records'
import { toAttachment } from '@/services/files/uploads/toAttachment'
import { sendWithNotice, toUploads } from '@/services/files/uploads/uploads'
import { Posts } from '@/services/posts/posts'
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { ask } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import type { Draft } from './drafts'
import type { JoinedFile } from '@/services/files/uploads/joinedFiles'

/** They show at once, each with its progress or what is wrong with it. */
const attach = (draft: Draft, files: JoinedFile[]) => draft.files.unshift(...files)

/** Browsers call every copied picture "image". */
function nameCopy(file: File) {
  const extension = Config.getExtensionFromMimeType(file.type)
  const isCopy = /^image\.\w+$/.test(file.name) && extension
  return isCopy ? new File([file], `CopiedFromClipboard.${extension}`, { type: file.type }) : file
}

export async function chooseFiles(draft: Draft) {
  const onChosen = (files: UploadedFile[]) => attach(draft, files)
  const answer = await ask(JoinDocument.createPanel({ multiple: true, invisible: true, onChosen }))
  // On Android a dialog opens instead, and hands the files over only once they are uploaded.
  const isNew = ({ hard_name }: UploadedFile) => !draft.files.some((file) => file.hard_name === hard_name)
  if (answer) attach(draft, answer.files.filter(isNew).map(toAttachment))
}

/** Pasted or dropped. */
export async function addFiles(draft: Draft, files: File[]) {
  const uploads = toUploads(files.map(nameCopy))
  attach(draft, uploads)
  await sendWithNotice(uploads)
}

const looked = new WeakMap<Draft, string>()

/** Puts the preview of a web address under the text. The latest address wins. */
async function lookUp(draft: Draft, address: string) {
  looked.set(draft, address)
  const link = await quietly(Posts.getLinkInfo(address)).catch(() => null)
  if (link && looked.get(draft) === address) draft.link = link
}

export async function addPastedLink(draft: Draft, address: string) {
  Alert.showToast({ text: t('CHAT_CHANNEL_GENERATE_LINK'), duration: -1 })
  await lookUp(draft, address)
  Alert.hideToast()
}

/** An address counts as typed once something follows it. One whose preview was taken away stays without. */
export function followTypedLinks(draft: Draft) {
  const address = findAddresses(striptags(draft.content).replace(/\S+$/, '')).at(-1)
  const isKnown = looked.get(draft) === address || findAddresses(striptags(draft.original.content)).includes(address!)
  if (address && !isKnown) lookUp(draft, address)
}
