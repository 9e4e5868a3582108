import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { Modal } from '@/core/modal/modal'
import type { Level, OrganizationalUnit } from '@/services/people/organisation/records'
import type { Workspace } from '@/services/workspaces/records'

export const modalName = 'send-notification'

/** Whom it is for, in the codes that campaigns use too. */
export const Targets = { workspaces: '3', levels: '4', units: '5' } as const
export type Target = (typeof Targets)[keyof typeof Targets]

interface Presets {
  redirection?: { value: string; name: string } | null
  needRedirectSelection?: boolean
  missionId?: number | null
  /** The stores to remind, as the caller has them. */
  levels?: unknown[] | null
  workspaces?: number[] | null
}

export interface TargetedNotification extends Required<Presets> {
  title: string
  message: string
  only_uncompleted_profile: boolean
  custom_route?: string
  notificationTarget?: Target
  workspaces_target?: Workspace[]
  levels_target_index?: string | null
  levels_target?: Level[]
  organizationalUnits?: OrganizationalUnit[]
  organizationalUnitsIds?: number[]
}

const getIds = (records: { id: number }[] = []) => records.map(({ id }) => id)

/** What the server gets: of the people chosen, only those of the target that was chosen last. */
export function toBody(notification: TargetedNotification): TargetedNotification {
  const {
    notificationTarget: target,
    custom_route,
    workspaces_target,
    levels_target,
    organizationalUnits,
  } = notification
  return {
    ...notification,
    ...(custom_route && { custom_route: custom_route.replace(String(Config.serverUrl ?? ''), '') }),
    ...(target === Targets.workspaces && workspaces_target && { workspaces: getIds(workspaces_target) }),
    ...(target === Targets.levels && levels_target && { levels: getIds(levels_target) }),
    ...(target === Targets.units && organizationalUnits && { organizationalUnitsIds: getIds(organizationalUnits) }),
  }
}

/** The dialog in which administrators write to many people at once. */
class SendNotificationService {
  notification: TargetedNotification | null = null

  show(options?: Presets) {
    const { redirection = null, needRedirectSelection = true, missionId = null, levels = null } = options ?? {}
    const presets = { redirection, needRedirectSelection, missionId, levels, workspaces: options?.workspaces ?? null }
    this.notification = { title: '', message: '', only_uncompleted_profile: false, ...presets }
    Modal.open(modalName)
  }

  cancel() {
    Modal.close(modalName)
  }
}

export const SendNotification = reactive(new SendNotificationService() as object) as SendNotificationService
