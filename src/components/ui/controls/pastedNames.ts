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

/** The one who has this address, or else this name: not every server looks for addresses. */
export async function findNamed<Option>(
  { name, address }: Named,
  search: (text: string) => Promise<Option[]>,
  textOf: (option: Option) => string,
) {
  const ask = (text: string) => quietly(search(text)).catch((): Option[] => [])
  const known = address ? await ask(address) : []
  if (known.length === 1 || !name) return known.length === 1 ? known[0] : undefined
  const called = (await ask(name)).filter((option) => toWords(textOf(option)) === toWords(name))
  return called.length === 1 ? called[0] : undefined
}
