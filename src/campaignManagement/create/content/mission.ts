/*
 * Offers a mission's steps as a single field, whose editor is told that they are fixed once the
 * campaign is locked.
 */
import { field } from '@/components/ui/form/fields'
import type { StepFields } from '@/campaignManagement/create/wizard'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { isLocked } from '@/services/campaignManagement/create/rewards'
import MissionSteps from './MissionSteps.vue'

export const getMissionFields: StepFields = () => [
  field<CampaignModel>('steps', 'CREATE_MISSION', MissionSteps, { props: (model) => ({ isFixed: isLocked(model) }) }),
]
