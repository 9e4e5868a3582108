/*
 * Lets a workspace administrator change the status of a post from its table row. editPostStatus
 * shows the statuses and sets an ordinary one at once, while a final one first passes through an
 * offer to write a last reply. setPostStatus then updates the row, sends the choice and carries
 * the result over to the stored post.
 */
import { announce } from '@/core/alert/announce'
import { RoleStore } from '@/core/roles'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { findObstacle } from '@/components/posts/comments/target'
import { offerLastReply, showStatuses } from '@/components/posts/post/status/statusSheets'
import { PreviewPost } from '@/components/posts/previewPost/previewPost'
import { choose } from '@/services/choices'
import { complete } from '@/services/posts/comments/completions'
import { Posts } from '@/services/posts/posts'
import { applyStatus } from '@/services/posts/postStatus/applyStatus'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'
import type { Workspace } from '@/services/workspaces/records'
import { takeStatus, type TableRow } from './rows'

/**
 * A row whose post_status is final is closed to further changes, and a workspace without statuses
 * offers none.
 */
export const canEditPostStatus = ({ post_status }: TableRow, { id, post_status: statuses }: Workspace) =>
  RoleStore.has(`${id}_ADMIN`) && Boolean(statuses?.length) && !post_status?.final

/**
 * Ids are compared as numbers, so "3" equals 3. A row without a status gives NaN, which equals
 * nothing, so no choice counts as current.
 */
const isCurrent = ({ status, post_status }: TableRow, { id }: WorkspacePostStatus) =>
  Number(status?.id ?? post_status?.id) === Number(id)

/** The comment that tells of the status follows once the status is set. */
async function setPostStatus(row: TableRow, chosen: WorkspacePostStatus, workspace: Workspace) {
  await choose<TableRow['status'], WorkspacePostStatus>(row, 'status', {
    from: row.status ?? row.post_status,
    to: chosen,
    by: (status) => Number(status?.id),
    show: (status) => takeStatus(row, status),
    send: () => applyStatus(row.id, chosen, workspace),
    // The post may not be in the store; if it is, it takes the status too, so that other places
    // showing it agree with the row.
    settle(status) {
      const post = Posts.find(row.id)
      if (post) post.post_status = status
      announce(punctuate(t('POST_STATUS_LABEL'), ':', status.label))
      return status
    },
    // Skipped when the row has meanwhile moved on to another status, since the comment would then
    // tell of one that no longer holds.
    complete: () => void (isCurrent(row, chosen) && complete({ post_id: row.id, post_status_id: chosen.id })),
  })
}

/** To have the last word, the reader opens the post. Not everybody may comment on each. */
async function finish(row: TableRow, chosen: WorkspacePostStatus, setStatus: () => void) {
  const [post] = await Posts.getPostById(row.id)
  const reply = () => PreviewPost.show({ post, lastStatusId: chosen.id })
  // The status isn't set here: setStatus is handed on with the offer. If something keeps the
  // reader from commenting, no reply is passed along.
  offerLastReply(setStatus, findObstacle({ postItem: post }) ? undefined : reply)
}

export const editPostStatus = (row: TableRow, workspace: Workspace) =>
  showStatuses(workspace.post_status ?? [], (chosen) => {
    // Picking the status the row already has sends nothing.
    if (isCurrent(row, chosen)) return
    const setStatus = () => void setPostStatus(row, chosen, workspace)
    if (chosen.final) void finish(row, chosen, setStatus)
    else setStatus()
  })
