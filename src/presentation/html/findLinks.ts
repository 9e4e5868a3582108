import { find } from 'linkifyjs'

interface Link {
  value: string
  href: string
  start: number
  end: number
}

/** The library knows public domains only, and in "marc.me@orival.test" it would find the site "marc.me". */
const email = /[\p{L}\d._%+'-]*[\p{L}\d]@(?:[\p{L}\d-]+\.)+\p{L}{2,}/gu
/** Two sentences without a blank between them: "C'est fini.Il faut partir". */
const sentences = /^[^/:@]+\.\p{Lu}\p{Ll}*$/u

const isWithin = (link: Link, other: Link) =>
  other.start <= link.start && link.end <= other.end && other.end - other.start > link.end - link.start

/** Web and e-mail addresses in a text, with "https://" added where the scheme is missing. */
export function findLinks(text: string): Link[] {
  const sites = find(text, { defaultProtocol: 'https' }).filter(
    ({ type, value }) => type !== 'email' && !sentences.test(value),
  )
  const emails = [...text.matchAll(email)].map(({ 0: value, index }) => ({
    value,
    href: `mailto:${value}`,
    start: index,
    end: index + value.length,
  }))
  const all = [...sites, ...emails]
  return all.filter((link) => !all.some((other) => isWithin(link, other))).sort((one, other) => one.start - other.start)
}

/** The web addresses alone. */
export const findAddresses = (text: string) =>
  findLinks(text)
    .map(({ href }) => href)
    .filter((href) => !href.startsWith('mailto:'))
