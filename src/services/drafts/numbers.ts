/**
 * Drafts of new records are numbered, and each window in which somebody writes one holds a number of its own: what is
 * written there is nobody else's. What a closed window has left is taken up by the next one that begins such a record.
 */
import { TabStore } from '@/core/storage'
import type { Drafts } from './drafts'

/** Of the page, by the kind of record. Until it is closed, other windows see that the number is taken. */
const held = new Map<string, { number: number; leave: () => void }>()
/** Of the page: these settle when the browser has given the number free. */
const ends = new Map<string, Promise<unknown>>()

const toKey = (kind: string) => `${kind}.place`

/** Browsers offer locks on secure pages only: elsewhere, the window is taken for the only one. */
const tryLock = async (name: string, use: (lock: unknown) => unknown) =>
  navigator.locks ? navigator.locks.request(name, { ifAvailable: true }, use) : use(true)

const takeLock = (key: string, number: number) =>
  new Promise<boolean>((resolve) => {
    if (held.get(key)?.number === number) return resolve(true)
    const keep = async (lock: unknown) => {
      resolve(Boolean(lock))
      if (!lock) return
      held.get(key)?.leave()
      TabStore.set(key, number)
      await new Promise<void>((leave) => held.set(key, { number, leave }))
    }
    const end = tryLock(`${key} ${number}`, keep).catch(() => resolve(true))
    ends.set(key, end)
  })

/**
 * The form is closed: the next one finds what it leaves behind. While that is still being sent, the next one has another
 * number, also in this window.
 */
export function leaveNumber(kind: string, sending?: Promise<unknown>) {
  const key = toKey(kind)
  const leave = held.get(key)?.leave
  held.delete(key)
  if (!sending) return leave?.()
  ends.delete(key)
  void sending.finally(leave)
}

/** What the draft with this number is called. `id` is that of the first one. */
export const toNumbered = (id: string, number: number) => (number > 1 ? `${id} ${number}` : id)

/** `isAnother`: none that somebody has begun. */
export async function takeNumber(kind: string, drafts: Drafts<object>, id: string, isAnother = false) {
  const key = toKey(kind)
  if (!held.has(key)) await ends.get(key) // a form that was closed a moment ago
  const own = TabStore.get<number>(key) ?? 1
  const begun = [...drafts.getAll().keys()]
    .filter((each) => each === id || each.startsWith(`${id} `))
    .map((each) => Number(each.slice(id.length)) || 1)
    .sort((one, other) => Number(other === own) - Number(one === own))
  if (!isAnother) for (const number of [...begun, own]) if (await takeLock(key, number)) return number
  let number = 1
  while ((isAnother && begun.includes(number)) || !(await takeLock(key, number))) number++
  return number
}

/** Keeps a text under a number that is free, as if a closed window had left it there. */
export async function putAside(kind: string, drafts: Drafts<object>, id: string, keep: (id: string) => void) {
  let isDone = false
  for (let number = 1; !isDone; number++)
    await tryLock(`${toKey(kind)} ${number}`, (lock) => {
      const place = toNumbered(id, number)
      isDone = Boolean(lock) && !drafts.getDate(place)
      if (isDone) keep(place)
    })
}
