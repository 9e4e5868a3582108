import { onScopeDispose, reactive } from 'vue'
import { quietly } from '@/core/http'
import { ofPerson } from '@/core/user/person'
import { Dispatcher } from '@/services/notifications/topics'

export interface Answer<Value> {
  state: 'loading' | 'there' | 'failed'
  value: Value
}

/** What each list showed last, and for which filters. */
const shown = ofPerson(new Map<string, { key: string; value: unknown }>())

/** Calls it when a colleague has booked, accepted, moved or freed a slot that concerns the person. */
export const followSlots = <Value>(ask: () => Promise<Value>, show: (value: Value) => unknown) =>
  onScopeDispose(
    Dispatcher.addListener('add_slot_notification', () => void quietly(ask()).then(show, () => {})), // the old one stays
  )

/**
 * What a list gets from the server. A change makes the screen anew: until the fresh answer has come, the list goes on
 * showing what it had for the same filters. With `ask`, it follows what colleagues do.
 */
export function useAnswer<Value>(
  name: string,
  key: string,
  answer: Promise<Value>,
  empty: Value,
  ask?: () => Promise<Value>,
): Answer<Value> {
  const known = shown.get(name)
  const result = reactive<Answer<unknown>>(
    known?.key === key ? { state: 'there', value: known.value } : { state: 'loading', value: empty },
  )
  function show(value: Value) {
    shown.set(name, { key, value })
    Object.assign(result, { state: 'there', value })
  }
  answer.then(show, () => (result.state = 'failed'))
  if (ask) followSlots(ask, show)
  return result as Answer<Value>
}
