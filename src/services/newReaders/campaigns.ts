import { t } from '@/core/translations/translate'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { ifReadable } from '@/services/actions'
import { Campaigns } from '@/services/campaigns/campaigns'
import { campaignKinds } from '@/services/campaigns/kinds'
import type { CampaignType } from '@/services/campaigns/records'
import { MissionCampaign } from '@/services/missions/missionCampaigns'
import { nameOf } from './feeds'
import type { Shown } from './question'

/** Those in which people write something. The answers to missions are found by their stores. */
const answeredKinds: CampaignType[] = ['product', 'recruiting', 'survey']

const supervisorsOf = (type: CampaignType) => [campaignKinds[type].supervisor, 'ROLE_SUPER_ADMIN']
const isSupervisor = (type: CampaignType) => User.hasAtLeastOneRole(supervisorsOf(type))

/** As far as one can know. */
async function isAnswered(campaignType: CampaignType, campaignId?: number) {
  const filter = { campaignType, campaignId }
  const activities = await ifReadable(Campaigns.getAdminActivities(1, filter, isSupervisor(campaignType)))
  return activities?.length !== 0
}

/** The kinds of campaigns of which somebody comes to read all answers. Only who reads them knows whether there are any. */
export async function findSupervised(before: string[], after: string[]) {
  const supervises = (roles: string[], type: CampaignType) => supervisorsOf(type).some((role) => roles.includes(role))
  if (!User.hasQV()) return []
  const fresh = answeredKinds.filter((type) => supervises(after, type) && !supervises(before, type))
  const areThere = await Promise.all(fresh.map((type) => !isSupervisor(type) || isAnswered(type)))
  return fresh.filter((_, index) => areThere[index]).map((type) => t(campaignKinds[type].title))
}

/** Whether stores have sent in something for a mission, as far as one can know: any of them, or one with these ids. */
export async function haveSubmitted(stores?: number[]) {
  if (!User.hasSuperMissionRole()) return true
  const submissions = Object.values((await MissionCampaign.getFilteredRealizations('', '', '')) ?? {})
  return submissions.some(
    ({ levelId, status }) => status !== 'TIMEOUT' && (!stores || stores.includes(Number(levelId))),
  )
}

interface Delegated {
  id?: number
  type: CampaignType
  title: string | null
  assistants?: UserRef[]
}

/** What those come to read who are put in charge of a campaign. */
export async function findShownToDelegates(after: Delegated, before: Delegated): Promise<Shown | null> {
  const isNew = ({ id }: UserRef) => !before.assistants?.some((known) => Number(known.id) === Number(id))
  const fresh = (after.assistants ?? []).filter(isNew)
  if (!fresh.length || !(await isAnswered(before.type, before.id))) return null
  return { readers: fresh.map(nameOf), things: { UI_ANSWERS_LABEL: [after.title ?? ''] } }
}
