import {
  ResolveContext,
  ViewService,
  type PathNode,
  type StateObject,
  type ViewConfig,
  type _ViewDeclaration,
} from '@uirouter/core'
import { markRaw, type Component } from 'vue'
import { loadPart, PartUnavailable } from '@/core/parts'

export type ComponentLoader = () => Promise<{ default: Component }>

interface VueViewDeclaration extends _ViewDeclaration {
  component: ComponentLoader
}

let unloadedScreen: Component | null = null

/** Sets what is shown in place of a screen whose code could not be loaded. */
export const setUnloadedScreen = (component: Component) => (unloadedScreen = markRaw(component))

/**
 * What a screen waits for by itself. The router gets it wrapped, as it wouldn't listen to a failure. Nobody else may do
 * so once the screen is left. Faults of the code are still reported.
 */
export class Pending {
  constructor(readonly answer: Promise<unknown>) {
    answer.catch((failure) => {
      if (failure instanceof Error && !(failure instanceof PartUnavailable)) throw failure
    })
  }
}

/** What a state shows: its component, and the loaded data that the component takes as props. */
export class VueViewConfig implements ViewConfig {
  private static count = 0

  $id = ++VueViewConfig.count
  loaded = false
  component: Component | null = null

  constructor(
    public path: PathNode[],
    public viewDecl: VueViewDeclaration,
  ) {}

  async load() {
    try {
      this.component = markRaw((await this.loadComponent()).default)
    } catch (failure) {
      if (!unloadedScreen) throw failure
      this.component = unloadedScreen
    }
    this.loaded = true
    return this as ViewConfig
  }

  private async loadComponent() {
    const missing = this.path.at(-1)!.resolvables.find(({ data }) => data instanceof PartUnavailable)
    if (missing) throw missing.data
    return loadPart(this.viewDecl.component)
  }

  /** Awaited resolves arrive as values, pending ones as promises. */
  getProps() {
    const declared = (this.component as { props?: Record<string, unknown> } | null)?.props ?? {}
    const context = new ResolveContext(this.path)
    const props: Record<string, unknown> = {}
    for (const name of Object.keys(declared)) {
      if (!context.getTokens().includes(name)) continue
      const { data } = context.getResolvable(name)
      props[name] = data instanceof Pending ? data.answer : data
    }
    return props
  }
}

export const createViewConfig = (path: PathNode[], declaration: _ViewDeclaration) =>
  new VueViewConfig(path, declaration as VueViewDeclaration)

export function describeView(state: StateObject): { [key: string]: _ViewDeclaration } {
  const component = (state.self as unknown as { component?: ComponentLoader }).component
  if (!component) return {}
  const { uiViewName, uiViewContextAnchor } = ViewService.normalizeUIViewTarget(state, '$default')
  const declaration: VueViewDeclaration = {
    $type: 'vue',
    $name: '$default',
    $context: state,
    $uiViewName: uiViewName,
    $uiViewContextAnchor: uiViewContextAnchor,
    component,
  }
  return { $default: declaration }
}
