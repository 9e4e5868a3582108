import { expect, it } from 'vitest'
import { findWithoutAccents } from './emojiSearch'

const emojis = [
  { unicode: '🎉', annotation: 'cotillons', tags: ['fête', 'célébration'] },
  { unicode: '🎂', annotation: 'gâteau d’anniversaire', tags: [] },
  { unicode: '❤️', annotation: 'cœur rouge', tags: [], emoticon: '<3' },
]

it.each([
  ['fete', '🎉'],
  ['Fête', '🎉'],
  ['gateau anniv', '🎂'],
  ['coeur', '❤️'],
  ['<3', '❤️'],
  ['gateau rouge', ''],
])('finds for "%s" %s', async (typed, expected) => {
  const database = {
    // Only group 0 holds entries; were they in each group, every match would come several times.
    getEmojiByGroup: async (group: number) => (group ? [] : emojis),
    getEmojiBySearchQuery: async (_typed: string): Promise<object[]> => [],
  }
  findWithoutAccents(database as never)
  const found = (await database.getEmojiBySearchQuery(typed)) as typeof emojis
  expect(found.map(({ unicode }) => unicode).join()).toBe(expected)
})
