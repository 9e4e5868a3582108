import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { findAddresses } from '@/presentation/html/findLinks'
import { striptags } from '@/presentation/text'
import { Posts } from '@/services/posts/posts'
import { joinFiles, sendFiles } from '@/components/files/joinDocument/joinFiles'
import { quietly } from '@/core/http'
import type { Draft } from './drafts'

/** Browsers call every copied picture "image". */
function nameCopy(file: File) {
  const isCopy = /^image\.\w+$/.test(file.name) && file.type.startsWith('image/')
  return isCopy ? new File([file], file.name.replace('image', 'CopiedFromClipboard'), { type: file.type }) : file
}

/** Pasted or dropped. */
export const addFiles = (draft: Draft, files: File[]) => void draft.files.unshift(...sendFiles(files.map(nameCopy)))

export async function chooseFiles(draft: Draft) {
  const files = await joinFiles({ multiple: true })
  draft.files.unshift(...files)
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
  const [followed] = /^[\s\S]*\s/.exec(striptags(draft.content)) ?? ['']
  const address = findAddresses(followed).at(-1)
  const isKnown = looked.get(draft) === address || findAddresses(striptags(draft.original.content)).includes(address!)
  if (address && !isKnown) lookUp(draft, address)
}
