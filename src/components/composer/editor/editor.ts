import { computed, getCurrentScope, inject, provide, reactive, type ComputedRef, type InjectionKey } from 'vue'
import { showUnread } from '@/components/ui/controls/field'
import { useFaults, type FormFaults } from '@/components/ui/form/useFaults'
import { readMentions } from '@/components/ui/controls/richText/contents'
import { tell } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { dateFormat } from '@/presentation/dates'
import { isActing } from '@/services/actions'
import type { Campaign } from '@/services/campaigns/records'
import { openCover } from '@/services/composer/covers'
import {
  getChoices,
  isEditing,
  isSubscriptionLess,
  securityLevels,
  workspaceAllowEvent,
  workspaceHasSensitiveDocuments,
  workspacePostCanBeBackdated,
  workspacePostCanBeOutdated,
  workspacePostCanBePlannedDeleted,
  workspacePostCanBePostdated,
  workspacePostMustBeInFolder,
} from '@/services/composer/options'
import { dateNames, type DateName, type EditedPost, type FormDate, type Writing } from '@/services/composer/records'
import { findMissing, findMissingOfEvent, hasSomething } from '@/services/composer/submission'
import { isFilled } from '@/services/composer/answers'
import type { LostAnswer } from '@/services/composer/renewedForm'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { getFormPages, isApplicable, type FormPage } from '@/services/posts/form'
import { getWritten } from '@/services/posts/writtenText'
import { Quill } from '@/services/quill'
import type { Folder } from '@/services/workspaces/folders/records'
import type { Readers } from '@/services/workspaces/readers'
import type { Workspace, WorkspaceFormInput } from '@/services/workspaces/records'

export interface EditorProps {
  /** Where the post is published. None for a suggestion to several. */
  workspace?: Workspace | null
  /** Where the writer comes from: the id of a folder that a new post stays in. */
  folder?: number | null
  form?: EditedPost
  suggest?: boolean
  suggestWorkspaces?: Workspace[]
  isReview?: boolean
  /** What the workspace is like by now, where it was known before. */
  newest?: Promise<Workspace> | null
  /** Takes up the draft without a question. */
  resumes?: boolean
  /** Shows how a form will be: nothing is sent or kept. */
  isPreview?: boolean
}

export interface Editor extends Writing {
  isPreview: boolean
  /** The folder is given, not chosen. */
  folderFromStateParams: boolean
  postInFolder: boolean
  /** From 1. */
  currentPage: number
  showOptions: boolean
  /** Bounds of the dates. */
  now: Date
  /** Who was mentioned before the writer began. */
  prevMentionsUserIds: number[]
  /** What its author had written when the moderator read it. */
  reviewed: string
  /** It was begun in a secret data feed. */
  isForFew: boolean
  /** Who could read its data feed when it was begun, once the server has told. */
  feed?: Readers
  /** Fields that were answered for the data feed's managers alone. */
  confidential: number[]
  /** What somebody has written or chosen for what the form no longer asks or offers. */
  lost: LostAnswer[]
  /** What may be attached. What stands below shows once that is known. */
  awaitsAttachable: boolean
  campaigns: Campaign[]
  articles: BlogArticle[]
  missions: Campaign[]
}

const toDate = (date?: FormDate) => (date ? toMoment(date).toDate() : undefined)

/** The dialog that holds the editor. */
export const getDialog = ({ suggest }: Pick<Editor, 'suggest'>) => (suggest ? 'suggest_post' : 'composer')

export const getInputs = ({ workspace }: Pick<Writing, 'workspace'>) =>
  workspace?.workspace_form?.workspace_form_inputs ?? []

/** Where people can be mentioned. */
export function getTexts({ form, workspace }: Pick<Writing, 'form' | 'workspace'>) {
  const inputs = getInputs({ workspace })
  const answers = inputs.filter((input) => input.type === 'long_text' && isApplicable(input, inputs))
  return workspace?.workspace_form ? answers.map(({ value }) => value as string) : [form.content]
}

/** All whom the texts name. */
export const getMentioned = (writing: Pick<Writing, 'form' | 'workspace'>) => [
  ...new Set(getTexts(writing).flatMap((text) => (text ? Quill.extractMentions(readMentions(text)) : []))),
]

/** Answers that all readers will find, though their writer was told otherwise. */
export const getOpened = (editor: Editor) =>
  getInputs(editor).filter((input) => editor.confidential.includes(input.id) && !input.hidden && isFilled(input))

