import { reactive } from 'vue'
import { waitsForAnswer } from '@/components/ui/editing/closing'
import { Config } from '@/core/config/config'
import { tell } from '@/core/alert/questions'
import { areChangesGivenUp } from '@/core/alert/unsavedChanges'
import { Modal } from '@/core/modal/modal'
import type { Level, OrganizationalUnit } from '@/services/people/organisation/records'
import type { Workspace } from '@/services/workspaces/records'
import { isActing } from '@/services/actions'
import { findChanges } from '@/services/differences'
import { copyRecord } from '@/services/copy'
import { ChangeDrafts } from '@/services/drafts/changeDrafts'

export const modalName = 'send-notification'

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

/**
 * The dialog in which administrators write to many people at once. What is written in it outlives a reload and an ended
 * session, but not a dialog that somebody closes.
 */
class SendNotificationService {
  notification: TargetedNotification | null = null
  /** As it was when the dialog opened. */
  private original: TargetedNotification | null = null
  private drafts: ChangeDrafts | null = null

  show(options?: Presets) {
    const { redirection = null, needRedirectSelection = true, missionId = null, levels = null } = options ?? {}
    const presets = { redirection, needRedirectSelection, missionId, levels, workspaces: options?.workspaces ?? null }
    this.original = { title: '', message: '', only_uncompleted_profile: false, ...presets }
    this.drafts = new ChangeDrafts('notifications.drafts')
    const resumed = this.drafts.resume(this.draftId, this.original)
    this.notification = resumed?.model ?? copyRecord(this.original)
    if (resumed) tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
    Modal.open(modalName)
  }

  /** The reminder of each mission has a draft of its own. */
  private get draftId() {
    return this.original?.missionId ?? 'new'
  }

  private getChanges() {
    return this.notification && findChanges(this.original!, this.notification)
  }

  isChanged() {
    return Boolean(this.getChanges())
  }

  keepDraft() {
    this.drafts?.keep(this.draftId, this.getChanges())
  }

  /** It has been sent, or given up. */
  forgetDraft() {
    this.drafts?.remove(this.draftId)
    this.drafts = null // the closing form may not write it again
  }

  isSaving() {
    return Boolean(this.notification && isActing(this.notification, 'send'))
  }

  async mayClose() {
    if (waitsForAnswer(this, this.isSaving())) return false
    const isGivenUp = !this.isChanged() || (await areChangesGivenUp())
    if (isGivenUp) this.forgetDraft()
    return isGivenUp
  }

  /** The page has gone: with the consent of the person, or because their session has ended. */
  leave() {
    if (!Modal.isOpen(modalName)) return
    if (this.isSaving())
      this.keepDraft() // until the answer is there
    else this.drafts?.leave(this.draftId, this.getChanges())
    this.cancel()
  }

  cancel() {
    Modal.close(modalName)
  }
}

export const SendNotification = reactive(new SendNotificationService() as object) as SendNotificationService
