/*
 * Decides what keeps a campaign from being saved or started, and says where in the form each
 * problem can be corrected. Each rule joins a text, a step and a field with a test of the model.
 * findProblems runs the rules in order, skips those for the launch if it is a draft, and lets
 * findField choose the field that is on display. Conditions on the kind of campaign are part of
 * each test, so all rules can run on any model.
 */
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import type { Level } from '@/services/people/organisation/records'
import { findWrongAddresses } from '@/services/campaigns/addresses'
import { findWrongEnd } from '@/services/period'
import { findUnknownStores } from './audience'
import type { CampaignModel } from './records'
import type { CampaignQuestion } from '@/services/campaigns/records'
import { findRangeFaults, hasChoices, isWordless, lacksCondition, lacksPoints, lacksWords } from './questions'
import { isLocked } from './rewards'

/** A reason why a campaign can't be saved. */
export interface Problem {
  /** Key of its text, or the text itself. */
  text: string
  /** Where it can be corrected: the step of the form, and the field. */
  step: number
  /**
   * Usually a member of the model, but one rule uses a text key instead.
   */
  field: string
}

/**
 * A problem together with its test. The result of a test counts by being truthy, except that an
 * empty list means that nothing is wrong.
 */
interface Rule extends Problem {
  /** Whether it is; a list holds what is at fault, for a text that names it. */
  isBroken: (model: CampaignModel, stores: Level[]) => unknown
  /** Checked only when the campaign starts, not for a draft. */
  isForLaunch?: boolean
}

/**
 * Spaces alone count as blank, like null and undefined.
 */
const isBlank = (text?: string | null) => !text?.trim()
/**
 * An empty or missing list is at fault too, so this also demands at least one entry.
 */
const lacksTitle = (entries?: { title?: string | null }[] | null) =>
  !entries?.length || entries.some(({ title }) => isBlank(title))
/**
 * A survey consists of questions; in a product campaign they can be switched off.
 */
const hasQuiz = ({ type, noQuizz }: CampaignModel) => type === 'survey' || (type === 'product' && !noQuizz)
const hasMail = ({ type, email_opportunity }: CampaignModel) => type === 'product' && email_opportunity
const hasOpportunity = ({ type, opportunity, email_opportunity }: CampaignModel) =>
  type === 'product' && (opportunity || email_opportunity)
/** A question without a title is a fault of its own. */
const getTitled = ({ questions }: CampaignModel) => (questions ?? []).filter(({ title }) => !isBlank(title))
/**
 * Questions in which people only write have no answers to check. A 'division' is checked in any
 * case, but with other demands on its answers than a choice.
 */
const lacksSurveyAnswers = (question: CampaignQuestion) => {
  const isShared = question.type?.type === 'division'
  return (isShared || hasChoices(question)) && lacksWords(question.answers, !isShared)
}
/** When the points can't be changed any more, they aren't checked. */
const givesPoints = (model: CampaignModel) => !model.noPoints && !isLocked(model)
/** Nobody loses points by taking part. */
const isReward = (points: unknown) => Number(points) > 0
/** Once it has begun, its start can't be chosen any more. */
const lacksDates = ({ status, startDate, endDate }: CampaignModel) => !endDate || ((status ?? 1) === 1 && !startDate)
/**
 * The places of the form's steps, counted from 0.
 */
const [general, content, settings] = [0, 1, 2]

/** What keeps people from answering the questions of a survey, while these can still change. */
const ofSurvey = (text: string, isFaulty: (titled: CampaignQuestion[], all: CampaignQuestion[]) => unknown): Rule => ({
  text,
  step: content,
  field: 'questions',
  isForLaunch: true,
  // Tests get the titled questions, so that an untitled one isn't reported twice, and the whole
  // list as well, for what depends on the other questions.
  isBroken: (model) => model.type === 'survey' && !isLocked(model) && isFaulty(getTitled(model), model.questions ?? []),
})

