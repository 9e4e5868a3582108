import type { AccountForm } from '@/services/people/accounts/accountForm'
import { Levels } from '@/services/people/organisation/levels'
import type { LevelRight } from '@/services/people/organisation/records'
import { findShown, loadRights, showsMore, type Reading } from '@/services/newReaders/feeds'

/** By data feed. */
type Readings = Map<number, Reading>

const readsAll = ({ held }: AccountForm) => held.includes('ROLE_ADMIN')
const idsOf = ({ employeeLevels = [] }: AccountForm) => employeeLevels.map(({ id }) => Number(id))

/** Rights also come with levels. */
async function findGiven(before: AccountForm, after: AccountForm) {
  const fresh = idsOf(after).filter((id) => !idsOf(before).includes(id))
  const rules = fresh.length ? await Levels.getAdminLevelRights() : []
  const isMeant = ({ enable, levels }: LevelRight) => enable && levels.some((id) => fresh.includes(Number(id)))
  return rules
    .filter(isMeant)
    .flatMap((rule) => rule.level_right_workspaces.map(({ workspace, ...right }) => ({ ...right, id: workspace.id })))
}

function toReadings(rights: (Reading & { id: number })[]) {
  const readings: Readings = new Map()
  for (const { id, is_readable, is_admin } of rights) {
    const known = readings.get(Number(id))
    readings.set(Number(id), {
      is_readable: known?.is_readable || is_readable,
      is_admin: known?.is_admin || is_admin,
    })
  }
  return readings
}

/** The older posts that somebody comes to read by other roles, rights or levels. */
export async function findShownByAccount(after: AccountForm, before?: AccountForm) {
  if (!before || readsAll(before)) return null
  const copied = after.to_copy && loadRights(after.to_copy.id)
  const [rights, given] = await Promise.all([copied ?? after.rights, findGiven(before, after)])
  const [were, are] = [toReadings(before.rights), toReadings([...rights, ...given])]
  const isNew = ([id, { is_readable, is_admin }]: [number, Reading]) =>
    (is_readable && !were.get(id)?.is_readable) || (is_admin && !were.get(id)?.is_admin)
  if (!readsAll(after) && ![...are].some(isNew)) return null
  return findShown([`${after.first_name} ${after.last_name}`], (feed) => {
    const [was, is] = [were, are].map((readings) => readings.get(Number(feed.id)) ?? {})
    const now = { ...is, is_admin: is.is_admin || readsAll(after) }
    return showsMore(feed, was, now, after.held.includes('ROLE_INTERNAL'))
  })
}
