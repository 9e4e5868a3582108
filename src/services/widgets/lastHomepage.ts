import { LocalStore } from '@/core/storage'
import { User } from '@/core/user/user'
import type { SpringboardConfig, WidgetConfig } from './settings/records'

/** The widgets of a position and its settings, as the server has sent them. */
export interface Homepage {
  settings: SpringboardConfig | null
  widgets: WidgetConfig[]
}

const key = 'homepage'
const read = () => LocalStore.get<Record<number, Homepage>>(key) ?? {}

/**
 * What a position showed last time, so that it can be shown again at once. Nothing is stored while an administrator
 * assists somebody.
 */
export const getLastSeen = (position: number) => (User.isSwitched() ? undefined : read()[position])

/** Homepages may contain pictures as text. Larger ones aren't stored, as drafts need the space. */
const maxLength = 500_000

export function saveLastSeen(position: number, homepage: Homepage) {
  if (User.isSwitched()) return
  const isBig = JSON.stringify(homepage).length > maxLength
  LocalStore.set(key, { ...read(), [position]: isBig ? undefined : homepage })
}
