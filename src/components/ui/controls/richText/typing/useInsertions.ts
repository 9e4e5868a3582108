/*
 * Puts links, videos, pictures, signs and words into a rich text. Whatever the source, `insert`
 * does the work: it waits for the editor, settles the place, asks for what is to come, and hands
 * both to a function that writes. The place is settled before the question, so an open prompt
 * can't change it. `caret` is shared with the caller, and is only read here.
 */
import type Quill from 'quill/core'
import { shallowRef } from 'vue'
import { Alert, isCancelled } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import { readImage, resizeImage, toDataUrl } from '@/presentation/images/images'
import type { ToolName } from '@/components/ui/controls/richText/toolbar'
import { endWord } from './endWord'
import {
  insertImage,
  insertLink,
  insertText,
  insertVideo,
  removeLink,
  type TextRange,
  type RichImage,
} from './insertions'
import { readAddress } from './typedAddress'

/**
 * Null or undefined puts nothing into the text.
 */
export type ImageSource = () => Promise<RichImage | null | undefined>

const heaviest = 400_000
const widest = 1600

/** A picture that is part of the text itself; a photo becomes light enough for that. */
async function toImage(file: File): Promise<RichImage> {
  // Size is in bytes. Light files stay as they are, and so does a GIF or an SVG of any weight.
  if (file.size <= heaviest || !/jpeg|png|webp/.test(file.type)) return { address: await toDataUrl(file) }
  const { naturalWidth } = await readImage(file)
  // A photo 4000 wide becomes 1600; one of 1200 keeps its width.
  const width = Math.min(naturalWidth, widest)
  return { address: await toDataUrl(await resizeImage(file, { width, type: 'image/jpeg', quality: 0.85 })) }
}

async function fromDevice() {
  const [file] = await chooseFiles({ accept: 'image/*' })
  return file && toImage(file)
}

async function askAddress(title: string) {
  const button = { label: t('POST_JOIN_DOC_VALIDATE'), classes: ['bold'] }
  const ask = (refused?: string) =>
    Alert.showPrompt({
      title,
      placeholder: 'https://',
      button,
      defaultValue: refused,
      error: refused && t('UI_ADDRESS_OPENS_NOTHING'),
    })
  let typed = await ask()
  // Asks again, with the refused words in the field, until `readAddress` takes them; a prompt that
  // rejects ends this, too.
  while (!readAddress(typed)) typed = await ask(typed)
  // What was typed is handed on, not the completed address that `readAddress` gives.
  return typed.trim()
}

/** What is put into the text where the caret is or last was, or at the end while nobody has been in it. */
export function useInsertions(start: () => Promise<Quill | undefined>, getImageSource: () => ImageSource | undefined) {
  const caret = shallowRef<TextRange | null>(null)

  async function insert<Answer>(
    ask: () => Promise<Answer> | Answer,
    put: (editor: Quill, answer: NonNullable<Answer>, range: TextRange) => void,
    index?: number,
  ) {
    const editor = await start()
    if (!editor) return
    await endWord(editor)
    const wanted = index === undefined ? caret.value : { index }
    // The last break of a text stays behind all else: 'Titre' has length 6 with it, so its end is
    // 5.
    const end = editor.getLength() - 1
    // A remembered place may lie beyond a text that has become shorter; then the end is taken.
    const range = wanted && wanted.index <= end ? wanted : { index: end }
    try {
      const answer = await ask()
      if (answer) put(editor, answer, range)
    } catch (error) {
      // Only a cancelled question is swallowed, and the selection comes back; other failures reach
      // the caller.
      if (!isCancelled(error)) throw error
      editor.setSelection(range.index, range.length)
    }
  }

  const actions: Partial<Record<ToolName, () => Promise<void>>> = {
    async link() {
      const editor = await start()
      // Where `removeLink` has taken a link away, the same button asks for no new one.
      if (editor && caret.value && removeLink(editor, caret.value)) return
      await insert(() => askAddress(t('POST_JOIN_LINK_SELECT_TITLE')), insertLink)
    },
    video: () => insert(() => askAddress(t('QV_CREATE_CAMPAIGN_LINK_VIDEO')), insertVideo),
    image: () => insert(getImageSource() ?? fromDevice, insertImage),
    emoji: () => insert(() => Alert.showReactions(), insertText),
  }

  return {
    caret,
    run: (name: ToolName) => actions[name]?.(),
    insertText: (text: string, index?: number) => insert(() => text, insertText, index),
    insertImage: (image: RichImage, index?: number) => insert(() => image, insertImage, index),
    async insertPictures(files: File[]) {
      // One after the other, so that each picture finds its place in the text that the one before
      // has left.
      for (const file of files) await insert(() => toImage(file), insertImage)
    },
  }
}
