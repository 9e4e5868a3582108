/*
 * Covers rows edited through a panel, a reload that brings fewer rows, and deletions that are
 * cancelled, accepted, refused or overtaken by a load. Mocked functions play the server, so each
 * case fixes its answer and compares the rows that remain.
 */
import { reactive } from 'vue'
import { expect, it, vi } from 'vitest'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { Alert } from '@/core/alert/alert'
import { wait } from '@/core/later'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { sendRequest } from '@/core/request'
import { User } from '@/core/user/user'
import { editRow, removeFrom } from './editing'
import { List } from './list'

interface Brand {
  id?: number
  name: string
  size?: number
}

it('shows what was sent where the server answers a save with no record', async () => {
  Object.assign(User, { user: { id: 1 } })
  Modal.register(toModalRecord('brand'))
  const save = vi.fn<(brand: Brand) => Promise<Brand>>()
  const panel = new EditPanel<Brand, Brand>({ name: 'brand', load: async (brand) => ({ ...brand, name: 'Un' }), save })
  const load = vi.fn(async () => [{ id: 6, name: 'Trois' }])
  let added: Brand | null
  const edit = async (answer: unknown, row?: Brand) => {
    const declaration = { title: '', load, columns: () => [], edit: { panel, blank: () => ({ name: '' }) } }
    const list = reactive(new List<Brand>(declaration)) as unknown as List<Brand>
    if (row) list.put(row)
    save.mockResolvedValue(answer as Brand)
    // Awaited only after the save, because the model has to be changed and saved while the edit is
    // open.
    const editing = editRow(list, row)
    panel.model!.name = 'Deux'
    await panel.save()
    await editing
    added = list.added
    return list.rows
  }
  const row = { id: 5, name: 'Un', size: 2 }
  // None of these answers holds the record's fields, so the row shows what the panel sent: the new
  // name, with the size 2 that its load copied from the row.
  for (const answer of ['ok', {}, null, { id: 5 }, { success: true, message: 'Saved' }])
    expect(await edit(answer, { ...row })).toEqual([{ id: 5, name: 'Deux', size: 2 }])
  // An answer that is a record replaces the row rather than being merged into it, so size is gone.
  expect(await edit({ id: 5, name: 'DEUX' }, { ...row })).toEqual([{ id: 5, name: 'DEUX' }])
  // The id comes from the answer, the name from what was sent.
  expect(await edit({ id: 7 })).toEqual([{ id: 7, name: 'Deux' }])
  // Without its id nobody could change the new one again: the server lists it.
  expect(await edit('ok')).toEqual([{ id: 6, name: 'Trois' }])
  expect(added!).toEqual({ id: 6, name: 'Trois' })
})

it('keeps the search above a list that gets short', async () => {
  let rows = Array.from({ length: 9 }, (_, id) => ({ id, name: 'Un' }))
  const list = new List<Brand>({ title: '', load: async () => rows, columns: () => [] })
  // Nine rows make the list long; the second load brings eight, and isLong has to stay true.
  for (const count of [9, 8]) {
    rows = rows.slice(0, count)
    await list.load()
    expect([list.rows.length, list.isLong]).toEqual([count, true])
  }
})

it('takes from a loaded list what is deleted, also by a colleague, and loads it anew after a refusal', async () => {
  const stored = ['Un', 'Deux', 'Trois'].map((name, id) => ({ id, name }))
  let pause = Promise.resolve()
  // The copy is taken before the pause, so an answer can still hold an entry that was deleted
  // while it was under way.
  const list = sendRequest(async () => {
    const answer = [...stored]
    await pause
    return answer
  })
  await list.opening
  vi.spyOn(Alert, 'showConfirm').mockRejectedValueOnce(new Error('cancel')).mockResolvedValue()
  const send = vi.fn<() => Promise<unknown>>()
  const removeFirst = async () => {
    await removeFrom(list, list.value![0], { send })
    // A refusal starts another load, so the rows are read only when nothing is pending.
    await vi.waitFor(() => expect(list.isPending).toBe(false))
    return list.value!.map(({ name }) => name)
  }
  expect([await removeFirst(), send.mock.calls.length]).toEqual([['Un', 'Deux', 'Trois'], 0])
  // In turn: deleted, already gone, and not allowed.
  send.mockResolvedValueOnce(null).mockRejectedValueOnce({ status: 404 }).mockRejectedValueOnce({ status: 403 })
  // The stored array still holds Un here, so its absence shows that the entry was taken out of the
  // list without a new load.
  expect(await removeFirst()).toEqual(['Deux', 'Trois'])
  expect(await removeFirst()).toEqual(['Trois'])
  // Quatre can reach the list only through a new load, which proves that the 403 caused one.
  stored.splice(0, 2, { id: 3, name: 'Quatre' })
  expect(await removeFirst()).toEqual(['Quatre', 'Trois'])
  send.mockImplementationOnce(async () => {
    pause = wait(20)
    list.value = null // it comes anew, after another entry was changed
    void list.send()
    stored.shift()
  })
  // Quatre was deleted while the list was loading; a late answer that still has it must not bring
  // it back.
  expect(await removeFirst()).toEqual(['Trois'])
})
