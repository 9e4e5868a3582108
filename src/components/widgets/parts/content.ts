import { getCurrentInstance, onScopeDispose, shallowReactive, watch } from 'vue'
import { Modal } from '@/core/modal/modal'
import { onlyLatest } from '@/core/request'
import { Route } from '@/core/router/router'
import { catchUp, stagger } from '@/core/stagger'
import { ofPerson, watchPerson } from '@/core/user/person'
import type { WidgetConfig } from '@/services/widgets/settings/records'

/** What a widget asks the server for. */
export interface Content<Data> {
  data: Data | null
  isLoading: boolean
  hasFailed: boolean
  /** Asks anew. What was there stays until the answer comes, and stays if none comes. */
  load(): Promise<void>
  /** After a live event, which every open window hears: asks in this window's turn, once a minute at most. */
  renew(): void
}

/** What widgets showed last, by their ids. */
const kept = ofPerson(new Map<number, unknown>())

/** Keeps what a widget has made for itself, because each view of the posts has columns of its own. */
export function keepFor<Thing>({ id }: WidgetConfig, make: () => Thing) {
  const thing = ((id && kept.get(id)) || make()) as Thing
  if (id) kept.set(id, thing)
  return thing
}

/** Runs each time the phone's springboard opens again: it stays as it was built, for days if nobody reloads the page. */
const onReopening = (run: () => unknown) =>
  watch(
    () => Modal.isOpen('springboard'),
    (isOpen) => void (isOpen && run()),
  )

/** Whether the component that calls this is on the screen, or a part of it. */
function watchSight() {
  const component = getCurrentInstance()?.proxy
  return () => {
    const root = component?.$el as Node | undefined
    const [box] = (root instanceof Element ? root : root?.parentElement)?.getClientRects() ?? []
    return Boolean(box) && box.bottom >= 0 && box.top <= innerHeight
  }
}

/**
 * Asks at once, and again when something may have been missed. Only the answer to the latest question counts. With a
 * widget, what it showed last stays until then. Nothing is missed of what no live event tells (`isLive`).
 */
export function useContent<Data>(
  ask: () => Promise<Data>,
  widget?: WidgetConfig,
  { isLive = true } = {},
): Content<Data> {
  const id = widget?.id
  const isInSight = watchSight()
  const latest = onlyLatest()
  const content: Content<Data> = shallowReactive({
    data: ((id && kept.get(id)) ?? null) as Data | null,
    isLoading: false,
    hasFailed: false,
    load() {
      news.drop()
      const isSame = watchPerson()
      content.isLoading = true
      return latest(
        ask(),
        (data) => {
          Object.assign(content, { data, hasFailed: false, isLoading: false })
          if (id && isSame()) kept.set(id, data) // not for the next person
        },
        () => Object.assign(content, { hasFailed: true, isLoading: false }),
      )
    },
    renew: () => news.ask(),
  })
  const news = stagger(content.load, { within: 10_000, rest: 60_000, isInSight })
  content.load()
  onReopening(content.load)
  watch(
    () => Route.screens,
    () => news.ask({ within: 0 }),
    { flush: 'post' }, // another view has columns of its own
  )
  const stopCatchingUp = isLive ? catchUp(content.load, { isInSight }) : () => {}
  onScopeDispose(() => {
    news.drop()
    stopCatchingUp()
  })
  return content
}
