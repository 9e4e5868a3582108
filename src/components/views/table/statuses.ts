import { Alert } from '@/core/alert/alert'
import { RoleStore } from '@/core/roles'
import { t } from '@/core/translations/translate'
import { PreviewPost } from '@/components/posts/previewPost/previewPost'
import { act } from '@/services/actions'
import { Comments } from '@/services/posts/comments/comments'
import { Posts } from '@/services/posts/posts'
import type { Workspace } from '@/services/workspaces/records'
import type { TableRow } from './rows'

export const canEditPostStatus = ({ post_status }: TableRow, { id, post_status: statuses }: Workspace) =>
  RoleStore.has(`${id}_ADMIN`) && Boolean(statuses?.length) && !post_status?.final

/** The comment that tells of the status follows once the status is set. */
async function setPostStatus(row: TableRow, statusId: number) {
  const isSet = await act(row, 'status', {
    send: () => Posts.applyPostStatus(row.id, statusId),
    settle(status) {
      row.status = status
      Posts.resetCache()
    },
  })
  if (isSet)
    act(row, 'statusComment', { send: () => Comments.addPostStatus({ post_id: row.id, post_status_id: statusId }) })
}

/** Nobody can answer after a final status: the post opens for whoever wants to do so first. */
const offerLastReply = (row: TableRow, statusId: number) =>
  Alert.showActionSheet({
    title: t('CONFIRM_FINAL_STATUS_COMMENT'),
    text: t('CONFIRM_FINAL_STATUS_COMMENT_TEXT'),
    buttons: [
      { label: t('CONFIRM_FINAL_STATUS_COMMENT_CANCEL'), callback: () => void setPostStatus(row, statusId) },
      { label: t('CONFIRM_FINAL_STATUS_COMMENT_ACTION'), callback: () => void PreviewPost.showById(row.id) },
    ],
  })

export const editPostStatus = (row: TableRow, { post_status = [] }: Workspace) =>
  Alert.showActionSheet({
    title: t('UPDATE_THE_STATUS'),
    text: t('UPDATE_THE_STATUS_TEXT'),
    buttons: post_status.map(({ id, action_label, color, final }) => ({
      label: action_label,
      icon: { type: 'circle', color },
      callback: () => void (final ? offerLastReply(row, id) : setPostStatus(row, id)),
    })),
  })
