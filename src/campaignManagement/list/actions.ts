/*
 * Works out which buttons a campaign's card offers and what each one does. getActions builds the
 * possible actions from the campaign's type, status and counts, then keeps those that `orders`
 * lists for the type and whose condition holds. Downloads are plain addresses, while the changes
 * go through `act` with the campaign as their subject. Ending or reopening a campaign also hands
 * over a way to load its current status, and `refresh` brings the list up to date afterwards, but
 * only while the list is still on screen.
 */
import { ask, tell, warning } from '@/core/alert/questions'
import type { ConfirmOptions } from '@/core/alert/records'
import { whileHere } from '@/core/router/currentPage'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { Missions } from '@/components/missions/missions'
import { SingleCampaign } from '@/components/campaigns/singleCampaign/singleCampaign'
import { dropDecided } from '@/presentation/decided'
import { act, withdraw } from '@/services/actions'
import { kindServices } from '@/services/campaignManagement/create/kindServices'
import { Campaigns } from '@/services/campaigns/campaigns'
import { ProductCampaign } from '@/services/campaigns/product/productCampaign'
import { RecruitingCampaign } from '@/services/campaigns/recruiting/recruitingCampaign'
import type { Campaign, CampaignType } from '@/services/campaigns/records'
import { see } from '@/services/decisions'
import { CampaignStatuses, toCampaignState, type CampaignStatus } from '@/services/campaigns/statuses'
import { SurveyCampaign } from '@/services/campaigns/survey/surveyCampaign'
import { refresh } from './refresh'

/**
 * getActions sets either `run` or `href` on an action, not both.
 */
interface CampaignAction {
  /**
   * A translation key, not the text itself: getActions passes it on without translating it.
   */
  label: string
  icon: string
  /** What it does, or the address of a file. */
  run?: () => unknown
  href?: string
  isDanger?: boolean
}

const { draft, running, closed } = CampaignStatuses
const create = 'auth.dashboard.campaigns.create'

/** The campaign as it stands on the card. A colleague may launch a draft that somebody is about to delete. */
const seeCampaign = (campaign: Campaign, wanted?: CampaignStatus) =>
  see<Pick<Campaign, 'status'>>(campaign, toCampaignState, {
    load: () => kindServices[campaign.type].load(campaign.id),
    // Holds when the loaded campaign already has the status that is asked for, such as a close of
    // one that is closed by now. finish gives no `wanted`, so there a status that is set never
    // matches.
    isDone: ({ status }) => status === wanted,
  })

/**
 * Only draft and closed can be set from here, not running. Closing passes a question; moving back
 * to draft passes none and so goes ahead without one.
 */
const setStatus = (campaign: Campaign, status: typeof draft | typeof closed, question?: ConfirmOptions) =>
  act(campaign, 'status', {
    question,
    seen: seeCampaign(campaign, status),
    send: (state) => Campaigns.putCampaignStatus({ id: campaign.id, status }, state),
    // `void` makes settle return nothing, so the result of dropDecided isn't handed to `act`.
    settle: () => void dropDecided(campaign, refresh),
    refused: refresh,
  })

/**
 * One key stands for three translations: QV_CAMPAIGN_CLOSE_CONFIRM needs a _TITLE, a _TEXT and a
 * _BUTTON. The button gets its key, the other two their translated text.
 */
const toQuestion = ({ title }: Campaign, key: string) => ({
  title: t(`${key}_TITLE`),
  subject: title,
  text: t(`${key}_TEXT`),
  button: warning(`${key}_BUTTON`),
})

const closeCampaign = (campaign: Campaign) =>
  setStatus(campaign, closed, toQuestion(campaign, 'QV_CAMPAIGN_CLOSE_CONFIRM'))

function cloneCampaign(campaign: Campaign) {
  // Wrapped at the click, before the request is sent. The id and type come from the answer, so it
  // is the copy that opens in the form, not the original.
  const open = whileHere(({ id, type }: Pick<Campaign, 'id' | 'type'>) => go(create, { id, type }))
  return act(campaign, 'copy', {
    send: () => Campaigns.postCloneCampaign(campaign),
    settle: open,
    refused: refresh,
  })
}

/** Ends something for good, after a question, and says how it went. */
async function finish(
  campaign: Campaign,
  question: string,
  send: (seen?: string) => Promise<unknown>,
  words: [string, string],
) {
  const isDone = await act(campaign, 'status', {
    question: toQuestion(campaign, question),
    seen: seeCampaign(campaign),
    send,
    failed: words[1],
    refused: refresh,
  })
  // The words for a failure went to `act` as `failed`, so nothing is left to say here, and the
  // card stays.
  if (!isDone) return
  tell(words[0])
  dropDecided(campaign, refresh)
}
/**
 * The two messages go by position: finish reads the first as success and the second as failure.
 */
