import { choice, isConfirmed, tell } from '@/core/alert/questions'
import { quietly } from '@/core/http'
import { joinChanges, type FieldLabels } from '@/components/ui/editing/joinChanges'
import { askOnce } from '@/core/sending/readAnew'
import { t } from '@/core/translations/translate'
import { fillForm, findUnasked } from '@/services/composer/answers'
import { settleCover } from '@/services/composer/covers'
import { isEditing, isSubscriptionLess } from '@/services/composer/options'
import type { EditedPost } from '@/services/composer/records'
import { getRecipients } from '@/services/composer/submission'
import { readFirst } from '@/services/decisions'
import type { Changes } from '@/services/differences'
import { copyRecord } from '@/services/copyRecord'
import { isToCome } from '@/services/posts/dates'
import { Posts } from '@/services/posts/posts'
import type { Post } from '@/services/posts/records'
import { Quill } from '@/services/quill'
import { getWritten } from '@/services/posts/writtenText'
import { createEditor, getInputs, type Editor } from './editor'
import { putFields, toFields } from './fields'

/** An administrator may have moved the post meanwhile: the correction must not bring it back to its former readers. */
function findWorkspace({ workspace }: Editor, { workspace: now }: Post) {
  const isMoved = workspace && now && Number(now.id) !== Number(workspace.id)
  return isMoved && !workspace.workspace_form && !now.workspace_form ? now : workspace
}

function openNow(editor: Editor, post: Post) {
  const workspace = copyRecord(findWorkspace(editor, post))
  const form = workspace?.workspace_form
  if (form) {
    fillForm(form, post)
    Object.assign(form, { push: false, email_push: false, security_level: post.security_level })
  }
  const { slot } = editor.form // the screen that the post was opened on knows it
  const stored = { ...copyRecord(post), ...(slot && { slot: copyRecord(slot) }) } as unknown as EditedPost
  return createEditor({ workspace, form: stored, isReview: editor.isReview })
}

function getLabels(editor: Editor): FieldLabels {
  const answers = getInputs(editor).map(({ id, label }) => [`answers/${id}/value`, label ?? ''] as const)
  const cover = { follows: 'attachments' }
  return {
    ...Object.fromEntries(answers),
    content: t('ADMIN_MENU_HELPDESK_COMMON_CONTENT_LABEL'),
    link: t('FOLDERS_DOCUMENT_TYPE_LINK'),
    chosenFolder: t('EDITOR_POST_IN_FOLDER'),
    stacked_attachment: cover,
    stacked_shared_resource: cover,
    display_attachment_in_stacked_view: cover,
  }
}

/** Somebody new gets a post for chosen people, and reads what the others have said below it. */
const hasNewListeners = (editor: Editor, { waiting_for_review, comments }: Post, known: number[]) =>
  isSubscriptionLess(editor) &&
  !waiting_for_review &&
  Boolean(comments?.some(({ isReviewInstruction }) => !isReviewInstruction)) &&
  getRecipients(editor).some(({ id }) => !known.includes(Number(id)))
const isWelcomeMeant = () => isConfirmed({ text: t('UI_NEWCOMERS_READ_COMMENTS'), button: choice('SEARCH_CONFIRM') })

/** Its hour has come while somebody corrects it. */
const isOutByNow = ({ form }: Editor, post: Post) =>
  Boolean(form.postdated_option) && !form.slot && !post.drafted_at && !post.waiting_for_review && !isToCome(post)

/**
 * What is sent of a stored post: the post as it is by now, with these changes. Nothing comes back when somebody rather
 * goes on writing, or has to read first what the author has corrected.
 */
export async function joinPost(editor: Editor, changes: Changes | null) {
  const { form, isReview } = editor
  if (!isEditing(editor) || form.suggest) return editor
  const post = await quietly(readFirst(() => Posts.readPost(form.id!)))
  const written = getWritten(post)
  if (isReview && written !== editor.reviewed) {
    editor.reviewed = written
    tell('UI_POST_CORRECTED')
    return null
  }
  if (isOutByNow(editor, post)) {
    Object.assign(form, { postdated_option: undefined, postdated_at: null })
    if (changes && 'postdated_at' in changes.after) {
      tell('UI_POST_OUT_BY_NOW')
      return null
    }
  }
  const now = openNow(editor, post)
  const joined = await joinChanges(`post ${post.id}`, toFields(now), changes, () => getLabels(editor))
  if (!joined) return null
  const known = getRecipients(now).map(({ id }) => Number(id))
  const inputs = getInputs(now)
  const stored = new Map(inputs.map((input) => [input, input.value]))
  const unasked = findUnasked(inputs)
  putFields(now, joined)
  // A question that this correction has made vanish takes its answer along. One that showed nowhere keeps what it has.
  for (const input of findUnasked(inputs)) input.value = unasked.includes(input) ? stored.get(input) : null
  // What nobody has changed stays as it is stored.
  for (const input of inputs)
    if (input.type === 'long_text' && input.value && input.value !== stored.get(input))
      input.value = Quill.withoutEmptyEnd(input.value as string)
  if (now.form.content && now.form.content !== post.content) now.form.content = Quill.withoutEmptyEnd(now.form.content)
  if (hasNewListeners(now, post, known) && !(await askOnce(`newcomers ${post.id}`, isWelcomeMeant))) return null
  settleCover(now)
  return now
}
