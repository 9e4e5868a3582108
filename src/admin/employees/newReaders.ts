import { nameSome } from '@/core/translations/nameSome'
import { t } from '@/core/translations/translate'
import { loadFilled, showsMore } from '@/services/newReaders/feeds'
import { loadGroupsBy, loadRightsBy } from '@/services/newReaders/levels'
import { findShownToMembers } from '@/services/newReaders/members'
import { joinThings, type Shown } from '@/services/newReaders/question'
import { ImportEmployees } from '@/services/people/employees/importEmployees'
import { getMapping } from '@/services/people/employees/mapping'
import { Levels } from '@/services/people/organisation/levels'
import { getLevelName } from '@/services/people/organisation/names'

/** The dimensions of which a staff list has a column. */
async function findDimensions(configId: number) {
  const config = (await ImportEmployees.getAllConfigs()).find(({ id }) => Number(id) === Number(configId))
  const columns = config ? (getMapping(config).levels ?? []) : []
  return columns.flatMap(({ levelIndex, column }) => (levelIndex && String(column ?? '') ? Number(levelIndex) : []))
}

/**
 * What people come to read by the levels that a staff list gives them. Only the server reads the file, and it only counts:
 * who gets which level isn't known before.
 */
export async function findShownByList(configId: number): Promise<Shown | null> {
  const dimensions = await findDimensions(configId)
  if (!dimensions.length) return null
  const [all, configs] = await Promise.all([Levels.getLevels(), Levels.getLevelConfigs()])
  const levels = all.filter(({ index }) => dimensions.includes(Number(index))).map(({ id }) => Number(id))
  const [rights, groups] = await Promise.all([loadRightsBy(levels), loadGroupsBy(levels)])
  const feeds = rights.length ? await loadFilled() : []
  const opened = feeds.filter((feed) =>
    rights.some((right) => Number(right.id) === Number(feed.id) && showsMore(feed, {}, right)),
  )
  const names = nameSome(dimensions.map((index) => getLevelName(configs, index)))
  return {
    readers: [t('UI_WHOEVER_GETS_ANOTHER_LEVEL', { dimensions: names })],
    things: joinThings({ TREE_WORKSPACES: opened.map(({ name }) => name) }, await findShownToMembers(groups)),
  }
}
