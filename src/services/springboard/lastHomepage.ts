import { LocalStore } from '@/core/storage'
import { User } from '@/core/user/user'
import type { SpringboardConfig, WidgetConfig } from './widgets/records'

/** A position as the server has described it. */
export interface Homepage {
  settings: SpringboardConfig | null
  widgets: WidgetConfig[]
}

const key = 'homepage'
const read = () => LocalStore.get<Record<number, Homepage>>(key) ?? {}

/** A position shows at once as it was the last time. Nobody else's is kept while an administrator assists them. */
export const getLastSeen = (position: number) => (User.isSwitched() ? undefined : read()[position])

/** Pictures stand in it as text. Big ones must leave the room to what people write. */
const maxLength = 500_000

export function saveLastSeen(position: number, homepage: Homepage) {
  if (User.isSwitched()) return
  const isBig = JSON.stringify(homepage).length > maxLength
  LocalStore.set(key, { ...read(), [position]: isBig ? undefined : homepage })
}
