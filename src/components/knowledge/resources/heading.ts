import { inject, provide, shallowReactive, type InjectionKey } from 'vue'
import type { PageAction } from '@/components/shell/page/pageBar'
import type { BackButtonOptions } from '@/core/shell/top'

/** What the frame of the space shows above its content: the binder that is open in it fills this. */
interface Heading {
  title?: string
  back?: BackButtonOptions
  actions?: PageAction[]
}

const key: InjectionKey<Heading> = Symbol('heading')

export function provideHeading() {
  const heading = shallowReactive<Heading>({})
  provide(key, heading)
  return heading
}

export const useHeading = () => inject(key, {})
