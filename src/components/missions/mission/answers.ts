import { effectScope, reactive, watch } from 'vue'
import { onPersonChange } from '@/core/user/person'
import { joinFiles, sendFiles } from '@/components/files/joinDocument/joinFiles'
import { Drafts } from '@/services/drafts/drafts'
import type { AnswerFile, Mission, MissionStep } from '@/services/missions/records'
import { isAnswerable } from '@/services/missions/status'
import { getWaiting, hasFailed, toAttachments, type JoinedFile } from '@/services/files/uploads/joinedFiles'

interface Kept {
  answer: number | null
  /** What the store had chosen when this was. */
  before?: number | null
  files: AnswerFile[]
  /** Null while nobody writes one. */
  comment: string | null
  /** Ids of the store's files at that time: any others were added by a colleague since. */
  seen?: number[]
  /** The words of the step and of the choice: until a store has answered, managers may move and change both. */
  asked?: string
  chosen?: string
  /** Since when, in ms. */
  at?: number
}
/** What somebody is answering to a step. */
interface StepAnswer extends Omit<Kept, 'files'> {
  files: JoinedFile[]
  seen: number[]
  /** What the store had answered before. */
  original: string
}

const toMark = ({ answer, files, comment }: Pick<StepAnswer, 'answer' | 'files' | 'comment'>) =>
  JSON.stringify([answer, files.map(({ name, hard_name }) => hard_name ?? name), comment || null])

const answers = new Map<string, StepAnswer>()
const stops = new Map<string, () => void>()
/** Photos of steps that nobody has opened yet. */
const recovered = new Map<string, File[]>()
/** Until then, nobody knows whether what is kept has been sent already. */
const lookedFor = new Map<string, Promise<unknown>>()
let drafts: Drafts<Kept> | null = null
/** When somebody else signs in, only the memory is emptied: the stored drafts wait for their author. */
onPersonChange(() => {
  stops.forEach((stop) => stop())
  stops.clear()
  answers.clear()
  recovered.clear()
  lookedFor.clear()
  drafts?.files.leave()
  drafts = null
})

export const openAnswers = () => new Drafts<Kept>('missions.answers')

const open = () => (drafts ??= openAnswers())

/** Of the page: one look after the other, so that whoever waits for the last one has what all of them have found. */
let recovery = Promise.resolve()
/** Takes up the photos that weren't sent before a page was closed. */
function recoverPhotos() {
  const opened = open()
  return (recovery = recovery.then(async () => {
    for (const { id, file } of await opened.files.recover()) {
      const answer = answers.get(id)
      if (opened !== drafts) return
      if (answer) addUploads(answer, [file])
      else {
        recovered.set(id, [...(recovered.get(id) ?? []), file])
        opened.files.set(id, recovered.get(id)!) // this page may be closed before anybody opens the step
      }
    }
  }))
}

const isBegun = (answer?: StepAnswer): answer is StepAnswer => Boolean(answer && toMark(answer) !== answer.original)

/** In this window, or else in another one. */
function findBegun(key: string, kept = openAnswers().getAll()) {
  const own = answers.get(key)
  return isBegun(own) ? own : kept.get(key)
}

/** Whether somebody has begun an answer that hasn't been sent. */
export const hasBegun = (mission: Mission, index: number) => Boolean(findBegun(keyOf(mission, index)))

/** Where the answer to a step is kept: at its place, or at the one that the step had when the answer was begun. */
export function keyOf({ id, submit_level, steps = [] }: Mission, index: number) {
  const prefix = `${id}/${submit_level?.id ?? ''}/`
  const own = `${prefix}${index}`
  // By a look of its own: the open form would take what another window has written since for its own text, and remove it.
  const kept = openAnswers().getAll()
  const findAsked = (key: string) => findBegun(key, kept)?.asked
  const titles = steps.map(({ title }) => title)
  const isMoved = (key: string) => {
    const asked = findAsked(key)
    const isElsewhere = asked !== undefined && titles[Number(key.slice(prefix.length))] !== asked
    return isElsewhere && titles.filter((title) => title === asked).length === 1
  }
  const begun = [...answers.keys(), ...kept.keys()].filter((key) => key.startsWith(prefix) && isMoved(key))
  const moved = begun.find((key) => findAsked(key) === titles[index])
  return moved ?? (begun.includes(own) ? `${own} ${titles[index]}` : own)
}

