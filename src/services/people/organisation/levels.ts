import { id, list, shape, text } from '@/core/answerShapes'
import { getCache } from '@/core/cache'
import type { WriteId } from '@/core/sending/writes'
import { apiPath, Http, type RequestOptions } from '@/core/http'
import { setSwitch } from '@/services/actions'
import {
  levelConfigShape,
  levelRightShape,
  levelStatsRowShape,
  organisationLevelShape,
  type Level,
  type LevelConfig,
  type LevelRightForm,
  type LevelStatsRow,
} from './records'

type WithId = { id: number }

const cache = getCache('levels')
const write = { changes: ['levels'] } satisfies RequestOptions

/** Converts a record with numbers as keys to a list, as the server expects. Missing numbers become null. */
export function toIndexedList<Value>(byNumber: Record<number, Value> = {}) {
  const list: (Value | null)[] = []
  for (const [number, value] of Object.entries(byNumber)) if (value != null) list[Number(number)] = value
  return Array.from(list, (value) => value ?? null)
}

const toWire = (rule: LevelRightForm) => ({
  ...rule,
  levelsId: toIndexedList(rule.levelsId),
  level_rights_update: toIndexedList(rule.level_rights_update),
})
/** For a new rule, the server expects the levels as a record, not as a list. */
const toNewRule = (rule: LevelRightForm) => ({ ...toWire(rule), levelsId: rule.levelsId ?? {} })

/** The dimensions of the staff, their values, and the rights that come with them. */
class LevelsService {
  /**
   * Without an index, the levels of all dimensions: the server expects the text "null" then. With `mayBeKnown`, an answer of
   * the last minutes can be used.
   */
  getLevels(index: number | null = null, mayBeKnown = false) {
    const options = { params: { index: String(index) }, cache: mayBeKnown && cache }
    return Http.get('/levels', { ...options, reads: list(organisationLevelShape) })
  }

  getLevelsDetails() {
    return Http.get('/levels/details', { reads: list(organisationLevelShape) })
  }

  getLevel(id: number) {
    return Http.get('/level', { params: { id }, reads: organisationLevelShape })
  }

  postLevel({ name, index, $$write }: Pick<Level, 'name' | 'index'> & WriteId) {
    return Http.post('/levels', { level: { name, index, $$write } }, { ...write, doubles: true })
  }

  deleteLevels(levels: LevelStatsRow[], seen?: string) {
    return Http.post('/levels/admin/delete', { levels }, { ...write, doubles: false, seen })
  }

  getAdminLevelStats(noEmployees = false, noRules = false, name: string | null = null) {
    return Http.get('/admin/levels/stats', { params: { noEmployees, noRules, name }, reads: list(levelStatsRowShape) })
  }

  getLevelConfigs(mayBeKnown = false) {
    return Http.get('/levels/configs', { cache: mayBeKnown && cache, reads: list(levelConfigShape) })
  }

  getLevelConfigsForDirectory() {
    return Http.get('/levels/configs', { params: { forDirectory: 1 }, reads: list(levelConfigShape) })
  }

  getLevelConfigsByLevelsUsersCounts() {
    return Http.get('/levels/configs/levels/users/counts', { reads: list(levelConfigShape) })
  }

  getOnlyLevelMetrics() {
    return Http.get<Pick<Level, 'id' | 'name'>[]>('/only/level/metrics', { reads: list(shape({ id, name: text })) })
  }

  /** The server expects the dimension of a new name as a record. */
  postLevelConfig({ index, ...config }: Partial<LevelConfig>) {
    const level_config = { ...config, index: { index } }
    return Http.post('/levels/configs', { level_config }, { ...write, doubles: true })
  }

  putLevelConfig(level_config: LevelConfig) {
    return Http.put(apiPath`/levels/${level_config.id}/configs`, { level_config }, write)
  }

  deleteLevelConfig({ id }: WithId, seen?: string) {
    return Http.delete(apiPath`/levels/${id}/configs`, { ...write, seen })
  }

  getAdminLevelRights() {
    return Http.get('/admin/levels/rights', { reads: list(levelRightShape) })
  }

  postLevelRight(rule: LevelRightForm) {
    return Http.post('/levels/rights', { object: toNewRule(rule) }, { doubles: true })
  }

  putLevelRight(rule: LevelRightForm & WithId) {
    return Http.put(apiPath`/levels/${rule.id}/rights`, { object: toWire(rule) })
  }

  deleteLevelRight({ id }: WithId, seen?: string) {
    return Http.delete(apiPath`/levels/${id}/rights`, { seen })
  }

  toggleEnable(ruleId: number, isOn: boolean) {
    const read = async () => (await this.getAdminLevelRights()).find(({ id }) => Number(id) === Number(ruleId))
    return setSwitch(isOn, read, 'enable', () => Http.put(apiPath`/levels/${ruleId}/right/enable`))
  }
}

export const Levels = new LevelsService()
