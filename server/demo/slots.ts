/*
 * Sets up the demo's publishing slots: two tracks with weekly schedules, bookings in various
 * states, and the posts written for them. Tracks and schedules are stored first, then
 * `slots.provide()` is called, and the bookings pick their slots out of `slots.all` by track, week
 * and rank. `write` creates the post for a booked slot and ties the two together. Slots of last
 * week are inserted directly, and a refused booking two weeks ahead closes the set. These steps
 * build on each other's ids, so their order can't be changed freely.
 */
import type { WeekDay } from '../../src/services/slots/weekDays'
import { mondayOf } from '../dates'
import type { Post } from '../records/posts'
import { type StoredSlot, type StoredTrack, newSlot } from '../records/slots'
import { defineDemo } from './fill'
import { blankComment } from '../records/discussions'
import { demoWorkspaces } from './workspaces'
import { toHtml } from './writing'

type Time = [day: WeekDay, hour: number, minute: 0 | 30]

/** These slots last until Sunday, so that on every day of the week there are some of each kind. */
const untilSunday = (...days: WeekDay[]): [Time, Time][] =>
  days.map((day) => [
    [day, 7, 0],
    ['sunday', 23, 30],
  ])

/**
 * `weekly` is not part of a stored track: it is taken off before the insert and becomes one
 * schedule per entry. A day named twice, like 'monday', gives two schedules with the same times.
 */
const tracks: (Partial<StoredTrack> & Pick<StoredTrack, 'name' | 'color'> & { weekly: [Time, Time][] })[] = [
  {
    name: 'Écrans des magasins',
    color: '#0369a1',
    description:
      '<p>Une idée par écran, lisible en <b>dix secondes</b> : un titre, une photo nette, deux phrases au plus.</p>',
    workspaceIds: [demoWorkspaces.screens],
    isAutoBooking: true,
    displayHourEmailPush: true,
    weekly: untilSunday('monday', 'monday', 'tuesday', 'wednesday', 'thursday', 'friday'),
  },
  {
    name: 'La lettre du réseau',
    color: '#a21caf',
    description:
      '<p>Dites en quelques mots de qui ou de quoi vous voulez parler : nous évitons ainsi les doublons.</p>',
    workspaceIds: [demoWorkspaces.letter],
    onlyAdminsHandleTrack: true,
    weekly: [
      ...untilSunday('monday', 'monday', 'wednesday'),
      [
        ['tuesday', 9, 0],
        ['tuesday', 12, 0],
      ],
      [
        ['thursday', 14, 0],
        ['thursday', 18, 30],
      ],
    ],
  },
]

/**
 * Describes who holds a slot and, when there are `words`, the post written for it. Without
 * `words`, `files` and `post` have no effect.
 */
interface Booked {
  /**
   * Index into `tracks`, and so into `ids`, which keeps the same order. Reordering the tracks
   * would move the bookings to the other one.
   */
  track: 0 | 1
  /** 0 for this week, 1 for the next one. */
  week: 0 | 1
  /** Its position among the slots of that week, by their start. */
  index: number
  who: string
  title: string
  description: string
  isWaiting?: boolean
  words?: string
  files?: string[]
  /**
   * 'draft' is still being written, 'handed in' waits for review, and 'ready' has been reviewed
   * and is dated for the start of the slot.
   */
  post?: 'draft' | 'handed in' | 'ready'
}

/**
 * Each `index` must exist among the slots of its track and week. Two bookings with the same track,
 * week and index would land on one slot, the later one overwriting the holder.
 */
