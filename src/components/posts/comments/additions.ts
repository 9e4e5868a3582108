import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { t } from '@/core/translations/translate'
import { findAddresses } from '@/filters/html/links'
import { striptags } from '@/filters/text'
import type { UploadedFile } from '@/services/files/uploads/records'
import { toAttachment, uploadFiles } from '@/services/files/uploads/uploads'
import { Posts } from '@/services/posts/posts'
import { JoinDocument } from '@/components/files/joinDocument/joinDocument'
import { ask } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import type { Draft } from './drafts'

async function attach(draft: Draft, upload: Promise<UploadedFile[]>) {
  draft.uploads++
  try {
    const files = await ask(upload)
    // Read only now: another file may have been taken away meanwhile.
    if (files) draft.attachments.unshift(...files.map(toAttachment))
  } finally {
    draft.uploads--
  }
}

/** Browsers call every copied picture "image". */
function nameCopy(file: File) {
  const extension = Config.getExtensionFromMimeType(file.type)
  const isCopy = /^image\.\w+$/.test(file.name) && extension
  return isCopy ? new File([file], `CopiedFromClipboard.${extension}`, { type: file.type }) : file
}

export const chooseFiles = (draft: Draft) =>
  attach(
    draft,
    JoinDocument.createPanel({ multiple: true, invisible: true }).then(({ files }) => files),
  )

/** Pasted or dropped. */
export const addFiles = (draft: Draft, files: File[]) => attach(draft, uploadFiles(files.map(nameCopy)))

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
  const isKnown = looked.get(draft) === address || findAddresses(striptags(draft.original)).includes(address!)
  if (address && !isKnown) lookUp(draft, address)
}
