import { refuse } from '../answers'
import type { Server } from '../server'
import { type Audience, toTargetIds } from './audience'

/** Refuses a choice of which nothing is there any more: without a word, it would reach nobody. Missions have two lists. */
export function checkChosen({ organisation, workspaces }: Server, audience: Audience, isMission = false) {
  const lists = {
    3: ['workspaces_target', workspaces.all],
    4: ['levels_target', organisation.levels],
    5: ['user_organizational_units_target', organisation.units],
  } as const
  const codes = isMission ? ([4, 5] as const) : ([3, 4, 5] as const).filter((code) => code === Number(audience.target))
  const chosen = codes.flatMap((code) => {
    const [member, all] = lists[code]
    return toTargetIds(audience[member]).map((id) => ({ member, isThere: Boolean(all.get(id)) }))
  })
  if (chosen.length && !chosen.some(({ isThere }) => isThere))
    refuse(409, { errors: { [chosen[0].member]: ['UI_CAMPAIGN_FOR_NOBODY'] } })
}
