/*
 * Runs `EditPanel` and `joinChanges` against loads and saves that the tests answer themselves.
 * Typically a test opens a record, writes into `panel.model`, saves, and compares what `save`
 * received or what `edit` resolved with. `Conflicts` is one object for the whole file: a test
 * waits until its list is filled and then chooses a side, as a person would in the dialog.
 */
import { expect, it, vi } from 'vitest'
import { createApp, h, nextTick, type SetupContext } from 'vue'
import { group, text as textField } from '@/components/ui/form/fields'
import { Alert } from '@/core/alert/alert'
import { flag, list, shape, text } from '@/core/answerShapes'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { askOnce, readAnew } from '@/core/sending/readAnew'
import { User } from '@/core/user/user'
import { findChanges } from '@/services/differences'
import { Conflicts, type Side } from './conflicts'
import EditDialog from './EditDialog.vue'
import { EditPanel } from './editPanel'
import { joinChanges } from './joinChanges'

// Draws just the content of the modal, so that a mounted form stands directly in the page.
vi.mock('@/components/ui/modal/Modal.vue', () => ({
  default: (_: object, { slots }: SetupContext) => slots.default?.(),
}))

// The panels below and the conflicts dialog open by these names, so a test with a new panel name
// has to add it here.
for (const name of ['brand', 'slow', 'gone', 'row', 'lists', Conflicts.modalName]) Modal.register(toModalRecord(name))

interface Brand {
  id: number
  name: string
  description?: string
  site?: string
}

it('keeps what is written when the session ends, and lays it over what others have changed since', () => {
  Object.assign(User, { user: { id: 1 } })
  const isLoggedIn = vi.spyOn(User, 'isLoggedIn')
  const panel = new EditPanel<Brand>({ name: 'brand', load: vi.fn(), save: vi.fn() })
  const row = { id: 5, name: 'Marque' }
  const open = (more: Partial<Brand> = {}) => {
    panel.edit({ ...row, ...more }).catch(() => {})
    // A record with an id is begun synchronously, so its model can be read right after `edit`.
    return panel.model!
  }

  // Signed out, `leave` keeps the draft, and the changed name comes back on top of the new
  // description. Signed in, it removes the draft, including the one that the first pass has left,
  // so the name of the row shows again. The order of the passes matters for that.
  for (const [isIn, name] of [
    [false, 'La marque'],
    [true, 'Marque'],
  ] as const) {
    open().name = 'La marque'
    isLoggedIn.mockReturnValue(isIn)
    panel.leave()
    expect(open({ description: 'Nouveau' })).toMatchObject({ name, description: 'Nouveau' })
  }
})

it('stays open until its save is answered, goes on without who insists, and keeps what was refused', async () => {
  Object.assign(User, { user: { id: 1 } })
  vi.spyOn(User, 'isLoggedIn').mockReturnValue(true)
  const [ask, toast] = [vi.spyOn(Alert, 'showConfirm'), vi.spyOn(Alert, 'showToast')]
  // Replaced by each call of `save`, so that the test decides when and how the latest request
  // ends.
  let answer = (_isStored: boolean) => {}
  const save = vi.fn(
    (brand: Brand) =>
      new Promise<Brand>((resolve, reject) => {
        answer = (isStored) => (isStored ? resolve(brand) : reject({ status: 409, data: { error: 'taken' } }))
      }),
  )
  const panel = new EditPanel<Brand>({ name: 'slow', load: async (brand) => brand, save })
  const open = (id: number) => void panel.edit({ id, name: 'Marque' }).catch(() => {})
  async function leave(id: number) {
    open(id)
    panel.model!.name = 'La marque'
    const end = panel.save()
    // Loading and joining come before the save. Until `save` has been called, `answer` doesn't
    // belong to this request.
    await vi.waitFor(() => expect(save.mock.lastCall?.[0]).toEqual({ id, name: 'La marque' }))
    // The first try puts the record into `closing` and stays. The second finds it there, hands the
    // request over and keeps a draft.
    expect([await panel.mayClose(), await panel.mayClose()]).toEqual([false, true])
    open(9) // another one, which the end doesn't concern
    // Wrapped in an object, because an async function that returns the bare promise would wait for
    // it, and the answer is given only after `leave` has returned.
    return { end }
  }
  const told = () => toast.mock.lastCall![0]

  const { end } = await leave(5)
  answer(false)
  await end
  expect(told()).toMatchObject({ title: 'La marque', text: 'UI_LEFT_REFUSED' })
  // The draft from the second `mayClose` has outlived the refusal.
  open(5)
  expect(panel.model!.name).toBe('La marque')

  const next = await leave(6)
  answer(true)
  await next.end
  expect(told().title).toBe('La marque')
  // The save settles on the record it was begun with, so the one that is open now keeps its
  // values.
  expect(panel.model).toEqual({ id: 9, name: 'Marque' })
  // Success has removed the draft of record 6, so it opens with the name that is passed in.
  open(6)
  expect([panel.model!.name, ask.mock.calls.length]).toEqual(['Marque', 0])
})

