import { EditPanel } from '@/components/ui/editing/editPanel'
import { ask, tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { Notifications } from '@/services/notifications/notifications'
import type { Level, OrganizationalUnit } from '@/services/people/organisation/records'
import type { Workspace } from '@/services/workspaces/records'

/** Whom it is for, in the codes that campaigns use too. */
export const Targets = { everybody: '0', workspaces: '3', levels: '4', units: '5' } as const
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
  id?: undefined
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

/** Whether somebody gets it. Everybody does only when that was chosen. */
export const hasRecipients = ({ notificationTarget, ...sent }: TargetedNotification) =>
  notificationTarget === Targets.everybody ||
  [sent.workspaces, sent.levels, sent.organizationalUnitsIds].some((chosen) => chosen?.length)

/** The dialog in which administrators write to many people at once. */
class SendNotificationService extends EditPanel<TargetedNotification> {
  constructor() {
    super({
      name: 'send-notification',
      load: async (notification) => notification, // each is a new one
      save: (notification) => Notifications.sendNotification(toBody(notification)),
      done: 'NOTIFICATION_SENT_SUCCESS',
      failed: 'NOTIFICATION_SENT_ERROR',
    })
  }

  /** The reminder of each mission has a draft of its own. */
  show(options: Presets = {}) {
    const { redirection = null, needRedirectSelection = true, missionId = null, levels = null } = options
    const presets = { redirection, needRedirectSelection, missionId, levels, workspaces: options.workspaces ?? null }
    const blank = { title: '', message: '', only_uncompleted_profile: false, ...presets }
    return ask(this.edit(blank, { parent: missionId }))
  }

  async save() {
    if (this.model && !hasRecipients(toBody(this.model))) tell('UI_CHOOSE_RECIPIENTS')
    else await super.save()
  }
}

export const SendNotification = new SendNotificationService()
