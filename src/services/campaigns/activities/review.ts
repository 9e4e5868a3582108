/*
 * Turns a campaign activity into what a screen shows of it: an id, a heading, a date, a summary
 * sentence and the labelled lines about a candidate. A survey activity stands for all its answers,
 * so its title, count and last date come from the activity itself, while other types read their
 * campaign or their submission. A submission may be absent, and each function then falls back to
 * another field, an empty object or a text for the unknown.
 */
import { completeAddress } from '@/core/addresses'
import { forOneOrMore } from '@/core/translations/punctuation'
import { t, tIfKnown } from '@/core/translations/translate'
import { asTyped, asTypedNames, getTypedName } from '@/services/campaigns/typed'
import { getNames } from '@/services/people/names'
import type { CampaignActivity, CampaignSubmit } from './records'

/** The answers, line by line, without coupon numbers. */
export const keysValues = (answers: CampaignSubmit['answers'] = []): { label?: string; value: string }[] =>
  Array.isArray(answers)
    ? answers
    : Object.entries(answers ?? {}).flatMap(([label, value]) => (label === 'coupon' ? [] : { label, value }))

/** The id in an activity's address. A survey uses that of its first answers. */
export const getActivityId = ({ type, id, first_submit_id }: CampaignActivity) =>
  type === 'survey' ? (first_submit_id ?? id) : id

/** Whether the candidate has been hired or refused. */
export const isDecided = ({ submit }: CampaignActivity) => Number(submit?.row?.status) > 1

export const getHeading = ({ type, title, campaign }: CampaignActivity) => (type === 'survey' ? title : campaign?.title)
/**
 * A survey without a last date, or a submission without a stored row, falls back to the date of
 * the activity.
 */
export const getDate = ({ type, last_submit_date, created_at, submit }: CampaignActivity) =>
  (type === 'survey' ? last_submit_date : submit?.row?.created_at) ?? created_at

/**
 * The order of the checks matters: surveys leave before the submission is read, and types that are
 * neither product nor recruiting get only the person's name.
 */
export function getSummary({ type, submit, submits_count: number }: CampaignActivity) {
  if (type === 'survey') return t('QV_ACTIVITIES_SURVEY_TITLE', { number })
  const { user } = submit ?? {}
  const referrer = getNames(asTypedNames(user))
  if (type === 'product') return t('QV_ACTIVITIES_PRODUCT_TITLE', referrer)
  if (type !== 'recruiting') return getTypedName(user)
  const names = { referer_firstname: referrer.firstname, referer_name: referrer.name }
  const { first_name: firstname, last_name: name } = asTypedNames(submit ?? {})
  // The candidate is named only if the reader is authorised and at least one name is filled in;
  // otherwise the sentence names just the referrer.
  const isKnown = submit?.hasAuthorization && (firstname || name)
  const text = isKnown
    ? t('QV_ACTIVITIES_RECRUITING_TITLE', { firstname, name, ...names })
    : t('QV_ACTIVITIES_RECRUITING_TITLE_ANO', names)
  return submit?.from_social ? `${text} · ${t('QV_ACTIVITIES_RECRUITING_TITLE_VIA_RS')}` : text
}

/** Older ones were stored without their "https://". */
const toPageAddress = (text?: string | null) =>
  /^[^\s.]+\.\S+$/.test(text?.trim() ?? '') ? completeAddress(text!) : null

interface Line {
  label: string
  value: string
  /** The address that the value links to. */
  address?: string | null
}

/** What is known of a candidate. */
export function getCandidate({ submit }: Pick<CampaignActivity, 'submit'>): Line[] {
  const { row = {} } = submit ?? {}
  // The stored word in capitals ends the key, so "friend" looks up a key ending in "_FRIEND". If
  // that gives no text, the line shows the stored word itself.
  const relation = tIfKnown(`QV_POST_RECRUITING_HOW_DO_YOU_KNOW_CANDIDATE_${row.relationship?.toUpperCase()}`)
  const lines: [string, string | null | undefined][] = [
    [t('QV_ACTIVITY_RECRUITING_FORM_FIRSTNAME'), row.first_name],
    [t('QV_ACTIVITY_RECRUITING_FORM_NAME'), row.last_name],
    [t('QV_ACTIVITY_RECRUITING_FORM_RELATION'), relation || row.relationship],
    [t('QV_ACTIVITY_RECRUITING_FORM_EMAIL'), row.email],
    [t('QV_ACTIVITY_RECRUITING_FORM_LINKEDIN'), row.linked_in],
    [t('QV_ACTIVITY_RECRUITING_FORM_PHONE'), row.phone],
    [t('REGION'), row.region],
    [t('CITY'), row.city],
    [forOneOrMore(t('JOB')), row.jobs],
  ]
  // Left out when empty, unlike the lines above, which then say that the value is unknown.
  if (row.zone) lines.push([t('QV_POST_RECRUITING_MOBILITY'), row.zone])
  // The profile line is recognised by its value and links only if that looks like an address:
  // "example.com/in/lise" does, "Lise Roy" stays plain text. Custom inputs come last, without
  // links.
  return [
    ...lines.map(([label, value]) => ({
      label,
      value: asTyped(value) || t('UNKNOWN'),
      address: value && value === row.linked_in ? toPageAddress(value) : null,
    })),
    ...(row.custom_inputs ?? []).map(({ label, value }) => ({ label, value: asTyped(value) || t('UNKNOWN') })),
  ]
}
