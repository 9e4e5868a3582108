import type Quill from 'quill/core'
import type { Delta } from 'quill/core'

/** What is written in place of words that a link had. */
interface Writing {
  start: number
  end: number
  address: string
  extent: keyof typeof extents
  /** Something has been written: taken back, the next letters still take its place. */
  hasBegun?: boolean
}

/**
 * Where a link ends in what is written in place of its words, and what is over then. A sign behind it belongs to it when
 * a letter follows.
 */
const extents = {
  /** Behind what is left of the link, whose last letters somebody mends. */
  word: { end: /[.,;:!?…)»]{0,9}(?:\s|$)/, isOver: /\s/ },
  /** In place of selected words. */
  sentence: { end: /\s{0,9}(?:[.!?…]{1,9}(?:\s|$)|$)/, isOver: /[.!?…]\s/ },
  /** Others than the link's were selected as well. */
  none: { end: /^/, isOver: /^/ },
}
/** Whoever writes another address in place of a link's words means that one. */
const isAddress = /:\/\/|www\.|\w@\w|\w\.[a-z]{2}/i

const getLink = ({ ops }: Delta) => ops[0]?.attributes?.link as string | undefined
const isBlank = (text: unknown) => typeof text === 'string' && !text.trim()

/** The link that stands at a place of a text, or ends there, with its words. */
function findLink({ ops }: Delta, index: number) {
  let start = 0
  for (const { insert, attributes } of ops) {
    const end = start + (typeof insert === 'string' ? insert.length : 1)
    if (attributes?.link && start < index && index <= end)
      return { start, end, words: insert, address: attributes.link as string }
    start = end
  }
}

/** An address that leads to itself: readers get its link wherever it stands, so it needs none of its own. */
const isItself = (words: unknown, address: string) =>
  address.replace(/^(?:https?:\/\/|mailto:)/, '') === `${words}`.replace(/^https?:\/\//, '')

/** Where words are typed in place of a link's, browsers leave the link on the first letter alone, or on none. */
export function keepLinkOnNewWords(editor: Quill) {
  let writing: Writing | undefined

  function setLink(start: number, end: number, address: string | false) {
    const { ops } = editor.getContents(start, end - start)
    if (ops.some(({ attributes }) => (attributes?.link ?? false) !== address))
      editor.formatText(start, end - start, 'link', address, 'api')
  }

  function begin(start: number, gone: Delta): Writing | undefined {
    const address = getLink(gone)
    const isWhole = gone.ops.every(({ insert, attributes }) => isBlank(insert) || attributes?.link === address)
    return address ? { start, end: start, address, extent: isWhole ? 'sentence' : 'none' } : undefined
  }

  /** Whether something is left of the link, for whoever mends it: others take it away. */
  const isLeft = ({ start, address }: Writing) =>
    [start - 1, start].some((index) => index >= 0 && getLink(editor.getContents(index, 1)) === address)

  /** Once all has come that belongs to the same key. */
  function settle() {
    if (!writing || editor.composition.isComposing) return
    const { start, end, address } = writing
    const caret = editor.getSelection()
    if (caret?.index !== end || caret.length) return (writing = undefined)
    if (start === end) {
      if (isLeft(writing)) writing.extent = 'word'
      else if (!writing.hasBegun) writing = undefined
      return
    }
    writing.hasBegun = true
    // Within a link, all is its own.
    if (getLink(editor.getContents(end, 1)) === address) {
      setLink(start, end, address)
      return (writing = undefined)
    }
    const written = editor.getText(start, end - start)
    const { end: border, isOver } = extents[writing.extent]
    const linkEnd = start + (writing.extent === 'sentence' && isAddress.test(written) ? 0 : written.search(border))
    setLink(start, linkEnd, address)
    setLink(linkEnd, end, false)
    if (isOver.test(written)) writing = undefined
  }

  editor.on('text-change', ({ ops }, before, source) => {
    if (source !== 'user') return
    const index = typeof ops[0].retain === 'number' && !ops[0].attributes ? ops[0].retain : 0
    const changes = ops.slice(index ? 1 : 0)
    const gone = changes.reduce((sum, op) => sum + (op.delete ?? 0), 0)
    const text = changes.map(({ insert = '' }) => insert).join('')
    const old = findLink(before, index + gone)
    const isChanged = old && (gone || text) && old.start <= index && (index < old.end || /^\S/.test(text))
    if (isChanged && isItself(old.words, old.address)) {
      writing = undefined
      return queueMicrotask(() => setLink(old.start, old.end - gone + text.length, false))
    }
    const goesOn = writing && index + gone === writing.end && index >= writing.start
    if (!goesOn) writing = begin(index, before.slice(index, index + gone))
    const isTyped = changes.every(
      ({ retain, insert = '', attributes }) =>
        !retain && typeof insert === 'string' && (attributes?.link ?? writing?.address) === writing?.address,
    )
    if (!isTyped || text.includes('\n') || editor.history.ignoreChange) writing = undefined
    if (writing) writing.end = index + text.length
    queueMicrotask(settle)
  })
  // The caret may tell of a letter before the text does.
  editor.on('selection-change', () => queueMicrotask(settle))
}
