import { runAll } from '@/core/later'
import { RoleStore } from '@/core/roles'
import type { UserRecord } from './records'

/** The part of `User` that settings, requests and the live channel need. */
interface Person {
  generation: number
  /** The username of the person whom an administrator assists. */
  switch: string | null
  isLoggedIn(): boolean
  getUserObject(): UserRecord | null
  hasRole(names: string): boolean
  /** False once somebody else has signed in in another window: this one is about to start again. */
  isStillHere(): boolean
  getToken(): Promise<{ token: string | null }>
}

/** For modules that `User` itself imports. All others import `User`. */
export let person: Person = {
  generation: 0,
  switch: null,
  isLoggedIn: () => false,
  getUserObject: () => null,
  hasRole: (name) => RoleStore.has(name),
  isStillHere: () => true,
  getToken: async () => ({ token: null }),
}

/** For what waits before it writes. Returns whether the person who began it is still the one who is signed in. */
export function watchPerson() {
  const { generation } = person
  return () => generation === person.generation
}

export const setPerson = (user: Person) => void (person = user)

let listeners: (() => void)[] = []

/**
 * Called whenever somebody's session begins or ends, and when an administrator begins or ends to assist somebody. Returns
 * the function that stops it.
 */
export function onPersonChange(hear: () => void) {
  listeners.push(hear)
  return () => {
    listeners = listeners.filter((listener) => listener !== hear)
  }
}

export const tellPersonChange = () => runAll(listeners)

/**
 * What a module keeps for the person who is signed in: a Map, a Set, a ref, or a record whose members are replaced. It is
 * as it was at first for the next one, also when that is the same person. With timers or drafts: `./withPerson`; in this
 * tab's storage: `OwnStore` (`core/storage`).
 */
export function ofPerson<Kept extends object>(kept: Kept): Kept {
  const first = 'value' in kept ? { value: kept.value } : { ...kept }
  const isCollection = kept instanceof Map || kept instanceof Set
  onPersonChange(() => (isCollection ? kept.clear() : Object.assign(kept, first)))
  return kept
}
