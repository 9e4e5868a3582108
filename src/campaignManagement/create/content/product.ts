/*
 * Describes the fields of a product campaign: a quiz, its points, and an optional part in which
 * people report an opportunity by form or by e-mail. Ticking that part sets flags in the model,
 * and the conditions of the later fields read those flags to decide what is shown. A locked
 * campaign keeps its quiz, opportunity and coupon switches disabled, while texts such as the
 * e-mail subject get no such restriction here.
 */
import { choices, field, group, longText, number, text, tick } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import FileList from '@/campaignManagement/create/media/FileList.vue'
import type { StepFields } from '@/campaignManagement/create/wizard'
import type { CampaignModel } from '@/services/campaignManagement/create/records'
import { isLocked } from '@/services/campaignManagement/create/rewards'
import EmailMessage from './EmailMessage.vue'
import LeadForm from './LeadForm.vue'
import QuizQuestions from './QuizQuestions.vue'
import { noPoints, points } from './rewards'

/**
 * Passed as props to the switches, so the lock is worked out from the model at hand.
 */
const locked = (model: CampaignModel) => ({ disabled: isLocked(model) })
/**
 * Asked on use rather than stored at import, so the role is looked up in the user's state at that
 * moment.
 */
const mayWriteEmails = () => User.hasRole('HAS_EMAIL_OPPORTUNITY')
const isByEmail = ({ email_opportunity }: CampaignModel) => Boolean(email_opportunity)
/**
 * Needs the e-mail way, the ticked box and the role together. A campaign whose box is ticked still
 * shows no coupon fields to a user without the role.
 */
const hasCoupon = (model: CampaignModel) =>
  isByEmail(model) && Boolean(model.has_coupon) && User.hasRole('HAS_EMAIL_COUPON')

/** People fill in a form or write e-mails, never both. */
function onChangeOpportunityType(type: unknown, model: CampaignModel) {
  // Both flags are written at once, so one always excludes the other: 'email' gives false and
  // true, and null gives false for both.
  Object.assign(model, { opportunity: type === 'product', email_opportunity: type === 'email' })
}
function onChangeOpportunity(isOn: unknown, model: CampaignModel) {
  // Unticking clears both flags, which hides the form and the e-mail fields.
  onChangeOpportunityType(isOn ? 'product' : null, model)
  // Ticking starts with the form, and the type has to agree with the flags just set. Without this
  // line a type of 'email' left from before would stand selected beside the form.
  if (isOn) model.opportunityType = 'product'
}

/**
 * Built once when the module loads and reused for each campaign, so whatever depends on the model
 * or the user's roles has to be a function.
 */
const email = [
  text<CampaignModel>('email_subject', 'QV_CREATE_CAMPAIGN_EMAIL_SUBJECT', { isShown: isByEmail }),
  tick<CampaignModel>('has_coupon', 'QV_CREATE_CAMPAIGN_OPPORTUNITY_FORM_COUPON_LABEL', {
    // Uses only the first and last conditions of hasCoupon; asking for the tick itself would hide
    // the box that sets it.
    isShown: (model) => isByEmail(model) && User.hasRole('HAS_EMAIL_COUPON'),
    props: locked,
  }),
  text<CampaignModel>('coupon_id', 'UI_ID_COUPON', { isShown: hasCoupon, isHalf: true, required: true }),
  number<CampaignModel>('max_coupons', 'UI_MOST_COUPONS_GIVEN', {
    isShown: hasCoupon,
    isHalf: true,
    props: { min: 0 },
    // Servers keep it as a text.
    onChange: (most, model) => (model.max_coupons = most == null ? null : String(most)),
  }),
  field<CampaignModel>('email_message', 'QV_CREATE_CAMPAIGN_EMAIL_BODY', EmailMessage, {
    isShown: isByEmail,
    // Tells the editor whether a coupon is in use, by the same rule that shows the coupon's own
    // fields.
    props: (model) => ({ hasCoupon: hasCoupon(model) }),
  }),
  text<CampaignModel>('emails_cc', 'QV_CREATE_CAMPAIGN_EMAIL_CC', { isShown: isByEmail }),
  text<CampaignModel>('emails_bcc', 'QV_CREATE_CAMPAIGN_EMAIL_BCC', { isShown: isByEmail }),
  field<CampaignModel>('email_attachments', 'FOLDERS_DOCUMENT_TYPE_ATTACHMENTS', FileList, {
    isShown: isByEmail,
    // The list gets the whole model and the name of the member, not just the files.
    props: (model) => ({
      holder: model,
      member: 'email_attachments',
      addLabel: 'QV_CREATE_CAMPAIGN_DOWNLOAD_EMAIL_ATTACHMENTS',
    }),
  }),
]

