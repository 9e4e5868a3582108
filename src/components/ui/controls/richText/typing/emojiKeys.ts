import type Quill from 'quill/core'

/** What an emoji of several signs may begin and end with: a flag, a hand in its colour, a family, a figure in a box. */
const beginning = /^(?:\p{Extended_Pictographic}|\p{RI}|[\d#*]\ufe0f?\u20e3)/u
// Firefox finds no such sign by a class of several.
const end = /(?:\p{Extended_Pictographic}|\p{Emoji_Modifier}|\p{RI}|\ufe0f|\u20e3|\u{e007f})$/u

const toSigns = (text: string) => [...new Intl.Segmenter().segment(text)].map(({ segment }) => segment)

/** Keys that delete an emoji as a whole. Firefox would leave half of it. */
export const getEmojiKeys = (getEditor: () => Quill) => ({
  'emoji before': {
    key: 'Backspace',
    collapsed: true,
    prefix: end,
    handler({ index }: { index: number }, { prefix }: { prefix: string }) {
      const { length } = toSigns(prefix).at(-1)!
      getEditor().deleteText(index - length, length, 'user')
      return false
    },
  },
  'emoji behind': {
    key: 'Delete',
    collapsed: true,
    suffix: beginning,
    handler({ index }: { index: number }, { suffix }: { suffix: string }) {
      getEditor().deleteText(index, toSigns(suffix)[0].length, 'user')
      return false
    },
  },
})
