/*
 * Checks the way from a pasted or typed name to one entry: reading names and addresses out of a
 * text, finding a person through a search, and choosing among options that are already there. Most
 * cases turn on doubt, where the answer has to be undefined rather than somebody similar. The
 * searches are plain functions over short lists, so each result follows from the names in its row.
 */
import { describe, expect, it } from 'vitest'
import { findMeant, findNamed, readNames } from './findByName'
import { getText } from './pickerOptions'

it.each([
  ['Perrine Allard <pa@a.test>; "N’Diaye, Léo" <ln@a.test>;', ['Perrine Allard pa', 'N’Diaye Léo ln']],
  ['Perrine Allard <pa@a.test>, Léo <ln@a.test>', ['Perrine Allard pa', 'Léo ln']],
  ['pa@a.test ln@a.test\r\n<jo@a.test>', [' pa', ' ln', ' jo']],
  ['Perrine Allard; jo@a.test', ['Perrine Allard ', ' jo']],
  ["'pa@a.test'; Léo (ln@a.test), mailto:jo@a.test.", [' pa', 'Léo ln', ' jo']],
  ['Perrine Allard\r\nN’Diaye, Léo\r\n', ['Perrine Allard ', 'N’Diaye Léo ']],
  ['Perrine Allard', []],
])('reads who is named in %j', (text, people) => {
  // Name and address are joined by a space that stays when either is missing: " pa" has no name,
  // "Perrine Allard " no address.
  expect(readNames(text).map(({ name, address }) => `${name} ${address.replace('@a.test', '')}`)).toEqual(people)
})

describe('findNamed', () => {
  const people = [
    { name: 'Anne-Laure Le Gall', email: 'anne-laure.legall@a.test' },
    { name: 'Léo N’Diaye', email: 'leo@a.test' },
    { name: 'Léo N’Diaye-Roux', email: 'leo.roux@a.test' },
    { name: 'Jo Petit', email: 'jo@a.test' },
    { name: 'Jo Petit', email: 'jo.petit@a.test' },
  ]
  // Unlike `simplify`, this keeps accents, so "leo" finds Léo only through his address.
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
      // The search still reads the real addresses; `hide` changes only what comes back, as with a
      // server that finds by address without showing it.
      const ask = async (text: string) => search(text).map((person) => ({ ...person, email: hide(person.email) }))
      return (await findNamed({ name, address }, ask, (person) => person.name))?.name
    }
    expect([await find((email) => email), await find(() => '')]).toEqual([shown, hidden])
  })
})

describe('findMeant', () => {
  const people = ['Jean Martinez', 'Jean Martin', 'Marc Ollivier', 'Marc Ollivier', 'Louise Ferrand']
  const create = (text: string) => text
  // "jean martin" fits Jean Martin wholly and Jean Martinez only by its beginning, so the whole
  // fit wins. "Martin" begins a word of Enzo Martinelli, the only option, yet isn't a whole word
  // of his. "Idé" stands merely within "incidents", which rates too low to count.
  it.each([
    ['jean martin', people, 'Jean Martin'],
    ['Martin Jean', people, 'Jean Martin'],
    ['Jean', people, undefined],
    ['Marc Ollivier', people, undefined],
    ['p.allard@a.test', ['Perrine Allard'], 'Perrine Allard'],
    ['Le Goff', ['Anne-Laure Le Goff'], 'Anne-Laure Le Goff'],
    ['Anne Le Goff', ['Anne-Laure Le Goff'], undefined],
    ['Laure Le Goff', ['Anne-Laure Le Goff'], undefined],
    ['Sophie Roux', ['Sophie Roux-Leroy'], 'Sophie Roux-Leroy'],
    ['Roux', ['Sophie Roux-Leroy'], 'Sophie Roux-Leroy'],
    ['entreprise', ['Vie de l’entreprise'], 'Vie de l’entreprise'],
    ['Ouest', ['Magasins (Ouest)'], 'Magasins (Ouest)'],
    ['Martin', ['Enzo Martinelli'], undefined],
    ['Lou Petit', ['Lou Petitjean'], undefined],
    ['Anaïs Morvan', ['Covoiturage Nantes – Lyon'], undefined], // a conversation that the server has found by its members
    ['Idé', ['Travaux et incidents'], undefined],
  ])('takes "%s" for the only one who can be meant', (typed, options, meant) => {
    expect(findMeant<string>(typed, options, { textOf: getText })).toBe(meant)
  })
  it('takes a filter from the beginning of a word on', () => {
    const find = (typed: string) => findMeant(typed, ['Région Ouest', 'Anne-Laure Le Goff'], { textOf: getText }, true)
    // "oue" begins a word, while "est" is only the end of one. With a space in it, a text needs
    // whole words in a row even in a filter, so "Anne Le Goff" finds nobody.
    expect(['oue', 'est', 'Anne Le Goff'].map(find)).toEqual(['Région Ouest', undefined, undefined])
  })
  it('takes nobody by an address that is another one than theirs', () => {
    const jean = { name: 'Jean Martin', email: 'jean.martin@a.test' }
    const find = (typed: string) => findMeant(typed, [jean], { textOf: getText })
    expect(['Jean.Martin@a.test', 'JM <jean.martin@a.test>'].map(find)).toEqual([jean, jean])
    // The first is just the end of his address. In the second, the right name doesn't outweigh the
    // wrong address. The last is a beginning, which is enough only in a filter.
    expect(['martin@a.test', 'Jean Martin <jean@a.test>', 'jean.martin@a'].map(find)).toEqual(Array(3).fill(undefined))
  })
  it('makes something new only of what fits no entry', () => {
    const findWord = (typed: string, options: string[]) => findMeant(typed, options, { textOf: getText, create })
    // "Jar" begins "Jardin", so it is neither taken for that entry nor made anew; with no options,
    // `create` gets it.
    expect([findWord('Jar', ['Jardin']), findWord('Le jar', ['Le jardin']), findWord('Jar', [])]).toEqual([
      undefined,
      undefined,
      'Jar',
    ])
    // With `create`, an address is rated like other text: this one fits from "martin" on, which is
    // enough to keep a new entry from being made.
    expect(findWord('martin@a.test', ['jean.martin@a.test'])).toBeUndefined()
  })
})
