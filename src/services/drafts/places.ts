import { TabStore } from '@/core/storage'
import type { Drafts } from './drafts'

/** Of the page, by the kind of record. Until the page is closed, other windows see that the place is taken. */
const held = new Map<string, { place: number; leave: () => void }>()
/** Of the page: these settle when the browser has given the place free. */
const ends = new Map<string, Promise<unknown>>()

const take = (key: string, place: number) =>
  new Promise<boolean>((resolve) => {
    if (held.get(key)?.place === place) return resolve(true)
    const hold = async (lock: unknown) => {
      resolve(Boolean(lock))
      if (!lock) return
      held.get(key)?.leave()
      TabStore.set(key, place)
      await new Promise<void>((leave) => held.set(key, { place, leave }))
    }
    const end = navigator.locks.request(`${key} ${place}`, { ifAvailable: true }, hold).catch(() => resolve(true))
    ends.set(key, end)
  })

/**
 * The form is closed: what it leaves behind is there for the next window that opens one. While it is still being sent, the
 * next form begins in another place, also in this window.
 */
export function leaveDraftPlace(name: string, sending?: Promise<unknown>) {
  const key = `${name}.place`
  const leave = held.get(key)?.leave
  held.delete(key)
  if (!sending) return leave?.()
  ends.delete(key)
  void sending.finally(leave)
}

/** What the draft of a new record is called in the window that has this place. */
export const getNewId = (id: string, place: number) => (place > 1 ? `${id} ${place}` : id)

/**
 * Each window in which somebody writes a new record has a place of its own for the draft. What a closed window has left
 * is taken up by the next one that begins such a record. `name` is that of the kind of record, `id` that of its first
 * draft.
 */
export async function findDraftPlace(name: string, drafts: Drafts<object>, id: string) {
  if (!navigator.locks) return 1 // browsers offer them on secure pages only
  const key = `${name}.place`
  if (!held.has(key)) await ends.get(key) // a form that was closed a moment ago
  const own = TabStore.get<number>(key) ?? 1
  const begun = [...drafts.getAll().keys()]
    .filter((each) => each === id || each.startsWith(`${id} `))
    .map((each) => Number(each.slice(id.length)) || 1)
    .sort((one, other) => Number(other === own) - Number(one === own))
  for (const place of [...begun, own]) if (await take(key, place)) return place
  let place = 1
  while (!(await take(key, place))) place++
  return place
}
