/*
 * Turns a draft about a candidate into an application for one campaign. startCandidate fits the
 * draft to the campaign's current zones and questions, findMissingOfIdentity checks the personal
 * fields, and toApplication trims and sends along the campaign's id. Custom answers are held in an
 * object keyed by position, so their order must match the campaign's questions.
 */
import { readInput } from '@/services/campaigns/addresses'
import type { Campaign } from '@/services/campaigns/records'
import type { Application, Candidate, Relation } from '@/services/campaigns/submits'
import { findSame } from '@/services/campaigns/survey/sameQuestions'

export const relations: Relation[] = ['family', 'friend', 'work', 'other']

/** A new candidate, or the one from the draft, with the questions that this campaign asks by now. */
export function startCandidate(begun: Partial<Candidate>, campaign: Campaign): Candidate {
  const { custom_inputs: inputs = [], zones_list: zones = [] } = campaign
  // A draft may come from another campaign, with other zones.
  const isZoneOffered = zones.length > 1 && zones.includes(begun.zone!)
  // Integer keys are listed in ascending order, so an index in this array is the position of the
  // question.
  const given = Object.values(begun.custom_inputs ?? {})
  const answers = inputs.map(({ label, type, options = [] }, index) => {
    // A new question has no earlier answer, hence the optional access.
    const value = given[findSame({ label }, index, given)]?.value
    if (type !== 'select') return [index, { label, value: value ?? '' }]
    // An option that was withdrawn leaves undefined, where a text field would start with ''.
    return [index, { label, options, value: options.includes(value!) ? value : undefined }]
  })
  return {
    first_name: null,
    last_name: null,
    email: null,
    phone: null,
    image: null,
    relation: null,
    informations: null,
    linkedin: null,
    files: [],
    ...begun,
    zone: isZoneOffered ? begun.zone! : '-1',
    ...(inputs.length > 0 && { custom_inputs: Object.fromEntries(answers) }),
  }
}

/**
 * Gives false for a filled text; null, undefined and blanks count as missing.
 */
const findMissing = (text?: string | null) => !text?.trim() && 'UI_FILL_IN'

/** What is missing of who the candidate is, by field. */
export const findMissingOfIdentity = (candidate: Candidate, { resume_required }: Campaign) => ({
  first_name: findMissing(candidate.first_name),
  last_name: findMissing(candidate.last_name),
  email: findMissing(candidate.email) || (readInput('email', candidate.email) === null && 'LOGIN_NOT_VALID_EMAIL'),
  phone: findMissing(candidate.phone),
  files: Boolean(resume_required) && !candidate.files.length && 'UI_ADD_FILE_FIRST',
})

/**
 * Trims only strings directly in the object; nested objects and arrays pass through unchanged.
 */
const trimAll = <Texts extends object>(texts: Texts) =>
  Object.fromEntries(
    Object.entries(texts).map(([name, value]) => [name, typeof value === 'string' ? value.trim() : value]),
  ) as Texts

/** The candidate as it is sent, with texts trimmed. */
export function toApplication(candidate: Candidate, { id, custom_inputs = [] }: Campaign): Application {
  // The answers are taken out of the rest, so that those left from another campaign aren't sent
  // when this one asks nothing.
  const { custom_inputs: given = {}, ...sent } = trimAll(candidate)
  // Each answer needs its own pass, since trimAll doesn't go into nested objects.
  const answers = Object.entries(given).map(([position, answer]) => [position, trimAll(answer)])
  return {
    ...sent,
    ...(custom_inputs.length > 0 && { custom_inputs: Object.fromEntries(answers) }),
    recruitmentCampaignId: id,
  }
}
