import type { ActiveUIView, ViewConfig, ViewContext } from '@uirouter/core'
import { defineComponent, h, inject, nextTick, onBeforeUnmount, provide, shallowRef, type InjectionKey } from 'vue'
import { router } from './router'
import type { State } from './states'
import type { VueViewConfig } from './views'

interface ViewPlace {
  fqn: string
  context: () => ViewContext
}

const placeKey: InjectionKey<ViewPlace> = Symbol('view')
let count = 0

/** Whether somebody moves within a frame: it stays, and gets what its state has loaded anew. */
const staysIn = (frame: VueViewConfig | undefined, next: VueViewConfig | undefined) =>
  frame !== undefined &&
  frame.viewDecl === next?.viewDecl &&
  frame.component === next.component &&
  Boolean((frame.viewDecl.$context as { self?: Partial<State> }).self?.isFrame)

/** Shows the current state's component. A state that is entered again gets a new one, unless it is a frame. */
export const RouterView = defineComponent({
  name: 'RouterView',
  setup() {
    const parent = inject(placeKey, { fqn: '', context: () => router.stateRegistry.root() })
    const creationContext = parent.context()
    const shown = shallowRef<VueViewConfig>()
    let key = 0
    const view: ActiveUIView = {
      $type: 'vue',
      id: ++count,
      name: '$default',
      fqn: parent.fqn ? `${parent.fqn}.$default` : '$default',
      config: undefined as unknown as ViewConfig,
      creationContext,
      /** The screen before is gone, with all that it had registered, when the next one sets itself up. */
      configUpdated(config: ViewConfig) {
        if (config === view.config) return
        view.config = config
        if (staysIn(shown.value, config as VueViewConfig | undefined))
          return void (shown.value = config as VueViewConfig)
        if (!shown.value) return show()
        shown.value = undefined
        nextTick(show)
      },
    }
    const show = () => {
      shown.value = view.config as VueViewConfig | undefined
      key++
    }
    provide(placeKey, { fqn: view.fqn, context: () => shown.value?.viewDecl.$context ?? creationContext })
    onBeforeUnmount(router.viewService.registerUIView(view))

    return () => {
      const config = shown.value
      return config?.component ? h(config.component, { key, ...config.getProps() }) : null
    }
  },
})