const getIds = ({ answer_files = [] }: MissionStep) => answer_files.flatMap(({ id }) => (id ? [Number(id)] : []))

/** The same upload: what has been stored without an answer that says so has no id here. */
const isAmong = (files: JoinedFile[], { hard_name }: JoinedFile) =>
  Boolean(hard_name) && files.some((file) => file.hard_name === hard_name)

/** Adds the files that a colleague has sent meanwhile, which saving this answer would otherwise delete. */
export function addFilesOfColleagues(answer: StepAnswer, step: MissionStep) {
  const fresh = getIds(step).filter((id) => !answer.seen.includes(id))
  if (!fresh.length) return
  answer.seen = [...answer.seen, ...fresh]
  const added = step.answer_files!.filter(({ id }) => fresh.includes(Number(id)))
  answer.files = [...answer.files.filter((file) => !isAmong(added, file)), ...added]
}

/** Ids of the store's files that the person has taken away. */
export const getRemoved = ({ seen, files }: StepAnswer) =>
  seen.filter((id) => !files.some((file) => Number((file as AnswerFile).id) === id))

/** What the store has answered so far. */
function toStored(step: MissionStep) {
  const answer = step.answer ?? null
  const given = {
    answer,
    before: answer,
    chosen: step.answers?.[answer ?? -1]?.title,
    files: [...(step.answer_files ?? [])],
    comment: null,
  }
  return { ...given, seen: getIds(step), original: toMark(given) }
}

/** The answer to a step, once its form has been open. */
export const getAnswer = (mission: Mission, index: number) => answers.get(keyOf(mission, index))

/** For the form: what the person has begun, or else a new answer, with what the store has answered so far. */
export function beginAnswer(mission: Mission, index: number): StepAnswer {
  const key = keyOf(mission, index)
  const step = mission.steps![index]
  const stored = toStored(step)
  const known = answers.get(key)
  // A word that is taken back to nothing is still being written. Of an untouched step, another window or a manager may have
  // changed something since.
  const isSame = known?.original === stored.original && known.asked === step.title && known.chosen === stored.chosen
  if (known && ((isSame && known.comment === '') || isBegun(known))) return known
  stops.get(key)?.()
  if (!drafts) void recoverPhotos()
  const keeper = open()
  const kept = keeper.get(key)
  const answer = reactive<StepAnswer>({
    ...stored,
    ...(kept && {
      answer: kept.answer ?? null,
      before: kept.before,
      chosen: kept.chosen,
      files: kept.files ?? [],
      comment: kept.comment ?? null,
      seen: kept.seen ?? stored.seen,
    }),
    asked: kept?.asked ?? step.title,
    at: kept ? kept.at : Date.now(),
  }) as StepAnswer
  answers.set(key, answer)
  lookedFor.set(
    key,
    keeper.dropArrived(key, () => Object.assign(answer, stored)),
  )
  const keep = () => {
    if (toMark(answer) === answer.original) keeper.remove(key)
    else {
      const { files, original: _, ...rest } = answer
      keeper.set(key, { ...rest, files: toAttachments(files) })
    }
    keeper.files.set(key, getWaiting(answer.files))
  }
  const scope = effectScope(true)
  scope.run(() => watch(answer, keep, { deep: true }))
  stops.set(key, () => scope.stop())
  const waiting = recovered.get(key)
  recovered.delete(key)
  if (waiting) addUploads(answer, waiting)
  return answer
}

const point = (answer: StepAnswer, { answers: choices }: MissionStep, index: number | null) =>
  Object.assign(answer, { answer: index, chosen: choices?.[index ?? -1]?.title })

export const choose = (answer: StepAnswer, step: MissionStep, index: number | null) =>
  Object.assign(point(answer, step, index), { before: step.answer ?? null })

