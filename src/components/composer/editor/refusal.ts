import { Composer } from '@/components/composer/composer'
import { giveBack } from '@/core/alert/giveBack'
import { isConfirmed } from '@/core/alert/questions'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { getReason, refuseAs } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { striptags } from '@/presentation/text'
import { workspaceHasCustomForm } from '@/services/composer/options'
import { findWritable } from '@/services/composer/writableWorkspaces'
import { copyRecord } from '@/services/copyRecord'
import { Posts } from '@/services/posts/posts'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { EditorDrafts } from './drafts'
import { findFolder, getTexts, setFolder, type Editor } from './editor'
import { hasNewForm } from './renewal'

const lostFolder = 'REFUSED_FOLDER'
const published = 'REFUSED_PUBLISHED'
export const newForm = 'REFUSED_FORM'

/** When the folder of a post has gone, its writer can choose another one. */
async function dropLostFolder(editor: Editor) {
  const { folder, workspace } = editor
  if (!folder || !workspace) return false
  Posts.resetCache()
  const answer = await quietly(Workspaces.getWorkspaceFolders(workspace.id)).catch(() => null)
  if (!answer || findFolder(answer.folders ?? [], folder.id)) return false
  setFolder(editor, null)
  Object.assign(editor, { folderFromStateParams: false, showOptions: true })
  workspace.folders = answer.folders
  return true
}

/** A moderator was quicker than the author, who was still correcting the post. */
async function isPublishedMeanwhile({ form, isReview }: Editor) {
  if (!form.id || !form.waiting_for_review || isReview) return false
  const now = await quietly(Posts.readPost(form.id)).catch(() => null)
  return now ? !now.waiting_for_review : false
}

/** Servers may refuse a post without a word about its folder, or about what has become of it. */
export async function explain(editor: Editor, drafts: EditorDrafts, failure: ErrorBody): Promise<never> {
  const isRefusal = failure.status >= 400 && failure.status < 500 && failure.status !== 401
  if (isRefusal && (await isPublishedMeanwhile(editor))) throw refuseAs(published)
  if (isRefusal && (await dropLostFolder(editor))) throw refuseAs(lostFolder)
  throw isRefusal && (await hasNewForm(editor, drafts)) ? refuseAs(newForm) : failure
}

/** Whoever has gone on to something else doesn't come back to a post or data feed that has gone. */
export const isMissed = ({ form, isReview, suggest }: Editor, failure: ErrorBody) =>
  isRefused(failure) && Composer.form !== form && !isReview && !suggest

const toWords = (editor: Editor) => getTexts(editor).map(striptags).filter(Boolean).join('\n\n')

/** What is left to do with a post that can't be sent from here any more. */
export async function followRefusal(editor: Editor, drafts: EditorDrafts, refusal: ErrorBody, reload: () => void) {
  const { form, isReview, suggest } = editor
  const isHere = Composer.form === form
  if ([lostFolder, newForm].includes(getReason(refusal)!)) return
  if (isMissed(editor, refusal)) return giveBack(refusal, toWords(editor))
  if (isReview) {
    if (isHere && !drafts.isBegun()) Composer.cancel()
    Posts.resetCache()
    return reload()
  }
  if (!isHere || suggest || form.slot || workspaceHasCustomForm(editor)) return
  if (getReason(refusal) === published) return
  Posts.resetCache() // and with it the tree, which says where one may write
  const tree = await quietly(Tree.getTreeFromServer()).catch(() => null)
  if (tree && !findWritable(tree).writableWorkspaces.length) return giveBack(refusal, toWords(editor))
  const button = { label: t('MODAL_COMPOSER_SELECT_WORKSPACE'), classes: ['bold'] }
  if (!(await isConfirmed({ text: t('UI_PUBLISH_ELSEWHERE'), button }))) return
  const written = { ...copyRecord(form), blog_article: form.article }
  Composer.reset(true)
  await Composer.show({ fromPost: written })
}
