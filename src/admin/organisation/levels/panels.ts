/*
 * Holds the panels and fields for naming a dimension and for editing a rule that gives levels
 * rights in feeds. Both panels load by searching the full list for the id, and both let the
 * presence of an id decide between changing and adding.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { select, text, tick, type FormField } from '@/components/ui/form/fields'
import { Levels } from '@/services/people/organisation/levels'
import type { LevelConfig, LevelRightForm } from '@/services/people/organisation/records'
import { toRuleForm } from '@/services/people/organisation/rules'
import { WorkspaceAdministration } from '@/services/workspaces/administration'

/**
 * Compares as numbers, so an id that comes as text, such as "12", still finds record 12.
 */
const isSameRecord = (id: unknown) => (record: { id: number }) => Number(record.id) === Number(id)

/** The name of a dimension. The dimension of a named one can't change. */
export const levelConfigPanel = new EditPanel<Partial<LevelConfig>>({
  name: 'add_level_config',
  load: async ({ id }) => (await Levels.getLevelConfigs()).find(isSameRecord(id)),
  save: (config) => (config.id ? Levels.putLevelConfig(config as LevelConfig) : Levels.postLevelConfig(config)),
  done: 'ADMIN_LEVEL_DIALOG_LEVEL_CONFIG_CREATED_CONFIRM',
  failed: 'ADMIN_LEVEL_DIALOG_LEVEL_CONFIG_CREATED_ERROR',
})

export const getConfigFields = ({ id }: Partial<LevelConfig>, freeIndexes: number[]): FormField[] => [
  text('name', 'LEVEL_NAME', { required: true }),
  select(
    'index',
    'LEVEL_INDEX',
    freeIndexes.map((index) => ({ name: String(index), value: index })),
    {
      required: true,
      // Hidden once the record has an id, which keeps the index of an existing dimension as it is.
      isShown: () => !id,
    },
  ),
  tick('show_in_directory', 'LEVEL_SHOW_IN_DIRECTORY'),
  tick('show_in_metrics', 'LEVEL_SHOW_IN_METRICS'),
]

export const getRuleFields = () => [text('name', 'WORKSPACE_EDIT_USERS_DIALOG_RULE_NAME', { required: true })]

/** Rights in data feeds for everybody who has one of the chosen levels. */
export const rulePanel = new EditPanel<LevelRightForm>({
  name: 'add_level_rule',
  load: async ({ id }) => {
    const [rules, levels, workspaces] = await Promise.all([
      Levels.getAdminLevelRights(),
      Levels.getLevels(),
      WorkspaceAdministration.getAllWorkspaces(),
    ])
    // The rule's form needs the levels and workspaces as well, hence the three requests together.
    // A rule that is gone gives undefined and skips the conversion.
    const rule = rules.find(isSameRecord(id))
    return rule && toRuleForm(rule, levels, workspaces)
  },
  save: (rule) => (rule.id ? Levels.putLevelRight({ ...rule, id: rule.id }) : Levels.postLevelRight(rule)),
  done: 'ADMIN_LEVEL_DIALOG_RULE_CREATED_CONFIRM',
  failed: 'ADMIN_LEVEL_DIALOG_RULE_CREATED_ERROR',
})
