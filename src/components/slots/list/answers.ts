import { reactive } from 'vue'
import { ofPerson } from '@/core/user/person'

export interface Answer<Value> {
  state: 'loading' | 'there' | 'failed'
  value: Value
}

/** What each list showed last, and for which filters. */
const shown = ofPerson(new Map<string, { key: string; value: unknown }>())

/**
 * What a list gets from the server. A change makes the screen anew: until the fresh answer has come, the list goes on
 * showing what it had for the same filters.
 */
export function useAnswer<Value>(name: string, key: string, answer: Promise<Value>, empty: Value): Answer<Value> {
  const known = shown.get(name)
  const result = reactive<Answer<unknown>>(
    known?.key === key ? { state: 'there', value: known.value } : { state: 'loading', value: empty },
  )
  answer.then(
    (value) => {
      shown.set(name, { key, value })
      Object.assign(result, { state: 'there', value })
    },
    () => (result.state = 'failed'),
  )
  return result as Answer<Value>
}
