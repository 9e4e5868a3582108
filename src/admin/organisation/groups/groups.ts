/*
 * Builds the admin list of rules that make user groups, and the form for one rule. Records from
 * the service pass through `toForm`, which gives the dimensions as texts and the levels as full
 * records; saving turns both back into numbers and ids. `toForm` finds the levels in the shared
 * `structure`, so that has to be loaded before any rule is converted.
 */
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { longText, picker, select, text, type FormField } from '@/components/ui/form/fields'
import { savedRecord } from '@/core/answerShapes'
import { t } from '@/core/translations/translate'
import { Groups } from '@/services/people/organisation/groups'
import { getLevelName } from '@/services/people/organisation/names'
import { groupConfigShape, type GroupConfig, type Level } from '@/services/people/organisation/records'
import { findChosen } from '@/services/workspaces/audience'
import { loadStructure, nameOfLevel, structure } from '@/admin/organisation/structure'
import GroupsOfRule from './GroupsOfRule.vue'

/** A rule with what its form edits: the dimensions as texts, the levels as records. */
interface GroupRule extends Partial<GroupConfig> {
  /**
   * Text, because the values of the select's options are texts; null means that no dimension is
   * chosen.
   */
  levelIndex?: string | null
  adminLevelIndex?: string | null
  /**
   * Full records, as the picker offers them; `toIds` reduces them to ids on saving.
   */
  excludedLevelValues?: Level[]
  adminLevelValues?: Level[]
}

/**
 * 3 becomes "3"; 0, an empty text and a missing index become null, which is "nothing chosen" in
 * the form.
 */
const toText = (index?: number | string | null) => (index ? String(index) : null)
const toForm = (rule: GroupConfig): GroupRule => ({
  ...rule,
  levelIndex: toText(rule.level_index),
  adminLevelIndex: toText(rule.admin_level_index),
  excludedLevelValues: findChosen(rule.excluded_level_values, structure.levels),
  adminLevelValues: findChosen(rule.admin_level_values, structure.levels),
})
async function loadRules() {
  // Waits for the structure too, though its result isn't used here: `toForm` looks up the levels
  // in it.
  const [rules] = await Promise.all([Groups.getGroupConfigsDetails(), loadStructure()])
  return rules.map(toForm)
}
/** As it is by now. A colleague may have chosen a level that is new: then all are asked for again. */
async function loadRule({ id }: GroupRule) {
  const rule = (await Groups.getGroupConfigsDetails()).find((each) => Number(each.id) === Number(id))
  const chosen = [...(rule?.excluded_level_values ?? []), ...(rule?.admin_level_values ?? [])]
  // Fewer records than ids means that some level is unknown here. With ids 4 and 9 chosen and only
  // 4 known, 1 is less than 2 and the structure is loaded again. An id that is still unknown
  // afterwards doesn't hold up the form, as there is no second try.
  if (findChosen(chosen, structure.levels).length < chosen.length) await loadStructure()
  return rule && toForm(rule)
}
/**
 * The default covers a new rule, whose blank form has no lists of levels yet.
 */
const toIds = (levels: Level[] = []) => levels.map(({ id }) => id)

const panel = new EditPanel<GroupRule, GroupRule>({
  name: 'add_group_config',
  load: loadRule,
  // Prepares two shapes of the same rule: `form` is sent, with empty texts for dimensions that
  // aren't chosen, and `stored` has the field names of a record that comes from the service, so
  // that `toForm` can read it.
  save: async ({ id, ...rule }) => {
    const form = {
      ...rule,
      levelIndex: rule.levelIndex ?? '',
      adminLevelIndex: rule.adminLevelIndex ?? '',
      excludedLevelValues: toIds(rule.excludedLevelValues),
      adminLevelValues: toIds(rule.adminLevelValues),
    }
    // An administrators' dimension that isn't chosen goes from null to an empty text, then to 0,
    // and ends as null.
    const stored = {
      ...rule,
      ...(id && { id }),
      level_index: Number(form.levelIndex),
      admin_level_index: Number(form.adminLevelIndex) || null,
      excluded_level_values: form.excludedLevelValues,
      admin_level_values: form.adminLevelValues,
    }
    const answer = id ? Groups.editGroupConfig({ ...form, id }) : Groups.addGroupConfig(form)
    return toForm(await savedRecord(answer, stored, groupConfigShape))
  },
  done: 'ADMIN_MANAGE_GROUPS_ADD_TOAST_TEXT',
})

