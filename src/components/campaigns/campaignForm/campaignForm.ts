import { giveBack } from '@/core/alert/giveBack'
import type { ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { Panel, type Held } from '@/core/modal/panel'
import { getReason } from '@/core/refusals'
import type { Campaign, CampaignQuestion } from '@/services/campaigns/records'
import { isAnswered, isCampaignLive } from '@/services/campaigns/status'
import { renewRecord } from '@/services/registry'

interface Opening {
  campaign: Campaign
  title?: string | null
  /** A product: opens where one tells of an acquaintance. */
  shareWithAFriend?: boolean
  /** A quiz: opens with the right answers. */
  showRightAnswers?: boolean
  /** A survey: what the person has answered before, to be changed. */
  answers?: CampaignQuestion[] | null
}

/** Takes part in a campaign: a quiz, a survey, or somebody to refer. */
class CampaignFormService extends Panel {
  campaign: Campaign | null = null
  title: string | null = null
  shareWithAFriend = false
  showRightAnswers = false
  answers: CampaignQuestion[] | null = null
  /** These answers as the person has last seen them: another window may have sent others. */
  seenAnswers: CampaignQuestion[] | null = null
  /** When it was opened, in ms, which begins its form anew. */
  openedAt = 0
  /** How far the person has come in a form of several steps. */
  currentStep = 0
  /** The questions are no longer those that the person has seen first. */
  haveQuestionsChanged = false
  /** The person has chosen to answer without their name, which a manager has switched off meanwhile. */
  isNamedAfterAll = false
  /** What the person had typed for questions that are gone. */
  lost: { title: string; text: string }[] = []
  /** Nothing was sent yet that can be sent only once. */
  private isFirst = false

  get editingAnswers() {
    return Boolean(this.answers)
  }

  /** In another window, perhaps while this one was open. */
  get isAnsweredElsewhere() {
    return this.isFirst && Boolean(this.campaign && isAnswered(this.campaign))
  }
  /** Whether the campaign still takes what the person has written. */
  get canSend() {
    return Boolean(this.campaign && isCampaignLive(this.campaign)) && !this.isAnsweredElsewhere
  }

  createPanel(options: Opening) {
    const usual = { title: null, shareWithAFriend: false, showRightAnswers: false, answers: null }
    const { campaign } = options
    const isFirst = campaign.type !== 'recruiting' && !isAnswered(campaign)
    const begun = { haveQuestionsChanged: false, isNamedAfterAll: false, lost: [], isFirst, currentStep: 0 }
    Object.assign(this, usual, options, begun, { openedAt: Date.now(), seenAnswers: options.answers ?? null })
    void renewRecord(campaign) // its card may have been there for hours
    return this.ask()
  }

  /** The answer has arrived. */
  noteSent() {
    this.isFirst = false
  }

  /** Closes what was open when the person sent it; by now it may be something else. The card then shows their points. */
  finish(campaign: Campaign, dialog: Held<void>) {
    later(() => renewRecord(campaign))
    if (!dialog.isOpen()) return
    this.noteSent()
    dialog.cancel()
  }
}

const told = ['UI_CAMPAIGN_OVER', 'UI_ALREADY_ANSWERED', 'UI_QUESTIONS_CHANGED', 'UI_NO_LONGER_ANONYMOUS']
/** Refusals that the form tells by itself, as soon as the campaign is loaded again. */
export const isToldByForm = (failure: ErrorBody) => told.includes(getReason(failure) ?? '')

/** Whoever has closed the form while it was sent reads them here, with what they had written. */
export function tellClosed(dialog: Held<void>, failure: ErrorBody, words = '') {
  if (!dialog.isOpen() && isToldByForm(failure)) void giveBack(failure, words)
}

export const CampaignForm = new CampaignFormService('campaign_form')
