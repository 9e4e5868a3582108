import { ref, type Ref } from 'vue'
import type { ErrorBody } from '@/core/http'

/** What a state has asked for, once it is there. Undefined after a failure, which hides its part of the screen. */
export function settled<Value>(answer?: Promise<Value>) {
  const value = ref() as Ref<Value | undefined>
  answer?.then(
    (settledValue) => (value.value = settledValue),
    () => {},
  )
  return value
}

/** The same with the failure, for screens that tell it. */
export function settledOrFailed<Value>(answer: Promise<Value>) {
  const failure = ref<ErrorBody>()
  answer.catch((reason) => (failure.value = reason))
  return { value: settled(answer), failure }
}
