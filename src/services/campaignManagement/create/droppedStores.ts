/*
 * Works out which stores a mission would lose, looks up whether they have sent anything, and asks
 * for confirmation once if so. Campaigns of other kinds, and changes that drop no store, return
 * before any request is made.
 */
import { Alert } from '@/core/alert/alert'
import { warning } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import { askOnce } from '@/core/sending/readAnew'
import { nameSome } from '@/core/translations/nameSome'
import { t } from '@/core/translations/translate'
import { ifReadable } from '@/services/actions'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import type { CampaignModel } from './records'

/**
 * Asks before stores leave a mission for which they have sent something: with them, that goes from its results and from
 * the reviewers' lists.
 */
export async function confirmDropped({ id, type, levels_target: before }: CampaignModel, kept: string[]) {
  const dropped = type === 'mission' ? before.filter(({ name }) => !kept.includes(name)) : []
  if (!dropped.length) return
  // A missing result counts as nobody having sent anything, so no question is asked then.
  const sent = await ifReadable(quietly(MissionCampaign.getFilteredRealizations('', id!, '')))
  const senders = new Set(Object.values(sent ?? {}).map(({ levelId }) => Number(levelId)))
  // Ids are turned into numbers on both sides, so that '12' and 12 mean the same store.
  const names = dropped.filter((store) => senders.has(Number(store.id))).map(({ name }) => name)
  if (!names.length) return
  const title = t('UI_REMOVE_X_WITH_WHAT_WAS_SENT', { names: nameSome(names) })
  // The key contains the title and with it the names, so a differently worded question gets a key
  // of its own.
  await askOnce(`${id} ${title}`, () =>
    Alert.showConfirm({ title, button: warning('SEARCH_CONFIRM') }).then(() => true),
  )
}
