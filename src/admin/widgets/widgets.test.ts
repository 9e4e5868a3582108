/*
 * Tests the admin tools for widgets: export and import, missing menu entries, what a widget lacks,
 * counted presses, and the editor with its drafts, saving and ordering. Spies take the place of
 * the server's answers. In the editor tests answerWith sets what the server holds, and calling it
 * again midway plays a colleague's change; open then builds and loads an editor.
 */
import { beforeEach, describe, expect, it, onTestFinished, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import { kinds } from '@/components/widgets/kinds'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Http } from '@/core/http'
import type { NavbarContext } from '@/core/navbar/records'
import { RoleStore } from '@/core/roles'
import { registerStates } from '@/core/router/states'
import { answerRequests } from '@/core/testing'
import { t, Translate } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import type { WriteId } from '@/core/sending/writes'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { KeyValue, WidgetConfig } from '@/services/widgets/settings/records'
import { Widgets } from '@/services/widgets/settings/widgets'
import { findLack, toEdited } from './editedWidget'
import { createEditor, type WidgetEditor } from './editor'
import { springboard } from './pages'
import { countedKinds } from './statistics'
import { readStyle, readWidgets, toExport } from './transfer'
import { findMissingEntries } from './usualEntries'

/**
 * Builds the entries that widgets hold: { title: 'Outils' } becomes [{ key: 'title', value:
 * 'Outils' }].
 */
const toList = (values: object): KeyValue[] => Object.entries(values).map(([key, value]) => ({ key, value }))
const read = (entries: KeyValue[], key: string) => entries.find((entry) => entry.key === key)?.value

test('an exported menu becomes new widgets that know nothing of the platform they come from', () => {
  // Feeds belong to one platform, so they have to vanish on the way, both from the menu's own
  // fields and from the rows in its children.
  const feeds = [{ value: 3, name: 'Atelier' }]
  const row = toList({ repeaterType: 'button', 'repeater-button-title': 'Écrire', 'repeater-button-feeds': feeds })
  const menu = toEdited(NavbarWidgets, {
    id: 4,
    position: 2,
    order: 7,
    type: 'dropdown',
    fields: toList({ title: 'Outils', organizationUnits: feeds, children: [row] }),
    styling: toList({ visibility: 'web' }),
  })
  const [pasted] = readWidgets(toExport([menu]), NavbarWidgets)
  expect([pasted.id, pasted.position, pasted.order]).toEqual([undefined, undefined, undefined])
  expect([read(pasted.fields, 'title'), read(pasted.fields, 'organizationUnits')]).toEqual(['Outils', undefined])
  expect(read(pasted.styling, 'visibility')).toBe('web')
  // The value is a list of rows and each row a list of entries, so this takes the entries of the
  // first row.
  const [[...entries]] = read(pasted.fields, 'children') as KeyValue[][]
  expect([read(entries, 'repeater-button-title'), read(entries, 'repeater-button-feeds')]).toEqual([
    'Écrire',
    undefined,
  ])
})

// Among these are an object instead of a list, an empty list, an entry that is null, an unknown
// kind and a widget without fields.
test.each(['', '{}', '[]', '[null]', '[{"type":"poem","fields":[]}]', '[{"type":"link"}]'])(
  'nothing comes of an import of %j',
  (text) => expect(() => readWidgets(text, NavbarWidgets)).toThrow(),
)

test('a link that nobody sees leaves a menu without the directory', () => {
  const screen = async () => ({ default: {} })
  registerStates(['auth', 'auth.phonebook', 'auth.phonebookv2'].map((name) => ({ name, url: name, component: screen })))
  RoleStore.replace(['ROLE_INTERNAL', 'HAS_EMPLOYEE_DIRECTORY', 'HAS_EMPLOYEE_DIRECTORY_V2'])
  const directory = t('TOP_USERS')
  const bar = { directoryLabel: directory, isActive: () => false } as unknown as NavbarContext
  const findMissing = (value: string) =>
    findMissingEntries([{ type: 'link', fields: toList({ link: [{ value }] }) }], bar)
  // With both directory roles set, a link to auth.phonebook counts as unseen and the directory is
  // still reported as missing, while one to auth.phonebookv2 covers it.
  expect(findMissing('auth.phonebook')).toContain(directory)
  expect(findMissing('auth.phonebookv2')).not.toContain(directory)
})