it('compares what it has filled in itself with a record that is filled in alike', async () => {
  Object.assign(User, { user: { id: 1 } })
  const stored = { id: 5, name: 'Marque' }
  const save = vi.fn(async (brand: Brand) => brand)
  // `join` passes the loaded record through this as well. Both sides then start from 'Sans
  // histoire', and the description that is missing in `stored` doesn't look like a colleague's
  // change.
  const toForm = (brand: Brand) => ({ ...brand, description: brand.description ?? 'Sans histoire' })
  const panel = new EditPanel<Brand>({ name: 'brand', load: async () => stored, save, toForm })
  panel.edit(stored).catch(() => {})
  expect([panel.model!.description, panel.isChanged()]).toEqual(['Sans histoire', false])
  panel.model!.description = 'Une longue histoire'
  await panel.save()
  expect(save.mock.lastCall?.[0]).toEqual({ ...stored, description: 'Une longue histoire' })
})

it('keeps what a colleague has stored while a question stood', async () => {
  Object.assign(User, { user: { id: 1 } })
  let stored: Brand = { id: 5, name: 'Marke' }
  const change = async (changes: Partial<Brand>) => (stored = { ...stored, ...changes })
  // Answering the question changes the stored record, as if a colleague had saved at that moment.
  const isMeant = vi.fn(() => change({ description: 'Depuis 1920' }))
  const confirm = () => askOnce('Sure?', isMeant)
  const panel = new EditPanel<Brand>({ name: 'brand', load: async () => stored, save: change, confirm })
  panel.edit(stored).catch(() => {})
  panel.model!.name = 'Marque'
  // The name was 'Marke' at the opening. Now it is 'La marque' in the store and 'Marque' in the
  // form, so one conflict comes up.
  await change({ name: 'La marque' })
  const saved = panel.save()
  await vi.waitFor(() => expect(Conflicts.conflicts).toHaveLength(1))
  await change({ site: 'https://marque.test' })
  Conflicts.choose('own')
  await saved
  expect(stored).toEqual({ id: 5, name: 'Marque', description: 'Depuis 1920', site: 'https://marque.test' })
  expect(isMeant).toHaveBeenCalledOnce()
})

it('asks for a record that is opened again before its list has heard of the last save', async () => {
  Object.assign(User, { user: { id: 1 } })
  let stored: Brand = { id: 5, name: 'Marke' }
  const save = async (brand: Brand) => (stored = brand)
  const panel = new EditPanel<Brand>({ name: 'brand', load: async () => stored, save })
  // A copy as a list would hold it: `save` replaces `stored`, and this one keeps the old name.
  const row = { ...stored }
  const open = async (record: Brand) => {
    panel.edit(record).catch(() => {})
    // There is a request only when the record has to be loaded; otherwise the model is there
    // already.
    await panel.request?.opening
    return panel.model!
  }
  ;(await open(row)).name = 'Marque'
  await panel.save()
  // The row still equals the copy that the save has left in `overtaken`, so `edit` loads the
  // record and finds 'Marque'. The map goes by the object, so this must be the same row.
  expect(await open(row)).toEqual({ id: 5, name: 'Marque' })
  row.name = 'La marque' // by a live event
  // The row no longer equals that copy, so it counts as up to date and opens without a request.
  expect(await open(row)).toEqual(row)
  expect(panel.request).toBeNull()
})

