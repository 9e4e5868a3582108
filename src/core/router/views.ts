import {
  ResolveContext,
  ViewService,
  type PathNode,
  type StateObject,
  type ViewConfig,
  type _ViewDeclaration,
} from '@uirouter/core'
import { markRaw, type Component } from 'vue'

export type ComponentLoader = () => Promise<{ default: Component }>

interface VueViewDeclaration extends _ViewDeclaration {
  component: ComponentLoader
}

/** A screen's code didn't arrive: the connection broke, or a newer version has taken its place. */
export class ScreenUnavailable extends Error {}

const loaded = new WeakMap<() => Promise<unknown>, Promise<unknown>>()

/** Asks for each part of the client once: the browser takes its time even for what it has. What fails is asked again. */
export function loadScreen<Module>(load: () => Promise<Module>) {
  const known = loaded.get(load) as Promise<Module> | undefined
  if (known) return known
  const module = load().catch((cause) => {
    loaded.delete(load)
    throw new ScreenUnavailable('A screen could not be loaded', { cause })
  })
  loaded.set(load, module)
  return module
}

/** What one entry into a state shows: its component, and the resolves that the component asks for. */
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
    const module = await loadScreen(this.viewDecl.component)
    this.component = markRaw(module.default)
    this.loaded = true
    return this as ViewConfig
  }

  /** Awaited resolves arrive as values, pending ones as promises. */
  getProps() {
    const declared = (this.component as { props?: Record<string, unknown> } | null)?.props ?? {}
    const context = new ResolveContext(this.path)
    const props: Record<string, unknown> = {}
    for (const name of Object.keys(declared)) {
      if (!context.getTokens().includes(name)) continue
      const resolvable = context.getResolvable(name)
      const isPending = context.getPolicy(resolvable).async === 'NOWAIT'
      props[name] = isPending ? resolvable.get(context) : resolvable.data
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
