import { ref, shallowRef, type Ref } from 'vue'

/** What a state has asked for, once it is there. A part of a screen whose answer fails stays away. */
export function settled<Value>(answer?: Promise<Value>): Ref<Value | undefined> {
  const value = shallowRef<Value>()
  answer?.then(
    (settledValue) => (value.value = settledValue),
    () => {},
  )
  return value
}

/** The same, for what the screen says that it lacks. */
export function settledOrFailed<Value>(answer: Promise<Value>) {
  const hasFailed = ref(false)
  answer.catch(() => (hasFailed.value = true))
  return { value: settled(answer), hasFailed }
}
