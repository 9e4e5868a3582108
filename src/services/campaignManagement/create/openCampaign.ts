/*
 * Turns a campaign as the server stores it into the model that its form edits. openCampaign copies
 * the common fields, derives switches from what is filled in, and then adds what readKind and
 * readAudience make of the campaign. Later members replace earlier ones, so the order of these
 * spreads matters.
 */
import { toMoment, type DateInput } from '@/core/moments'
import type { Campaign, CampaignType } from '@/services/campaigns/records'
import { readAudience, type Offered } from './audience'
import { drawParticipationCode, getNetworkChoices } from './options'
import type { CampaignModel, TargetCode } from './records'
import { onChangeNoPoints } from './rewards'

/** The server's format for dates, which the form uses too. */
export const dateFormat = 'YYYY-MM-DD HH:mm:ss'
/**
 * A missing date becomes null, not today.
 */
const toStoredDate = (date: DateInput) => (date ? toMoment(date).format(dateFormat) : null)

/** Without dates nothing expires. Drafts lose theirs, and are asked for new ones. */
function readExpiry({ status, startDate, endDate, autoValidationAfterExpiredDate }: Campaign): Partial<CampaignModel> {
  // The result replaces what openCampaign has derived: without dates `hasSchedule` would be false,
  // but a campaign of status 1 gets true here, so that the form has its schedule switched on.
  if (!autoValidationAfterExpiredDate || startDate || endDate) return {}
  return status === 1 ? { hasSchedule: true } : { autoValidationAfterExpiredDate: false }
}

/**
 * The members that only one kind of campaign needs. They are spread after the common ones and may
 * replace them.
 */
const readKind: Record<CampaignType, (campaign: Campaign) => Partial<CampaignModel>> = {
  // If both kinds of opportunity are stored, 'email' wins, as it is spread last.
  product: ({ questions, opportunity, email_opportunity }) => ({
    noQuizz: !questions?.length,
    hasOpportunity: Boolean(opportunity || email_opportunity),
    ...(opportunity && { opportunityType: 'product' }),
    ...(email_opportunity && { opportunityType: 'email' }),
  }),
  // The stored media move to the attachments; openCampaign leaves out their original member.
  social: ({ social_medias = [], networks = [] }) => ({
    social_medias_attachments: social_medias,
    social_medias_removed: [],
    socialNetworks: getNetworkChoices(networks.map(({ name }) => name)),
  }),
  // Each optional question is switched on if something is stored for it.
  recruiting: (campaign) => ({
    hasDistinguishReward: Boolean(campaign.social_network_reward),
    locationQuestionState: Boolean(campaign.location),
    experienceQuestionState: Boolean(campaign.experience),
    salaryQuestionState: Boolean(campaign.salary),
    benefitsQuestionState: Boolean(campaign.jobBenefits),
    issuesQuestionState: Boolean(campaign.jobIssues),
    coworkerQuestionState: Boolean(campaign.coworkerName),
    skillsQuestionState: Boolean(campaign.jobSkills),
  }),
  // A stored false stays false; only a missing value is derived from the file name. An event has a
  // schedule even without dates, and gets a code if it has none.
  survey: ({ is_event, participation_code, allow_export_zip, export_zip_name }) => ({
    allow_export_zip: allow_export_zip ?? Boolean(export_zip_name),
    ...(is_event && { hasSchedule: true, participation_code: participation_code || drawParticipationCode() }),
  }),
  // The expiry comes last, as it may switch the schedule on or the automatic validation off.
  mission: (mission) => ({
    closingDate: toStoredDate(mission.closingDate),
    steps: mission.steps ?? [],
    ...readExpiry(mission),
  }),
}

/** Converts a stored campaign for its form. */
export function openCampaign(campaign: Campaign, offered: Offered): CampaignModel {
  const { startDate, endDate, documents = [], brand, target, reward, notificationText } = campaign
  // Documents and media are taken out, because the form keeps them as attachments under other
  // names.
  const { documents: _documents, social_medias: _medias, ...kept } = campaign
  // A missing target becomes '1'. Only a reward of exactly 0 means no points: a missing one leaves
  // the switch off.
  const model: CampaignModel = {
    ...kept,
    target: String(target ?? '1') as TargetCode,
    brand: { ...brand, id: brand?.id ? String(brand.id) : null },
    attachments: documents,
    documents_removed: [],
    startDate: toStoredDate(startDate),
    endDate: toStoredDate(endDate),
    hasSchedule: Boolean(startDate || endDate),
    noPoints: reward === 0,
    show_customize_notification_text: Boolean(notificationText),
    // What is in force shows, whatever was stored of its switch.
    ...(campaign.assistants?.length && { show_assistants: true }),
    ...(campaign.workspace_for_internal && { useDataFeedForInternal: true }),
    ...readKind[campaign.type](campaign),
    ...readAudience(campaign, offered),
    ...(campaign.levelsWritten?.length && {
      levelsInTextarea: true,
      levelsInTextareaValue: campaign.levelsWritten.join('\n'),
    }),
  }
  // This works on the whole model, so it has to wait until the model is complete.
  if (model.noPoints) onChangeNoPoints(model)
  return model
}
