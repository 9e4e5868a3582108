import { onBeforeUnmount, onScopeDispose, toRaw, watch } from 'vue'
import { tell } from '@/core/alert/questions'
import { Broadcast } from '@/core/dispatcher'
import { toLine } from '@/core/html'
import { toJson } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { askBeforeLeaving } from '@/core/page/leaving'
import { User } from '@/core/user/user'
import { getChoices, isEditing, workspaceHasCustomForm } from '@/services/composer/options'
import { withoutSlot, type EditedPost } from '@/services/composer/records'
import { moveIntoForm, type LostAnswer } from '@/services/composer/renewedForm'
import { toStoredCover } from '@/services/composer/covers'
import { hasSomething } from '@/services/composer/submission'
import { findChanges, resumeChanges, type Changes } from '@/services/differences'
import { isActing } from '@/services/actions'
import { copyRecord } from '@/services/copyRecord'
import { withoutTravelling } from '@/services/drafts/changeDrafts'
import { Drafts } from '@/services/drafts/drafts'
import { leaveNumber, putAside, takeNumber, toNumbered } from '@/services/drafts/numbers'
import { askForDraft, askForWaiting } from '@/services/drafts/question'
import { isPressed, withdraw } from '@/services/drafts/sendNew'
import { getWaiting, toAttachments } from '@/services/files/uploads/joinedFiles'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Readers } from '@/services/workspaces/readers'
import { followSettings, getDialog, getInputs, handleSlotDates, setFolder, type Editor } from './editor'
import { putFields, toFields } from './fields'
import { takeFiles } from './files'
import { isPublished } from './findSentPost'

/** What somebody has begun to write in a workspace. */
interface EditorDraft {
  form: EditedPost
  /** Of a stored post: others may change the rest until it is taken up again. */
  changes?: Changes
  folder?: Folder
  hasEvent?: boolean
  isForFew?: boolean
  feed?: Readers
  /** Of a workspace's own form: what it holds beside the answers. */
  choices?: object
  workspace_form_inputs?: LostAnswer[]
  lost?: LostAnswer[]
}

/**
 * Of the page, by the form that holds a text: removes its draft from the data feed in which it was begun, once its writer has
 * taken it along to another one and published it there as it is.
 */
const leftBehind = new WeakMap<object, (content: unknown) => void>()

const pause = 400
const longestWords = 120

/** 0 is an answer too. */
const isGiven = (value: unknown) => value !== null && value !== undefined && value !== '' && value !== false

/** What is suggested, whether to one workspace or to several, is one draft: the choice of workspaces isn't part of it. */
function toDraft(editor: Editor): EditorDraft {
  const { form: given, folder: chosen, workspace, suggest } = editor
  const { workspaces: _, ...form } = given
  const folder = suggest ? null : chosen
  const { hasEvent, choices } = toFields(editor)
  const inputs = getInputs(editor).filter(({ value }) => isGiven(value))
  return {
    form: {
      ...form,
      stacked_attachment: toStoredCover(form),
      attachments: form.attachments && toAttachments(form.attachments),
    },
    ...(folder && { folder }),
    hasEvent,
    ...(editor.isForFew && { isForFew: true }),
    ...(editor.feed && { feed: editor.feed }),
    choices,
    ...(workspace?.workspace_form && {
      workspace_form_inputs: inputs.map(({ id, label, type, value }) => ({ id, label, type, value })),
    }),
    ...(editor.lost.length && { lost: editor.lost }),
  }
}

/**
 * Differs once somebody has written something. Covers and the folder don't count: the form chooses them by itself. Nor
 * does the button that has sent it.
 */
function toMark(editor: Editor) {
  const { form, workspace_form_inputs, hasEvent, choices } = toDraft(editor)
  const { stacked_attachment: _, stacked_shared_resource: __, display_attachment_in_stacked_view: ___, ...own } = form
  return toJson([
    { ...own, is_draft: undefined },
    workspace_form_inputs,
    hasEvent,
    choices,
    !editor.folderFromStateParams && editor.folder?.id,
  ])
}

/** The words that its writer knows it by. */
function getWords({ form, workspace_form_inputs: answers = [] }: EditorDraft) {
  const texts = [form.content, ...answers.map(({ value }) => value)]
  const words = toLine(texts.find((text): text is string => typeof text === 'string' && Boolean(toLine(text))) ?? '')
  return words.length > longestWords ? `${words.slice(0, longestWords)}…` : words || form.attachments?.[0]?.name || '…'
}

function getDraftId({ form, workspace, suggest }: Editor) {
  if (form.id) return `post ${form.id}`
  if (!suggest) return workspace?.id
  return workspace?.workspace_form ? `suggestion ${workspace.id}` : 'suggestion'
}

/** The draft without its slot. The date goes too, if it came from another slot than the current one. */
function withoutOtherSlot({ slot, ...form }: EditedPost, { form: current }: Editor) {
  return slot?.id === current.slot?.id ? form : withoutSlot(form)
}

