import { toRaw } from 'vue'
import { Alert } from '@/core/alert/alert'
import { askBeforeLeaving } from '@/core/page/leaving'
import { renewScreen } from '@/core/page/renewal'
import { getFailureWords } from '@/core/refusals'
import { t, tHtml } from '@/core/translations/translate'
import { heirs, isActing } from '@/services/actions'

function getTitle(record: object) {
  const { title, name, label } = record as Record<string, unknown>
  return [title, name, label].find((text): text is string => Boolean(text) && typeof text === 'string')
}

/**
 * The form of a record is left while `act` sends it: its writer reads that it goes on, and then how it ends, wherever they
 * are. `screen` is the state that lists such records, where that doesn't follow by itself.
 */
export function handOver(record: object, action: string, screen?: string) {
  const about = [toRaw(record), action]
  const say = (text: string) => Alert.showToast({ title: getTitle(record), text, about })
  say(tHtml('UI_GOES_ON'))
  // Closed before the answer, the page could tell nobody how it ends.
  const stop = askBeforeLeaving({ isThere: () => isActing(record, action) })
  heirs.set(toRaw(record), (isDone, failure) => {
    stop()
    if (failure) return say(tHtml('UI_LEFT_REFUSED', { reason: t(getFailureWords(failure)) }))
    if (!isDone) return Alert.dropToast(about) // they would rather go on writing
    say(tHtml('UI_LEFT_SAVED'))
    renewScreen(screen)
  })
}
