import { find } from 'linkifyjs'

interface Link {
  value: string
  href: string
  start: number
  end: number
}

/**
 * The library knows public domains only, and in "marc.me@orival.test" it would find the site "marc.me". Only the
 * neighbourhood of each "@" is searched, so that a long text takes no longer than its length.
 */
const beforeSign = /[\p{L}\d._%+'-]{0,63}[\p{L}\d]$/u
const afterSign = /^(?:[\p{L}\d-]+\.)+\p{L}{2,}/u

function* findEmails(text: string) {
  for (let sign = text.indexOf('@'); sign >= 0; sign = text.indexOf('@', sign + 1)) {
    const [name] = beforeSign.exec(text.slice(Math.max(0, sign - 64), sign)) ?? []
    const [domain] = afterSign.exec(text.slice(sign + 1, sign + 255)) ?? []
    if (!name || !domain) continue
    const value = `${name}@${domain}`
    const start = sign - name.length
    yield { value, href: `mailto:${value}`, start, end: start + value.length }
  }
}
/** Two sentences without a blank between them: "C'est fini.Il faut partir", "c'est fini.il faut partir". */
const sentences = /^[^/:@.]+\.(?:\p{Lu}\p{Ll}*|au|et|il|je|la|n[ei]|s[ai])$/u
/** Names of files that are also names of sites: anybody could own "photos.zip". */
const files = /^(?!www\.)[^/:@]+\.(?:md|mov|ps|py|rs|sh|zip)$/i

const emoji = '\\p{Extended_Pictographic}\\p{Emoji_Modifier}\\p{RI}\\ufe0f'
const pointer = new RegExp(`^[${emoji}\\p{Cf}]+`, 'u')
const ending = `[.,;:!?»›”’…\\p{Cf}${emoji}]`
/**
 * What belongs to the sentence: "«https://example.org.»", "https://example.org…", "https://example.org/form😉", and what
 * chats copy along that nobody sees. Right behind a slash, an emoji is a page.
 */
const closing = new RegExp(`(?<!${ending}|/(?=[${emoji}]))${ending}+$`, 'u')

/** Web and e-mail addresses in a text, with "https://" added where the scheme is missing. */
export function findLinks(text: string): Link[] {
  const sites = find(text, { defaultProtocol: 'https' })
    .filter(({ type, value }) => type !== 'email' && !sentences.test(value) && !files.test(value))
    .map(({ value, href, start }) => {
      const begun = value.replace(pointer, '')
      const site = /[«‹“‘]/.test(begun) ? begun : begun.replace(closing, '')
      const from = start + value.length - begun.length
      return { value: site, href: href.slice(0, -value.length) + site, start: from, end: from + site.length }
    })
  const all = [...sites, ...findEmails(text)].sort((one, other) => one.start - other.start || other.end - one.end)
  // One that begins within another is left out.
  let end = 0
  return all.filter(({ start, end: next }) => start >= end && (end = next))
}

/** The web addresses alone. */
export const findAddresses = (text: string) =>
  findLinks(text)
    .map(({ href }) => href)
    .filter((href) => !href.startsWith('mailto:'))
