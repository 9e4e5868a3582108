import { LocalStore } from '@/core/storage'
import type { WidgetConfig } from './settings/records'

const key = 'widgets.saved.folded.states'
const read = () => LocalStore.get<Record<string, boolean>>(key) ?? {}

/** Whether the person has folded the widget. Widgets without an id, which aren't saved yet, use the default. */
export const getSavedFoldedState = ({ id }: WidgetConfig, otherwise = false) => (id ? read()[id] : null) ?? otherwise

export function saveFoldedState({ id }: WidgetConfig, isFolded: boolean) {
  if (id) LocalStore.set(key, { ...read(), [id]: isFolded })
}
