/*
 * Describes the fields of a recruiting campaign, from the job text and cover to optional sections,
 * the résumé, the words for sharing and the rewards. Optional parts are wrapped by section, which
 * ties a group of fields to one switch of the model. Points come from the helpers shared with
 * other kinds, and a second set of conditions adds a separate reward for social networks. Labels
 * are mostly built by key, which prefixes a short name.
 */
import {
  field,
  group,
  number,
  richText,
  select,
  text,
  tick,
  longText,
  type FormField,
} from '@/components/ui/form/fields'
import { toOptions } from '@/components/ui/controls/offered'
import { t } from '@/core/translations/translate'
import { richToolbar } from '@/campaignManagement/create/general'
import CoverMedia from '@/campaignManagement/create/media/CoverMedia.vue'
import type { StepFields } from '@/campaignManagement/create/wizard'
import { getContracts, getExperiences } from '@/services/campaignManagement/create/options'
import type { CampaignModel, Switches } from '@/services/campaignManagement/create/records'
import { isLocked } from '@/services/campaignManagement/create/rewards'
import CollapsibleFields from './CollapsibleFields.vue'
import PictureField from './PictureField.vue'
import { noPoints, points } from './rewards'
import { brand, isTooLarge, shareText } from './shared'

/**
 * Used for a hint only: a text over the limit is pointed out, not cut or refused here.
 */
const tooLarge = 'UI_TEXT_VERY_LONG_SOME_SOCIAL'

/**
 * key('LOCATION') gives 'QV_CREATE_CAMPAIGN_RECRUITING_LOCATION'. A search for the full text will
 * therefore not find its use here.
 */
const key = (name: string) => `QV_CREATE_CAMPAIGN_RECRUITING_${name}`
/**
 * The field itself has no name, as its inner fields carry theirs. The flag must be a key of
 * Switches, so a misspelt one fails to compile.
 */
const section = (flag: keyof Switches, label: string, fields: FormField[]) =>
  field<CampaignModel>('', label, CollapsibleFields, { fields, holds: 'one', props: { flag } })
/**
 * Each answer gets the same general label, since the section around it already carries the
 * specific question.
 */
const answer = (name: string) =>
  richText(name, 'QV_CREATE_CAMPAIGN_JOB_DESCRIPTION_PLACEHOLDER', { props: { toolbar: richToolbar } })

/** The offer that people pass on to candidates. */
export const getRecruitingFields: StepFields = ({ brands }) => [
  group<CampaignModel>(key('CUSTOMIZE_JOB_TEXT'), [
    select<CampaignModel>('contract', key('CONTRACT_TYPE'), ({ contract }) => toOptions(getContracts(), contract)),
    richText<CampaignModel>('jobDescription', key('JOB_QUESTION'), {
      required: true,
      // A function, so the hint appears and goes with the length of the current text.
      props: ({ jobDescription }: CampaignModel) => ({
        toolbar: richToolbar,
        placeholder: t('QV_CREATE_CAMPAIGN_JOB_DESCRIPTION_PLACEHOLDER'),
        hint: isTooLarge(jobDescription) ? t(tooLarge) : undefined,
      }),
    }),
    brand(key('BRAND_QUESTION'), brands),
  ]),
  field('', 'QV_CREATE_CAMPAIGN_COVER_MEDIAS_TITLE', CoverMedia, { props: { hasLinks: true } }),
  group(key('OPT_INFORMATIONS'), [
    section('locationQuestionState', key('LOCATION'), [
      text('location', key('LOCATION_PLACEHOLDER')),
      tick('isRemote', key('LOCATION_REMOTE')),
    ]),
    section('experienceQuestionState', key('EXPERIENCE'), [
      select<CampaignModel>(
        'experience',
        key('EXPERIENCE'),
        ({ experience }) => toOptions(getExperiences(), experience),
        {
          props: { emptyText: t(key('NO_EXP')) },
        },
      ),
    ]),
    section('salaryQuestionState', 'QV_CREATE_CAMPAIGN_SALARY_PLACEHOLDER', [
      text('salary', key('SALARY_PLACEHOLDER')),
      tick('isVariable', key('SALARY_VARIABLE')),
    ]),
  ]),
  group(key('OPT_QUESTIONS'), [
    section('benefitsQuestionState', key('BENEFITS_QUESTION'), [answer('jobBenefits')]),
    section('issuesQuestionState', key('ISSUES_QUESTION'), [answer('jobIssues')]),
    section('coworkerQuestionState', key('COWORKER_QUESTION'), [
      text('coworkerName', key('COWORKER_NAME')),
      text('coworkerDescription', key('COWORKER_DESC')),
      text('coworkerValues', key('COWORKER_VALUES')),
      field('coworkerPicture', key('COWORKER_PHOTO'), PictureField, { props: (campaign) => ({ campaign }) }),
    ]),
    section('skillsQuestionState', key('SKILLS_QUESTION'), [answer('jobSkills')]),
  ]),
  group('QV_CREATE_CAMPAIGN_ASK_RESUME', [
    tick('resume_required', 'ENABLED_RESUME_REQUIRED'),
    tick<CampaignModel>('follow_up_candidate_if_no_resume', 'QV_CREATE_FOLLOW_UP_WITH_THE_CANDIDATE', {
      // Offered only while a résumé is optional; a campaign that requires one has no candidates
      // without it to follow up.
      isShown: ({ resume_required }) => !resume_required,
    }),
  ]),
  shareText,
  group('ADMIN_MENU_REWARDS_LABEL', [
    noPoints,
    points('reward', 'QV_CREATE_CAMPAIGN_REWARD_TITLE'),
    points('reward_share', 'QV_CREATE_CAMPAIGN_REWARD_SHARE_TITLE'),
    tick<CampaignModel>('hasDistinguishReward', 'QV_CREATE_CAMPAIGN_DISTINGUISH_REWARD_FROM_RS', {
      // A separate network reward makes no sense without points, so the box goes when noPoints is
      // ticked.
      isShown: (model) => !model.noPoints,
      // The lock alone counts here. Unlike the points above, this box does not look at whether the
      // platform fixes the rewards.
      props: (model: CampaignModel) => ({ disabled: isLocked(model) }),
    }),
    number<CampaignModel>('social_network_reward', 'QV_CREATE_CAMPAIGN_REWARD_OPPORTUNITY_VIA_RS_PLACEHOLDER', {
      required: true,
      // Both conditions are needed: ticking noPoints hides the box above, yet nothing here resets
      // hasDistinguishReward, which could otherwise keep this number on show.
      isShown: (model) => !model.noPoints && Boolean(model.hasDistinguishReward),
      // Follows the same lock as the box that reveals it, so the two become unchangeable together.
      props: (model: CampaignModel) => ({ disabled: isLocked(model) }),
    }),
    longText<CampaignModel>('reward_message', key('REWARD_TITLE'), {
      // The message goes with the reward, so it is hidden along with the numbers.
      isShown: (model) => !model.noPoints,
      // Disabled by fixed rewards and not by the lock, so the wording can still change after the
      // numbers no longer can.
      props: ({ forceDefaultRewardValues }: CampaignModel) => ({
        rows: 2,
        placeholder: t('QV_CREATE_CAMPAIGN_REWARD_OPPORTUNITY_PLACEHOLDER_MESSAGE'),
        disabled: Boolean(forceDefaultRewardValues),
      }),
    }),
  ]),
]
