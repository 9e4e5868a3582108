/*
 * Checks how pasted text becomes names with addresses, and how such a pair leads to one person.
 * The first table feeds raw text to `readNames`; the second runs `findNamed` against a small list
 * of people, once with their addresses shown and once with them hidden.
 */
import { describe, expect, it } from 'vitest'
import { findNamed, readNames } from './pastedNames'

it.each([
  ['Perrine Allard <pa@a.test>; "N’Diaye, Léo" <ln@a.test>;', ['Perrine Allard pa', 'N’Diaye Léo ln']],
  ['Perrine Allard <pa@a.test>, Léo <ln@a.test>', ['Perrine Allard pa', 'Léo ln']],
  ['pa@a.test ln@a.test\r\n<jo@a.test>', [' pa', ' ln', ' jo']],
  ['Perrine Allard; jo@a.test', ['Perrine Allard ', ' jo']],
  ["'pa@a.test'; Léo (ln@a.test), mailto:jo@a.test.", [' pa', 'Léo ln', ' jo']],
  ['Perrine Allard\r\nN’Diaye, Léo\r\n', ['Perrine Allard ', 'N’Diaye Léo ']],
  ['Perrine Allard', []],
])('reads who is named in %j', (text, people) => {
  // Name and address are joined by one space, so an entry without a name begins with a space and
  // one without an address ends with it.
  expect(readNames(text).map(({ name, address }) => `${name} ${address.replace('@a.test', '')}`)).toEqual(people)
})

describe('findNamed', () => {
  // Two people share the name Jo Petit, so only a visible address can tell them apart.
  const people = [
    { name: 'Anne-Laure Le Gall', email: 'anne-laure.legall@a.test' },
    { name: 'Léo N’Diaye', email: 'leo@a.test' },
    { name: 'Léo N’Diaye-Roux', email: 'leo.roux@a.test' },
    { name: 'Jo Petit', email: 'jo@a.test' },
    { name: 'Jo Petit', email: 'jo.petit@a.test' },
  ]
  const split = (text: string) => text.toLowerCase().split(/[^\p{L}]+/u)
  /** Some servers find whoever has a word that begins like each one of the search. */
  const search = (text: string) =>
    people.filter(({ name, email }) =>
      split(text).every((typed) => split(`${name} ${email}`).some((word) => word.startsWith(typed))),
    )

  it.each([
    ['Assistante', 'anne-laure.legall@a.test', 'Anne-Laure Le Gall', undefined],
    ['Le Gall Anne-Laure', 'Anne-Laure.LeGall@a.test', 'Anne-Laure Le Gall', 'Anne-Laure Le Gall'],
    ['', 'anne-laure.legall@a.test', 'Anne-Laure Le Gall', 'Anne-Laure Le Gall'],
    ['Anne Le Gall', 'anne.legall@a.test', undefined, undefined], // she isn't among those who can be chosen
    ["Léo N'Diaye", 'leo.n@a.test', undefined, 'Léo N’Diaye'],
    ["N'Diaye Léo", '', 'Léo N’Diaye', 'Léo N’Diaye'],
    ['Jo Petit', 'jo.petit@a.test', 'Jo Petit', undefined],
    ['Jo Petit', '', undefined, undefined],
  ])('finds "%s <%s>" by the address, else by a name that only they have', async (name, address, shown, hidden) => {
    const find = async (hide: (email: string) => string) => {
      // Only the answer loses its address: the search still matches the real one, so a person can
      // be found by an address that the result doesn't show.
      const ask = async (text: string) => search(text).map((person) => ({ ...person, email: hide(person.email) }))
      return (await findNamed({ name, address }, ask, (person) => person.name))?.name
    }
    expect([await find((email) => email), await find(() => '')]).toEqual([shown, hidden])
  })
})
