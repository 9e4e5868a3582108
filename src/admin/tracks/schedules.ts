/*
 * Asks for a period, counts the track's slots in it with a dry run, has that count confirmed and
 * only then deletes them. Count and deletion are the same request, told apart by one flag. A
 * dismissed prompt, a missing count or a falsy answer of the second `act` ends it with false.
 */
import { Alert } from '@/core/alert/alert'
import { ask, tell, warning } from '@/core/alert/questions'
import { toMoment } from '@/core/moments'
import { t } from '@/core/translations/translate'
import { act } from '@/services/actions'
import { see } from '@/services/decisions'
import type { PublicationTrack } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'

/** Takes the slots of a period away, once somebody knows how many they are. Returns whether it was done. */
export async function deleteSlotsByDates(track: PublicationTrack) {
  const period = await ask(
    Alert.showPromptPeriod({
      title: t('REMOVE_SLOTS_BY_DATES'),
      subject: track.name,
      text: t('REMOVE_SLOTS_BY_DATES_TEXT'),
      placeholder: t('QV_CREATE_CAMPAIGN_DATE_START_PLACEHOLDER'),
      placeholder_end: t('UI_END_DATE'),
      defaultValue: new Date(),
      button: { label: t('POST_JOIN_DOC_VALIDATE'), classes: ['bold'] },
    }),
  )
  if (!period) return false
  // Both days count as a whole: somebody may choose the same one twice.
  const start = toMoment(period.start * 1000).startOf('day')
  // With the 5th chosen twice, the period runs from its 00:00:00 to its 23:59:59. `unix()` turns
  // both back into seconds, the unit the prompt answers in.
  const end = toMoment(period.end * 1000).endOf('day')
  const remove = (dryRun: boolean, state?: string) =>
    Slot.deleteSlotsByTrackAndDate(track.id, start.unix(), end.unix(), dryRun, state)
  let slotCount: number | undefined
  await act(track, 'slots', { send: () => remove(true), settle: ({ total_slots }) => (slotCount = total_slots) })
  // Undefined means that `settle` brought no count. A count of 0 isn't undefined and goes on to
  // the question.
  if (slotCount === undefined) return false
  // The decision rests on the count, so a further dry run is how it is read anew.
  const load = async () => ({ slotCount: (await remove(true)).total_slots })
  const seen = see({ slotCount }, (now) => now.slotCount, { load })
  const question = {
    title: t('REMOVE_SLOTS_BY_DATES_TITLE'),
    subject: track.name,
    text: t('REMOVE_SLOTS_BY_DATES_COUNT', { slotCount }),
    button: warning('SEARCH_CONFIRM'),
  }
  if (!(await act(track, 'slots', { question, seen, send: (state) => remove(false, state) }))) return false
  tell('REMOVE_SLOTS_BY_DATES_CONFIRM', 3000)
  return true
}
