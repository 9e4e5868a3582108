import { onScopeDispose } from 'vue'
import { followChanges } from '@/core/changes'
import { quietly } from '@/core/http'
import { askIfMissed } from '@/services/askIfMissed'
import { isFilled } from '@/services/composer/answers'
import { isSubscriptionLess, workspaceHasCustomForm } from '@/services/composer/options'
import { renewForm } from '@/services/composer/renewedForm'
import { isSubmittable } from '@/services/composer/submission'
import { pickOpenings } from '@/services/workspaces/readers'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { EditorDrafts } from './drafts'
import { followSettings, getInputs, hasChoices, type Editor } from './editor'

/**
 * How the data feed is by now, if a post rests on what no event tells: servers pass over the answer to a question that they no
 * longer ask, over recipients whom they no longer need, and over a date that they no longer offer. Nor does any say who has come
 * to a data feed that not every colleague reads.
 */
export async function readPlace(editor: Editor) {
  const { workspace, feed } = editor
  if (!workspace) return undefined
  const isClosed = !feed?.openTo.includes('internals')
  const rests = isClosed || workspaceHasCustomForm(editor) || isSubscriptionLess(editor) || hasChoices(editor)
  return askIfMissed(rests ? 0 : feed?.at, () => Workspaces.getWorkspaceInfos(workspace.id))
}

/**
 * A data feed may ask for something else than when its form was opened, or when the client last heard of it. Returns
 * whether somebody has to look at their post again: an answer has lost its question, or something is asked for besides.
 * All that was written stays.
 */
export async function hasNewForm(editor: Editor, drafts: EditorDrafts, newest?: Promise<Workspace>) {
  const { workspace, isReview, isPreview } = editor
  if (!workspace || isPreview) return false
  const now = await (newest ?? quietly(Workspaces.getWorkspaceInfos(workspace.id))).catch(() => null)
  if (!now) return false
  if (isReview) {
    // Its form belongs to the writer. A moderator still chooses the folder.
    workspace.post_must_be_in_folder = now.post_must_be_in_folder
    followSettings(editor)
    return !isSubmittable(editor)
  }
  const known = editor.lost.length
  const answered = getInputs(editor).filter((input) => input.hidden && isFilled(input))
  editor.confidential.push(...answered.map(({ id }) => id))
  drafts.changeForm(() => {
    editor.lost.push(...renewForm(editor, now))
    followSettings(editor)
  })
  if (!drafts.isBegun()) editor.isForFew = Boolean(now.is_secret)
  return editor.lost.length > known || !isSubmittable(editor)
}

/** Whoever writes reads for whom the data feed is by now as soon as the server tells of it. */
export function followReaders({ workspace, isPreview }: Editor) {
  if (!workspace || isPreview) return
  onScopeDispose(
    followChanges(['workspaces'], async () => {
      const now = await quietly(Workspaces.getWorkspaceInfos(workspace.id)).catch(() => null)
      if (now) Object.assign(workspace, pickOpenings(now))
    }),
  )
}