const bookings: Booked[] = [
  {
    track: 0,
    week: 0,
    index: 0,
    who: 'employee@demo.test',
    title: 'Rempoter sans stress',
    description: 'Les trois gestes que je montre aux clients, en photos.',
  },
  {
    track: 0,
    week: 0,
    index: 1,
    who: 'employee@demo.test',
    title: 'La grainothèque ouvre',
    description: 'Où la trouver et comment s’en servir.',
    words: '**Prenez des graines, rapportez-en**\nLe meuble à tiroirs est à l’entrée du rayon jardin.',
    files: ['semis'],
    post: 'draft',
  },
  {
    track: 0,
    week: 0,
    index: 2,
    who: 'chloe.barbier@orival.test',
    title: 'Trois couleurs, pas une de plus',
    description: 'La table témoin du rayon décoration.',
    words:
      '**Trois couleurs, pas une de plus**\nVenez voir la table témoin : tout y est assorti, et rien n’y est cher.',
    files: ['salon'],
    post: 'handed in',
  },
  {
    track: 0,
    week: 0,
    index: 3,
    who: 'mehdi.haddad@orival.test',
    title: 'Le retrait en dix minutes',
    description: 'Commander en ligne, retirer en magasin.',
  },
  {
    track: 0,
    week: 1,
    index: 0,
    who: 'employee@demo.test',
    title: 'Des plantes pour les bureaux sombres',
    description: 'Cinq variétés qui se passent de soleil.',
    words: '**Peu de lumière ? Elles s’en contentent**\nCinq plantes vertes pour les bureaux sombres, à l’accueil.',
    files: ['plantes'],
    post: 'ready',
  },
  {
    track: 0,
    week: 1,
    index: 1,
    who: 'louise.renaud@orival.test',
    title: 'Les ateliers du samedi',
    description: 'Le programme du mois prochain.',
    words: '**Samedi, on apprend à réparer**\nApportez une chaise ou une lampe : nous avons les outils.',
    files: ['equipe'],
    post: 'handed in',
  },
  {
    track: 1,
    week: 0,
    index: 0,
    who: 'employee@demo.test',
    title: 'Une journée au rayon jardin',
    description: 'De l’arrosage du matin aux conseils du soir.',
    isWaiting: true,
  },
  {
    track: 1,
    week: 0,
    index: 1,
    who: 'louise.renaud@orival.test',
    title: 'Portrait : Hugo, réceptionnaire',
    description: 'Le premier arrivé, tous les matins depuis douze ans.',
    isWaiting: true,
  },
  {
    track: 1,
    week: 1,
    index: 0,
    who: 'yann.legoff@orival.test',
    title: 'Nantes change d’accueil',
    description: 'Avant, après, et ce que les clients en disent.',
  },
  {
    track: 1,
    week: 1,
    index: 1,
    who: 'mehdi.haddad@orival.test',
    title: 'Le covoiturage, un an après',
    description: 'Quatre collègues, une voiture et beaucoup de café.',
    isWaiting: true,
  },
]