/** It was begun for a few, and others read the data feed by now. */
export const isOpenNow = ({ isForFew, workspace }: Editor) => isForFew && !workspace?.is_secret

/** What a stored post holds, in the places where the form looks for it. */
function openPost(form: EditedPost) {
  openCover(form)
  form.backdated_at = toDate(form.created_at)
  form.article ??= form.blog_article
  form.mission ??= form.one_mission as EditedPost['mission'] // its campaign, as posts carry it
  form.attach_campaign ??= Boolean(form.campaign)
  form.attach_article ??= Boolean(form.article)
  form.attach_mission ??= Boolean(form.mission)
}

function openDates(form: EditedPost) {
  for (const name of dateNames.filter((each) => each !== 'backdated')) {
    const date = toDate(form[`${name}_at`])
    if (date) Object.assign(form, { [`${name}_option`]: true, [`${name}_at`]: date })
  }
}

const mayHaveDate: Record<DateName, (writing: Writing) => boolean> = {
  postdated: workspacePostCanBePostdated,
  backdated: workspacePostCanBeBackdated,
  outdated: workspacePostCanBeOutdated,
  planned_deleted: workspacePostCanBePlannedDeleted,
}

const dateLabels: Record<DateName, string> = {
  postdated: 'POST_POSTDATED_DATE',
  backdated: 'POST_BACKDATED_DATE',
  outdated: 'POST_OUTDATED_DATE',
  planned_deleted: 'PLANNED_DELETED_DATE',
}

/**
 * A workspace may no longer offer what was chosen, or the post goes on in another one. Its writer reads what goes without:
 * a post that was to come out later would come out at once, and a document that nobody may pass on could be.
 */
function closeChoices(editor: Editor) {
  const { form, lost } = editor
  const lose = (label: string, value?: string) => value && lost.push({ id: 0, label: t(label), type: 'text', value })
  const loseDate = (label: string, date?: FormDate) => lose(label, date ? dateFormat(date, 'simple_hours') : '')
  for (const name of dateNames) {
    if (!form[`${name}_option`] || mayHaveDate[name](editor)) continue
    form[`${name}_option`] = false
    loseDate(dateLabels[name], toDate(form[`${name}_at`]))
  }
  if (editor.hasEvent && !workspaceAllowEvent(editor)) {
    editor.hasEvent = false
    const { title, dateStart, dateEnd, comment } = form.event ?? {}
    lose('POST_EVENT_TITLE_LABEL', title)
    loseDate('POST_EVENT_DATE_START_LABEL', dateStart)
    loseDate('POST_EVENT_DATE_END_LABEL', dateEnd)
    lose('POST_EVENT_COMMENT_LABEL', comment)
  }
  const choices = getChoices(editor)
  if (choices.security_level && !workspaceHasSensitiveDocuments(editor)) {
    lose('POST_DOCS_SECURITY_LEVEL', t(securityLevels[choices.security_level]))
    choices.security_level = 0
  }
}

/** Whether this new post is as its writer wants it only where the workspace still offers that. */
export const hasChoices = (editor: Editor) =>
  !isEditing(editor) &&
  (editor.hasEvent ||
    Boolean(getChoices(editor).security_level) ||
    dateNames.some((name) => editor.form[`${name}_option`]))

/** What the workspace doesn't offer, and what it asks of each post. */
export function followSettings(editor: Editor) {
  if (!isEditing(editor)) closeChoices(editor)
  if (workspacePostMustBeInFolder(editor)) Object.assign(editor, { postInFolder: true, showOptions: true })
}

/** A post for a slot is published within it. */
export function handleSlotDates(form: EditedPost) {
  const { slot } = form
  if (!slot) return
  const [start, end] = [toDate(slot.startsAt), toDate(slot.endsAt)]
  const toText = (date?: Date) => toMoment(date).format('YYYY-MM-DD HH:mm:ss')
  Object.assign(slot, { displayStartsAt: start, displayEndsAt: end, startsAt: toText(start), endsAt: toText(end) })
  Object.assign(form, { postdated_option: true, postdated_at: toDate(form.postdated_at) ?? start })
}

/** A post that isn't out yet will be announced as chosen; one that is out has been announced already. */
function openChoices(editor: Editor) {
  const { form, isReview } = editor
  const isToCome = isReview || form.waiting_for_review || form.postdated_at
  if (isToCome) {
    const choices = getChoices(editor)
    if (form.email_push_at_publish) choices.email_push = true
    if (form.push_at_publish) choices.push = true
  } else {
    form.had_already_email_push = form.email_push_at_publish
    form.had_already_push = form.push_at_publish
  }
}

