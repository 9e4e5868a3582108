import { markRaw, reactive, toRaw } from 'vue'
import { refresh } from '@/campaignManagement/list/refresh'
import type { FieldLabels } from '@/components/ui/editing/joinChanges'
import { isNewWanted } from '@/components/ui/editing/storeAsNew'
import type { FormField } from '@/components/ui/form/fields'
import { sendForm } from '@/components/ui/form/refused'
import { Alert } from '@/core/alert/alert'
import { ask, isConfirmed, tell, warning } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { toMoment } from '@/core/moments'
import { isGone, refuseAs } from '@/core/refusals'
import { onlyLatest } from '@/core/request'
import { watchPage } from '@/core/router/currentPage'
import { go, setParams } from '@/core/router/router'
import { AppSettings } from '@/core/settings/settings'
import { escapeHtml } from '@/core/translations/expressions'
import { t } from '@/core/translations/translate'
import { sendFresh } from '@/core/sending/writes'
import { act } from '@/services/actions'
import {
  checkOffered,
  getFirstTarget,
  joinOffered,
  nameStores,
  renewOffered,
  restrict,
  type Offered,
} from '@/services/campaignManagement/create/audience'
import { createCampaign } from '@/services/campaignManagement/create/blank'
import { getListOf, toCampaignBody, type Saving } from '@/services/campaignManagement/create/body'
import { confirmDropped } from '@/services/campaignManagement/create/droppedStores'
import { dateFormat, openCampaign } from '@/services/campaignManagement/create/openCampaign'
import { findProblems } from '@/services/campaignManagement/create/problems'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { nameReferences, resolveReferences } from '@/services/campaignManagement/create/references'
import { onChangeNoPoints } from '@/services/campaignManagement/create/rewards'
import { addOnce, kindServices } from '@/services/campaignManagement/create/kindServices'
import { isReopened } from '@/services/campaigns/begun'
import type { Brand, Campaign, CampaignType } from '@/services/campaigns/records'
import { changed, readFirst } from '@/services/decisions'
import { findChanges } from '@/services/differences'
import { copyRecord } from '@/services/copyRecord'
import type { ChangeDrafts } from '@/services/drafts/changeDrafts'
import { leaveNumber } from '@/services/drafts/numbers'
import { settleFiles } from '@/services/files/uploads/uploads'
import { Workspaces } from '@/services/workspaces/workspaces'
import { openDrafts, toDraftId } from './draftNumber'
import { joinCampaign } from './joinCampaign'
import { getFirstKind } from './kinds'

/** The form of one campaign: what is written in it, whether it may be saved, and how. */
export class CampaignWizard {
  campaign: CampaignModel
  currentStepIndex = 0
  /** The dimension of the shops that carry out missions. */
  selectedMissionLevel: string | null = null
  /** Somebody has tried to save: from then on, faults are shown. */
  checkedFor: Saving | null = null
  private readonly passedSteps = new Set<number>()
  /** What can be chosen by now, once it was asked again. */
  private renewed: Offered | null = null
  /** As it was when somebody began to change it. */
  private original: CampaignModel
  /** Only what was changed: others may change the rest until it is taken up again. */
  private drafts: ChangeDrafts | null = openDrafts()
  private saving?: Promise<unknown>
  private readonly latest = onlyLatest()
  /** What was written for other kinds, for whoever comes back to one. */
  private readonly others = new Map<CampaignType, { original: CampaignModel; campaign: CampaignModel }>()

  constructor(
    private readonly all: Offered,
    readonly brands: Brand[],
    stored: Campaign | null,
    type: CampaignType,
    /** Of this window, among those in which a new campaign is written. */
    private readonly draftNumber = 1,
  ) {
    markRaw(all) // thousands of levels, which nobody changes
    this.original = stored ? openCampaign(stored, all) : this.create(getFirstKind(type))
    this.campaign = copyRecord(this.original)
    this.resumeDraft()
  }

  /** What this manager may choose from. */
  get offered() {
    return restrict(this.campaign, this.renewed ?? this.all)
  }
  private get stores() {
    const { selectedMissionLevel: dimension, all } = this
    return all.levels.filter(({ index }) => !dimension || Number(index) === Number(dimension))
  }
  get problems() {
    const found = findProblems(this.campaign, this.checkedFor === 'draft', this.stores)
    return this.checkedFor ? found : found.filter(({ step }) => this.passedSteps.has(step))
  }
  /** Goes on to another step. What is missing in the one before is said there from now on. */
  goTo(step: number) {
    if (step > this.currentStepIndex) this.passedSteps.add(this.currentStepIndex)
    this.currentStepIndex = step
  }