/**
 * Ties a dimension's field to the field of its levels, so one function can build both pairs of
 * inputs.
 */
type Choice = { index: 'levelIndex' | 'adminLevelIndex'; values: 'excludedLevelValues' | 'adminLevelValues' }

/** A dimension, and some of its levels. */
function chooseLevels({ index, values }: Choice, label: string, valuesLabel: string, isRequired = false): FormField[] {
  const indexes = [...new Set(structure.levels.map((level) => Number(level.index)))]
  const options = indexes.map((each) => ({ name: getLevelName(structure.configs, each), value: String(each) }))
  // Levels belong to one dimension, so choosing another empties the list; otherwise levels that
  // the picker no longer offers would be saved with the rule.
  const forget = (_: unknown, rule: GroupRule) => (rule[values] = [])
  return [
    select<GroupRule>(index, label, options, {
      required: isRequired,
      onChange: forget,
      props: { emptyText: t(label) },
    }),
    picker<GroupRule>(values, valuesLabel, {
      // The levels wait for a dimension: without one, the options below would be empty.
      isShown: (rule) => Boolean(rule[index]),
      props: (rule: GroupRule) => ({
        multiple: true,
        placeholder: t(valuesLabel),
        options: structure.levels.filter((level) => String(level.index) === rule[index]),
        textOf: nameOfLevel,
      }),
    }),
  ]
}

/** Rules that make a group of each value of a dimension, and the groups that they have made. */
export default defineList<GroupRule>({
  title: 'ADMIN_MANAGE_GROUPS_TITLE',
  load: loadRules,
  search: ({ name }) => [name],
  columns: () => [
    { key: 'id', name: 'Id', selector: ({ id }) => id, sortable: true },
    { key: 'name', name: 'ADMIN_MENU_BRANDS_NAME_LABEL', selector: ({ name }) => name, sortable: true, isTitle: true },
    { key: 'total', name: 'UI_TOTAL', selector: ({ total_groups }) => total_groups, sortable: true },
  ],
  parts: { details: GroupsOfRule },
  edit: {
    panel,
    title: 'ADMIN_MANAGE_GROUPS_ADD_GROUP',
    label: 'ADMIN_MENU_BRANDS_EDIT_BRAND_LABEL',
    addLabel: 'ADMIN_MANAGE_GROUPS_ADD_GROUP',
    blank: () => ({ name: '', description: '', levelIndex: null, adminLevelIndex: null }),
    fields: () => [
      text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', { required: true }),
      longText('description', 'ADMIN_MENU_HELPDESK_COMMON_DESCRIPTION_LABEL'),
      ...chooseLevels(
        { index: 'levelIndex', values: 'excludedLevelValues' },
        'ADMIN_MANAGE_GROUPS_SELECT_LEVEL_INDEX',
        'ADMIN_MANAGE_GROUPS_EXCLUDED_LEVELS',
        true,
      ),
      ...chooseLevels(
        { index: 'adminLevelIndex', values: 'adminLevelValues' },
        'ADMIN_MANAGE_GROUPS_SELECT_ADMIN_LEVEL_INDEX',
        'ADMIN_MANAGE_GROUPS_ADMIN_LEVELS_VALUES',
      ),
    ],
  },
  remove: {
    send: (rule, seen) => Groups.deleteGroupConfig({ id: rule.id! }, seen),
    text: 'ADMIN_MANAGE_GROUPS_DELETE_CONFIRM_TEXT',
    label: 'ADMIN_MENU_BRANDS_DELETE_BRAND_LEVEL',
    done: 'ADMIN_MANAGE_GROUPS_DELETE_TOAST_TEXT',
  },
})
