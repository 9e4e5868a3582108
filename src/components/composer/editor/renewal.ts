import { onScopeDispose } from 'vue'
import { isCancelled } from '@/core/alert/alert'
import { followChanges } from '@/core/changes'
import { quietly, type ErrorBody } from '@/core/http'
import { isFinal } from '@/core/refusals'
import { askThere } from '@/services/askThere'
import { isFilled } from '@/services/composer/answers'
import { isSubscriptionLess } from '@/services/composer/options'
import { renewForm } from '@/services/composer/renewedForm'
import { isSubmittable } from '@/services/composer/submission'
import type { Workspace } from '@/services/workspaces/records'
import { Workspaces } from '@/services/workspaces/workspaces'
import type { EditorDrafts } from './drafts'
import { followSettings, getInputs, hasChoices, type Editor } from './editor'

/**
 * How the data feed is by now. Without an answer, nothing is published that might reach others than its writer means, or too
 * early; all else goes as the form was known. A server that says nothing of it to this person keeps nobody from writing.
 */
export async function readPlace(editor: Editor, isDraft = false) {
  const { workspace, isForFew } = editor
  if (!workspace) return null
  const mayHarm = !isDraft && (isForFew || isSubscriptionLess(editor) || hasChoices(editor))
  return quietly(askThere(() => Workspaces.getWorkspaceInfos(workspace.id))).catch((failure: ErrorBody) => {
    if (isCancelled(failure) || (mayHarm && !isFinal(failure))) throw failure
    return null
  })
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

/** Whoever writes to a few reads that others have come as soon as the server tells of it. */
export function followReaders(editor: Editor) {
  const { workspace } = editor
  if (!workspace || !editor.isForFew) return
  onScopeDispose(
    followChanges(['workspaces'], async () => {
      const now = await quietly(Workspaces.getWorkspaceInfos(workspace.id)).catch(() => null)
      if (now) workspace.is_secret = now.is_secret
    }),
  )
}
