import { reactive } from 'vue'
import { Panel } from '@/core/modal/panel'
import type { Campaign, CampaignQuestion } from '@/services/campaigns/records'

interface Opening {
  campaign: Campaign
  title?: string | null
  subTitle?: string | null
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
  subTitle: string | null = null
  shareWithAFriend = false
  showRightAnswers = false
  answers: CampaignQuestion[] | null = null
  /** Rises with each opening. */
  opening = 0
  /** How far the person has come in a form of several steps. */
  currentStep = 0

  constructor() {
    super('campaign_form')
  }

  get editingAnswers() {
    return Boolean(this.answers)
  }

  createPanel(options: Opening) {
    const usual = { title: null, subTitle: null, shareWithAFriend: false, showRightAnswers: false, answers: null }
    Object.assign(this, usual, options, { opening: this.opening + 1, currentStep: 0 })
    return this.ask()
  }

  /** Closes what was open when the person sent it; by now it may be something else. */
  finish(opening: number) {
    if (opening === this.opening) this.cancel()
  }
}

export const CampaignForm = reactive(new CampaignFormService()) as CampaignFormService
