import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import { readLabels } from '@/components/ui/form/labels'
import { getRefused } from '@/components/ui/form/refused'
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

/** What the server has refused, named like its field, where that can be corrected. */
export const getRefusals = (wizard: CampaignWizard) =>
  Object.entries(getRefused(wizard.campaign)).flatMap(([path, text]) => {
    const field = path.split('.')[0]
    const labels = steps.map(({ getFields }) => readLabels(getFields(wizard))[field])
    const step = labels.findIndex((label) => label !== undefined)
    return step < 0 ? [] : { step, field, text, label: labels[step] }
  })

/** What the fields are called, for whoever has to choose between two versions of one. */
export const getLabels = (wizard: CampaignWizard): FieldLabels =>
  Object.assign({}, ...steps.map(({ getFields }) => readLabels(getFields(wizard))))
