import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import type { FormField } from '@/components/ui/form/fields'
import { getRefused } from '@/components/ui/form/refused'
import { t } from '@/core/translations/translate'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { contents } from './content/contents'
import { getGeneralFields } from './general'
import { getSettingsFields } from './settings'
import type { CampaignWizard, StepFields } from './wizard'

interface Step {
  name: string
  getFields: StepFields
  /** Some of its fields can't be changed any more once people have taken part. */
  isLockable?: boolean
}

export const steps: Step[] = [
  { name: 'QV_CREATE_CAMPAIGN_STEP_GENERAL_TITLE', getFields: getGeneralFields },
  {
    name: 'QV_CREATE_CAMPAIGN_STEP_CUSTOM_TITLE',
    getFields: (wizard) => contents[wizard.campaign.type](wizard),
    isLockable: true,
  },
  { name: 'QV_CREATE_CAMPAIGN_STEP_SETTINGS_TITLE', getFields: getSettingsFields },
]

const readLabels = (fields: FormField<CampaignModel>[]): [string, string][] =>
  fields.flatMap(({ name, label, fields: inner = [] }) => [[name, t(label)] as [string, string], ...readLabels(inner)])

/** What the server has refused, named like its field, where that can be corrected. */
export const getRefusals = (wizard: CampaignWizard) =>
  Object.entries(getRefused(wizard.campaign)).flatMap(([path, text]) => {
    const field = path.split('.')[0]
    const labels = steps.map(({ getFields }) => new Map(readLabels(getFields(wizard))).get(field))
    const step = labels.findIndex((label) => label !== undefined)
    return step < 0 ? [] : { step, field, text, label: labels[step] }
  })

/** What the fields are called, for whoever has to choose between two versions of one. */
export const getLabels = (wizard: CampaignWizard): FieldLabels =>
  Object.fromEntries(steps.flatMap(({ getFields }) => readLabels(getFields(wizard))))
