import { ref, type Ref } from 'vue'
import type { ErrorBody } from '@/core/http'

/**
 * The value of a promise once it has resolved. It stays undefined after a failure, which hides that part of the screen.
 */
export function settled<Value>(answer?: Promise<Value>) {
  const value = ref() as Ref<Value | undefined>
  answer?.then(
    (settledValue) => (value.value = settledValue),
    () => {},
  )
  return value
}

/** The value or the failure, for screens that show an error. */
export function settledOrFailed<Value>(answer: Promise<Value>) {
  const failure = ref<ErrorBody>()
  answer.catch((reason) => (failure.value = reason))
  return { value: settled(answer), failure }
}
