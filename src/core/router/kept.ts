import { onScopeDispose } from 'vue'
import { person } from '@/core/user/person'
import { getEntryId, getShownEntryId, isReload, isReturn } from './history'
import { router } from './router'

const capacity = 10
/** What the screens behind the entries of the browser's history hold, the latest last. */
const kept = new Map<string, Map<string, unknown>>()
/** What the open screen holds. Parts of it may stay while one goes from entry to entry. */
const held = new Map<string, unknown>()
let generation = 0

// The page that is left still shows: the next one comes at priority 0.
router.transitionService.onSuccess(
  {},
  (transition) => {
    const id = getShownEntryId()
    kept.delete(id)
    const isReplaced = transition.options().location === 'replace' && !isReturn(transition) && !isReload(transition)
    if (held.size && !isReplaced) kept.set(id, new Map(held))
    if (kept.size > capacity) kept.delete(kept.keys().next().value!)
  },
  { priority: 9500 },
)

/**
 * Keeps what a screen holds, such as a list with its pages or a search: whoever goes back finds it as they left it. Call
 * it in the screen's setup. The screen still brings up to date what it gets.
 */
export function keepForReturn<Value>(name: string, create: () => Value): Value {
  if (generation !== person.generation) kept.clear()
  generation = person.generation
  const before = kept.get(getEntryId())
  const value = before?.has(name) ? (before.get(name) as Value) : create()
  held.set(name, value)
  onScopeDispose(() => held.get(name) === value && held.delete(name))
  return value
}
