import { reactive, watch } from 'vue'
import { Alert } from '@/core/alert/alert'
import { ask, choice } from '@/core/alert/questions'
import type { ErrorBody } from '@/core/http'
import { isFinal } from '@/core/refusals'
import { t } from '@/core/translations/translate'
import { Drafts } from '@/services/drafts/drafts'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'

/** Tells the readers of a folder or binder what is new. The words stay until they have been sent. */
export async function announce(kind: 'category' | 'article', id: number, text = 'UI_ANNOUNCE_TEXT') {
  const drafts = new Drafts<{ texts: string[] }>('resource-news.drafts')
  const place = `${kind}/${id}`
  const known = drafts.get(place)?.texts ?? []
  const fields = reactive(
    [t('NOTIFICATION_TITLE_LABEL'), t('UI_NOTIFICATION_TEXT')].map((label, index) => ({
      label,
      value: known[index] ?? '',
      required: true,
    })),
  )
  const getTexts = () => fields.map(({ value }) => value.trim())
  const stop = watch(fields, () => {
    const texts = getTexts()
    if (texts.some(Boolean)) drafts.set(place, { texts })
    else drafts.remove(place)
  })
  const dialog = {
    title: t('ADMIN_USERS_SEND_NOTIFICATION_LABEL'),
    text: t(text),
    button: choice('CHANNEL_SEND_MESSAGE'),
    textAreas: fields,
  }
  while (await ask(Alert.showTextArea(dialog))) {
    const [title, content] = getTexts()
    try {
      await SharedDocuments.announce(kind, id, { title, content })
      drafts.remove(place)
      break
    } catch (failure) {
      if (isFinal(failure as ErrorBody)) break // the request layer has shown the failure
    }
  }
  stop()
}