const isChosen = ({ answer, chosen }: StepAnswer, { answers: choices }: MissionStep) =>
  answer === null || chosen === undefined || choices?.[answer]?.title === chosen

/** A choice stays the same one when others come before it. One that is no longer offered is asked for anew. */
export function followChoice(answer: StepAnswer, step: MissionStep) {
  if (isChosen(answer, step)) return
  const index = step.answers?.findIndex(({ title }) => title === answer.chosen) ?? -1
  point(answer, step, index < 0 ? null : index)
}

/** The choice that leaves with the whole: the one that somebody has begun, unless a colleague has chosen anew since. */
function findChoice({ answer, before }: Pick<Kept, 'answer' | 'before'>, step: MissionStep) {
  const stored = step.answer ?? null
  return before === undefined || before === stored ? answer : stored
}

/** The same for the overview: nobody may have opened the step yet. */
export function getChoice(mission: Mission, index: number) {
  const step = mission.steps![index]
  const begun = isAnswerable(mission, step) && findBegun(keyOf(mission, index))
  return findChoice(begun || { answer: step.answer ?? null }, step)
}

/** The same before it leaves. */
export function yieldChoice(answer: StepAnswer, step: MissionStep) {
  const choice = findChoice(answer, step)
  if (choice !== answer.answer) choose(answer, step, choice)
}

/**
 * Opens the answers to all steps, with what closed pages have left. Call it while no step is shown: its form would go on with
 * another answer.
 */
export async function openAll(mission: Mission) {
  mission.steps!.forEach((step, index) => isAnswerable(mission, step) && beginAnswer(mission, index))
  await recoverPhotos()
  await Promise.allSettled(lookedFor.values())
}

/**
 * Lets go of what the store has by now, and of a choice on which a colleague has decided since. Returns whether anything is
 * left to save.
 */
export function isLeftToSave(mission: Mission, index: number) {
  const step = mission.steps![index]
  const answer = isAnswerable(mission, step) && getAnswer(mission, index)
  if (!answer) return false
  yieldChoice(answer, step)
  const isAdded = (file: JoinedFile) =>
    !answer.seen.includes(Number((file as AnswerFile).id)) && !isAmong(step.answer_files ?? [], file)
  const isLeft =
    answer.answer !== (step.answer ?? null) ||
    answer.files.some(isAdded) ||
    getRemoved(answer).length > 0 ||
    Boolean(answer.comment?.trim())
  if (!isLeft) Object.assign(answer, toStored(step))
  return isLeft
}

/** Whether an answer to the step as it is shown would be one to something else by now. */
export const isAskedOtherwise = (answer: StepAnswer, shown: MissionStep, now?: MissionStep) =>
  now?.title !== shown.title || !isChosen(answer, now)

/** Called once the server has the answer. */
export function forgetAnswer(key: string) {
  stops.get(key)?.()
  stops.delete(key)
  answers.delete(key)
  drafts?.remove(key)
  drafts?.files.set(key, [])
}

const addUploads = (answer: StepAnswer, files: File[]) => (answer.files = [...sendFiles(files), ...answer.files])

export async function addFiles(mission: Mission, index: number) {
  const { selectedExtensions } = mission.steps![index]
  const limits = selectedExtensions?.length
    ? { allowedExtensions: selectedExtensions, accept: selectedExtensions.join(',') }
    : {}
  const files = await joinFiles({ multiple: true, ...limits })
  // A colleague may have answered while the photo was taken.
  const answer = getAnswer(mission, index) ?? beginAnswer(mission, index)
  answer.files = [...files, ...answer.files]
}

/** What the answer to a step still lacks. Its files may be on their way. */
export const findMissing = (
  { answer, files, comment }: StepAnswer,
  { answers: choices, mandatoryFile }: MissionStep,
) => ({
  answer: Boolean(choices?.length) && answer === null && 'UI_MAKE_CHOICE',
  files: Boolean(mandatoryFile) && files.every(hasFailed) && 'UI_ADD_FILE_FIRST',
  comment: comment?.trim() === '' && 'UI_FILL_IN',
})