export default defineDemo(45, (server, { at, minutesAgo, person, attach }) => {
  const { slots, posts, discussions, workspaces } = server
  // Data folders from before there were slots lack the workspace for them. `npm run seed` creates new data.
  if (!workspaces.all.get(demoWorkspaces.letter)) return
  const manager = person('manager')
  // The tag must already be there: the `!` only quiets the compiler, and reading `id` throws when
  // no tag has this name.
  const shopsTag = posts.tags.find(({ name }) => name === 'Magasins')!.id
  // Returns the ids in the order of `tracks`, which is what lets a booking name its track by 0 or
  // 1.
  const ids = tracks.map(({ weekly, ...track }) => {
    // Defaults come first, then the track's own values. The last spread adds an admin and a tag
    // only to a track handled by admins; for the others it spreads `undefined`, which adds
    // nothing.
    const { id } = slots.tracks.insert({
      description: null,
      weeksInAdvance: 12,
      slotDeadline: 48,
      workspaceIds: [],
      adminIds: [],
      tagId: null,
      isAutoBooking: false,
      hideTokens: false,
      onlyAdminsHandleTrack: false,
      displayHourEmailPush: false,
      ...track,
      ...(track.onlyAdminsHandleTrack && { adminIds: [manager.id], tagId: shopsTag }),
    } as Omit<StoredTrack, 'id'>)
    for (const [[startDay, startHour, startMinute], [endDay, endHour, endMinute]] of weekly) {
      const times = { startDay, startHour, startMinute, endDay, endHour, endMinute }
      slots.schedules.insert({ trackId: id, ...times, nextWeek: '' })
    }
    return id
  })
  // Has to come after the schedules are stored and before the bookings, which look for their slots
  // in `slots.all`.
  slots.provide()
  // Schedules count in half hours, but somebody may try the demo in the last one of a week.
  for (const { id, endsAt } of slots.all.filter(({ endsAt }) => endsAt.endsWith('23:30:00'))) {
    // Only slots ending at 23:30 are stretched to the last second of the day; one that ends at
    // 12:00 keeps its end. The deadline moves along with the end.
    const end = endsAt.replace('23:30:00', '23:59:59')
    slots.all.update(id, { endsAt: end, deadline: end })
  }

  // Uses the last two digits of the id, padded: slot 7 gives DEMO07, and so does slot 107. The
  // token alone therefore doesn't identify a slot.
  const token = (slot: StoredSlot) => `DEMO${String(slot.id % 100).padStart(2, '0')}`
  // Expects a slot that already has its holder, who becomes the author. The loop below passes the
  // object it fetched before `slots.all.update`, so this counts on the update changing that object
  // in place.
  function write(slot: StoredSlot, words: string, files: string[], changes: Partial<Post>) {
    const userId = slot.personId!
    const { workspaceIds } = slots.tracks.get(slot.trackId)!
    // 200 minutes ago lies before the other times used for this week's posts, 150 for a draft and
    // 60 for a review, so a post isn't reviewed before it is written.
    const created_at = changes.created_at ?? minutesAgo(200)
    const post = posts.add({ workspaceId: workspaceIds[0], userId, created_at, content: toHtml(words), ...changes })
    // A second step, because the attachments need the id of the post they belong to.
    posts.all.update(post.id, { attachmentIds: attach(files, { postId: post.id, personId: userId, created_at }) })
    slots.attach(slot, post)
  }

  // Gives the Monday of the week that lies `week` weeks from now, so two dates are in the same
  // week when their Mondays are equal.
  const weekOf = (week: number) => mondayOf(minutesAgo(0), week)
  for (const { track, week, index, who, title, description, isWaiting, words, files = [], post } of bookings) {
    // Sorting as text puts the slots in order of time as long as `startsAt` has the year first and
    // fixed widths. Too high an `index` gives undefined, and the update below then throws.
    const slot = slots.all
      .filter(({ trackId, startsAt }) => trackId === ids[track] && mondayOf(startsAt) === weekOf(week))
      .sort((one, other) => one.startsAt.localeCompare(other.startsAt))[index]
    const holder = { personId: person(who).id, isAccepted: !isWaiting, title, description, isReminded: true }
    slots.all.update(slot.id, { ...holder, token: token(slot) })
    // The slot is booked all the same; it just has no post yet.
    if (!words) continue
    // Dated for the start of the slot. The booking that uses it is in next week, so that moment is
    // still to come.
    const ready = { reviewed_at: minutesAgo(60), reviewerId: manager.id, postdated_at: slot.startsAt, announced: false }
    // At most one of the three spreads adds anything, as a false condition spreads to nothing. For
    // 'handed in', the date is noon on the last day of the slot: '2030-05-12 23:59:59' becomes
    // '2030-05-12 12:00:00'.
    write(slot, words, files, {
      announced: false,
      ...(post === 'draft' && { drafted_at: minutesAgo(150) }),
      ...(post === 'handed in' && { waiting_for_review: true, postdated_at: slot.endsAt.replace(/ .*/, ' 12:00:00') }),
      ...(post === 'ready' && ready),
    })
  }

  // Last week: some posts were published, and one was never written.
  const past = (track: 0 | 1, who: string, from: string, to: string, title: string) => {
    // Counted back from today and not taken from the schedules, so these slots fall exactly a week
    // ago whatever the weekday.
    const dates = { startsAt: at(-7, from), endsAt: at(-7, to), deadline: at(-7, to) }
    const holder = { personId: person(who).id, isAccepted: true, title, isReminded: true }
    return slots.all.insert({ ...newSlot(), trackId: ids[track], ...dates, ...holder })
  }
  const reviewed = { reviewed_at: at(-8, '16:00'), reviewerId: manager.id }
  // The returned slot is not passed to `write`, which leaves it booked and accepted but without a
  // post.
  past(0, 'employee', '14:00', '18:00', 'Les oiseaux du parking')
  write(
    past(0, 'employee', '09:00', '12:00', 'Le terreau sans tourbe'),
    '**Un arrosoir offert**\nPour trois sacs de terreau sans tourbe, jusqu’à la fin du mois.',
    ['serre'],
    { created_at: at(-7, '09:30'), ...reviewed },
  )
  write(
    past(1, 'Yann Le Goff', '09:00', '12:00', 'La navette de Nantes'),
    '**Sept heures dix, quai numéro deux**\nChaque matin, la navette emmène douze collègues et leurs thermos.',
    ['camion'],
    { created_at: at(-7, '10:00'), ...reviewed },
  )

  // A refused booking, with the reason.
  const refused = slots.all.find((slot) => slot.trackId === ids[1] && mondayOf(slot.startsAt) === weekOf(2))!
  // Stored before the refusal, which needs its id. `kind` and `subjectId` tie the comment to the
  // slot and not to a post.
  const comment = discussions.comments.insert({
    ...blankComment,
    kind: 'slot',
    subjectId: refused.id,
    personId: manager.id,
    attachmentIds: [],
    reports: [],
    content: 'Rennes a déjà raconté sa serre le mois dernier. Et si vous parliez de votre grainothèque ?',
    created_at: at(-1, '15:00'),
    updated_at: at(-1, '15:00'),
  })
  // Records who was refused and which comment says why. No holder is set, and the bookings above
  // only cover weeks 0 and 1, so they don't touch this slot.
  slots.all.update(refused.id, { refusals: [{ commentId: comment.id, personId: person('employee').id }] })
})
