import { withoutTags } from './html'

/** Elements without an end, or with one that may be left out. */
const isEndless = /^(w?br|hr|img|col|source|p|li|d[dt]|t(body|[dhr]|head|foot))$/
const isBlock = /^(div|table|[duo]l|section|article|blockquote|center|details|figure)$/
const isMark = /^(a|b|big|code|em|font|i|nobr|s|small|span|strike|strong|tt|u)$/
const isPlayer = /^(audio|embed|iframe|object|video)$/i

/** Nobody sees comments. One that nobody has ended is a text. */
const withoutComments = (html: string) =>
  html.replace(/<!--(?:[^]*?-->|[^]*)|<[!?][^<>]*>/g, (found) =>
    found.startsWith('<!--') && !found.endsWith('-->') ? found.replaceAll('<!--', '&lt;!--') : '',
  )

/** A tag whose end is certain: where a quote is missing, browsers and this pattern could see different ones. */
const tag =
  /<(?:(\/?)([a-z][^\s/<>]*)((?:(?:[\s/]+|(?<=["']))[^\s"'<>/=]+(?:\s*=\s*(?:"[^"<]*"|'[^'<]*'|[^\s"'<>=`]+(?=[\s>])))?)*[\s/]*>)?|[!?/])/gi

/** What an open element costs at each tag that follows. */
const weigh = (name: string) => (isBlock.test(name) ? 0.005 : 1)

/**
 * Whether a browser would work on the text for too long. It opens all marked parts that nobody has ended anew in each
 * paragraph, and cleaning copies what lies in elements that may not be shown: 10,000 letters can become a million
 * elements. Besides, each tag takes longer, the more elements are open.
 */
function isTangled(html: string) {
  const open: string[] = []
  let weight = 0
  let left = 20_000
  for (const [, slash, written = '', isWhole] of html.matchAll(tag)) {
    left += 5 - weight
    if (left < 0) return true
    const name = isWhole ? written.toLowerCase() : ''
    if (slash) {
      const place = open.findLastIndex((each) => each === name || !isMark.test(each))
      if (name && open[place] === name) {
        open.splice(place, 1)
        weight -= weigh(name)
      } else if (!name || isMark.test(name)) left -= 2 * open.length // it may turn over all that is open
      continue
    }
    if (isPlayer.test(written)) left -= 100
    if (!isEndless.test(name)) {
      open.push(name)
      weight += weigh(name)
    }
  }
  return false
}

/** For HTML that a browser is going to read: what would hold it up is left without its tags. */
export function untangle(html: string) {
  const text = withoutComments(html)
  return isTangled(text) ? withoutTags(text, ' ') : text
}