export function createEditor(props: EditorProps): Editor {
  const { suggest = false, suggestWorkspaces = [], isReview = false, isPreview = false } = props
  const workspace = props.workspace ?? (suggest && suggestWorkspaces.length === 1 ? suggestWorkspaces[0] : null)
  const editor: Editor = reactive({
    form: props.form ?? {},
    answered: props.form?.id ? Object.keys(props.form) : [],
    workspace,
    suggest,
    isReview,
    isPreview,
    folder: null,
    folderFromStateParams: false,
    postInFolder: false,
    hasEvent: false,
    allowUseEmail: false,
    currentPage: 1,
    showOptions: !User.hasRole('HAS_AUTO_HIDE_EDITOR_OPTIONS'),
    now: new Date(),
    reviewed: getWritten(props.form ?? {}),
    prevMentionsUserIds: [],
    isForFew: Boolean(workspace?.is_secret),
    confidential: [],
    lost: [],
    awaitsAttachable: false,
    campaigns: [],
    articles: [],
    missions: [],
  })
  const { form } = editor
  form.security_level ??= 0
  getChoices(editor).security_level ??= 0
  if (isSubscriptionLess(editor)) form.targetUsers ??= []
  else if (!isEditing(editor)) form.targetUsers = [] // they were chosen in another data feed, before going back
  if (suggest) Object.assign(form, { suggest: true, workspaces: suggestWorkspaces })
  openChoices(editor) // reads the date before the switches change it
  if (isEditing(editor)) openPost(form)
  openDates(form)
  handleSlotDates(form)
  if (form.event && Object.keys(form.event).length) {
    editor.hasEvent = !isEditing(editor) || workspaceAllowEvent(editor)
    form.event.dateStart = toDate(form.event.dateStart)
    form.event.dateEnd = toDate(form.event.dateEnd)
  }
  followSettings(editor) // closes, and tells, what is open by now
  if (form.folder) setFolder(editor, form.folder)
  editor.prevMentionsUserIds = getMentioned(editor)
  return editor
}

export function setFolder(editor: Editor, folder: Folder | null) {
  editor.folder = folder
  if (folder) editor.postInFolder = true
}

export function findFolder(folders: Folder[], id: number): Folder | undefined {
  for (const folder of folders) {
    const found = Number(folder.id) === Number(id) ? folder : findFolder(folder.folders ?? [], id)
    if (found) return found
  }
}

/** What the parts of the form share. */
export interface EditorContext {
  editor: Editor
  pages: ComputedRef<FormPage[]>
  /** Fields that apply, given the answers to the fields on which they depend. */
  applicable: ComputedRef<Set<WorkspaceFormInput>>
  faults: FormFaults
  /** False once the form has closed; its fields come and go with the pages. */
  isOpen: () => boolean
}

const editorKey: InjectionKey<EditorContext> = Symbol('editor')

export function provideEditor(props: EditorProps) {
  const editor = createEditor(props)
  const scope = getCurrentScope()!
  const pages = computed(() => getFormPages(editor.workspace?.workspace_form))
  const isSending = () => isActing(editor, 'send') && 'UI_SAVING'
  const find = () => ({ ...findMissing(editor), ...findMissingOfEvent(editor), sending: isSending() })

  /** Opens the part of the form that lacks something. */
  function openMissing() {
    const missing = findMissing(editor)
    const ofEvent = Object.values(findMissingOfEvent(editor)).find(Boolean)
    const index = pages.value.findIndex(({ inputs }) => inputs.some(({ id }) => missing[`inputs.${id}`]))
    // What can't be read on this page would go with it.
    if (index >= 0) editor.currentPage = showUnread() ? editor.currentPage : index + 1
    else if (hasSomething(editor) || editor.isReview) editor.showOptions = true // a folder, or a date
    if (ofEvent && !Object.values(missing).some(Boolean)) tell(ofEvent, 2000)
  }
  const context: EditorContext = {
    editor,
    faults: useFaults(find, openMissing),
    isOpen: () => scope.active,
    pages,
    applicable: computed(() => {
      const inputs = getInputs(editor)
      return new Set(inputs.filter((input) => isApplicable(input, inputs)))
    }),
  }
  provide(editorKey, context)
  return context
}

export const usePostEditor = () => inject(editorKey)!