/** A quiz about a product, and people who may like it. */
export const getProductFields: StepFields = () => [
  group<CampaignModel>('QV_CREATE_CAMPAIGN_PRODUCTS_CREATE_QUIZZ', [
    field<CampaignModel>('questions', 'QV_CREATE_CAMPAIGN_PRODUCTS_CREATE_QUIZZ', QuizQuestions, {
      // Ticking the box below hides the questions, but nothing here empties them.
      isShown: ({ noQuizz }) => !noQuizz,
      props: (model) => ({ isFixed: isLocked(model) }),
    }),
    tick<CampaignModel>('noQuizz', 'QV_CREATE_CAMPAIGN_NO_QUIZZ', { props: locked }),
  ]),
  group('QV_CREATE_CAMPAIGN_REWARD_TITLE', [
    points('reward', 'QV_CREATE_CAMPAIGN_REWARD_UNIQUE_PLACEHOLDER'),
    noPoints,
  ]),
  group<CampaignModel>('QV_CREATE_CAMPAIGN_PRODUCTS_OPPORTUNITY_TITLE', [
    tick<CampaignModel>('hasOpportunity', 'QV_CREATE_CAMPAIGN_PRODUCTS_OPPORTUNITY_LABEL', {
      props: locked,
      onChange: onChangeOpportunity,
    }),
    choices<CampaignModel>(
      'opportunityType',
      'QV_CREATE_CAMPAIGN_OPPORTUNITY_TYPE_LABEL',
      [
        { name: t('QV_CREATE_CAMPAIGN_OPPORTUNITY_TYPE_PRODUCT_LABEL'), value: 'product' },
        { name: t('QV_CREATE_CAMPAIGN_OPPORTUNITY_TYPE_EMAIL_LABEL'), value: 'email' },
      ],
      {
        // Without the role there is no choice to make, and the form set by onChangeOpportunity
        // stays.
        isShown: ({ hasOpportunity }) => Boolean(hasOpportunity) && mayWriteEmails(),
        props: locked,
        onChange: onChangeOpportunityType,
      },
    ),
    text('opportunity_button_label', 'QV_CREATE_CAMPAIGN_OPPORTUNITY_FORM_OPPORTUNITY_BUTTON_LABEL'),
    field<CampaignModel>('form', 'QV_CREATE_CAMPAIGN_OPPORTUNITY_FORM_CUSTOMIZATION_LABEL', LeadForm, {
      // Follows the flag rather than the chosen type, so it disappears as soon as the e-mail way
      // is taken.
      isShown: ({ opportunity }) => Boolean(opportunity),
    }),
    group<CampaignModel>('QV_CREATE_CAMPAIGN_OPPORTUNITY_FORM_EMAIL_LABEL', email, { isShown: isByEmail }),
    {
      ...points('reward_by_opportunity', 'QV_CREATE_CAMPAIGN_REWARD_OPPORTUNITY_TITLE'),
      // Has to come after the spread, since it replaces the condition of points, which looks at
      // noPoints alone. That check is repeated here for the same reason.
      isShown: (model: CampaignModel) => Boolean(model.hasOpportunity) && !model.noPoints,
    },
    longText<CampaignModel>('reward_message', 'QV_CREATE_CAMPAIGN_REWARD_OPPORTUNITY_REALIZED_TITLE', {
      // Renamed because noPoints is also the imported field.
      isShown: ({ hasOpportunity, noPoints: isWithout }) => Boolean(hasOpportunity) && !isWithout,
      // Closed only when the platform fixes the rewards; a locked campaign can still change its
      // message.
      props: ({ forceDefaultRewardValues }: CampaignModel) => ({
        rows: 2,
        placeholder: t('QV_CREATE_CAMPAIGN_REWARD_OPPORTUNITY_PLACEHOLDER_MESSAGE'),
        disabled: Boolean(forceDefaultRewardValues),
      }),
    }),
  ]),
]
