import { quietly } from '@/core/http'
import { lookFor, simplify } from '@/core/simplify'
import type { OptionSource } from './pickerOptions'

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

/** How well a text fits what is typed: 4 wholly, 3 by its beginning, 2 by those of its words, 1 somewhere within. */
function rate(text: string, typed: string) {
  if (toWords(text) === toWords(typed)) return 4
  const wanted = simplify(typed)
  const [known, words] = [simplify(text), wanted.split(/[\s-]+/)]
  if (known.startsWith(wanted)) return 3
  const beginnings = Array.from(known.matchAll(/[\p{L}\p{N}]+/gu), ({ index }) => index)
  // "N'Diaye" holds two.
  if (words.every((word) => beginnings.some((index) => known.startsWith(word, index)))) return 2
  return Number(lookFor(typed)(text))
}

const getNames = <Option>(option: Option, { textOf, wordsOf = textOf }: OptionSource<Option>) =>
  [...new Set([textOf, wordsOf])].map((nameOf) => nameOf(option))
const rateOption = <Option>(option: Option, typed: string, source: OptionSource<Option>) =>
  Math.max(...getNames(option, source).map((name) => rate(name, typed)))

/** For the row that Enter chooses: of those that fit equally well, whole words go first, so that "julie" isn't Juliette. */
export function rateRow<Option>(option: Option, typed: string, source: OptionSource<Option>) {
  const words = splitName(typed)
  const counts = getNames(option, source)
    .map(splitName)
    .map((own) => words.filter((word) => own.includes(word)).length)
  return rateOption(option, typed, source) + Math.max(...counts) / (words.length + 1)
}

/** Where new texts are allowed, an address is one like any other. */
export const isAddress = <Option>(typed: string, { create }: OptionSource<Option>) => !create && /[^\s@]@/.test(typed)

/**
 * What somebody means who has typed a name without looking up: the one entry that has it, else the only one that holds it or
 * has that address, be it a new one. Of two people of one name it is neither. In a filter, the beginning of a word is enough.
 */
export function findMeant<Option>(typed: string, options: Option[], source: OptionSource<Option>, isFilter = false) {
  const rates = options.map((option) => rateOption(option, typed, source))
  const named = options.filter((_, index) => rates[index] === 4)
  if (named.length) return named.length === 1 ? named[0] : undefined
  if (isAddress(typed, source)) return findAddressee(readNames(typed)[0], options, source.textOf, isFilter)
  const alike = options.filter((_, index) => rates[index] > 1)
  if (source.create) return alike.length ? undefined : source.create(typed)
  const isBeginning = isFilter && !/\s/.test(typed.trim())
  const isMeant = (option: Option) => isBeginning || getNames(option, source).some((name) => isPart(typed, name))
  return alike.length === 1 && isMeant(alike[0]) ? alike[0] : undefined
}
