/*
 * Manages the dimensions, the levels in them, and the rules that turn levels into rights in
 * workspaces. A level belongs to a dimension through its index, which is that of the level config
 * and not its id. Changes to a stored rule go through change, so that the rights already given
 * follow the rule. Deletions call checkSeen before they alter anything.
 */
import type { WorkspaceRights } from '../../src/services/people/organisation/records'
import { toListedState } from '../../src/services/comparedState'
import { toLevelsState } from '../../src/services/people/organisation/comparedState'
import { lookFor } from '../../src/core/simplify'
import { ByName, Each, Fields, Figure, Flag, Free, Id, Known, List, type Sent, Text } from '../bodies'
import { checkSeen, defineRoutes, found, isTrue, needs, only, refuse, takes } from '../requests'
import { type LevelRule, type StoredLevel, hasOneOf } from '../records/organisation'
import type { Person } from '../records/people'

/** For a new dimension, the client sends its number as a record. */
const configForm = { index: Free, name: Text, ...Each(Flag, 'show_in_directory', 'show_in_metrics') }
const right = Fields(Each(Flag, 'is_readable', 'is_half_readable', 'is_writable', 'is_admin'))
const ruleForm = {
  name: Text,
  enable: Flag,
  // By dimension, and by workspace
  levelsId: ByName(List(Id('know level'))),
  level_rights_update: ByName(right),
}

