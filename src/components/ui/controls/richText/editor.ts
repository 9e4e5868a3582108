import Quill from 'quill/core'
import { AlignClass } from 'quill/formats/align'
import { BackgroundStyle } from 'quill/formats/background'
import Blockquote from 'quill/formats/blockquote'
import Bold from 'quill/formats/bold'
import { ColorStyle } from 'quill/formats/color'
import Header from 'quill/formats/header'
import Italic from 'quill/formats/italic'
import Script from 'quill/formats/script'
import { SizeClass } from 'quill/formats/size'
import Strike from 'quill/formats/strike'
import Underline from 'quill/formats/underline'
import { Quill as QuillHelpers } from '@/services/quill'
import { Kept, ListEntry, Mention, NewLine, Picture, Player, quietFormats, SafeLink } from './formats'
import { indent } from './indent'
import { hurryOn, WholeList } from './longTexts'
import { openText } from './openText'
import { origins } from './origins'
import { Intake, matchers } from './reading/intake'
import { keepSelectedLine } from './typing/clicks'
import { DeletingInput, DeletingKeys } from './typing/deleteRange'
import { dragWords } from './typing/dragWords'
import { getEmojiKeys } from './typing/emojiKeys'
import { tellChosenLook } from './typing/goOn'
import { getKeys } from './typing/keys'
import { keepLineBreaks } from './typing/lineBreaks'
import { getLineKeys, keepKeyAtStart } from './typing/lineKeys'
import { keepLinkOnNewWords } from './typing/linkWords'
import { keepOutOfPieces } from './typing/pieces'
import { keepMentionsWhole } from './typing/wholeMentions'

Quill.register(
  Object.fromEntries(
    [
      ...[
        Bold,
        Italic,
        Underline,
        Strike,
        Script,
        Blockquote,
        Header,
        ListEntry,
        WholeList,
        SafeLink,
        Picture,
        Player,
        Mention,
        NewLine,
        Kept,
      ],
      ...[AlignClass, BackgroundStyle, ColorStyle, indent, SizeClass, ...quietFormats, ...origins],
    ].map((format) => [`formats/${'attrName' in format ? format.attrName : format.blotName}`, format]),
  ),
  true,
)
Quill.register({ 'modules/clipboard': Intake, 'modules/keyboard': DeletingKeys, 'modules/input': DeletingInput }, true)

export interface EditorOptions {
  /** Formats that pasted text may bring along. */
  allowed: string[]
  submit: () => void
  /** Hears of each change before anything else does: a failure of what comes behind it takes nothing from the text. */
  change?: () => void
}

/** An editor in an empty element, and the way in and out of it for stored texts. */
export function createEditor(holder: HTMLElement, { allowed, submit, change }: EditorOptions) {
  const editor: Quill = new Quill(holder, {
    modules: {
      clipboard: { allowed, matchers },
      keyboard: {
        bindings: {
          ...QuillHelpers.getBindings(submit),
          ...getKeys(() => editor),
          ...getLineKeys(() => editor),
          ...getEmojiKeys(() => editor),
        },
      },
    },
  })
  hurryOn(editor)
  // Silent is what only opens a text: this event tells of that, too.
  editor.on('editor-change', (...[type, , , source]) => {
    if (type === 'text-change' && source !== 'silent') change?.()
  })
  // Otherwise the caret of a word in a format comes back to it a moment later, when a phone has gone on to the next line.
  editor.on(Quill.events.COMPOSITION_BEFORE_END, () => (editor.selection.composing = false))
  tellChosenLook(editor)
  keepLinkOnNewWords(editor)
  keepOutOfPieces(editor)
  keepSelectedLine(editor)
  keepKeyAtStart(editor)
  keepLineBreaks(editor)
  keepMentionsWhole(editor)
  dragWords(editor)
  const open = (stored: string) => openText(stored, editor, (slice) => (editor.clipboard as Intake).read(slice))
  let text = open('')
  editor.on('text-change', () => text.showSurroundings())
  const read = (stored: string) => {
    text = open(stored)
    editor.history.clear()
  }
  return { editor, read, write: () => text.write() }
}
