import { quietly } from '@/core/http'
import { simplify } from '@/core/simplify'

interface Named {
  name: string
  address: string
}

/** Some programs put signs around addresses: "'p.allard@example.org'", "(p.allard@example.org)". */
export function readAddress(word: string) {
  const [name, domain, ...others] = word.replace(/\p{Cf}/gu, '').split('@')
  if (!domain || others.length) return word
  return `${name.replace(/^['([]*(?:mailto:)?/, '')}@${/^(?:[._-]*[\p{L}\p{N}])+/u.exec(domain)?.[0] ?? ''}`
}

/**
 * Whom a mail program names when somebody copies a line of addresses: "Perrine Allard <p.allard@example.org>; …". In a
 * column, each line is a name.
 */
export function readNames(text: string) {
  const named: Named[] = []
  if (!/[@;]|\n./.test(text)) return named
  for (const entry of text.split(/[\r\n;]/)) {
    let name = ''
    for (const word of entry.split(/[\s,<>"]/).filter(Boolean)) {
      if (word.includes('@')) named.push({ name, address: readAddress(word) })
      name = word.includes('@') ? '' : `${name} ${word}`.trim()
    }
    if (name) named.push({ name, address: '' })
  }
  return named
}

/** The same for "Allard Perrine" and "Perrine Allard". */
export const toWords = (name: string) =>
  simplify(name)
    .split(/[\s-]+/)
    .sort()
    .join(' ')

/** "Julie-Anne" is one word. */
export const splitName = (name: string): string[] => simplify(name).match(/[\p{L}\p{N}-]+/gu) ?? []

const toPhrase = (words: string) => ` ${words.replace(/[^\p{L}\p{N}]+/gu, ' ').trim()} `

/**
 * Whether a name holds what is typed in whole words, from one of its own on. "Le Goff" stands in "Anne-Laure Le Goff", but
 * "Anne Le Goff" and "Laure Le Goff" are others, and so is "Martin" of "Enzo Martinelli".
 */
export function isPart(typed: string, name: string) {
  const [phrase, words] = [toPhrase(simplify(typed)), splitName(name)]
  return words.some((_, from) => toPhrase(words.slice(from).join(' ')).startsWith(phrase))
}

/**
 * Who is named, of those whom a search has found: whoever shows this address, else the only one, unless they show another.
 * Where addresses are hidden, the name beside it has to be theirs. While somebody types, its beginning is enough.
 */
export function findAddressee<Option>(
  { name, address }: Named,
  found: Option[],
  textOf: (option: Option) => string,
  isBegun = false,
) {
  const wanted = simplify(address)
  const addressOf = (option: Option) => (wanted ? simplify((option as { email?: string | null }).email) : '')
  const known = found.find((option) => wanted && addressOf(option) === wanted)
  if (known !== undefined || found.length !== 1) return known
  const [only] = found
  const own = addressOf(only)
  if (own) return isBegun && own.startsWith(wanted) ? only : undefined
  return !name || toWords(textOf(only)) === toWords(name) || isPart(name, textOf(only)) ? only : undefined
}

/** The one who has this address, or else this name: not every server looks for addresses. */
export async function findNamed<Option>(
  named: Named,
  search: (text: string) => Promise<Option[]>,
  textOf: (option: Option) => string,
) {
  const { name, address } = named
  const ask = (text: string) => quietly(search(text)).catch((): Option[] => [])
  const known = address ? findAddressee(named, await ask(address), textOf) : undefined
  if (known !== undefined || !name) return known
  const called = (await ask(name)).filter((option) => toWords(textOf(option)) === toWords(name))
  return findAddressee(named, called, textOf)
}