// The second column holds what differs from the row as it was sent. 'ok' brings no fields, so that
// row stands; '0' and 0 are both read as false; `{ 1: 'Lyon' }` becomes `['Lyon']`.
it.each([
  ['ok', {}],
  [{ name: 'Marque', isOn: '0' }, {}],
  [{ id: 5, name: 'Marque', isOn: 0, places: { 1: 'Lyon' } }, { places: ['Lyon'] }],
])('gives a whole row after a save that is answered with %j', async (answer, different) => {
  Object.assign(User, { user: { id: 1 } })
  interface Row extends Brand {
    isOn: boolean
    places: string[]
  }
  const panel = new EditPanel<Row, Row>({
    name: 'row',
    load: async (row) => row,
    save: async () => answer as unknown as Row,
    reads: shape<Row>({ isOn: flag, places: list(text) }),
  })
  const saved = panel.edit({ id: 5, name: 'Marke', isOn: false, places: ['Nice'] })
  panel.model!.name = 'Marque'
  await panel.save()
  expect(await saved).toEqual({ id: 5, name: 'Marque', isOn: false, places: ['Nice'], ...different })
})

it('asks about each field that two have changed, labelled or not', async () => {
  // Both sides change `title`, `slug` and `size`, but two questions come up, because `slug`
  // follows `title`. `text` is changed by one side alone, and in `name` each side changes another
  // language, so these join without a question.
  const before = { title: 'A', slug: 'a', text: 'x'.repeat(200), size: 1, name: { fr: 'Un', en: 'One' } }
  const own = { title: 'B', slug: 'b', text: `${before.text} ici`, size: 2, name: { fr: 'Deux', en: 'One' } }
  const now = { title: 'C', slug: 'c', text: before.text, size: 3, name: { fr: 'Un', en: 'Two' } }
  const join = (...sides: Side[]) => {
    const labels = () => ({ title: 'Titre', slug: { follows: 'title' } })
    const joined = readAnew(() => joinChanges('page', now, findChanges(before, own), labels))
    return vi
      .waitFor(() => expect(Conflicts.conflicts).toHaveLength(2))
      .then(() => {
        const shown = Conflicts.conflicts
        if (sides.length) for (const side of sides) Conflicts.choose(side)
        else Conflicts.cancel()
        // Emptied for the next call, which would otherwise take the old list for its own. `shown`
        // still refers to the old array.
        Conflicts.conflicts = []
        return joined.then((record) => ({ record, shown }))
      })
  }
  const rest = { text: own.text, name: { fr: 'Deux', en: 'Two' } }
  const { record, shown } = await join('theirs', 'own')
  expect(shown).toEqual([
    { label: 'Titre', own: 'B', theirs: 'C' },
    { label: expect.any(String), own: '2', theirs: '3' },
  ])
  // The choice for `title` decides about `slug` too: with 'theirs' both come from `now`, while
  // `size` stays 2.
  expect(record).toEqual({ title: 'C', slug: 'c', size: 2, ...rest })
  expect((await join('theirs', 'theirs')).record).toEqual({ title: 'C', slug: 'c', size: 3, ...rest })
  expect((await join()).record).toBeNull()
})

it('takes only what was sent of the same record as seen', async () => {
  const change = { before: { value: 'blue' }, after: { value: 'green' } }
  expect(await joinChanges('setting one', { value: 'blue' }, change)).toEqual(change.after)
  expect(await joinChanges('setting one', { value: 'green' }, change)).toEqual(change.after)
  // 'green' was sent for 'setting one'. For 'setting two' it is another person's value, so going
  // from blue to red meets a conflict.
  const red = { before: { value: 'blue' }, after: { value: 'red' } }
  const other = readAnew(() => joinChanges('setting two', { value: 'green' }, red))
  await vi.waitFor(() => expect(Conflicts.conflicts).toMatchObject([{ own: 'red', theirs: 'green' }]))
  Conflicts.choose('theirs')
  expect(await other).toEqual({ value: 'green' })
})

it('asks for each record, though another one with the same two answers is still on its way', async () => {
  const red = { before: { value: 'blue' }, after: { value: 'red' } }
  let release = () => {}
  // Keeps the first record on its way after its question is answered, so that the second one is
  // asked about in the meantime.
  const arrived = new Promise<void>((resolve) => (release = resolve))
  const send = vi.fn(() => arrived)
  const join = (subject: string) =>
    readAnew(async () => {
      const joined = await joinChanges(subject, { value: 'green' }, red)
      await send()
      return joined
    })
  const choose = async (side: Side) => {
    await vi.waitFor(() => expect(Conflicts.conflicts).toHaveLength(1))
    Conflicts.choose(side)
    Conflicts.conflicts = []
  }
  const first = join('setting three')
  await choose('own')
  await vi.waitFor(() => expect(send).toHaveBeenCalled())
  const second = join('setting four')
  // Had the answer for 'setting three' been used here too, no question would come up and this
  // would wait in vain.
  await choose('theirs')
  release()
  expect(await Promise.all([first, second])).toEqual([{ value: 'red' }, { value: 'green' }])
})

