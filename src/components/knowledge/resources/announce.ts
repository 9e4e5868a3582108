/*
 * Opens a dialog with two required texts and sends them by way of the drafts, under a key of its
 * own for each record.
 */
import { askForTexts } from '@/components/ui/alert/askUntilSent'
import { choice } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

/** Tells the readers of a folder or binder what is new. The words stay until they have been sent. */
export function announce(kind: 'category' | 'article', id: number, text = 'UI_ANNOUNCE_TEXT') {
  const dialog = {
    title: t('ADMIN_USERS_SEND_NOTIFICATION_LABEL'),
    text: t(text),
    button: choice('CHANNEL_SEND_MESSAGE'),
    textAreas: ['NOTIFICATION_TITLE_LABEL', 'UI_NOTIFICATION_TEXT'].map((label) => ({
      label: t(label),
      required: true,
    })),
  }
  // Folder 12 gets 'category/12' and binder 12 'article/12', so equal ids don't share a draft.
  const draft = { name: 'resource-news.drafts', key: `${kind}/${id}` }
  return askForTexts(draft, dialog, (texts, { failed }) => {
    // The texts come in the order of textAreas: title first, content second.
    const [title, content] = texts.map((typed) => typed.trim())
    const send = () =>
      new Drafts(draft.name).sendOnce(draft.key, { title, content }, (news) => SharedDocuments.announce(kind, id, news))
    return act(dialog, 'sending', { send, failed })
  })
}
