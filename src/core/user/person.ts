import { RoleStore } from '@/core/roles'
import type { UserRecord } from './records'

/** The part of `User` that settings, requests and the live channel need. */
interface Person {
  generation: number
  /** The username of the person whom an administrator assists. */
  switch: string | null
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
