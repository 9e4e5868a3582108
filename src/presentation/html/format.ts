import { computed } from 'vue'
import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'
import { breakLines } from './breaks'
import { clipTree, readMoreLimits, type Limits } from './clip'
import { hasEmojiNames } from './emoji'
import { finish } from './finish'
import { dressText, hasLinkFinder } from './links'
import { getFirstPages, getTexts, parse } from './markup'
import { remember } from './textCache'
import { getRest } from './untangle'

interface FormatOptions {
  /** Shortens the text. All tags stay closed. */
  clip?: Limits
  /** Also what comes after the first pages of a very long text. */
  isWhole?: boolean
  /** All links open a new window, also those to the platform itself. */
  isNewWindow?: boolean
}

// A text without any of these needs no formatting.
const worthALook = /[<&\r\n]|:[\w/+]|[^\s.][.@]\w/

/** What is drawn at once of a text: a longer one would hold up the page. Pictures in it don't count. */
const firstPages = { characters: 20_000, lines: 1000 }

const getTextsOutside = (selector: string, content: Node, pattern: RegExp) =>
  getTexts(content).filter((node) => pattern.test(node.data) && !node.parentElement?.closest(selector))

/** The tree of a text with its lines, and whether the text goes on. */
function read(text: string, isWhole = false) {
  const pages = isWhole ? text : getFirstPages(text)
  const { content } = parse(pages)
  const isLong = !isWhole && text.length > firstPages.characters
  const most = isLong ? firstPages.lines + 10 : undefined
  getTextsOutside('pre', content, /[\r\n]/).forEach((node) => breakLines(node, most))
  return { content, goesOn: (isLong && clipTree(content, firstPages)) || pages !== text }
}

/**
 * A preview of a few lines is as high as they are, whatever the text asks for. Its links and mentions lead nowhere: one
 * presses what they stand in.
 */
function makePreview(element: Element) {
  for (const name of ['style', 'width', 'height', 'href', 'data-id']) element.removeAttribute(name)
  if (element.nodeName === 'IMG') element.setAttribute('style', 'max-height: 2em')
}

function format(text: string, { clip, isWhole, isNewWindow }: FormatOptions) {
  const { content } = read(text, isWhole)
  getTextsOutside('a, pre, code', content, /[.@:]/).forEach(dressText)
  if (clip) clipTree(content, clip)
  if (clip?.lines) content.querySelectorAll('*').forEach(makePreview)
  return finish(content, isNewWindow)
}

/** Everything besides the text that changes its formatting. */
const surroundings = computed(() =>
  JSON.stringify([Config.links, hasEmojiNames(), hasLinkFinder(), !getRest(), User.getUserObject()?.id]),
)
const formats = new Map<string, (text: string) => string>()

/**
 * Turns a text that somebody has typed into HTML for the page, with links, line breaks and emoji. Show it with
 * `StoredHtml`.
 */
export function formatContent(text: string | null | undefined, options: FormatOptions = {}) {
  if (!text) return ''
  const { characters } = options.clip ? { ...readMoreLimits, ...options.clip } : firstPages
  if (text.length <= characters && !worthALook.test(text)) return text
  const key = JSON.stringify(options) + surroundings.value
  if (!formats.has(key))
    formats.set(
      key,
      remember((each) => format(each, options), 300),
    )
  return formats.get(key)!(text)
}

/** Whether the text goes on after what is drawn at once. */
export const isVeryLong = (text?: string | null) =>
  Boolean(text) && (text!.length > firstPages.characters || getFirstPages(text!) !== text) && read(text!).goesOn

/** Whether clipping would hide some of the text. */
export const isLongContent = (text?: string | null) => formatContent(text) !== formatContent(text, { clip: {} })
