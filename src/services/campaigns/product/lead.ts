/*
 * Keeps what is typed about a friend apart from the campaign's form and joins the two only to
 * check or send it. startFriend has to run first, and again when the form changes, because
 * fillForm pairs values with fields by index. findMissingOfFriend then tells what is still needed,
 * and toLead, toEmails or toCoupon builds the body to send. These builders don't check anything
 * themselves.
 */
import { t } from '@/core/translations/translate'
import { readInput, validateMail } from '@/services/campaigns/addresses'
import { toBody } from '@/services/campaigns/body'
import type { Campaign, CampaignFormInput, InputKind } from '@/services/campaigns/records'
import { findSame } from '@/services/campaigns/survey/sameQuestions'
import type { ProductCoupon, ProductEmails, ProductLead } from '@/services/campaigns/submits'

/** An acquaintance who may like a product. */
export interface Friend {
  /** The texts typed into the campaign's form, and the fields that they were typed into. */
  values: (string | null)[]
  inputs: Pick<CampaignFormInput, 'id' | 'label' | 'type'>[]
  emails: string[]
  email: string | null
  firstname: string | null
  lastname: string | null
  postalCode: string | null
  city: string | null
  subject: string
  message: string
}

/** What was typed stays with its field, whatever becomes of the form. */
function findTyped({ values = [], inputs }: Partial<Friend>, input: CampaignFormInput, index: number) {
  // Without stored fields, the position is all there is to match by.
  const known = inputs ? findSame(input, index, inputs) : index
  // A text typed into a field of another kind is dropped, even if the label is the same.
  const isOther = inputs?.[known] && inputs[known].type.type !== input.type.type
  const value = isOther ? null : values[known]
  // A choice lasts only while the select still offers it. A field without a match gets null, not
  // undefined.
  return input.type.type === 'select' && !input.options?.includes(value ?? '') ? null : (value ?? null)
}

/**
 * The draft overrides the defaults, even the campaign's subject and message. The values and inputs
 * come after it because both must be rebuilt from the same form: equal indexes have to mean the
 * same field.
 */
export function startFriend(begun: Partial<Friend>, { form = [], email_subject, email_message }: Campaign): Friend {
  return {
    emails: [],
    email: null,
    firstname: null,
    lastname: null,
    postalCode: null,
    city: null,
    subject: email_subject ?? '',
    message: email_message ?? '',
    ...begun,
    values: form.map((input, index) => findTyped(begun, input, index)),
    inputs: form.map(({ id, label, type }) => ({ id, label, type })),
  }
}

/** The campaign's form with the typed values. A text that doesn't fit its field is left out. */
export const fillForm = ({ form = [] }: Campaign, { values }: Friend): CampaignFormInput[] =>
  form.map((input, index) => {
    const kind = input.type.type
    // A hidden field is sent with the value that the campaign gave it, whatever stands at its
    // index in the typed values.
    if (kind === 'hidden') return input
    const value = readInput(kind, values[index])
    return { ...input, value, ...(kind === 'email' && { valid: validateMail(value) }) }
  })

/** If several fields have the same kind, the last one counts. */
export const findValue = (form: CampaignFormInput[], kind: InputKind) =>
  form.findLast(({ type }) => type.type === kind)?.value ?? ''

export const hasEmail = ({ form = [] }: Campaign) => form.some(({ type }) => type.type === 'email')

/**
 * Returns a finished text that names the wrong addresses, a translation key if the list is empty,
 * or false if nothing is wrong.
 */
function findWrongMails({ emails }: Friend) {
  const wrong = emails.filter((email) => !validateMail(email))
  if (wrong.length) return t('UI_NOT_ADDRESS_X', { names: wrong.join(', ') })
  return !emails.length && 'UI_FILL_IN'
}

/** What is missing, by field; those of the campaign's own form by their place in it. */
export function findMissingOfFriend(
  campaign: Campaign,
  friend: Friend,
  isAllowed: boolean,
): Record<string, string | false> {
  // Here the friend is written to, so neither the form's fields nor the consent are checked.
  if (campaign.email_opportunity)
    return campaign.has_coupon
      ? { email: !validateMail(friend.email) && (friend.email?.trim() ? 'LOGIN_NOT_VALID_EMAIL' : 'UI_FILL_IN') }
      : { emails: findWrongMails(friend) }
  // A text that fillForm left out because it doesn't fit counts as missing too.
  const isMissing = ({ type, value }: CampaignFormInput) => !value && type.type !== 'hidden'
  const missing = fillForm(campaign, friend).map((input, index) => [index, isMissing(input) && 'UI_FILL_IN'])
  // Fields in order have false as their value, so callers must look at the values and not at which
  // keys exist. Consent is asked for only if the form has an email field.
  return { ...Object.fromEntries(missing), consent: !isAllowed && hasEmail(campaign) && 'UI_AGREE_FIRST' }
}

/**
 * The filled form comes after the spread, so it wins over a form in the result of toBody.
 */
export const toLead = (campaign: Campaign, friend: Friend): ProductLead => ({
  ...toBody(campaign),
  form: fillForm(campaign, friend),
})

export const toEmails = ({ id }: Campaign, { subject, message, emails }: Friend): ProductEmails => ({
  id,
  message,
  subject: subject.trim(),
  emails,
})

/**
 * The email must not be null here, or trim throws; findMissingOfFriend reports a null or blank one
 * beforehand.
 */
export function toCoupon({ id }: Campaign, friend: Friend): ProductCoupon {
  const { subject, message, email, firstname, lastname, city, postalCode } = friend
  // Blank texts become null: '  ' is sent as null, ' Lyon ' as 'Lyon'.
  const trim = (text: string | null) => text?.trim() || null
  return {
    id,
    message,
    subject: subject.trim(),
    email: email!.trim(),
    firstname: trim(firstname),
    lastname: trim(lastname),
    city: trim(city),
    postalCode: trim(postalCode),
  }
}

/**
 * Empty entries go before the join, so that a campaign with only one of the two gets no stray
 * comma.
 */
export const getEmailsCopy = ({ emails_cc, emails_bcc }: Campaign) => [emails_cc, emails_bcc].filter(Boolean).join(', ')
