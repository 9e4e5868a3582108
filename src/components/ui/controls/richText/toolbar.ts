/** One choice of a menu; null takes the format away. */
export interface ToolbarChoice {
  value: string | number | null
  /** Key of its name. */
  name: string
  icon?: string
}

interface Tool {
  /** Key of its name. */
  name: string
  icon: string
  /** The format that it gives to the text, always the same or one of several. */
  format?: string
  value?: string | true
  choices?: ToolbarChoice[]
  hasColors?: boolean
}

const sizes: ToolbarChoice[] = [
  { value: 'small', name: 'UI_SMALL' },
  { value: null, name: 'UI_NORMAL' },
  { value: 'large', name: 'UI_LARGE' },
]

const tools = {
  bold: { name: 'UI_BOLD', icon: 'text-bold', format: 'bold', value: true },
  italic: { name: 'UI_ITALIC', icon: 'text-italic', format: 'italic', value: true },
  underline: { name: 'UI_UNDERLINE', icon: 'text-underline', format: 'underline', value: true },
  color: { name: 'UI_COLORS', icon: 'palette', format: 'color', hasColors: true },
  background: { name: 'UI_HIGHLIGHT', icon: 'brush', format: 'background', hasColors: true },
  header: {
    name: 'UI_HEADING',
    icon: 'text',
    format: 'header',
    choices: [
      { value: null, name: 'UI_PLAIN_TEXT' },
      { value: 1, name: 'UI_HEADING_1' },
      { value: 2, name: 'UI_HEADING_2' },
    ],
  },
  size: {
    name: 'UI_TEXT_SIZE',
    icon: 'text-size',
    format: 'size',
    choices: [...sizes, { value: 'huge', name: 'UI_HUGE' }],
  },
  /** For titles, which are large enough. */
  titleSize: { name: 'UI_TEXT_SIZE', icon: 'text-size', format: 'size', choices: sizes },
  blockquote: { name: 'UI_QUOTE', icon: 'quote', format: 'blockquote', value: true },
  ordered: { name: 'UI_NUMBERED_LIST', icon: 'list-numbers', format: 'list', value: 'ordered' },
  bullet: { name: 'UI_BULLETED_LIST', icon: 'paragraph-bullets', format: 'list', value: 'bullet' },
  outdent: { name: 'UI_OUTDENT', icon: 'arrow-double-left', format: 'indent', value: '-1' },
  indent: { name: 'UI_INDENT', icon: 'arrow-double-right', format: 'indent', value: '+1' },
  align: {
    name: 'UI_ALIGN',
    icon: 'align-left',
    format: 'align',
    choices: [
      { value: null, name: 'UI_LEFT', icon: 'align-left' },
      { value: 'center', name: 'UI_CENTER', icon: 'align-center' },
      { value: 'right', name: 'UI_RIGHT', icon: 'align-right' },
      { value: 'justify', name: 'UI_JUSTIFY', icon: 'navigation-menu' },
    ],
  },
  link: { name: 'UI_LINK', icon: 'link', format: 'link' },
  image: { name: 'UI_IMAGE', icon: 'picture' },
  video: { name: 'UI_VIDEO', icon: 'video-play' },
  emoji: { name: 'UI_EMOJI', icon: 'smiley-happy' },
} satisfies Record<string, Tool>

export type ToolName = keyof typeof tools

/** Groups of tools; "attach" is the place of a button of the screen's own, in the slot of that name. */
export type Toolbar = (ToolName | 'attach')[][]

export const toolbars = {
  full: [
    ['bold', 'italic', 'underline', 'color'],
    ['blockquote', 'ordered', 'bullet'],
    ['align'],
    ['link', 'image', 'video', 'emoji'],
  ],
  comment: [
    ['bold', 'italic', 'underline'],
    ['ordered', 'bullet'],
    ['link', 'attach', 'emoji'],
  ],
  plain: [['bold', 'italic', 'underline'], ['blockquote', 'ordered', 'bullet'], ['align'], ['link']],
  none: [],
} satisfies Record<string, Toolbar>

export const getTool = (name: ToolName): Tool => tools[name]

/** For screens whose platform has chosen no colours of its own. */
export const standardColors = [
  ...['#1c2333', '#566074', '#b3261e', '#c2410c', '#8f5200', '#0b7049', '#0e7490', '#2f5bd7', '#7a3fb0', '#b0306a'],
  ...['#ffffff', '#e1e5ed', '#f6c7c3', '#fbd0b5', '#fbe7a1', '#bfe8d4', '#b8e3ee', '#c5d3f8', '#dfcbf2', '#f5c6da'],
]

const simple = ['bold', 'italic', 'underline', 'list', 'start', 'indent', 'direction', 'link', 'newLine']

/** What pasted text keeps. Where pictures belong to the text, it keeps all that the toolbar offers, and whole pieces. */
export function getPastedFormats(toolbar: Toolbar) {
  const names = toolbar.flat().filter((name) => name !== 'attach')
  return names.includes('image')
    ? [...simple, 'kept', 'line', 'alt', 'width', 'height', ...names.map((name) => getTool(name).format ?? name)]
    : simple
}
