/*
 * Sends a post's event to the phone's calendar on Android and iOS, and opens an address for the
 * calendar file on everything else. Success and failure on the phone are both told to the reader.
 */
import { tell } from '@/core/alert/questions'
import { Config } from '@/core/config/config'
import { QVDevice } from '@/core/device/device'
import { Phone } from '@/core/device/phone'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { toMoment } from '@/presentation/dates'
import { nameLinks } from '@/presentation/html/nameLinks'
import { striptags } from '@/presentation/text'
import { PostExports } from '@/services/posts/exports'
import type { Post } from '@/services/posts/records'

/** Into the phone's own calendar; elsewhere as a calendar file. */
export async function downloadEvent({ id, event }: Post) {
  const { platform } = QVDevice.getDevice()
  if (platform !== 'android' && platform !== 'ios') return Config.openUrl(PostExports.downloadPostEvent(id))
  const { title = '', organizer = '', comment, dateStart, dateEnd } = event!
  try {
    // Inside the notes `nameLinks` must run before `striptags`: once the tags are gone, so are the
    // addresses in them.
    await Phone.addCalendarEvent({
      title,
      location: '',
      notes: `${punctuate(t('POST_EVENT_ORGANIZER_LABEL'), ':', organizer)}\n\n${striptags(nameLinks(comment ?? ''))}`,
      start: toMoment(dateStart).toDate(),
      end: toMoment(dateEnd).toDate(),
    })
    tell('EVENT_HAS_BEEN_REGISTERED', 5500)
  } catch (failure) {
    // Anything can be thrown, so what isn't an Error is shown as text.
    alert(`Error: ${failure instanceof Error ? failure.message : failure}`)
  }
}
