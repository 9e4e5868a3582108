import { expect, it, test } from 'vitest'
import { NavbarWidgets } from '@/services/springboard/widgets/navbarWidgets'
import type { KeyValue } from '@/services/springboard/widgets/records'
import { Widgets } from '@/services/springboard/widgets/widgets'
import { joinEntries, takeSnapshot, toEdited } from './editedWidget'
import { readStyle, readWidgets, toExport } from './transfer'

const toList = (values: object): KeyValue[] => Object.entries(values).map(([key, value]) => ({ key, value }))
const read = (entries: KeyValue[], key: string) => entries.find((entry) => entry.key === key)?.value

test('an exported menu becomes new widgets that know nothing of the platform they come from', () => {
  const feeds = [{ value: 3, name: 'Atelier' }]
  const row = toList({ repeaterType: 'button', 'repeater-button-title': 'Écrire', 'repeater-button-feeds': feeds })
  const menu = toEdited(NavbarWidgets, {
    ...{ id: 4, position: 2, order: 7, type: 'dropdown' },
    fields: toList({ title: 'Outils', organizationUnits: feeds, children: [row] }),
    styling: toList({ visibility: 'web' }),
  })
  const [pasted] = readWidgets(toExport([menu]), NavbarWidgets)
  expect([pasted.id, pasted.position, pasted.order]).toEqual([undefined, undefined, undefined])
  expect([read(pasted.fields, 'title'), read(pasted.fields, 'organizationUnits')]).toEqual(['Outils', undefined])
  expect(read(pasted.styling, 'visibility')).toBe('web')
  const [[...entries]] = read(pasted.fields, 'children') as KeyValue[][]
  expect([read(entries, 'repeater-button-title'), read(entries, 'repeater-button-feeds')]).toEqual([
    'Écrire',
    undefined,
  ])
})

test.each(['', '{}', '[]', '[null]', '[{"type":"poem","fields":[]}]', '[{"type":"link"}]'])(
  'nothing comes of an import of %j',
  (text) => expect(() => readWidgets(text, NavbarWidgets)).toThrow(),
)

test('a pasted look keeps what the kind knows', () => {
  const title = toEdited(Widgets, { type: 'title' })
  const styling = readStyle(JSON.stringify(toList({ fontSize: 32, iconShape: 'square' })), Widgets, title)
  expect([read(styling, 'fontSize'), read(styling, 'iconShape')]).toEqual([32, undefined])
  expect(() => readStyle('{}', Widgets, title)).toThrow()
})

it('saves what one person has changed on top of what a colleague has stored', () => {
  const before = takeSnapshot(toList({ title: 'Jardin', limit: 2, icon: null }))
  const mine = toList({ title: 'Potager', limit: 2, icon: null })
  const stored = toList({ title: 'Verger', limit: 5 })
  expect(joinEntries(mine, before, stored)).toEqual(toList({ title: 'Potager', limit: 5, icon: null }))
})
