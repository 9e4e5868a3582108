// eslint-disable-next-line no-restricted-imports -- everybody else comes here
import { defineAsyncComponent, h, ref, type Component } from 'vue'
import { loadPart } from '@/core/parts'
import { tryAgain } from '@/core/page/release'
import FailedState from './display/FailedState.vue'
import Placeholder from './display/Placeholder.vue'
import type { placeholderKinds } from './display/placeholderKinds'

interface PartOptions {
  /** Keeps its place while it loads: in grey, or as high as it will be. */
  placeholder?: keyof typeof placeholderKinds | Component
  /** Stands around the failure, where the part brings its own box. */
  frame?: Component
}

/**
 * A component whose code loads when it is first drawn. The one way to do that: when the code doesn't come, its place says
 * so and offers to try again, and after a new release that loads the page anew.
 */
export function definePart<Part extends Component>(
  load: () => Promise<{ default: Part }>,
  { placeholder, frame }: PartOptions = {},
) {
  const attempts = ref(0)
  const isBusy = ref(false)
  let retry = () => {}

  function onRetry() {
    isBusy.value = true
    tryAgain(retry)
  }

  function State() {
    if (!attempts.value)
      return typeof placeholder === 'string' ? h(Placeholder, { template: placeholder }) : placeholder && h(placeholder)
    const failure = () => h(FailedState, { isBusy: isBusy.value, onRetry })
    return frame ? h(frame, null, failure) : failure()
  }

  return defineAsyncComponent<Part>({
    loader: async () => (await loadPart(load)).default,
    loadingComponent: State,
    delay: typeof placeholder === 'string' ? undefined : 0,
    onError(_failure, again, _giveUp, count) {
      retry = again
      attempts.value = count
      isBusy.value = false
    },
  })
}
