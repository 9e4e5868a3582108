import { TabStore } from '@/core/storage'
import type { CampaignType } from '@/services/campaigns/records'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { getFirstKind } from './kinds'

export const openDrafts = () => new ChangeDrafts('campaign.drafts')
export const getNewId = (type: CampaignType, place: number) => (place > 1 ? `new ${type} ${place}` : `new ${type}`)

const key = 'campaign.place'
/** Until the page is closed, other windows see that the place is taken. */
let held: { place: number; leave: () => void } | null = null

const take = (place: number) =>
  new Promise<boolean>((resolve) => {
    if (held?.place === place) return resolve(true)
    const hold = async (lock: unknown) => {
      resolve(Boolean(lock))
      if (!lock) return
      held?.leave()
      TabStore.set(key, place)
      await new Promise<void>((leave) => (held = { place, leave }))
    }
    navigator.locks.request(`${key} ${place}`, { ifAvailable: true }, hold).catch(() => resolve(true))
  })

/**
 * Each window with a new campaign has a place of its own for its draft. What a closed window has left is taken up by the
 * next one that begins such a campaign.
 */
export async function findDraftPlace(wanted: CampaignType) {
  if (!navigator.locks) return 1 // browsers offer them on secure pages only
  const own = TabStore.get<number>(key) ?? 1
  const begun = [...openDrafts().getAll().keys()]
    .filter((id) => id.startsWith(getNewId(getFirstKind(wanted), 1)))
    .map((id) => Number(id.split(' ')[2] ?? 1))
    .sort((one, other) => Number(other === own) - Number(one === own))
  for (const place of [...begun, own]) if (await take(place)) return place
  let place = 1
  while (!(await take(place))) place++
  return place
}
