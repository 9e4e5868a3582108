import { withoutTags } from '@/core/html'

/** The links of a text: their attributes, and their words. */
export const anchors = /<a\b([^<>]*)>((?:[^<]|<(?!\/?a\b))*)<\/a>/gi

/** Where the attributes of a link or picture lead, still as HTML. "https://example.org/L'Isle" has an apostrophe. */
export function readAddress(attributes: string) {
  const [, quoted, single, bare] = /\s(?:href|src)\s*=\s*(?:"([^"]*)"|'([^']*)'|([^\s"']+))/i.exec(attributes) ?? []
  return (quoted ?? single ?? bare ?? '').trim()
}

/** HTML for where nobody can press a link, such as calendars and paper: behind its words it says where it leads. */
export const nameLinks = (html: string) =>
  html.replace(anchors, (link, attributes: string, words: string) => {
    const address = readAddress(attributes).replace(/^mailto:([^?]*).*|^tel:/i, '$1')
    const site = address.replace(/^https?:\/\/|\/$/gi, '')
    const isNamed = !site || /^(?:#|data:|javascript:)/i.test(site) || withoutTags(words).includes(site)
    return isNamed ? link : `${link} (${address})`
  })