  private create(type: CampaignType) {
    return { ...createCampaign(type, this.brands), target: getFirstTarget(type, this.all.levels) }
  }

  /** Another kind has the same title and text; the rest begins anew, or as it was left. */
  setType(type: CampaignType) {
    const { original, campaign } = this
    const { id, title, text } = campaign
    if (id || type === campaign.type) return
    this.forgetDraft()
    this.others.set(campaign.type, { original, campaign })
    const known = this.others.get(type)
    this.original = known?.original ?? this.create(type)
    this.campaign = { ...(known?.campaign ?? copyRecord(this.original)), title, text }
    // A campaign without points stays one, except where the platform fixes the points: nobody could undo it there.
    if (!known && campaign.noPoints && !this.campaign.forceDefaultRewardValues) {
      this.campaign.noPoints = true
      onChangeNoPoints(this.campaign)
    }
    this.checkedFor = null
    this.passedSteps.clear()
    setParams({ type }, { replace: true })
  }

  /** Sets fields that the form fills in by itself: they don't count as changes. */
  private complete(fields: Partial<CampaignModel>) {
    Object.assign(this.original, fields)
    Object.assign(this.campaign, fields)
  }

  /** How many people read the chosen workspaces; the answer to an earlier choice no longer counts. */
  countReaders() {
    const { campaign } = this
    const ids = campaign.workspaces_target.map(({ id }) => id)
    const count = ids.length
      ? quietly(Workspaces.getWorkspacesDistinctContributorsCount({ workspaces: JSON.stringify(ids) }))
      : Promise.resolve(0)
    return this.latest(
      count,
      (readers) => campaign === this.campaign && this.complete({ workspaces_total_readers: Number(readers) }),
    )
  }

  async findMissionLevel() {
    const setting = await quietly(AppSettings.getTextConfig('MISSION_LEVEL_TEXT'))
    this.selectedMissionLevel = setting?.value ? String(setting.value) : null
  }

  // Unsaved changes survive a reload and an ended session.

  private get draftId() {
    return this.campaign.id ?? toDraftId(this.campaign.type, this.draftNumber)
  }
  private resumeDraft() {
    const resumed = this.drafts?.resume(this.draftId, nameReferences(this.campaign))
    if (!resumed) return
    this.original = resolveReferences(resumed.original)
    this.campaign = resolveReferences(resumed.model)
    tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
  }
  private getChanges() {
    return findChanges(nameReferences(toRaw(this.original)), nameReferences(toRaw(this.campaign)))
  }
  /** Opening a section of the form isn't a change: it asks nothing when the page is left. */
  isChanged() {
    return Object.keys(this.getChanges()?.after ?? {}).some((name) => !name.endsWith('QuestionState'))
  }
  keepDraft() {
    return this.drafts?.keep(this.draftId, this.getChanges())
  }
  private forgetDraft() {
    this.drafts?.remove(this.draftId)
  }
  /** It is left while it is being sent. */
  close() {
    leaveNumber('campaign', this.saving)
  }
  leave() {
    this.drafts?.leave(this.draftId, this.getChanges())
    this.drafts = null
  }

  // Saving

  /** Tells all that is missing, then leads to the first of it. Returns whether the campaign may be sent. */
  private async check(saving: Saving) {
    this.checkedFor = saving
    const { problems } = this
    if (!problems.length) return true
    const items = problems.map(({ text }) => `<li>${escapeHtml(t(text))}</li>`).join('')
    await ask(
      Alert.showConfirm({
        title: t('CAMPAIGN_CREATION_ERROR'),
        text: `<ul>${items}</ul>`,
        classes: ['large'],
        button: null,
        cancelButtonLabel: t('QV_CREATE_CAMPAIGN_ERROR_CONFIRM_LABEL'),
      }),
    )
    this.currentStepIndex = problems[0].step
    return false
  }

  async saveAsDraft(labels: FieldLabels = {}) {
    const { startDate, endDate, hasSchedule, closingDate } = this.campaign
    const isWanted =
      !(startDate || endDate || (hasSchedule && closingDate)) ||
      (await isConfirmed({
        title: t('UI_MOVE_SCHEDULED_CAMPAIGN_DRAFTS'),
        text: t('UI_DRAFT_CAMPAIGN_LOSES_DATES'),
        button: warning('UI_MOVE_DRAFTS'),
      }))
    return isWanted && this.save('draft', labels)
  }

