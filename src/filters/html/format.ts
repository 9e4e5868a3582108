import { computed } from 'vue'
import { Config } from '@/core/config/config'
import { User } from '@/core/user/user'
import { breakLines } from './breaks'
import { clipTree, readMoreLimits, type Limits } from './clip'
import { hasEmojiNames } from './emoji'
import { finish } from './finish'
import { dressText, hasLinkFinder } from './links'
import { getTexts, parse } from './markup'
import { remember } from './textCache'

export interface FormatOptions {
  /** Shortened, with every tag closed. */
  clip?: Limits
  /** Links leave the current screen as it is, also those to the platform itself. */
  isNewWindow?: boolean
}

// A text without any of these is shown as it stands.
const worthALook = /[<&\r\n]|:[\w/+]|[^\s.][.@]\w/

function format(text: string, { clip, isNewWindow }: FormatOptions) {
  const { content } = parse(text)
  const getTextsOutside = (selector: string, pattern: RegExp) =>
    getTexts(content).filter((node) => pattern.test(node.data) && !node.parentElement?.closest(selector))
  getTextsOutside('a, pre, code', /[.@:]/).forEach(dressText)
  getTextsOutside('pre', /[\r\n]/).forEach(breakLines)
  if (clip) clipTree(content, clip)
  return finish(content, isNewWindow)
}

/** What a result depends on besides its text. */
const surroundings = computed(() =>
  JSON.stringify([Config.links, hasEmojiNames(), hasLinkFinder(), User.getUserObject()?.id]),
)
const formats = new Map<string, (text: string) => string>()

/**
 * A text that somebody has typed as the HTML that the page shows: addresses, line breaks and emoji codes get their form.
 * `StoredHtml` draws it.
 */
export function formatContent(text: string | null | undefined, options: FormatOptions = {}) {
  if (!text) return ''
  const { characters = Infinity } = options.clip ? { ...readMoreLimits, ...options.clip } : {}
  if (text.length <= characters && !worthALook.test(text)) return text
  const key = JSON.stringify(options) + surroundings.value
  if (!formats.has(key))
    formats.set(
      key,
      remember((each) => format(each, options), 300),
    )
  return formats.get(key)!(text)
}

/** Whether clipping hides some of the text, so that there is more to read. */
export const isLongContent = (text: string | null | undefined, clip: Limits = {}) =>
  formatContent(text) !== formatContent(text, { clip })
