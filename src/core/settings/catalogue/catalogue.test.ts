import { expect, test } from 'vitest'
import { AppSettings } from '@/core/settings/settings'

const count = <Item>(items: Item[], has: (item: Item) => unknown) => items.filter(has).length

test('the catalogue holds every setting, in its group and of its kind', async () => {
  const groups = await AppSettings.init()
  const settings = groups.flatMap((group) => group.settings)

  expect(groups.map((group) => group.settings.length)).toEqual([86, 7, 7, 5, 2, 8, 7, 10, 1, 2, 1, 1, 8, 8])
  expect(new Set(settings.map(({ name }) => name)).size).toBe(153)
  const kinds = { undefined: 125, integer: 13, select: 5, long_text: 4, multi_select: 3, datetime: 2, text: 1 }
  for (const [kind, total] of Object.entries(kinds))
    expect(
      count(settings, ({ type }) => String(type) === kind),
      kind,
    ).toBe(total)
  expect(count(settings, (entry) => entry.allowEntities)).toBe(34)
  expect(count(settings, (entry) => entry.needed)).toBe(45)
  expect(count(settings, (entry) => entry.manageable)).toBe(6)
  expect(settings.filter((entry) => !entry.type && entry.value && !entry.manageableOnly && !entry.disabled)).toEqual([
    expect.objectContaining({ name: 'HAS_SEARCH_BY_ID' }),
  ])
})

test('every switch that an entry needs is in the catalogue', async () => {
  const groups = await AppSettings.init()
  const names = groups.flatMap((group) => group.settings.map(({ name }) => name))
  const needed = groups.flatMap((group) => [group, ...group.settings]).flatMap((each) => each.needed ?? [])
  expect(needed.filter((name) => !names.includes(name))).toEqual([])
})

test('a screen that edits its catalogue leaves the next one as it was', async () => {
  const find = (name: string) =>
    AppSettings.settings.flatMap(({ settings }) => settings).find((each) => each.name === name)!
  await AppSettings.init()
  ;(find('TRACK_HIDE_STATUS').value as string[]).push('free')
  find('TRACK_HIDE_STATUS').choices!.push({ label: 'Libre', value: 'free' })
  await AppSettings.init()
  expect(find('TRACK_HIDE_STATUS')).toMatchObject({ value: [], choices: [] })
})