test('a pasted look keeps what the kind knows', () => {
  const title = toEdited(Widgets, { type: 'title' })
  // A title knows a font size but no icon shape, so the second entry is dropped.
  const styling = readStyle(JSON.stringify(toList({ fontSize: 32, iconShape: 'square' })), Widgets, title)
  expect([read(styling, 'fontSize'), read(styling, 'iconShape')]).toEqual([32, undefined])
  expect(() => readStyle('{}', Widgets, title)).toThrow()
})

// A shortcut to the missions needs no further value, but one of the type toLink does. Likewise
// posts are complete by default and lack something once they are to show the latest by feeds.
test.each([
  ['shortcut', {}, 'UI_LEADS_NOWHERE'],
  ['shortcut', { feed: [{ value: 3, name: 'Atelier' }] }, undefined],
  ['shortcut', { shortcutType: 'toMissions' }, undefined],
  ['shortcut', { shortcutType: 'toLink' }, 'UI_LEADS_NOWHERE'],
  ['shortcuts', {}, 'UI_LEADS_NOWHERE'],
  ['category', {}, 'UI_SHOWS_NOTHING'],
  ['rss', { link: 'https://presse.test/rss' }, undefined],
  ['search', {}, undefined],
  ['posts', {}, undefined],
  ['posts', { displayMode: 'latestByFeeds' }, 'UI_SHOWS_NOTHING'],
])('a widget of the kind "%s" with %j lacks: %s', (type, values, words) => {
  expect(findLack(toEdited(Widgets, { type, fields: toList(values) }))?.words).toBe(words)
})

test.each([
  [{ repeaterType: 'link' }, 'UI_LEADS_NOWHERE'],
  [{ repeaterType: 'externalLink', 'repeater-externalLink-link': 'https://presse.test' }, undefined],
  [{ repeaterType: 'button' }, 'UI_LEADS_NOWHERE'],
  [{ repeaterType: 'button', 'repeater-button-action': 'openSearch' }, undefined],
])('a menu with the entry %j lacks: %s', (entry, words) => {
  // The entry becomes the only row of a dropdown, so a lack inside a row has to be reported for
  // the whole menu.
  const menu = { type: 'dropdown', fields: toList({ children: [toList(entry)] }) }
  expect(findLack(toEdited(NavbarWidgets, menu))?.words).toBe(words)
})

// Ties the list to the components: a kind that is added to countedKinds but doesn't report its
// presses fails here.
test.each(countedKinds)('a press on a widget of the kind "%s" is counted', async (type) => {
  setUpPlatform()
  vi.stubGlobal('matchMedia', () => ({ matches: true, addEventListener() {} }))
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      disconnect() {}
    },
  )
  vi.spyOn(Translate, 'complete').mockResolvedValue() // a widget comes with its texts
  RoleStore.replace(['SHOW_TAGS'])
  answerRequests({ 'GET /user/tags': [{ id: 2, name: 'À relire' }], 'GET /tree': [] })
  const count = vi.spyOn(Widgets, 'postWidgetHistory').mockResolvedValue(null)
  const widget = { ...toEdited(Widgets, { type }), id: 4 }
  const box = document.createElement('div')
  const app = createApp({ render: () => h(kinds[type], { widget }) })
  app.mount(box)
  onTestFinished(() => app.unmount())
  // The whole callback is repeated until it passes. At first there may be no button, and then the
  // click throws; several presses do no harm, because one matching call is enough.
  await vi.waitFor(() => {
    box.querySelector('button')!.click()
    expect(count).toHaveBeenCalledWith(widget, 'homepage')
  }, 5000)
})

