/*
 * Supplies the one field of a mission's content: the steps component, which learns through isFixed
 * whether the campaign is locked.
 */
import { field } from '@/components/ui/form/fields'
import type { StepFields } from '@/dashboard/create/wizard'
import type { CampaignModel } from '@/services/dashboard/create/records'
import { isLocked } from '@/services/dashboard/create/rewards'
import MissionSteps from './MissionSteps.vue'

export const getMissionFields: StepFields = () => [
  field<CampaignModel>('steps', 'CREATE_MISSION', MissionSteps, { props: (model) => ({ isFixed: isLocked(model) }) }),
]