  /**
   * Whoever puts a campaign aside, or begins it, has seen where it stands. If a colleague has launched, scheduled or
   * closed it since, the form shows that, and they decide anew. The dates that they have chosen themselves stay.
   */
  private checkList(saving: Saving, now: CampaignModel) {
    const list = getListOf(now)
    const wanted = saving === 'draft' ? 'draft' : 'running'
    if (saving === 'save' || [wanted, getListOf(this.original)].includes(list)) return
    const getDates = ({ hasSchedule, startDate, endDate, closingDate }: CampaignModel) =>
      copyRecord({ hasSchedule, startDate, endDate, closingDate })
    const areOwn = findChanges(getDates(this.original), getDates(this.campaign))
    this.complete({ status: now.status })
    Object.assign(this.original, getDates(now))
    if (!areOwn) Object.assign(this.campaign, getDates(now))
    throw refuseAs(changed)
  }

  /** Colleagues may have added or deleted groups, levels and data feeds since the form was opened. */
  private async renewOffered(...campaigns: Parameters<typeof renewOffered>[1]) {
    return (this.renewed = markRaw(await renewOffered(this.all, campaigns)))
  }

  /** Stores that are typed by name take the place of the chosen ones. */
  private nameChosenStores({ levelsWritten = [], levels_target: chosen }: CampaignModel) {
    const written = levelsWritten.filter((line) => line.trim())
    return written.length ? nameStores(written, this.stores) : chosen.map(({ name }) => name)
  }

  /** The campaign as it is by now with this person's changes; nothing when they would rather go on writing. */
  private async join(saving: Saving, labels: FieldLabels) {
    const { id, type } = this.campaign
    const stored = await quietly(
      readFirst(() => kindServices[type].load(id!)),
      isGone,
    )
    const offered = await this.renewOffered(this.campaign, stored)
    const now = openCampaign(stored, joinOffered(this.all, offered))
    this.checkList(saving, now)
    const joined = await joinCampaign(now, this.getChanges(), labels)
    if (!joined) return null
    checkOffered(joined, offered)
    await confirmDropped(now, this.nameChosenStores(joined))
    return joined
  }

  /** Returns what was sent; nothing when they would rather go on writing. */
  private async send(saving: Saving, labels: FieldLabels) {
    const toBody = ({ levelsWritten, ...model }: CampaignModel) =>
      toCampaignBody(
        { ...model, ...(levelsWritten && { levelsWritten: nameStores(levelsWritten, this.stores) }) },
        saving,
      )
    const { campaign } = this
    if (!(await settleFiles(campaign))) return
    const { id, type } = campaign
    // One that a colleague has deleted is added anew, without its former id.
    const toNewBody = (model: CampaignModel) => toBody(model.id === id ? { ...model, id: undefined } : model)
    try {
      const joined = id ? await this.join(saving, labels) : null
      if (id && !joined) return
      if (joined) {
        await quietly(
          sendFresh(() => kindServices[type].change(toBody(joined))),
          isGone,
        )
        return toBody(joined)
      }
    } catch (failure) {
      if (!isGone(failure as ErrorBody)) throw failure
      if (!(await isNewWanted())) return
    }
    checkOffered(campaign, await this.renewOffered(campaign))
    this.keepDraft()
    const chosen = [saving, this.getChanges()?.after]
    const name = (this.drafts ?? openDrafts()).toSentName(this.draftId)
    await addOnce(name, campaign, toNewBody, chosen)
    return toNewBody(campaign)
  }

  /** Returns whether it is saved; if not, the form is as it was. */
  async save(saving: Saving = 'save', labels: FieldLabels = {}) {
    if (!(await this.check(saving))) return false
    const { campaign, drafts, draftId } = this
    const isStillThere = watchPage()
    let isSaved = false
    this.saving = act(campaign, 'save', {
      send: () => sendForm(campaign, () => this.send(saving, labels)),
      settle: (body) => {
        isSaved = Boolean(body)
        if (!body) return
        drafts?.remove(draftId)
        this.drafts = null
        const status = isReopened(this.original, body, toMoment().format(dateFormat)) ? 'running' : getListOf(body)
        this.original = copyRecord(campaign)
        if (isStillThere()) go('auth.dashboard.campaigns.feed', { type: body.type, status })
        else void refresh()
      },
    })
    await this.saving
    return isSaved
  }
}

export const openWizard = (...given: ConstructorParameters<typeof CampaignWizard>) =>
  reactive(new CampaignWizard(...given)) as CampaignWizard

/** The part of a step that a kind, or the form itself, brings. */
export type StepFields = (wizard: CampaignWizard) => FormField<CampaignModel>[]
