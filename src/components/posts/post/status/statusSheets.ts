import { Alert } from '@/core/alert/alert'
import { t } from '@/core/translations/translate'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'

/** The sheet in which a post gets another status. */
export const showStatuses = (statuses: WorkspacePostStatus[], choose: (status: WorkspacePostStatus) => void) =>
  Alert.showActionSheet({
    title: t('UPDATE_THE_STATUS'),
    text: t('UPDATE_THE_STATUS_TEXT'),
    buttons: statuses.map((status) => ({
      label: status.action_label,
      icon: { type: 'circle', color: status.color },
      callback: () => choose(status),
    })),
  })

/** Nobody else can comment after a final status: the reader may want the last word. */
export const offerLastReply = (setStatus: () => void, reply?: () => void) =>
  Alert.showActionSheet({
    title: t('CONFIRM_FINAL_STATUS_COMMENT'),
    text: t('CONFIRM_FINAL_STATUS_COMMENT_TEXT'),
    buttons: [
      { label: t('CONFIRM_FINAL_STATUS_COMMENT_CANCEL'), callback: setStatus },
      ...(reply ? [{ label: t('CONFIRM_FINAL_STATUS_COMMENT_ACTION'), callback: reply }] : []),
    ],
  })