function restore(editor: Editor, draft: EditorDraft) {
  const { form, folder, hasEvent, choices, workspace_form_inputs: answers, lost = [] } = draft
  Object.assign(editor.form, withoutOtherSlot(form, editor))
  if (folder) {
    // Only the folder that the writer comes from is settled.
    editor.folderFromStateParams &&= folder.id === editor.folder?.id
    setFolder(editor, folder)
  }
  // What the writer had emptied stays empty, whatever a new post begins with.
  const inputs = getInputs(editor)
  if (answers) for (const input of inputs) input.value = answers.find(({ id }) => id === input.id)?.value ?? null
  editor.lost = [...lost, ...(answers ?? []).filter(({ id }) => !inputs.some((input) => input.id === id))]
  const { workspace_form: ownForm } = editor.workspace ?? {}
  if (ownForm && !answers) editor.lost.push(...moveIntoForm(editor, ownForm))
  Object.assign(getChoices(editor), choices)
  editor.hasEvent = hasEvent ?? Boolean(form.event?.title)
  editor.isForFew ||= Boolean(draft.isForFew)
  editor.feed = draft.feed ?? editor.feed
  handleSlotDates(editor.form)
  followSettings(editor)
}

/**
 * Keeps what is written in a workspace until it is sent, and offers it again. Whoever leaves changes to a stored post is
 * asked: these are kept only when a session ends over them.
 */
