import { onPersonChange, person } from './person'

/**
 * What a module keeps for the person who is signed in, where it has to be begun and ended: drafts, timers, listeners.
 * `begin` runs when it is first asked for, and `end` with the session. For a Map, a Set or a ref, there is `ofPerson`.
 */
export function withPerson<Value>(begin: () => Value, end: (value: Value) => void = () => {}) {
  let kept: { value: Value; isKnown: boolean } | null = null
  function drop() {
    const ended = kept
    kept = null
    if (ended) end(ended.value)
  }
  onPersonChange(drop)
  return () => {
    const isKnown = Boolean(person.getUserObject())
    if (isKnown && !kept?.isKnown) drop() // their record has come since
    return (kept ??= { value: begin(), isKnown }).value
  }
}
