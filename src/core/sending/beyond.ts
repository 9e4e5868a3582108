import { beyondSwitches } from './beyondSwitches'
import { person } from '@/core/user/person'

export type BeyondName = keyof typeof beyondSwitches

export const takesBeyond = (name: BeyondName) => person.hasRole(beyondSwitches[name])

/**
 * The members that only some servers take (`./beyondSwitches`) go out through here: `{ languages, ...beyond({ changed }) }`.
 * Others refuse the whole request, so the client has to protect the same by itself as well as it can, by reading the record
 * again before it writes.
 */
export const beyond = <Name extends BeyondName, Value>(members: Record<Name, Value>) =>
  Object.fromEntries(Object.entries(members).filter(([name]) => takesBeyond(name as BeyondName))) as Partial<
    typeof members
  >