const deleteCampaign = (campaign: Campaign) =>
  finish(campaign, 'QV_CAMPAIGN_DELETE_CONFIRM', (seen) => withdraw(Campaigns.deleteCampaign(campaign, seen)), [
    'UI_CAMPAIGN_DELETED',
    'UI_CAMPAIGN_COULD_NOT_DELETED',
  ])
const expireMission = (campaign: Campaign) =>
  finish(campaign, 'QV_MISSION_DELETE_CONFIRM', (seen) => Missions.expireMission(campaign, seen), [
    'UI_MISSION_EXPIRED',
    'UI_MISSION_COULD_NOT_ENDED',
  ])

/** The stamp of a card makes each opening of the list bring fresh files. */
const exports: Partial<Record<CampaignType, (campaign: Campaign, stamp: number) => string | false>> = {
  // A missing list and an empty one both give false, and getActions then leaves the button out.
  product: ({ id, submits }, stamp) => Boolean(submits?.length) && ProductCampaign.forgeDownloadCSVUrl(id, stamp),
  recruiting: ({ id, applications }, stamp) =>
    Boolean(applications?.length) && RecruitingCampaign.forgeDownloadCSVUrl(id, stamp),
  // Surveys go by a count instead of a list. A missing count becomes NaN, which isn't above 0, so
  // there is no button then either.
  survey: ({ id, submits_count }, stamp) => Number(submits_count) > 0 && SurveyCampaign.forgeDownloadCSVUrl(id, stamp),
}

type Name = 'export' | 'respondents' | 'close' | 'edit' | 'copy' | 'preview' | 'draft' | 'delete' | 'expire' | 'results'
/**
 * Position is the order on the card. This table is also what limits some actions to a kind:
 * `respondents`, `expire` and `results` don't check the type themselves, so listing one under
 * another kind would offer it there.
 */
const orders: Record<CampaignType, Name[]> = {
  product: ['export', 'respondents', 'close', 'edit', 'copy', 'preview', 'draft', 'delete'],
  social: ['close', 'edit', 'copy', 'preview', 'delete'],
  recruiting: ['export', 'close', 'edit', 'copy', 'preview', 'draft', 'delete'],
  survey: ['export', 'close', 'edit', 'copy', 'draft', 'preview', 'delete'],
  mission: ['close', 'edit', 'copy', 'draft', 'delete', 'expire', 'results'],
}

/** What a manager can do with a campaign, in the order of its buttons. */
export function getActions(campaign: Campaign, stamp: number): CampaignAction[] {
  const { id, type, status } = campaign
  const isMission = type === 'mission'
  const isOpen = status === draft || status === running
  // Social campaigns and missions have no entry in `exports`, which leaves `file` undefined.
  const file = exports[type]?.(campaign, stamp)
  const action = (label: string, icon: string, run: () => unknown) => ({ label, icon, run })
  const download = (label: string, href: string) => ({ label, icon: 'download', href })
  const actions: Record<Name, CampaignAction | false | undefined> = {
    export: file ? download('QV_CAMPAIGN_EXPORT', file) : false,
    respondents:
      Number(campaign.total_answers_correct) > 0 &&
      download('QV_CAMPAIGN_EXPORT_PRODUCT_ANSWER', ProductCampaign.forgeDownloadRespondentsCSVUrl(id, stamp)),
    close:
      isOpen && action(isMission ? 'CLOSE_MISSION' : 'QV_CAMPAIGN_CLOSE', 'padlock', () => closeCampaign(campaign)),
    edit:
      (isOpen || (isMission && status === closed)) &&
      action(isMission ? 'EDIT_MISSION' : 'QV_CAMPAIGN_EDIT', 'pencil-1', () => go(create, { type, id })),
    copy: action('QV_CAMPAIGN_DUPLICATE', 'files', () => cloneCampaign(campaign)),
    preview: action('QV_CAMPAIGN_PREVIEW', 'view', () => ask(SingleCampaign.createPanel({ campaign, preview: true }))),
    draft: status === closed && action('QV_CAMPAIGN_MOVE_DRAFT', 'rotate-left', () => setStatus(campaign, draft)),
    delete: status !== running && {
      ...action(isMission ? 'QV_MISSION_DELETE' : 'QV_CAMPAIGN_DELETE', 'bin', () => deleteCampaign(campaign)),
      isDanger: true,
    },
    expire: status === closed && {
      ...action('QV_MISSION_EXPIRE', 'hourglass', () => expireMission(campaign)),
      isDanger: true,
    },
    results: action('QV_CAMPAIGN_EXPORT', 'download', () => Missions.exportMissionData(campaign)),
  }
  // False becomes an empty list, which flatMap drops. A closed mission loses `close` and keeps
  // edit, copy, draft, delete, expire and results; a running social campaign loses `delete` and
  // keeps close, edit, copy and preview.
  return (orders[type] ?? []).flatMap((name) => actions[name] || [])
}