const editors = only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/** The staff's dimensions, their values, and the rights that these give. */
export default defineRoutes(({ api, store, organisation, people, workspaces, now }) => {
  const { levels, levelConfigs, levelRules } = organisation
  const withoutDate = ({ id, name, index }: StoredLevel) => ({ id, name, index })

  // Without an index, or with 0 or text that is no number, the condition lets the levels of all
  // dimensions through.
  api.get<{ Querystring: { index?: string } }>('/levels', ({ query: { index } }) =>
    levels.filter((level) => !Number(index) || level.index === Number(index)).map(withoutDate),
  )
  api.get('/levels/details', () => {
    // One map serves the whole list. A level without an entry in it counts as 0.
    const counts = organisation.countByLevel()
    return levels.all().map((level) => ({ ...withoutDate(level), users: counts.get(level.id) ?? 0 }))
  })
  api.get<{ Querystring: { id?: string } }>('/level', ({ query }) => withoutDate(found(levels.get(Number(query.id)))))
  api.get('/only/level/metrics', () => {
    const measured = levelConfigs.filter(({ show_in_metrics }) => Boolean(show_in_metrics)).map(({ index }) => index)
    return levels.filter(({ index }) => measured.includes(index)).map(({ id, name }) => ({ id, name }))
  })

  api.post('/levels', takes({ level: Fields({ name: Text, index: Figure }) }, editors), ({ body: { level } }) => {
    const index = Number(level?.index)
    // A missing index becomes NaN, for which every comparison is false. Written as index <= 0, the
    // test would let it pass.
    if (!(index > 0) || typeof level?.name !== 'string') refuse(400)
    levels.insert({ name: level.name, index, created_at: now() })
  })
  // Used by the statistics and by the deletion, so both work with the same figures. A level whose
  // dimension has no config gets an empty levelConfigName.
  function getStats() {
    const counts = organisation.countByLevel()
    return levels.all().map(({ id, name, index, created_at = '' }) => ({
      id,
      name,
      index,
      levelConfigName: levelConfigs.find((config) => config.index === index)?.name ?? '',
      usersCount: counts.get(id) ?? 0,
      rulesCount: levelRules.filter((rule) => rule.levels.includes(id)).length,
      createdAt: created_at,
    }))
  }
  const removing = takes({ levels: List(Known('administer level')) }, editors)
  api.post('/levels/admin/delete', removing, ({ body, query }) => {
    const gone = body.levels ?? refuse(400)
    const stats = getStats()
    // Uses the figures from before the deletion, since the steps below change the counts. Ids
    // without a level are dropped by flatMap.
    checkSeen(query, toLevelsState(gone.flatMap((id) => stats.find((level) => level.id === id) ?? [])))
    const remains = ({ id }: { id: number }) => !gone.includes(id)
    // People and employees lose the levels before these are removed, so neither is left with a
    // level that is gone. If 4 is deleted, someone with the levels 2 and 4 keeps 2.
    for (const person of people.all.filter((one) => hasOneOf(one, gone))) {
      const employee = { ...person.employee, levels: person.employee.levels.filter(remains) }
      people.all.update(person.id, { employee })
    }
    // This collection holds its own copies of the levels, so it needs the same pass as the people.
    // Testing with every skips employees who have none of the deleted levels.
    const employees = store.collection<{ id: number; levels: StoredLevel[] }>('employees')
    for (const { id, levels: own } of employees.filter((one) => !one.levels.every(remains))) {
      employees.update(id, { levels: own.filter(remains) })
    }
    for (const id of gone) levels.remove(id)
  })
  api.get<{ Querystring: { noEmployees?: string; noRules?: string; name?: string } }>(
    '/admin/levels/stats',
    editors,
    ({ query: { noEmployees, noRules, name = '' } }) => {
      const fits = lookFor(name)
      return getStats()
        .filter((level) => fits(level.name))
        .filter(({ usersCount }) => !isTrue(noEmployees) || !usersCount)
        .filter(({ rulesCount }) => !isTrue(noRules) || !rulesCount)
    },
  )

  api.get<{ Querystring: { forDirectory?: string } }>('/levels/configs', ({ query }) =>
    levelConfigs.filter(({ show_in_directory }) => !isTrue(query.forDirectory) || Boolean(show_in_directory)),
  )
  // Gives the dimensions that are shown in metrics and have at least one level in the counts. A
  // person's restrictedLevelConfigs narrows this further, but an empty list there means no
  // restriction, not that nothing is allowed.
  api.get('/levels/configs/levels/users/counts', ({ user: { restrictedLevelConfigs: own } }) => {
    const counts = organisation.countByLevel()
    const isUsed = (index: number) => levels.find((level) => level.index === index && counts.has(level.id))
    return levelConfigs.filter(
      ({ index, show_in_metrics }) => Boolean(show_in_metrics && isUsed(index)) && (!own.length || own.includes(index)),
    )
  })
  // Takes the index as a plain value or inside a record: 5 and { index: 5 } both give 5. Null is
  // an object for typeof too, so it ends as NaN and is refused. Flags that are left out are stored
  // as false.
  const configOf = (sent: Sent<typeof configForm> | null = refuse(400)) => {
    const { index: given, name } = sent ?? refuse(400)
    const index = Number(typeof given === 'object' ? (given as { index?: number } | null)?.index : given)
    if (!(index > 0) || !name?.trim()) refuse(400)
    const { show_in_directory, show_in_metrics } = sent!
    return { index, name, show_in_directory: Boolean(show_in_directory), show_in_metrics: Boolean(show_in_metrics) }
  }
  api.post('/levels/configs', takes({ level_config: Fields(configForm) }, editors), ({ body }) => {
    const config = configOf(body.level_config)
    // Levels refer to their dimension by this index, and getStats takes the first config that
    // matches. A second one with the same index would have no effect there.
    if (levelConfigs.find(({ index }) => index === config.index)) refuse(409, { error: 'UI_ALREADY_EXISTS' })
    return levelConfigs.insert(config)
  })
  const configuring = needs({ id: 'administer levelConfig' })
  api.put(
    '/levels/:id(\\d+)/configs',
    takes({ level_config: Fields(configForm) }, configuring),
    ({ named: { levelConfig }, body }) =>
      levelConfigs.update(levelConfig.id, configOf({ index: levelConfig.index, ...body.level_config })),
  )
  api.delete('/levels/:id(\\d+)/configs', configuring, ({ named, query }) => {
    checkSeen(query, toListedState(named.levelConfig))
    levelConfigs.remove(named.levelConfig.id)
  })

  // The counts are handed in so that a list of rules needs them only once. The total is asked for
  // separately: someone with two of the rule's levels is in two of the counts, and adding these up
  // would count that person twice.
  function ruleToWire({ id, name, enable, levels: own, rights }: LevelRule, counts: Map<number, number>) {
    return {
      id,
      name,
      enable,
      levels: own.map(String),
      level_right_workspaces: rights.flatMap(({ workspaceId, ...flags }) => {
        // Rights in a workspace that is gone are left out of the answer.
        const workspace = workspaces.all.get(workspaceId)
        return workspace ? { workspace: { id: workspaceId, name: workspace.name }, ...flags } : []
      }),
      total_employees_affected: { total: organisation.peopleWithLevel(own).length },
      level_employees_count: own.map((level) => ({ id: level, total: counts.get(level) ?? 0 })),
    }
  }
  /** Rights in hidden workspaces are only changed by those who know them. Others may have been deleted meanwhile. */
  function ruleOf(sent: Sent<typeof ruleForm> | null | undefined, by: Person, known?: LevelRule) {
    const { name, enable, levelsId = {}, level_rights_update = {} } = sent ?? refuse(400)
    if (!name?.trim()) refuse(400)
    // A deleted workspace counts as unknown, as does one in which mayEnrol is false for this
    // person.
    const isKnown = (id: number) => {
      const workspace = workspaces.all.get(id)
      return Boolean(workspace && workspaces.mayEnrol(workspace, by))
    }
    const given = Object.entries(level_rights_update).flatMap(([id, rights]) => {
      // An entry with all flags off is no right, so clearing the flags takes the workspace out of
      // the rule. If 7 has none set and 9 is readable, only 9 stays.
      if (!rights || !Object.values(rights).some(Boolean) || !isKnown(Number(id))) return []
      const { is_readable, is_half_readable, is_writable, is_admin } = rights as WorkspaceRights
      return { workspaceId: Number(id), is_readable, is_half_readable, is_writable, is_admin }
    })
    // The list of rights is replaced as a whole, so those this person doesn't know must be carried
    // over. Take a rule with rights in 7 and 12, of which only 12 is unknown: sending 9 leaves 9
    // and 12.
    const hidden = known?.rights.filter(({ workspaceId }) => !isKnown(workspaceId)) ?? []
    // The dimensions are dropped here: { 1: [4, 5], 2: [8] } becomes [4, 5, 8].
    const levels = Object.values(levelsId).flatMap((list) => list ?? [])
    return { name, enable: enable ?? true, levels, rights: [...given, ...hidden] }
  }
  /** First removes the rights that the rule gave before. */
  function change(rule: LevelRule, changes: Partial<LevelRule>) {
    // The copy must be made before the update. Afterwards rule is read as the new state, which
    // relies on update changing this same object.
    const before = structuredClone(rule)
    levelRules.update(rule.id, changes)
    // The old state goes first. The other way round, clearing it could also take away rights that
    // the new state gives.
    organisation.applyRule(before)
    organisation.applyRule(rule)
  }
  for (const path of ['/admin/levels/rights', '/levels/rights']) {
    api.get(path, editors, () => {
      const counts = organisation.countByLevel()
      return levelRules.all().map((rule) => ruleToWire(rule, counts))
    })
  }
  api.post('/levels/rights', takes({ object: Fields(ruleForm) }, editors), ({ body, user }) =>
    organisation.applyRule(levelRules.insert(ruleOf(body.object, user))),
  )
  const ruling = needs({ id: 'administer levelRule' })
  api.put('/levels/:id(\\d+)/rights', takes({ object: Fields(ruleForm) }, ruling), ({ named, body, user }) =>
    change(named.levelRule, ruleOf(body.object, user, named.levelRule)),
  )
  // Flips the stored value and reads none from the body, so sending the request twice brings back
  // the first state.
  api.put('/levels/:id(\\d+)/right/enable', ruling, ({ named: { levelRule } }) =>
    change(levelRule, { enable: !levelRule.enable }),
  )
  api.delete('/levels/:id(\\d+)/rights', ruling, ({ named: { levelRule }, query }) => {
    checkSeen(query, toListedState(levelRule))
    // Disabling the rule withdraws the rights it gave. If it were just removed, they would stay
    // with the people.
    change(levelRule, { enable: false })
    levelRules.remove(levelRule.id)
  })
})
