/*
 * Lets somebody recommend a person in a dialog: a blank form, a panel that confirms and sends it,
 * and the fields to fill it in. The names of the fields are keys of the blank form, so a key that
 * is renamed in one place has to be renamed in the other. Saving runs from the confirmation
 * through the inherited save to `send`, which posts the form, tells the refusals it knows and
 * throws each failure on.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { choices, group, select, text, type FormField } from '@/components/ui/form/fields'
import { isEmail } from '@/core/addresses'
import { isConfirmed, tell } from '@/core/alert/questions'
import { quietly, type ErrorBody } from '@/core/http'
import { getSentWords } from '@/core/refusals'
import { isWholeNumber } from '@/core/telephone'
import { t } from '@/core/translations/translate'
import { SponsorshipClient } from '@/services/sponsorship/clients'
import type { Recommendation, SponsorshipProgram } from '@/services/sponsorship/records'

type Form = Recommendation & { id?: number }

/**
 * A function rather than a constant, so that each call gives an object of its own and nothing
 * typed for one recommendation turns up in the next.
 */
export const createRecommendation = (): Form => ({
  sponsor_gender: null,
  sponsor_lastname: null,
  sponsor_firstname: null,
  sponsor_email: null,
  sponsor_identifier: null,
  sponsored_gender: null,
  sponsored_lastname: null,
  sponsored_firstname: null,
  sponsored_contact: null,
  program: null,
})

/**
 * The keys also decide which failures `send` tells itself: a status that isn't listed here is only
 * thrown on.
 */
const refusals: Record<number, string> = {
  400: 'UI_FORM_NOT_VALID',
  403: 'UI_PERSON_ALREADY_DECLINED',
  409: 'UI_REQUEST_ALREADY_SENT',
}

async function send(form: Form) {
  const isExpected = ({ status }: ErrorBody) => status in refusals
  try {
    // The same test goes along with the request and decides below what is told, so both agree on
    // which statuses are dealt with here.
    await quietly(SponsorshipClient.post(form), isExpected)
  } catch (failure) {
    const body = failure as ErrorBody
    // Words that came with the refusal win over the table: a 409 without any gives
    // 'UI_REQUEST_ALREADY_SENT'.
    if (isExpected(body)) tell(getSentWords(body) ?? refusals[body.status], 3000)
    // Also after a refusal that has been told: otherwise the function would go on to return true,
    // and the form would count as sent.
    throw failure
  }
  return true as const
}

class RecommendPanel extends EditPanel<Form, true> {
  /** Asks before the form is sent: without a line, that waits, and nobody may be there any more to answer. */
  override async save() {
    const isSure = await isConfirmed({
      title: t('PALVOREN_LEAD_CREATE_TITLE'),
      text: t('PALVOREN_LEAD_CREATE_LABEL'),
      button: { label: t('DIALOG_YES') },
      cancelButtonLabel: t('DIALOG_NO'),
    })
    if (isSure) await super.save()
  }
}

/** Resolves with true once the recommendation is noted. What was filled in stays until then. */
export const recommendPanel = new RecommendPanel({
  name: 'add_sponsorship',
  load: async (form) => form, // each is a new one
  save: send,
})

/**
 * The prefix makes the keys of the form: 'sponsored' gives `sponsored_gender`,
 * `sponsored_lastname` and `sponsored_firstname`. Both names are required, the form of address
 * isn't marked so.
 */
const getPerson = (person: 'sponsor' | 'sponsored') => [
  choices(
    `${person}_gender`,
    'UI_FORM_OF_ADDRESS',
    [
      { name: t('ADMIN_USERS_DIALOG_MALE_LABEL'), value: '1' },
      { name: t('ADMIN_USERS_DIALOG_FEMALE_LABEL'), value: '2' },
    ],
    { props: { isInline: true } },
  ),
  ...(
    [
      ['lastname', 'ADMIN_USERS_DIALOG_NAME_LABEL'],
      ['firstname', 'ADMIN_USERS_DIALOG_FIRSTNAME_LABEL'],
    ] as const
  ).map(([name, label]) =>
    text(`${person}_${name}`, label, { required: true, isHalf: true, props: { placeholder: t(label) } }),
  ),
]

export const getRecommendationFields = (programs: SponsorshipProgram[] | null): FormField[] => [
  group('PALVOREN_CLIENT_PROFILE_LABEL', getPerson('sponsor')),
  group('PALVOREN_LEAD_PROFILE_LABEL', [
    ...getPerson('sponsored'),
    text('sponsored_contact', 'ADMIN_USERS_DIALOG_MOBILE_OR_EMAIL_LABEL', {
      required: true,
      // Gives false when the value is an email address or a whole number, and otherwise the key of
      // the message to show.
      check: (value) => !isEmail(String(value)) && !isWholeNumber(String(value)) && 'UI_NO_PHONE_OR_EMAIL',
      isHalf: true,
      props: { placeholder: t('ADMIN_USERS_DIALOG_MOBILE_OR_EMAIL_LABEL') },
    }),
    select(
      'program',
      'PALVOREN_LEAD_SITUATION_LABEL',
      (programs ?? []).map(({ id, label_public }) => ({ name: label_public ?? '', value: String(id) })),
      // Without any to choose from, the server decides whether it does without.
      { required: Boolean(programs?.length), isHalf: true, props: { placeholder: t('PALVOREN_LEAD_SITUATION') } },
    ),
  ]),
]
