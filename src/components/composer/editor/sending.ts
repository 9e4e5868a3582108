import { showUnread } from '@/components/ui/controls/field'
import { noteSentForLater } from '@/components/posts/hasScheduledPosts'
import { PreviewPost } from '@/components/posts/previewPost/previewPost'
import { sendForm } from '@/components/ui/form/refused'
import { Composer } from '@/components/composer/composer'
import { Alert } from '@/core/alert/alert'
import { ask, isConfirmed, tell, warning } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Broadcast } from '@/core/dispatcher'
import { quietly } from '@/core/http'
import { toChecksum } from '@/core/checksum'
import { Modal } from '@/core/modal/modal'
import { closed } from '@/core/sending/outcomes'
import { runAction } from '@/core/navbar/actions'
import { getReason } from '@/core/refusals'
import { whileHere } from '@/core/router/currentPage'
import { dropDecided } from '@/presentation/decided'
import { go, isWithin, reloadState, Route } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { t, tHtml } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { askOnce } from '@/core/sending/readAnew'
import { sendFresh } from '@/core/sending/writes'
import { getBeginning } from '@/presentation/beginning'
import { act, keepTaken, isTaken } from '@/services/actions'
import { isEditing, isReleasing, isSubscriptionLess, workspaceHasCustomForm } from '@/services/composer/options'
import { findNotice, toBody } from '@/services/composer/submission'
import { whilePressed } from '@/services/drafts/sendNew'
import { settleFiles } from '@/services/files/uploads/uploads'
import { Posts } from '@/services/posts/posts'
import type { PostForm } from '@/services/posts/records'
import { Quill } from '@/services/quill'
import { Slot } from '@/services/slots/slots'
import { Tree } from '@/services/workspaces/tree/tree'
import { isWaiting, sendOnce } from './findSentPost'
import type { EditorDrafts } from './drafts'
import { getDialog, getMentioned, getOpened, getTexts, type Editor } from './editor'
import { joinPost } from './joinPost'
import { findNews } from './readers'
import { explain, followRefusal, isMissed, newForm } from './refusal'
import { hasNewForm, readPlace } from './renewal'

export const isBusy = (editor: Editor) => isTaken(editor, 'send')

/** Whoever has closed the form meanwhile stays where they are, perhaps with another post. */
const isHere = ({ suggest, form }: Editor) => suggest || Composer.form === form

const makeBody = (editor: Editor, isPreview = false) =>
  toBody(editor, {
    mentionUserIds: Quill.getOnlyNewMentions(getMentioned(editor), editor.prevMentionsUserIds),
    isPreview,
  })

/** Its writer has chosen readers, and the data feed takes none any more. A post that is out has its readers. */
const isForAllNow = (editor: Editor) =>
  Boolean(editor.form.targetUsers?.length) && !isSubscriptionLess(editor) && !isEditing(editor)

/** Whoever has closed the form while it waited reads which post this is about. */
function isMeant(editor: Editor, text: string) {
  const beginning = getBeginning({ content: getTexts(editor).find(Boolean) })
  return askOnce(`${beginning} ${text}`, () =>
    isConfirmed({ subject: isHere(editor) ? null : beginning, text, button: warning('SEARCH_CONFIRM') }),
  )
}

/** Asks before all readers of its data feed read what was written to some of them. */
async function isOpeningMeant(editor: Editor) {
  if (isForAllNow(editor) && !(await isMeant(editor, t('UI_NO_RECIPIENTS_ANY_MORE')))) return false
  const labels = getOpened(editor).map(({ label }) => label)
  if (labels.length && !(await isMeant(editor, tHtml('UI_ANSWERS_OPENED', { labels: labels.join(', ') })))) return false
  editor.confidential = []
  return true
}

const failed = { failed: 'POST_REPORT_FAIL', duration: 3500 }

function send(editor: Editor, body: PostForm): Promise<unknown> {
  if (editor.isReview) return Posts.publish(body, toChecksum(editor.reviewed))
  if (workspaceHasCustomForm(editor)) return Posts.addCustomForm(body)
  return body.id ? Posts.edit(body) : Posts.add(body)
}

/**
 * Sends the post, once. Whatever goes wrong, the form stays open as it was, and "changed" says that it asks for something
 * else by now.
 */
