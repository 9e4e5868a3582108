import { onScopeDispose, shallowReactive, watch } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { Modal } from '@/core/modal/modal'
import { onlyLatest } from '@/core/request'
import { User } from '@/core/user/user'
import type { WidgetConfig } from '@/services/springboard/widgets/records'

/** What a widget asks the server for. */
export interface Content<Data> {
  data: Data | null
  isLoading: boolean
  hasFailed: boolean
  /** Asks anew. What was there stays until the answer comes, and stays if none comes. */
  load(): Promise<void>
}

/** What widgets showed last, by their ids. */
const kept = new Map<number, unknown>()
User.onPersonChange(() => kept.clear())

/** Keeps what a widget has made for itself, because each change of screen creates the columns anew. */
export function keepFor<Thing>({ id }: WidgetConfig, make: () => Thing) {
  const thing = ((id && kept.get(id)) || make()) as Thing
  if (id) kept.set(id, thing)
  return thing
}

/** Runs each time the phone's springboard opens again: it stays as it was built, for days if nobody reloads the page. */
export const onReopening = (run: () => unknown) =>
  watch(
    () => Modal.isOpen('springboard'),
    (isOpen) => void (isOpen && run()),
  )

/**
 * Asks at once, and again when something may have been missed. Only the answer to the latest question counts. With a
 * widget, what it showed last stays until then.
 */
export function useContent<Data>(ask: () => Promise<Data>, widget?: WidgetConfig): Content<Data> {
  const id = widget?.id
  const latest = onlyLatest()
  const content: Content<Data> = shallowReactive({
    data: ((id && kept.get(id)) ?? null) as Data | null,
    isLoading: false,
    hasFailed: false,
    load() {
      const { generation } = User
      content.isLoading = true
      return latest(
        ask(),
        (data) => {
          Object.assign(content, { data, hasFailed: false, isLoading: false })
          if (id && generation === User.generation) kept.set(id, data) // not for the next person
        },
        () => Object.assign(content, { hasFailed: true, isLoading: false }),
      )
    },
  })
  content.load()
  onReopening(content.load)
  onScopeDispose(Broadcast.addListener('socket:reconnected', content.load))
  return content
}
