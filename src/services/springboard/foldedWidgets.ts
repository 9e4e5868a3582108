import { LocalStore } from '@/core/storage'
import type { WidgetConfig } from './widgets/records'

const key = 'widgets.saved.folded.states'
const read = () => LocalStore.get<Record<string, boolean>>(key) ?? {}

/** Whether the person left the widget folded. One that isn't stored yet has nothing to remember. */
export const getSavedFoldedState = ({ id }: WidgetConfig, otherwise = false) => (id ? read()[id] : null) ?? otherwise

export function saveFoldedState({ id }: WidgetConfig, isFolded: boolean) {
  if (id) LocalStore.set(key, { ...read(), [id]: isFolded })
}
