import { person } from '@/core/user/person'
import { getEntryId } from './history'

const capacity = 10
/** What the screens behind the entries of the browser's history hold, the latest last. */
const kept = new Map<string, Map<string, unknown>>()
let generation = 0

/**
 * Keeps what a screen holds, such as a list with its pages or a search: whoever goes back finds it as they left it. Call
 * it in the screen's setup. The screen still brings up to date what it gets.
 */
export function keepForReturn<Value>(name: string, create: () => Value): Value {
  if (generation !== person.generation) kept.clear()
  generation = person.generation
  const id = getEntryId()
  const held = kept.get(id) ?? new Map<string, unknown>()
  kept.delete(id)
  kept.set(id, held)
  if (kept.size > capacity) kept.delete(kept.keys().next().value!)
  if (!held.has(name)) held.set(name, create())
  return held.get(name) as Value
}