export function useDraft(editor: Editor, resumes = false) {
  const drafts = new Drafts<EditorDraft>('editor.drafts')
  const dialog = getDialog(editor)
  const first = getDraftId(editor)
  let original = toMark(editor)
  let stored = isEditing(editor) ? copyRecord(toFields(editor)) : null
  let isOver = editor.isPreview
  /** The form holds the stored draft. */
  let isKept = false
  let forgetPause = () => {}

  // Each window in which somebody writes here has a draft of its own.
  const isNew = Boolean(first) && !isEditing(editor) && !editor.suggest && !editor.isPreview
  const kind = `editor ${first}`
  /** Where what is written is kept. */
  let id = isNew ? undefined : first
  /** An older draft was found there: nothing takes its place until its writer has decided about it. */
  let isReserved = false
  async function findNumber(isAnother = false) {
    if (!isNew) return
    id = undefined
    id = toNumbered(`${first}`, await takeNumber(kind, drafts, `${first}`, isAnother))
  }
  let numbering = findNumber()
  if (isNew) onScopeDispose(() => numbering.then(() => leaveNumber(kind)))

  /** They are in no draft until they have arrived. */
  const getTravelling = () => getWaiting(editor.form.attachments ?? [])
  const isChanged = () => !isOver && (toMark(editor) !== original || getTravelling().length > 0)
  const isBegun = () => isChanged() && (isEditing(editor) || hasSomething(editor))

  const isOnItsWay = () => isActing(editor, 'send')

  const getChanges = () => stored && findChanges(stored, toFields(editor))

  /** That a form asks for something else is nothing that somebody has written. */
  function changeForm(change: () => void) {
    const wasChanged = isChanged()
    change()
    if (!wasChanged) original = toMark(editor)
    const known = stored?.answers ?? []
    if (stored)
      stored.answers = toFields(editor).answers.map((answer) => known.find(({ id }) => id === answer.id) ?? answer)
  }

  function saveDraft() {
    forgetPause()
    if (!id || isReserved || isOver || (isEditing(editor) && User.isLoggedIn() && !isOnItsWay())) return
    if (isBegun()) {
      if (!isKept) drafts.remove(id) // this is no version of what stood there
      const changes = getChanges()
      drafts.set(id, changes ? { form: {}, changes: withoutTravelling(changes) } : toDraft(editor))
      isKept = true
    } else if (isKept && !hasSomething(editor)) drafts.remove(id)
    drafts.files.set(`${id}`, getTravelling())
  }
  /** Whoever goes on without a decision about the older draft does so beside it. */
  async function goOnBeside() {
    await numbering
    if (!isReserved) return
    isReserved = false
    await (numbering = findNumber(true))
    saveDraft()
  }
  let leaving = Promise.resolve()
  /** What they have written meanwhile and leave is found by the next form once the older draft has gone. */
  function leaveBeside() {
    if (isReserved && isNew && isBegun()) {
      const [draft, files] = [toDraft(editor), getTravelling()]
      leaving = putAside(kind, drafts, `${first}`, (beside) => {
        drafts.set(beside, draft)
        drafts.files.set(beside, files)
      })
    }
    isReserved = false
  }
  function onChange() {
    forgetPause()
    forgetPause = later(saveDraft, pause)
  }
  const parts = [() => editor.form, () => getChoices(editor), () => editor.folder, () => editor.hasEvent]
  if (!editor.isPreview) watch(parts, onChange, { deep: true })

  /** The draft's files that had not arrived. Those of other drafts wait on. */
  async function recoverFiles() {
    const found = await drafts.files.recover()
    const getOf = (draft: string) => found.filter((each) => each.id === draft).map(({ file }) => file)
    for (const other of new Set(found.map((each) => each.id)))
      if (other !== `${id}`) drafts.files.set(other, getOf(other))
    return getOf(`${id}`)
  }

  /** What has been written since the draft was found takes its place. */
  function forget() {
    if (id) drafts.remove(id)
    drafts.files.set(`${id}`, [])
    isReserved = false
    saveDraft()
  }

  /** A post that was sent from it and hasn't left stays here. */
  async function deleteDraft() {
    const name = drafts.toSentName(id!)
    forget()
    if (await withdraw(name)) tell('UI_POST_MAY_APPEAR')
  }

  /** What becomes of an older draft. One whose post is there by now is none. */
  async function decide(draft: EditorDraft & { date: string }, isMeant: boolean) {
    const name = drafts.toSentName(id!)
    const hasArrived = () => isPublished(name, draft.date, editor)
    if (await hasArrived()) return 'arrived'
    if (isMeant) return 'taken'
    const isSent = await isPressed(name)
    if (!isReserved) return undefined
    const answer = await (isSent ? askForWaiting(name, getWords(draft)) : askForDraft(draft.date))
    return answer === 'taken' && (await hasArrived()) ? 'arrived' : answer // during the question
  }

  /** Asks once for each opening. Without an answer the draft stays, and the next opening asks again. */
  async function retrieveDraft() {
    await numbering
    if (!id || !Modal.isOpen(dialog) || editor.isPreview) return
    const draft = drafts.get(id)
    if (!draft) return void drafts.files.recover(`${id}`) // of a text that is gone: they would join the next one
    const resumed = draft.changes && resumeChanges(toFields(editor), draft.changes)
    if (resumed === null) return forget()
    // After a look at another workspace, the form still holds the draft: no need to ask.
    const isHeld = Boolean(editor.form.content && draft.form.content === editor.form.content)
    isKept = isHeld
    isReserved = !isHeld
    const answer = await decide(draft, isHeld || resumes)
    if (!isHeld && !isReserved) return // they have sent or closed the form meanwhile
    if (!answer) return goOnBeside()
    if (answer === 'arrived') {
      forget()
      tell('UI_FIRST_ARRIVED') // it may wait for a reviewer, where its writer doesn't see it
    }
    if (answer === 'refused') await deleteDraft()
    const files = await recoverFiles()
    if (isHeld || answer !== 'taken') return // the form holds them too, or nobody needs them
    leaveBeside()
    if (resumed) {
      stored = resumed.original
      putFields(editor, resumed.model)
    } else restore(editor, draft)
    if (files.length) takeFiles(editor, files)
    isKept = true
    tell('EDITOR_DRAFTS_RETRIEVE_TOAST', 3000)
  }

  onBeforeUnmount(() => {
    saveDraft()
    leaveBeside()
    if (!isKept || !isNew || workspaceHasCustomForm(editor)) return
    leftBehind.set(toRaw(editor.form), (content) => drafts.get(id!)?.form.content === content && drafts.remove(id!))
  })
  onScopeDispose(() => leaving.then(() => drafts.files.leave()))
  onScopeDispose(() => forgetPause())
  onScopeDispose(Broadcast.addListener('device:app:onstatechange', ({ isActive }) => isActive || saveDraft()))
  addEventListener('pagehide', saveDraft)
  onScopeDispose(() => removeEventListener('pagehide', saveDraft))
  onScopeDispose(
    askBeforeLeaving({
      isThere: () => {
        const isThere = isBegun()
        if (isThere) saveDraft()
        return isThere
      },
      question: isEditing(editor) ? 'UI_LEAVE_CHANGES' : 'UI_LEAVE_POST',
      isOnItsWay,
      keep: () => Boolean(id) && !isReserved && !isEditing(editor) && saveDraft(),
      forget() {
        if (User.isLoggedIn() && isOnItsWay()) tell('UI_GOES_ON') // a session that ends is told by itself
        Modal.close(dialog)
      },
    }),
  )

  return {
    /** What is being sent, by its name while its answer is missing. */
    async press() {
      await goOnBeside()
      saveDraft()
      return drafts.press(`${id}`)
    },
    retrieveDraft,
    saveDraft,
    isBegun,
    /** Of a stored post. */
    getChanges,
    changeForm,
    /** It is sent: from now on there is nothing to keep. */
    removeDraft() {
      saveDraft()
      isOver = true
      forget()
      const { content } = editor.form
      if (content && !workspaceHasCustomForm(editor)) leftBehind.get(toRaw(editor.form))?.(content)
    },
  }
}

export type EditorDrafts = ReturnType<typeof useDraft>
