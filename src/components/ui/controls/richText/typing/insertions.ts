import type Quill from 'quill/core'
import { toFrameAddress } from '@/presentation/html/addresses'
import { withoutLastBreak } from './clicks'
import { readAddress } from './typedAddress'

/** A picture within the text: its address and the words that stand for it. */
export interface RichImage {
  address: string
  text?: string
}

export interface TextRange {
  index: number
  length?: number
}

export function insertText(editor: Quill, text: string, { index }: TextRange) {
  editor.insertText(index, text, 'user')
  editor.setSelection(index + text.length, 'user')
}

export function insertImage(editor: Quill, { address, text = '' }: RichImage, { index }: TextRange) {
  editor.insertEmbed(index, 'image', address, 'user')
  if (text) editor.formatText(index, 1, 'alt', text, 'user')
  editor.setSelection(index + 1, 'user')
}

// Pages on which a video is watched, and the address of their player.
const players: [RegExp, string][] = [
  [
    /^https?:\/\/(?:(?:www|m)\.)?youtube\.com\/(?:watch\?(?:.*&)?v=|shorts\/|live\/)([\w-]+)/,
    'https://www.youtube.com/embed/',
  ],
  [/^https?:\/\/youtu\.be\/([\w-]+)/, 'https://www.youtube.com/embed/'],
  [/^https?:\/\/(?:www\.)?vimeo\.com\/(\d+)/, 'https://player.vimeo.com/video/'],
  [/^https?:\/\/(?:www\.)?dailymotion\.com\/video\/(\w+)/, 'https://www.dailymotion.com/embed/video/'],
]

export function toPlayerAddress(address: string) {
  for (const [page, player] of players) {
    const id = page.exec(address)?.[1]
    if (id) return player + id
  }
  return address
}

/** Links the selected words, or writes the address itself. */
export function insertLink(editor: Quill, written: string, range: TextRange) {
  const address = readAddress(written)
  const { index, length } = withoutLastBreak(editor, { length: 0, ...range })
  if (length) editor.formatText(index, length, 'link', address, 'user')
  else editor.insertText(index, written, 'link', address, 'user')
  editor.setSelection(index + (length || written.length), 'user')
}

/** Takes away the link of the selected words, or the one on which the caret stands; false when there is none. */
export function removeLink(editor: Quill, { index, length }: TextRange) {
  if (!editor.getFormat(index, length).link) return false
  const [leaf, offset] = editor.getLeaf(index)
  if (length) editor.formatText(index, length, 'link', false, 'user')
  else editor.formatText(index - offset, leaf!.length(), 'link', false, 'user')
  return true
}

/** A video whose player may not be shown stays a link. */
export function insertVideo(editor: Quill, written: string, { index }: TextRange) {
  const player = toPlayerAddress(readAddress(written) ?? '')
  if (!toFrameAddress(player)) return insertLink(editor, written, { index })
  editor.insertEmbed(index, 'video', player, 'user')
  editor.setSelection(index + 1, 'user')
}
