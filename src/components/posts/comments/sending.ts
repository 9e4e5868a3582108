import { Alert } from '@/core/alert/alert'
import { tell } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { act, isActing } from '@/services/actions'
import { Comments } from '@/services/posts/comments/comments'
import type { Comment } from '@/services/posts/comments/records'
import { ForbiddenWords } from '@/services/posts/forbiddenWords/forbiddenWords'
import { Quill } from '@/services/quill/quill'
import { readMentions } from '@/components/ui/controls/richText/contents'
import { hasText, type Draft } from './drafts'
import { toTarget, type TargetProps } from './target'

const getMentioned = (text: string) => Quill.extractMentions(readMentions(text))

export const isSending = (draft: Draft) => isActing(draft, 'send')
export const isSendable = (draft: Draft) => hasText(draft) && !draft.uploads && !isSending(draft)

/** What a draft says to the server; whoever was mentioned before isn't told again. */
function toForm({ content, attachments, link, original }: Draft, target: TargetProps, comment?: Comment) {
  return {
    id: comment?.id,
    content,
    attachments: attachments.map(({ native: _, ...file }) => file),
    link,
    ...toTarget(target),
    mentionUserIds: Quill.getOnlyNewMentions(getMentioned(content), getMentioned(original)),
    has_forbidden_word: ForbiddenWords.hasMatches(content),
  }
}

/** Sends a new comment, or the changes to one. `done` gets it, unless a new one goes through moderation first. */
export async function sendComment(
  draft: Draft,
  target: TargetProps,
  { comment, drop, done }: { comment?: Comment; drop: () => void; done: (comment: Comment) => void },
) {
  if (!isSendable(draft)) return
  const form = toForm(draft, target, comment)
  let isHeld = false
  const isSent = await act(draft, 'send', {
    send: () => (comment ? Comments.edit(form) : Comments.add(form)),
    failed: comment ? 'COMMENT_UPDATE_FAIL' : 'COMMENT_ADD_FAIL',
    settle(answer) {
      drop()
      isHeld = form.has_forbidden_word && (!comment || Boolean(answer.waiting_for_review))
      if (comment || !isHeld) done(answer)
    },
  })
  if (isHeld)
    return Alert.showConfirm({ title: t('POST_REVIEW_ALERT_TITLE'), text: t('POST_REVIEW_ALERT_TEXT') }).catch(() => {})
  if (isSent) tell(comment ? 'COMMENT_UPDATED' : 'COMMENT_ADDED')
}
