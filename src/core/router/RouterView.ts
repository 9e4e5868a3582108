import type { ActiveUIView, ViewConfig, ViewContext } from '@uirouter/core'
import { defineComponent, h, inject, nextTick, onBeforeUnmount, provide, shallowRef, type InjectionKey } from 'vue'
import { isSameList } from './history'
import { router } from './router'
import type { State } from './states'
import type { VueViewConfig } from './views'

interface ViewPlace {
  fqn: string
  context: () => ViewContext
}

const placeKey: InjectionKey<ViewPlace> = Symbol('view')
let count = 0

/** Whether the next screen has the same frame, or is the same list: it then stays and gets the newly loaded data. */
function staysIn(shown: VueViewConfig | undefined, next: VueViewConfig | undefined) {
  if (!shown || shown.viewDecl !== next?.viewDecl || shown.component !== next.component) return false
  const { isFrame, isList } = (shown.viewDecl.$context as { self?: Partial<State> }).self ?? {}
  return Boolean(isFrame || (isList && isSameList(router.globals.successfulTransitions.peekTail())))
}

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
      /** The old screen is removed before the new one is created, so that it can't undo what the new one registers. */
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