export async function submit(editor: Editor, drafts: EditorDrafts, isDraft = false) {
  if (isBusy(editor) || showUnread()) return
  editor.form.is_draft = isDraft
  let sent: PostForm | null = null
  let isChanged = false
  const reload = whileHere(reloadState)
  const isSame = watchPerson()
  const text = await drafts.press()
  async function sendJoined(): Promise<void> {
    if (!(await settleFiles(editor.form.attachments))) return
    const place = await readPlace(editor)
    isChanged = place ? await hasNewForm(editor, drafts, Promise.resolve(place)) : false
    if (isChanged) return void tell(newForm)
    if (!isDraft && !(await isOpeningMeant(editor))) return
    const joined = await joinPost(editor, drafts.getChanges())
    if (!joined) return
    const news = isDraft ? null : await findNews(editor, joined, place)
    if (news) {
      if (!(await isMeant(editor, news.text))) return news.show?.()
      editor.feed = news.feed ?? editor.feed
      editor.isForFew = Boolean(editor.workspace?.is_secret)
    }
    if (!text.isThere()) throw closed // its writer has deleted it meanwhile
    const body = makeBody(joined)
    drafts.saveDraft()
    const isStored = isEditing(editor)
    const answer = await sendOnce(editor, text, body, (sent) => quietly(sendFresh(() => send(editor, sent))))
    sent = !isStored && isWaiting(answer) ? { ...body, waiting_for_review: true } : body
  }
  await whilePressed(text.draft, () =>
    act(editor, 'send', {
      send: () => sendForm(editor.form, sendJoined).catch((failure) => explain(editor, drafts, failure)),
      ...failed,
      failed: (failure) => (isMissed(editor, failure) ? '' : (getReason(failure) ?? failed.failed)),
      refused: (refusal) => isSame() && followRefusal(editor, drafts, refusal, reload),
    }),
  )
  if (!sent) return isChanged ? 'changed' : 'kept'
  keepTaken(editor, 'send') // it stays in sight for a moment
  drafts.removeDraft()
  afterSubmit(editor, sent, reload)
}

/** Closes the editor, shows the points, and then one more thing: a notice or the post. */
function afterSubmit(editor: Editor, body: PostForm, reload: () => void) {
  const { form, workspace, isReview } = editor
  const isOpen = isHere(editor)
  if (isOpen) {
    QVDevice.closeKeyboard()
    PreviewPost.cancel()
    Composer.cancel()
  }
  /** Of what waits for a moderator. */
  const leaveList = () => dropDecided(Posts.find(form.id!) ?? form, reload)
  if (isReview) {
    tell('POST_ADDED_OK')
    return leaveList()
  }
  if (editor.suggest) return Broadcast.dispatch('topAmbassador:formSent')
  if (form.suggest) return Broadcast.dispatch('topAmbassador:postSuggestedEdited', { post: form })
  // Points are for what is sent: drafts and changes earn none.
  if (workspace?.rewards && !isEditing(editor) && !form.is_draft)
    runAction('showReward', { points: workspace.rewards, workspace })

  const notice = findNotice(editor, body)
  if (notice) {
    if (notice !== 'DRAFT') noteSentForLater()
    const text = { title: t(`POST_${notice}_ALERT_TITLE`), text: t(`POST_${notice}_ALERT_TEXT`) }
    if (isOpen) {
      const isRead = ask(Alert.showConfirm(text))
      if (notice === 'DRAFT' || notice === 'REVIEW') return isRead.then(() => leaveNotice(editor))
    } else Alert.showToast(text) // it asks nothing of whoever writes the next post
    return reload()
  }
  tell(isEditing(editor) && !isReleasing(editor) ? 'POST_UPDATED_OK' : 'POST_ADDED_OK')
  if (isReleasing(editor) && isWithin('auth.*.review')) return leaveList()
  if (isOpen) return showPost(editor)
  // Its writer has gone on reading.
  if (!isEditing(editor)) Broadcast.dispatch('posts:update-tree', { workspace_id: workspace!.id })
  reload()
}

function leaveNotice({ form }: Editor) {
  if (form.slot && hasState('auth.slots.slot')) Slot.goToSlot(form.slot, true)
  else if (form.id && form.waiting_for_review) go(Config.getHomeStateName())
}

/** Leads to where a new post is, and to the folder into which an older one was moved. */
function showPost(editor: Editor) {
  const { workspace, folder } = editor
  const params = { category: workspace!.category.id, workspace: workspace!.id, ...(folder && { folder: folder.id }) }
  if (isEditing(editor)) {
    const isMoved = folder && Route.params.folder && Number(Route.params.folder) !== folder.id
    return isMoved ? go('auth.posts.folder', params) : reloadState()
  }
  const kind = folder ? 'folder' : 'workspace'
  const state = `auth.${Tree.getView()}.${kind}`
  return go(hasState(state) ? state : `auth.posts.${kind}`, params)
}

/** Shows the post as it will be, even when it still lacks something. */
export function previewPost(editor: Editor) {
  return act(editor, 'preview', {
    send: () => Posts.getPostPreview(makeBody(editor, true)),
    isAside: true,
    ...failed,
    settle(post) {
      if (Modal.isOpen(getDialog(editor))) PreviewPost.show({ post, isPostPreview: true })
    },
  })
}
