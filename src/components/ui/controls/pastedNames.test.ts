import { expect, it } from 'vitest'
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
  expect(readNames(text).map(({ name, address }) => `${name} ${address.replace('@a.test', '')}`)).toEqual(people)
})

it('finds somebody by their address, else by a name that only they have', async () => {
  const people = ['Léo N’Diaye', 'Léo N’Diaye-Roux', 'Jo Petit', 'Jo Petit']
  const find = (name: string, address: string) =>
    findNamed(
      { name, address },
      async (text) =>
        text === 'pa@a.test' ? ['Perrine Allard'] : people.filter((each) => each.includes(text.slice(0, 2))),
      (each) => each,
    )
  expect(await find('Assistante', 'pa@a.test')).toBe('Perrine Allard')
  expect(await find("Léo N'Diaye", 'x@a.test')).toBe('Léo N’Diaye')
  expect(await find('Jo Petit', 'x@a.test')).toBeUndefined()
})
