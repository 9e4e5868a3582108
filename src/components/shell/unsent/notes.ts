import { LastingStore } from '@/core/storage'
import { Drafts } from '@/services/drafts/drafts'
import type { Pressed } from './pressed'

/** What somebody has pressed, and what never left. */
export interface Unsent extends Pressed {
  /** By these ids, the server can tell whether it has arrived. */
  writes: string[]
}

/** They belong to whoever is signed in when they are opened. */
export const openNotes = () => new Drafts<Unsent>('pressed')

export function forget(id: string) {
  const notes = openNotes()
  if (notes.get(id)) notes.remove(id)
}

export const toLock = (id: string) => `pressed ${id}`

/** Whether a page that is still open sees to it. */
export async function isHeld(lock: string) {
  const { held = [] } = (await navigator.locks?.query()) ?? {}
  return held.some(({ name }) => name === lock)
}

const former = 'unsent'
interface Former extends Pick<Pressed, 'title' | 'address'> {
  write?: string
  date: string
  user_id: number
}

/** The release before kept them elsewhere, with what was typed. That goes, for everybody who uses this browser. */
export async function takeFormerNotes() {
  const notes = Object.entries(LastingStore.get<Record<string, Former>>(former) ?? {})
  for (const [key, { title, address, write, date, user_id }] of notes) {
    if (await isHeld(`unsent ${key.replace(/@\d+$/, '')}`)) continue
    const { [key]: _, ...others } = LastingStore.get<Record<string, Former>>(former) ?? {}
    LastingStore.set(former, others)
    const note = { name: '', title, address, writes: write ? [write] : [], date, user_id }
    LastingStore.set('pressed', { ...LastingStore.get<object>('pressed'), [`${date} ${Math.random()}`]: note })
  }
}