it('offers to store what a colleague has deleted meanwhile as a new record', async () => {
  const gone = { status: 404 }
  const ask = vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancel')).mockResolvedValue(undefined)
  // Whatever has an id is refused as gone, and a record without one is stored under 9.
  const save = vi.fn(async (brand: Brand) => (brand.id ? Promise.reject(gone) : { ...brand, id: 9 }))
  // Without a record from `load`, `join` asks before anything is sent. The first answer is no, so
  // `save` isn't called.
  const load = vi.fn(async (): Promise<Brand | undefined> => undefined)
  const panel = new EditPanel<Brand & { shops?: object[] }>({ name: 'gone', load, save, parts: ['shops'] })
  const saved = panel.edit({ id: 5, name: 'Marque', shops: [{ id: 3, town: 'Lyon' }] })
  panel.model!.name = 'La marque'
  await panel.save()
  expect([save.mock.calls.length, panel.isChanged()]).toEqual([0, true]) // they said no, and go on writing

  load.mockResolvedValue({ id: 5, name: 'Marque', shops: [{ id: 3, town: 'Lyon' }] } as Brand) // it disappears between the question and the save
  await panel.save()
  // The second question follows the refused save. The new record loses its id, and so does the
  // shop, because `shops` is among the `parts`.
  expect([await saved, ask.mock.calls.length]).toEqual([{ id: 9, name: 'La marque', shops: [{ town: 'Lyon' }] }, 2])
})

/**
 * The form is attached to the document, where the tests look for it. They unmount it at the end,
 * so that the next search doesn't find it.
 */
const mountForm = (props: object) => {
  const app = createApp({ render: () => h(EditDialog as never, { title: 'Marque', ...props }) })
  app.mount(document.body.appendChild(document.createElement('div')))
  return app
}

it('calls what two have changed as its form does, unless the panel has a name of its own for it', async () => {
  Object.assign(User, { user: { id: 1 } })
  const stored = { id: 5, name: 'Marke', description: 'Neuf', site: 'a.test', icon: { name: 'star' } }
  const theirs = { id: 5, name: 'La marque', description: 'Vieux', site: 'b.test', icon: { name: 'sun' } }
  const own = { id: 5, name: 'Marque', description: 'Usé', site: 'c.test', icon: { name: 'moon' } }
  const labels = () => ({ site: 'Site' })
  const panel = new EditPanel<typeof stored>({ name: 'brand', load: async () => theirs, save: vi.fn(), labels })
  const fields = () => [
    group('Marque', [textField('name', 'Nom'), textField('icon.name', 'Icône')]),
    textField('site', 'Adresse'),
  ]
  const app = mountForm({ panel, fields })
  panel.edit(stored).catch(() => {})
  Object.assign(panel.model!, own)
  // The form has to be drawn with the record before it can be submitted.
  await nextTick()
  document.querySelector('form')!.requestSubmit()
  await vi.waitFor(() => expect(Conflicts.conflicts).toHaveLength(4))
  // The panel's `labels` are laid over the names from the form, so 'Site' replaces 'Adresse'. The
  // field `icon.name` gives its name to the whole `icon`, and `description`, which has none, gets
  // the general text.
  expect(Conflicts.conflicts.map(({ label }) => label)).toEqual(['Nom', 'UI_OTHER_FIELD', 'Site', 'Icône'])
  Conflicts.cancel()
  app.unmount()
})

it('looks for what is missing once the form is there, with all that it offers', async () => {
  const panel = new EditPanel<Brand>({ name: 'lists', load: vi.fn(), save: vi.fn() })
  let answer = (_lists: string[]) => {}
  const load = () => new Promise<string[]>((resolve) => (answer = resolve))
  const fields = vi.fn((_brand: Brand, lists: string[]) =>
    lists.map((name) => textField(name, name, { required: true })),
  )
  const app = mountForm({ panel, load, fields })
  panel.edit({ id: 5, name: '' }).catch(() => {})
  await nextTick()
  // The lists haven't arrived, so the form can't ask for its fields yet.
  expect(fields).not.toHaveBeenCalled()
  answer(['name'])
  // Now the required name is known to be empty, and the button shows that without any input.
  await vi.waitFor(() => expect(document.querySelector('button.is-primary')?.ariaDisabled).toBe('true'))
  app.unmount()
})
