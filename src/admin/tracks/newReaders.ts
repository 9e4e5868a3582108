/*
 * Compares a track before and after a change, names those who gain access to it, and lists the
 * unposted slots they will then see.
 */
import { t } from '@/core/translations/translate'
import { nameOf } from '@/services/newReaders/feeds'
import type { Shown } from '@/services/newReaders/question'
import { Slot } from '@/services/slots/slots'
import type { TrackForm } from './trackPanel'

const findNew = <Entry extends { id: number }>(now: Entry[] = [], before: Entry[] = []) =>
  now.filter(({ id }) => !before.some((known) => Number(known.id) === Number(id)))

/** Whoever administers a track, or writes in one of its data feeds, reads what others have planned for it. */
export async function findShownByTrack(after: TrackForm, before?: TrackForm): Promise<Shown | null> {
  if (!before) return null
  // With the switch off nobody counts as administering. Turning it on therefore makes all
  // trackAdmins new, even if the list itself hasn't changed.
  const [administering, known] = [after, before].map((track) => (track.onlyAdminsHandleTrack ? track.trackAdmins : []))
  const readers = [
    ...findNew(administering, known).map(nameOf),
    ...findNew(after.workspaces, before.workspaces).map(({ name }) => `${t('UI_CONTRIBUTORS')} ${name}`),
  ]
  // Stops before the request for slots, which is needed only when somebody is new.
  if (!readers.length) return null
  const { slots } = await Slot.getAllByTrack({ track: after.id })
  const planned = slots.filter(({ user, status }) => user && status !== 'posted')
  return { readers, things: { UI_POSTS_TITLE: planned.map(({ title, track }) => title || track.name) } }
}
