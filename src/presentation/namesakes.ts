import { toRaw } from 'vue'
import { simplify } from '@/core/simplify'
import type { UserLevel, UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { getFullName } from './foundPerson'

/** Somebody with an account, or from the staff register, which names the levels directly. */
type Person = Partial<UserRef> & { levels?: UserLevel[] }

/** What people of one name may differ in, the plainest first. */
function getTraits({ job, employee, levels, company, email }: Person): Record<string, string | undefined> {
  const own = employee?.levels ?? levels
  const places = Array.isArray(own) ? own.map(({ index, name }) => [`level ${index}`, name]) : []
  return { job, ...Object.fromEntries(places), company, email }
}

const distinguish = (people: Person[]) => {
  const traits = people.map(getTraits)
  const isTold = (texts: string[]) => new Set(texts).size === people.length
  let told = people.map(() => '')
  for (const name of new Set(traits.flatMap(Object.keys))) {
    const values = traits.map((own) => own[name] ?? '')
    if (new Set(values).size > 1 && !isTold(told))
      told = told.map((text, index) => [text, values[index]].filter(Boolean).join(', '))
  }
  return told
}

interface Options<Entry> {
  nameOf: (entry: Entry) => string
  keyOf: (entry: Entry) => string
}

/**
 * Where people in a list have the same name, what tells them from each other: their job, their store. By key; nothing for
 * anybody whose name is their own.
 */
export function tellApart<Entry>(entries: Iterable<Entry>, { nameOf, keyOf }: Options<Entry>) {
  const details = new Map<string, string>()
  if (!User.isInternal()) return details // others aren't shown who does what
  const groups = new Map<string, Map<string, Entry>>()
  for (const entry of entries) {
    const [name, key] = [simplify(nameOf(entry)), keyOf(entry)]
    const group = groups.get(name) ?? new Map<string, Entry>()
    if (!group.has(key)) groups.set(name, group.set(key, entry))
  }
  for (const [name, group] of groups) {
    if (!name || group.size < 2) continue
    const told = distinguish([...group.values()] as Person[])
    ;[...group.keys()].forEach((key, index) => told[index] && details.set(key, told[index]))
  }
  return details
}

export const addDetail = (name: string, detail?: string) => (detail ? `${name} (${detail})` : name)

const known = new WeakMap<object, Map<string, string>>()

/** What tells somebody from others in a list of people. Each list is looked through once. */
export function findDetail({ id }: Pick<UserRef, 'id'>, people: UserRef[]) {
  const list = toRaw(people)
  if (!known.has(list)) known.set(list, tellApart(list, { nameOf: getFullName, keyOf: (person) => String(person.id) }))
  return known.get(list)!.get(String(id))
}
