import { runAction } from '@/core/navbar/actions'
import { RoleStore } from '@/core/roles'
import type { PickedItem } from './settings/records'

/** Opens the composer as the settings of a button say. Returns false if the person can't write in the chosen place. */
export function startWriting(read: <Value>(key: string) => Value | null | undefined) {
  const actionType = read<string>('actionType')
  if (actionType === 'postToFeed') {
    const feeds = read<PickedItem[]>('feeds') ?? []
    const writable = feeds.filter(({ value }) => RoleStore.has(`${value}_WRITE`))
    if (writable.length > 1) runAction('chooseWorkspace', writable)
    else if (writable.length) runAction('openComposer', { workspace: writable[0] })
    return writable.length > 0
  }
  if (actionType === 'postToCategory') {
    const category = read<PickedItem[]>('category')?.[0]
    if (category) runAction('openComposer', { category })
    return Boolean(category)
  }
  runAction('openComposer')
  return true
}
