import { quietly } from '@/core/http'
import { onPersonChange } from '@/core/user/person'
import { addStored } from '@/services/campaignManagement/create/audience'
import { kindServices } from '@/services/campaignManagement/create/kindServices'
import type { CampaignFilter, CampaignType } from '@/services/campaigns/records'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { WorkspaceLists } from '@/services/workspaces/lists'

export interface ListQuery {
  type: CampaignType
  status: CampaignFilter
  page?: number | null
}

/** What a list of campaigns needs: a page of them, and the places that they can be meant for. */
const loads = {
  campaignsData: ({ type, status, page }: ListQuery) => kindServices[type].list(status, page ?? 1),
  workspaces: () => WorkspaceLists.getAllPublicWorkspaces(),
  levels: () => Levels.getLevelsDetails(),
  organizationalUnits: () => OrganizationalUnits.getOnlyTargetable(),
}
type Loads = typeof loads
type Name = keyof Loads

const toKey = (name: Name, { type, status, page }: ListQuery) => [name, type, status, page ?? 1].join()

/** An answer that is older may have changed. */
const longest = 1000

let asked = new Map<string, { at: number; answer: Promise<unknown> }>()
onPersonChange(() => asked.clear())

/** Asks for a list while its tile is still being pressed: a click takes people about 80 ms. */
export function askAhead(query: ListQuery) {
  asked = new Map(
    (Object.keys(loads) as Name[]).map((name) => {
      const answer = quietly<unknown>(loads[name](query))
      answer.catch(() => {}) // asked for again when the list opens
      return [toKey(name, query), { at: Date.now(), answer }]
    }),
  )
}

/** Each answer that was asked for ahead is used once. */
export async function load<Wanted extends Name>(name: Wanted, query: ListQuery) {
  const key = toKey(name, query)
  const ahead = asked.get(key)
  asked.delete(key)
  const answer = ahead && Date.now() - ahead.at < longest && (await ahead.answer.catch(() => null))
  return (answer || loads[name](query)) as Awaited<ReturnType<Loads[Wanted]>>
}

/** A page of campaigns, and the names of those whom they are for: also of what nobody can choose any more. */
export async function loadPage(query: ListQuery) {
  const [campaignsData, workspaces, levels, organizationalUnits] = await Promise.all([
    load('campaignsData', query),
    load('workspaces', query),
    load('levels', query),
    load('organizationalUnits', query),
  ])
  const offered = { workspaces, levels, organizationalUnits }
  const audienceRecords = await quietly(addStored(offered, campaignsData.campaigns)).catch(() => offered)
  return { campaignsData, audienceRecords }
}