describe('the editor', () => {
  // A widget as the server sends it, with the id 4 unless a test spreads another one over it.
  const stored = (title: string, more: object = {}) => ({
    id: 4,
    type: 'posts',
    order: 1,
    organizational_units: [],
    fields: toList({ title, ...more }),
  })
  const answerWith = (...widgets: WidgetConfig[]) => {
    vi.spyOn(Widgets, 'getConfigs').mockResolvedValue({})
    vi.spyOn(Widgets, 'getWidgetConfigs').mockResolvedValue(widgets)
    const order = vi.spyOn(Widgets, 'postWidgetOrders').mockResolvedValue(null)
    const post = vi.spyOn(Widgets, 'postWidgetConfigs')
    // A new widget is answered with the id 9, and one that has an id keeps it.
    post.mockImplementation(async (widget) => ({ ...widget, id: widget.id ?? 9 }))
    return { order, post }
  }
  const open = async () => {
    const editor = createEditor(springboard, 3)
    await editor.load()
    return editor
  }
  // Changes the entry in place. The widget must already have a title entry, or this throws.
  const change = ({ items }: WidgetEditor, index: number, title: string) =>
    (items[index].fields.find(({ key }) => key === 'title')!.value = title)

  beforeEach(() => {
    Object.assign(User, { user: { id: 1 } })
    vi.spyOn(User, 'isLoggedIn').mockReturnValue(true)
  })

  it('keeps what was begun for the next time, and stores it on top of what a colleague has stored', async () => {
    answerWith(stored('Jardin', { limit: 2 }))
    const before = await open()
    before.editWidget(before.items[0])
    change(before, 0, 'Potager')
    // The new widget goes to the front, so index 0 is now the new one and 'Potager' moves to index
    // 1.
    Object.assign(before, { selectedWidgetType: 'title', unshiftWidgetOnList: true })
    before.addWidget()
    change(before, 0, 'Bonjour')
    before.keepDraft()

    // Meanwhile the limit has gone from 2 to 5. The draft has changed only the title, so the save
    // must send 'Potager' together with 5.
    const { order, post } = answerWith(stored('Jardin', { limit: 5 }))
    const editor = await open()
    expect(editor.items.map((widget) => editor.getTitle(widget))).toEqual(['Bonjour', 'Potager'])
    await editor.saveAllWidgets()
    const sent = post.mock.calls.map(([{ fields }]) => fields!)
    expect(sent.map((fields) => read(fields, 'title'))).toEqual(['Bonjour', 'Potager'])
    expect(read(sent[1], 'limit')).toBe(5)
    // The new widget has got the id 9 and the old one is 4, which gives the orders 1 and 2.
    expect(order).toHaveBeenLastCalledWith([9, 4].map((id, index) => ({ id, order: index + 1 })))
    expect(editor.isChanged()).toBe(false)
    // The server still answers with one widget, so a second one could only come from a draft that
    // outlived the save.
    expect((await open()).items).toHaveLength(1)
  })

  it('notices what changes in a form that has opened by itself, also once its widget is stored', async () => {
    answerWith()
    const imported = await open()
    const value = toExport([toEdited(Widgets, { type: 'title' })])
    // The answer has the shape that paste reads, with the text in the value of the first field.
    vi.spyOn(Alert, 'showTextArea').mockResolvedValue([{ value }] as never)
    await imported.importWidgets()
    imported.keepDraft()
    const resumed = await open()
    // The same widget is tried twice: as it was just imported, and as it came back from the draft.
    for (const editor of [imported, resumed]) {
      await editor.saveWidget(editor.items[0])
      // It has to be false here, so that the true below can only come from the edit in between.
      expect(editor.isChanged()).toBe(false)
      change(editor, 0, 'Potager')
      expect(editor.isChanged()).toBe(true)
    }
  })

  it('knows a new widget that was stored before the page was closed, and what was changed in it since', async () => {
    const { post } = answerWith()
    RoleStore.replace(['HAS_WRITE_IDS'])
    const before = await open()
    before.selectedWidgetType = 'title'
    before.addWidget()
    change(before, 0, 'Jardin')
    // This save is never answered, so the first editor can't learn the new id before its draft is
    // kept.
    post.mockReturnValue(new Promise(() => {}))
    void before.saveWidget(before.items[0])
    // The request may start later than the call of saveWidget, and what was sent can be read only
    // once it has.
    await vi.waitFor(() => expect(post).toHaveBeenCalled())
    const [[sent]] = post.mock.calls as [[WidgetConfig & WriteId]]
    change(before, 0, 'Potager')
    before.keepDraft()

    // The write turns out to have succeeded. The widget of the draft must therefore be recognised
    // as 9 instead of appearing a second time, and must keep the title that was typed after
    // sending.
    const find = vi.spyOn(Http, 'findAnswer').mockResolvedValue({ status: 200, data: { ...sent, id: 9 } })
    answerWith({ ...sent, id: 9 })
    const { items } = await open()
    expect(items.map((widget) => [widget.id, read(widget.fields, 'title')])).toEqual([[9, 'Potager']])
    expect(find).toHaveBeenCalledWith(sent.$$write)
  })

  it('stores many new widgets side by side, and keeps their order', async () => {
    const { order, post } = answerWith()
    const editor = await open()
    editor.selectedWidgetType = 'title'
    for (let count = 0; count < 9; count++) editor.addWidget()
    editor.items.forEach((_widget, index) => change(editor, index, `${index}`))
    let underway = 0
    let most = 0
    post.mockImplementation(async (widget) => {
      // Keeps the highest number of saves that were open at the same time; it would stay 1 if they
      // ran one after another.
      most = Math.max(most, ++underway)
      // The titles '0' to '8' tell the places, which become the ids 20 to 28.
      const place = Number(read(widget.fields!, 'title'))
      await new Promise((resolve) => setTimeout(resolve, 9 - place)) // the later ones are answered first
      underway -= 1
      return { ...widget, id: 20 + place }
    })
    await editor.saveAllWidgets()
    expect(most).toBeGreaterThan(1)
    expect(order).toHaveBeenLastCalledWith(
      Array.from({ length: 9 }, (_, index) => ({ id: 20 + index, order: index + 1 })),
    )
  })

  it('knows a new widget again where the server answers without it', async () => {
    const { post } = answerWith(stored('Jardin'))
    const editor = await open()
    editor.selectedWidgetType = 'posts'
    editor.addWidget()
    // This answer holds no widget, so the id has to be found in the list that is fetched next.
    // There 8 is the one that wasn't known before, and the second save must use it or the widget
    // would be stored twice.
    post.mockResolvedValue('ok' as never)
    vi.spyOn(Widgets, 'getWidgetConfigs').mockResolvedValue([stored('Jardin'), { ...stored('Verger'), id: 8 }])
    await editor.saveWidget(editor.items[1])
    await editor.saveWidget(editor.items[1])
    expect(post.mock.calls.map(([{ id }]) => id)).toEqual([undefined, 8])
  })

  it('stores a widget that a colleague has deleted as a new one, if that is wanted', async () => {
    answerWith(stored('Jardin'))
    const editor = await open()
    editor.editWidget(editor.items[0])
    change(editor, 0, 'Potager')
    // From here on the server has no widgets, so 4 is gone.
    const { order, post } = answerWith()
    // The first question is refused and the second accepted. After the refusal nothing is sent and
    // the change remains; after the consent the widget is stored anew as 9.
    const ask = vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancel')).mockResolvedValue()
    await editor.saveWidget(editor.items[0])
    expect([post.mock.calls.length, editor.isChanged()]).toEqual([0, true])
    await editor.saveWidget(editor.items[0])
    expect([ask.mock.calls.length, editor.items[0].id, editor.isChanged()]).toEqual([2, 9, false])
    expect(order).toHaveBeenLastCalledWith([{ id: 9, order: 1 }])
  })

  it('says that sections show nothing while one of them has no end', async () => {
    answerWith(...['start', 'start', 'end'].map((marker, index) => ({ id: index + 1, type: `section-${marker}` })))
    const editor = await open()
    const getLacks = () => editor.items.map((widget) => editor.getLack(widget))
    // One end for two starts leaves both of them without content. Once the first start is taken
    // out, the remaining pair is complete.
    expect(getLacks()).toEqual(['UI_SHOWS_NOTHING', 'UI_SHOWS_NOTHING', undefined])
    editor.setOrder(editor.items.slice(1))
    expect(getLacks()).toEqual([undefined, undefined])
  })

  it('leaves the order as a colleague has arranged it', async () => {
    answerWith(stored('Jardin'))
    const editor = await open()
    // The colleague has put 8 before 4. This editor was loaded with 4 alone, yet what it sends on
    // leaving must keep 8 in front.
    const { order } = answerWith({ ...stored('Verger'), id: 8 }, stored('Jardin'))
    await editor.leave()
    expect(order).toHaveBeenLastCalledWith([8, 4].map((id, index) => ({ id, order: index + 1 })))
  })

  it('moves one widget in the order that a colleague has saved since', async () => {
    const toWidgets = (...ids: number[]) => ids.map((id) => ({ ...stored(`${id}`), id }))
    answerWith(...toWidgets(1, 2, 3, 4))
    const editor = await open()
    // Takes the order on the server and the one made in the editor, and gives the ids that were
    // sent last.
    const move = async (now: number[], order: number[]) => {
      const { order: post } = answerWith(...toWidgets(...now))
      editor.setOrder(order.map((id) => editor.items.find((widget) => widget.id === id)!))
      await editor.saveWidgetsOrder()
      return post.mock.lastCall![0].map(({ id }) => id)
    }
    // Swapping 2 and 3 is the only change made here, so the colleague's new 5 and the 4 at the
    // front stay where they are.
    expect(await move([4, 5, 1, 2, 3], [1, 3, 2, 4])).toEqual([4, 5, 1, 3, 2])
    // Compared with 1, 3, 2, 4 from the step before, 1 has moved behind 2. Applied to the server's
    // order, that gives 4, 5, 3, 2, 1.
    expect(await move([4, 5, 1, 3, 2], [3, 2, 1, 4])).toEqual([4, 5, 3, 2, 1])
  })
})
