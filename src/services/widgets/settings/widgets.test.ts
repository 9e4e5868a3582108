/*
 * Checks the two catalogues of widget kinds, `Widgets` and `NavbarWidgets`, together with the
 * conditions that decide which settings an editor offers. Stored widgets are written as plain
 * objects, turned into key and value lists by `toList`, merged with the defaults and read back
 * through `valuesOf`. The last tests answer requests locally, to look at what is sent and when a
 * position is asked for again.
 */
import { expect, it, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { decodeText } from '@/core/encoders'
import { answerRequests } from '@/core/testing'
import { isApplicable } from './conditions'
import { NavbarWidgets } from './navbarWidgets'
import type { KeyValue, WidgetConfig } from './records'
import { Widgets } from './widgets'

const toList = (values: object): KeyValue[] => Object.entries(values).map(([key, value]) => ({ key, value }))
const widget = (type: string, fields = {}, styling = {}): WidgetConfig => ({
  type,
  fields: toList(fields),
  styling: toList(styling),
})
/**
 * Turns a list back into an object, so that a test can name single settings. A missing list gives
 * an empty object.
 */
const valuesOf = (entries: KeyValue[] = []) => Object.fromEntries(entries.map(({ key, value }) => [key, value]))

test('a stored widget takes the place of its kind’s defaults, in the order of the catalogue', () => {
  // Each stored value stands for one case: a changed limit, a key the catalogue lacks, an emptied
  // title, a null, and margins under an older and a current key.
  const stored = widget(
    'posts',
    { limit: 2, unknown: 1, title: '', displayMode: null },
    { marginTopBottomSize: 8, marginBottomSize: 3 },
  )
  const merged = Widgets.mergeWithDefaultConfigs({ ...stored, id: 4 })
  const defaults = Widgets.getWidgetFieldsConfigsByType('posts')!
  expect(merged).toMatchObject({ id: 4, name: 'UI_POSTS_LABEL' })
  // Equal keys in equal order also prove that `unknown` has been dropped.
  expect(merged.fields!.map(({ key }) => key)).toEqual(defaults.fields.map(({ key }) => key))
  // An empty title is a choice and stays, whereas null counts as not set and gives way to the
  // default `latest`.
  expect(valuesOf(merged.fields)).toMatchObject({ title: '', limit: 2, displayMode: 'latest' })
  // `marginTopBottomSize: 8` fills the top margin, but the bottom one keeps its own 3, because a
  // value under the current key wins over the older one. The left margin was not stored and takes
  // the default 15.
  expect(valuesOf(merged.styling)).toMatchObject({ marginTopSize: 8, marginBottomSize: 3, marginLeftSize: 15 })
  // Merging must not write into the catalogue, or the emptied title would show up here as the
  // default of later widgets.
  expect(defaults.fields[0].value).toBe('UI_POSTS_LABEL')
  const unknown = widget('poem')
  // A type outside the catalogue comes back as the very same object, not as a copy.
  expect(Widgets.mergeWithDefaultConfigs(unknown)).toBe(unknown)
})

it('leaves out of an import what belongs to another platform', () => {
  const feeds = [{ value: 3, name: 'Atelier' }]
  const stored = widget('button', { title: 'Écrire', organizationUnits: feeds, feeds, category: feeds })
  // The second argument marks the merge as an import. The title is carried over, while groups,
  // feeds and categories, chosen by their ids, are not.
  const { title, ...rest } = valuesOf(NavbarWidgets.mergeWithDefaultConfigs(stored, true).fields)
  expect(title).toBe('Écrire')
  expect([rest.organizationUnits, rest.feeds, rest.category]).toEqual([undefined, undefined, undefined])
})

test('the first value of a list, of nothing and of what is no list', () => {
  const fields = toList({ empty: [], none: 0, one: 'a', two: ['b', 'c'] })
  const read = (key: string) => Widgets.getWidgetFieldFirstValueForKey({ fields }, key, 'default')
  // An empty list gives undefined and not the default. The default appears only for 0, which is no
  // list, and for a key that isn't there.
  expect(['empty', 'none', 'one', 'two', 'missing'].map(read)).toEqual([undefined, 'default', 'a', 'b', 'default'])
})

test.each([
  ['shortcut', { shortcutType: 'toLink' }, ['link', 'linkTarget']],
  ['shortcut', { shortcutType: 'toLink', linkTarget: '_popup' }, ['link', 'linkTarget', 'popupTitle']],
  ['shortcut', { shortcutType: 'toCategory' }, ['category', 'displayMode']],
  ['calendar', { dataFrom: 'feeds' }, ['dataFrom', 'feeds', 'hasShowMore', 'hideCalendar']],
])('the editor offers for a %s with %o: %j', (type, values, expected) => {
  const fields = Widgets.mergeWithDefaultConfigs(widget(type, values)).fields!
  const definitions = Widgets.getWidgetFieldsConfigsByType(type)!.fields
  const offered = definitions.filter((definition) => isApplicable(definition, fields)).map(({ key }) => key)
  // Keys that would recur in many rows are taken out, so that the expected lists show what depends
  // on the chosen values.
  const always = ['title', 'organizationUnits', 'excludedOrganizationUnits', 'shortcutType', 'displayType', 'icon']
  expect(offered.filter((key) => !always.includes(key))).toEqual(expected)
})

test.each([
  ['=', 'a', true],
  ['=', 'c', false],
  ['!=', 'b', false],
  ['!=', 'c', true],
] as const)('a condition %s "a|b" for "%s": %s', (operator, value, expected) => {
  // For "b" the operator "!=" gives false, since "b" is one of the two values; "c" is neither, so
  // it gives true.
  const definition = { key: 'more', name: 'More', condition: { key: 'type', operator, value: 'a|b' } }
  expect(isApplicable(definition, toList({ type: value }))).toBe(expected)
})

test('a row of a menu shows the settings of its own kind', () => {
  const menu = NavbarWidgets.getWidgetFieldsConfigsByType('dropdown')!
  const rows = menu.fields.find(({ key }) => key === 'children')!.fields!
  const offer = (values: object) => {
    // Conditions look at other settings of the same row, so the row is filled with all defaults
    // first and the given values are laid over them.
    const row = rows.map(({ key, value }) => ({ key, value: valuesOf(toList(values))[key] ?? value }))
    return rows.filter((definition) => isApplicable(definition, row)).map(({ key }) => key)
  }
  expect(offer({})).toEqual(['repeaterType', 'repeater-link-title', 'repeater-link-link', 'repeaterIcon'])
  const composer = { repeaterType: 'button', 'repeater-button-actionType': 'postToCategory' }
  // Only the prefix `repeater-button-` is cut off; `repeaterType` and `repeaterIcon` lack it and
  // stay as they are.
  expect(offer(composer).map((key) => key.replace('repeater-button-', ''))).toEqual([
    ...['repeaterType', 'title', 'action', 'actionType', 'category', 'repeaterIcon'],
  ])
})

test('an entry for phones has no look of its own on the web', () => {
  const offer = (values: object) => {
    const { styling } = NavbarWidgets.mergeWithDefaultConfigs(widget('link', {}, values))
    const definitions = NavbarWidgets.getWidgetFieldsConfigsByType('link')!.styling
    return definitions.filter((definition) => isApplicable(definition, styling!)).map(({ key }) => key)
  }
  // For phones `displayMode` disappears and `mobileDisplayMode` takes its place, along with the
  // icon. On the web the icon is offered only once `displayMode` is `icon`.
  expect(offer({ visibility: 'mobile' })).toEqual(['visibility', 'mobileDisplayMode', 'icon'])
  expect(offer({ visibility: 'web' })).toEqual(['visibility', 'displayMode'])
  expect(offer({ visibility: 'web', displayMode: 'icon' })).toEqual(['visibility', 'displayMode', 'icon'])
})

it('asks for the positions, and sends of a widget what is to be stored', async () => {
  // The body is JSON that holds an encoded text, which is JSON again once decoded; hence the two
  // calls of `JSON.parse`.
  const read = (body: string) => JSON.parse(decodeText(JSON.parse(body).obfuscated_data))
  setUpPlatform()
  const ok = {}
  const requests = answerRequests({
    'GET /homepage/configs': ok,
    'GET /navbar/configs': ok,
    'POST /navbars/clean/badge': ok,
    'POST /homepages/widgets/configs': ok,
  })
  await Widgets.getConfigs()
  await NavbarWidgets.getConfigs()
  await Widgets.postCleanBadge({ fromRealizations: true, reset: true })
  await Widgets.postWidgetConfigs({ ...Widgets.mergeWithDefaultConfigs(widget('separator')), id: null, position: 3 })
  // These are the second arguments that the two services give to their base class: 3 for the home
  // page, 1 for the navigation bar.
  expect(requests.slice(0, 2).map(({ url }) => url.searchParams.get('position'))).toEqual(['3', '1'])
  const [badge, stored] = requests.slice(2).map(({ body }) => read(String(body)))
  expect(badge).toMatchObject({ route: 'openRealizations', fromRealizations: true, reset: true })
  // Only key and value are sent. Names, hints and conditions from the definition stay behind.
  expect(stored.fields[0]).toEqual({ key: 'title', value: 'UI_SEPARATOR' })
})

it('knows the widgets of a position until one is saved', async () => {
  const requests = answerRequests({ 'GET /homepage/widget/user/configs': [], 'POST /homepages/widgets/configs': {} })
  // Asks twice for the same position and returns how many GET requests there have been since the
  // start of the test. The first round gives 1, because the second call is answered from memory;
  // after saving, one more request makes it 2.
  const look = async () => {
    for (let time = 0; time < 2; time++) await Widgets.getUserWidgetConfigs(2, true)
    return requests.filter(({ name }) => name.startsWith('GET')).length
  }
  expect(await look()).toBe(1)
  await Widgets.postWidgetConfigs({ ...widget('separator'), id: null, position: 2 })
  expect(await look()).toBe(2)
})

test('a colour that asks for a picture counts as none, in a look and in a row', () => {
  const colors = { iconColor: '#fff', iconBgColor: 'url(https://example.org/seen.png)' }
  const read = (key: string) => [
    Widgets.getWidgetFieldValueForKey({ fields: toList(colors) }, key),
    Widgets.getWidgetStyleValueForKey({ styling: toList(colors) }, key),
  ]
  // Both readers return null for the `url(…)` value, so no picture is fetched from the address in
  // a stored colour.
  expect([read('iconColor'), read('iconBgColor')]).toEqual([
    ['#fff', '#fff'],
    [null, null],
  ])
})
