import type { ActiveUIView, ViewConfig, ViewContext } from '@uirouter/core'
import { defineComponent, h, inject, onBeforeUnmount, provide, shallowRef, type InjectionKey } from 'vue'
import { router } from './router'
import type { VueViewConfig } from './views'

interface ViewPlace {
  fqn: string
  context: () => ViewContext
}

const placeKey: InjectionKey<ViewPlace> = Symbol('view')
let count = 0

/** Shows the current state's component. A state that is entered again gets a new one. */
export const RouterView = defineComponent({
  name: 'RouterView',
  setup() {
    const parent = inject(placeKey, { fqn: '', context: () => router.stateRegistry.root() })
    const creationContext = parent.context()
    const shown = shallowRef<VueViewConfig>()
    const view: ActiveUIView = {
      $type: 'vue',
      id: ++count,
      name: '$default',
      fqn: parent.fqn ? `${parent.fqn}.$default` : '$default',
      config: undefined as unknown as ViewConfig,
      creationContext,
      configUpdated(config: ViewConfig) {
        view.config = config
        shown.value = config as VueViewConfig | undefined
      },
    }
    provide(placeKey, { fqn: view.fqn, context: () => shown.value?.viewDecl.$context ?? creationContext })
    onBeforeUnmount(router.viewService.registerUIView(view))

    return () => {
      const config = shown.value
      return config?.component ? h(config.component, { key: config.$id, ...config.getProps() }) : null
    }
  },
})
