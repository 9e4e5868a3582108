import type { LevelConfig } from '@/services/people/organisation/records'
import type { EditedField } from '@/services/workspaces/forms/records'

/** What the settings of one field need to know of the others. */
export interface FieldContext {
  fields: EditedField[]
  levelConfigs: LevelConfig[]
}