/** Problems are shown in this order. */
const rules: Rule[] = [
  { text: 'CAMPAIGN_NO_TITLE', step: general, field: 'title', isBroken: ({ title }) => isBlank(title) },
  { text: 'CAMPAIGN_NO_TEXT', step: general, field: 'text', isBroken: ({ text }) => isBlank(text) },
  {
    text: 'CAMPAIGN_NO_NETWORKS',
    step: content,
    field: 'socialNetworks',
    // A missing list counts as nothing checked.
    isBroken: ({ type, socialNetworks }) => type === 'social' && !socialNetworks?.some(({ checked }) => checked),
  },
  {
    text: 'UI_NOTHING_TO_SHARE',
    step: content,
    field: 'QV_CREATE_CAMPAIGN_CHOOSE_CONTENT_TO_SHARE',
    isForLaunch: true,
    // Either a link or an attachment is enough.
    isBroken: (model) =>
      model.type === 'social' && !isLocked(model) && !model.link && !model.social_medias_attachments?.length,
  },
  {
    text: 'UI_QUIZ_WITHOUT_ANSWER',
    step: content,
    field: 'questions',
    isForLaunch: true,
    // Compared with null, because 0 is a valid value: the first answer is the right one.
    isBroken: ({ type, noQuizz, questions }) =>
      type === 'product' && !noQuizz && questions?.some(({ correct }) => correct == null),
  },
  {
    text: 'UI_ANSWERS_NEED_TEXT',
    step: content,
    field: 'questions',
    isForLaunch: true,
    // Only the answers of titled questions count here; a missing title is reported by the rule for
    // questions below.
    isBroken: (model) =>
      model.type === 'product' &&
      !model.noQuizz &&
      !isLocked(model) &&
      getTitled(model).some(({ answers }) => lacksWords(answers)),
  },
  ofSurvey('UI_ANSWERS_NEED_WORDS', (titled) => titled.some(lacksSurveyAnswers)),
  ofSurvey('UI_RANGE_NEEDS_ROOM', (titled) =>
    titled.some(
      (question) => question.type?.type === 'range' && Object.values(findRangeFaults(question)).some(Boolean),
    ),
  ),
  ofSurvey('UI_SHARING_NEEDS_POINTS', (titled) => titled.some(lacksPoints)),
  ofSurvey('UI_CONDITION_NEEDS_ANSWER', (titled, all) => titled.some((question) => lacksCondition(question, all))),
  {
    text: 'CAMPAIGN_NO_QUESTIONS',
    step: content,
    field: 'questions',
    // This holds for drafts too: one untitled question is enough to break it, and so is an empty
    // list.
    isBroken: (model) => hasQuiz(model) && lacksTitle(model.questions),
  },
  ofSurvey('UI_ONLY_EXPLANATIONS', (_, all) => all.length && all.every(({ type }) => type?.type === 'free_text')),
  {
    text: 'UI_ANSWERS_NEED_TEXT',
    step: content,
    field: 'steps',
    isForLaunch: true,
    // A step without answers passes; only an answer that is there but has no words is at fault.
    isBroken: (model) =>
      model.type === 'mission' &&
      !isLocked(model) &&
      model.steps?.some(({ answers }) => answers?.some((answer) => isWordless(answer))),
  },
  {
    text: 'CAMPAIGN_NO_STEPS',
    step: content,
    field: 'steps',
    // Demands at least one step and a title for each, even in a draft.
    isBroken: ({ type, steps }) => type === 'mission' && lacksTitle(steps),
  },
  ...(['emails_cc', 'emails_bcc'] as const).map((field) => ({
    text: 'UI_NOT_ADDRESS_X',
    step: content,
    field,
    isForLaunch: true,
    // Each of the two fields has a rule of its own, so a wrong address is shown where it was
    // typed. If a list of them comes back, they are named in the text.
    isBroken: (model: CampaignModel) => hasMail(model) && findWrongAddresses(model[field]),
  })),
  {
    text: 'CAMPAIGN_NO_COUPON_ID',
    step: content,
    field: 'coupon_id',
    // An id is needed only if both the mail and its coupon are switched on.
    isBroken: ({ type, email_opportunity, has_coupon, coupon_id }) =>
      type === 'product' && email_opportunity && has_coupon && isBlank(coupon_id),
  },
  {
    text: 'UI_ANSWERS_NEED_TEXT',
    step: content,
    field: 'form',
    isForLaunch: true,
    // Options are plain texts, so they are wrapped to look like the answers that lacksWords reads.
    isBroken: ({ type, opportunity, form }) =>
      type === 'product' &&
      opportunity &&
      form?.some((input) => input.type?.type === 'select' && lacksWords(input.options?.map((title) => ({ title })))),
  },
  {
    text: 'CAMPAIGN_NO_OPPORTUNITY_QUESTIONS',
    step: content,
    field: 'form',
    // Even a draft needs at least one input, and a label for each.
    isBroken: ({ type, opportunity, form }) =>
      type === 'product' && opportunity && (!form?.length || form.some(({ label }) => isBlank(label))),
  },
  {
    text: 'CAMPAIGN_NO_OPPORTUNITY_QUESTIONS',
    step: content,
    field: 'form',
    isForLaunch: true,
    // Nobody sees a hidden input to fill it in, so its value has to be there from the start. A
    // draft may still lack it.
    isBroken: ({ type, opportunity, form }) =>
      type === 'product' && opportunity && form?.some((input) => input.type?.type === 'hidden' && isBlank(input.value)),
  },
  {
    text: 'CAMPAIGN_NO_REWARD_OPPORTUNITY',
    step: content,
    field: 'reward_by_opportunity',
    // The points are read as a number: '5' passes, while '', 0 and a missing value (NaN) are not
    // above 0 and break the rule.
    isBroken: (model) => hasOpportunity(model) && givesPoints(model) && !isReward(model.reward_by_opportunity),
  },
  {
    text: 'CAMPAIGN_MUST_HAVE_QUIZZ_OR_OPPORTINUTY',
    step: content,
    field: 'noQuizz',
    // `hasOpportunity` is the switch of the form here, not the function above, so this reacts
    // before the opportunity itself is filled in.
    isBroken: (model) => model.type === 'product' && model.noQuizz && !model.hasOpportunity,
  },
  {
    text: 'CAMPAIGN_NO_JOB_DESCRIPTION',
    step: content,
    field: 'jobDescription',
    isBroken: ({ type, jobDescription }) => type === 'recruiting' && isBlank(jobDescription),
  },
  {
    text: 'CAMPAIGN_NO_REWARD',
    step: content,
    field: 'reward',
    // Missions may go without points. For the other kinds, `noPoints` is the way to give none.
    isBroken: (model) => model.type !== 'mission' && givesPoints(model) && !isReward(model.reward),
  },
  {
    text: 'CAMPAIGN_NO_WORKSPACE',
    step: settings,
    field: 'workspaces_target',
    isBroken: ({ target, workspaces_target }) => target === '3' && !workspaces_target.length,
  },
  {
    text: 'UI_CAMPAIGN_FOR_NOBODY',
    step: settings,
    field: 'levels_target',
    // Missions are left out, as the rule for them below accepts other ways to name who takes part.
    isBroken: ({ type, target, levels_target }) => type !== 'mission' && target === '4' && !levels_target.length,
  },
  {
    text: 'UI_CAMPAIGN_FOR_NOBODY',
    step: settings,
    field: 'user_organizational_units_target',
    // A missing list counts as an empty one.
    isBroken: ({ target, user_organizational_units_target: units }) => target === '5' && !units?.length,
  },
  {
    text: 'UI_MISSION_FOR_NOBODY',
    step: settings,
    field: 'levels_target',
    // Chosen stores, typed names or units: one of them is enough. Typed lines that are blank don't
    // count, so ['', ' '] is still nobody.
    isBroken: ({ type, levels_target, levelsWritten, user_organizational_units_target }) =>
      type === 'mission' &&
      !levels_target.length &&
      !levelsWritten?.some((name) => !isBlank(name)) &&
      !user_organizational_units_target?.length,
  },
  {
    text: 'UI_NO_STORE_NAMED_X',
    step: settings,
    field: 'levels_target',
    // Typed names are compared with the stores that findProblems was given, so its caller has to
    // pass them for missions.
    isBroken: ({ type, levelsWritten }, stores) => type === 'mission' && findUnknownStores(levelsWritten, stores),
  },
  {
    text: 'CAMPAIGN_NO_VALID_DATES',
    step: settings,
    field: 'endDate',
    isForLaunch: true,
    // Without a schedule no dates are needed. With one, the end is always required, but the start
    // only in status 1, which a missing status counts as: in status 2 an end alone passes.
    isBroken: (model) => model.hasSchedule && lacksDates(model),
  },
  {
    text: 'UI_END_PASSED',
    step: settings,
    field: 'endDate',
    isForLaunch: true,
    // Nobody would see it: it would be closed at once. What stores have sent can be reviewed after the end.
    isBroken: ({ status, hasSchedule, endDate }) =>
      hasSchedule && endDate && status !== 3 && toMoment(endDate).isBefore(toMoment()),
  },
  {
    text: 'UI_END_AFTER_START',
    step: settings,
    field: 'endDate',
    isForLaunch: true,
    // Both dates go to the same check that the rule for the expiry uses below.
    isBroken: ({ hasSchedule, startDate, endDate }) => hasSchedule && findWrongEnd(startDate, endDate),
  },
  {
    text: 'UI_EXPIRY_AFTER_END',
    step: settings,
    field: 'closingDate',
    isForLaunch: true,
    // An expiry at the very moment of the end is allowed, so equal dates are let through before
    // findWrongEnd sees them.
    isBroken: ({ type, hasSchedule, endDate, closingDate }) =>
      type === 'mission' && hasSchedule && closingDate !== endDate && findWrongEnd(endDate, closingDate),
  },
  {
    text: 'UI_MISSION_NEEDS_EXPIRY',
    step: settings,
    field: 'closingDate',
    isForLaunch: true,
    // Automatic validation waits for this date, so it can't be switched on without one.
    isBroken: ({ type, autoValidationAfterExpiredDate, closingDate }) =>
      type === 'mission' && autoValidationAfterExpiredDate && !closingDate,
  },
  {
    text: 'CAMPAIGN_DISTINGUISH_REWARD_MISSING',
    step: content,
    field: 'social_network_reward',
    // Asked only while its switch is on and points are given at all, so a campaign without points
    // isn't held up by it.
    isBroken: (model) =>
      model.type === 'recruiting' &&
      givesPoints(model) &&
      model.hasDistinguishReward &&
      !isReward(model.social_network_reward),
  },
]

/** Some problems can be corrected in one of two fields: the one that is shown. */
function findField({ text, field }: Rule, { type, endDate, levels_target_index, levelsInTextarea }: CampaignModel) {
  // With an end in place, this rule can only have failed for want of a start.
  if (text === 'CAMPAIGN_NO_VALID_DATES' && endDate) return 'startDate'
  if (field !== 'levels_target') return field
  // Other kinds have a field before the list of levels; as long as that is empty, it is the one to
  // correct.
  if (type !== 'mission') return levels_target_index ? field : 'levels_target_index'
  // Stores of a mission are either typed or picked from a list, so the problem goes to the way in
  // use.
  return levelsInTextarea ? 'levelsInTextareaValue' : field
}

/** `stores` are those that may be typed by name. */
export const findProblems = (model: CampaignModel, isDraft = false, stores: Level[] = []): Problem[] =>
  rules.flatMap((rule) => {
    // For a draft, rules for the launch aren't even run.
    const broken = !(isDraft && rule.isForLaunch) && rule.isBroken(model, stores)
    // An empty list is truthy, so its length has to be asked for. The empty result makes flatMap
    // leave the rule out.
    if (Array.isArray(broken) ? !broken.length : !broken) return []
    // ['Lyon', 'Metz'] puts "Lyon, Metz" into a finished text; any other result leaves the key for
    // whoever shows it.
    const text = Array.isArray(broken) ? t(rule.text, { names: broken.join(', ') }) : rule.text
    // The text and the field come after the spread, as they replace those of the rule.
    return { ...rule, text, field: findField(rule, model) }
  })
