/*
 * Runs publication tracks from planning to use: a track has weekly schedules, and its slots are
 * booked, decided about, moved, freed or removed. Permissions are declared with the route, which
 * hands the records concerned to the handler as named. The handler then checks the status of the
 * slot, and mostly answers 409 if the step no longer fits. The holder is read before a slot is
 * released, moved or removed, because the message afterwards is meant for that person. A timer
 * sends reminders for as long as the server runs.
 */
import type { FastifyRequest } from 'fastify'
import { toListedState } from '../../src/services/comparedState'
import type { SlotSchedule } from '../../src/services/slots/records'
import { weekDays } from '../../src/services/slots/weekDays'
import { toScheduleState, toSlotState } from '../../src/services/slots/comparedState'
import { Colour, Each, Figure, Flag, Html, Id, Known, List, LongText, OneOf, type Sent, Text } from '../bodies'
import { minute, mondayOf, mondayOfWeek, readPeriod, weekOf } from '../dates'
import { blankComment } from '../records/discussions'
import type { Person } from '../records/people'
import { readDate } from '../records/postForms'
import { type StoredSchedule, type StoredSlot, newSlot } from '../records/slots'
import { checkSeen, defineRoutes, found, isTrue, needs, only, refuse, takes } from '../requests'

/**
 * Any field may be missing. Defaults, limits and the two required fields are the business of
 * readTrack.
 */
const trackForm = {
  name: Text,
  description: Html,
  color: Colour,
  ...Each(Figure, 'weeksInAdvance', 'slotDeadline'),
  workspaces: List(Id('know workspace')),
  tag: Id('read tag'),
  ...Each(Flag, 'isAutoBooking', 'hideTokens', 'onlyAdminsHandleTrack', 'displayHourEmailPush'),
  trackAdmins: List(Id('know person')),
}
/**
 * The count matters only when schedules are created; changing a schedule ignores it.
 */
const scheduleForm = {
  ...Each(OneOf(...weekDays), 'startDay', 'endDay'),
  ...Each(Figure, 'startHour', 'startMinute', 'endHour', 'endMinute', 'slotsConfigCount'),
}
const bookingForm = { title: Text, description: LongText }
/**
 * With an id, an existing slot is filled, and the track and dates are ignored. Without one, a new
 * slot is made from the track and the three dates.
 */
const customForm = {
  ...bookingForm,
  id: Known('manage slot'),
  track: Known('manage track'),
  ...Each(Text, 'startsAt', 'endsAt', 'deadline'),
  user: Id('know person'),
}

/** Publication tracks: planning them, and booking and using their slots. */
export default defineRoutes((server) => {
  const { api, slots, people, posts, workspaces, discussions, now } = server
  const managers = only('ROLE_ADMIN')

  // Tracks

  api.get('/tracks', ({ user }) => {
    const offered = slots.tracks.filter((track) => slots.sees(track, user))
    // Somebody who can see no track gets a refusal instead of an empty list.
    if (!offered.length) refuse(403)
    return offered.map((track) => slots.trackRecord(track))
  })
  api.get('/admin/tracks', managers, () => slots.tracks.all().map((track) => slots.trackSettings(track)))
  api.get('/tracks/:id(\\d+)', needs({ id: 'read track' }), ({ named }) => slots.trackSettings(named.track))

  // Used both for creating and for changing a track, and names every field each time. A field left
  // out of a change therefore goes back to its default instead of keeping its stored value.
  function readTrack(sent: Sent<typeof trackForm>) {
    const name = sent.name?.trim()
    // Workspaces that don't exist are dropped first, so a track that is left with none is refused
    // like one sent without any.
    const workspaceIds = (sent.workspaces ?? []).filter((id) => workspaces.all.get(id))
    // If both are missing, the message is about the title.
    if (!name || !workspaceIds.length) return refuse(400, { message: name ? 'TRACK_NO_WS' : 'TRACK_NO_TITLE' })
    // A tag counts only if it is marked admin. Any other is stored as null, without an error.
    const tag = posts.tags.get(sent.tag)
    // Numbers are rounded down and kept in range rather than refused: for weeksInAdvance 2.7
    // becomes 2, 200 becomes 104 and -1 becomes 0. The deadline has no upper limit.
    return {
      name,
      workspaceIds,
      description: sent.description || null,
      color: sent.color || '#2f5bd7',
      weeksInAdvance: Math.min(104, Math.max(0, Math.floor(sent.weeksInAdvance ?? 0))),
      slotDeadline: Math.max(0, Math.floor(sent.slotDeadline ?? 0)),
      tagId: tag?.admin ? tag.id : null,
      isAutoBooking: Boolean(sent.isAutoBooking),
      hideTokens: Boolean(sent.hideTokens),
      onlyAdminsHandleTrack: Boolean(sent.onlyAdminsHandleTrack),
      displayHourEmailPush: Boolean(sent.displayHourEmailPush),
      adminIds: (sent.trackAdmins ?? []).filter((id) => people.all.get(id)),
    }
  }
  api.post('/tracks', takes(trackForm, managers), ({ body }) =>
    slots.trackSettings(slots.tracks.insert(readTrack(body))),
  )
  api.put('/tracks/:id(\\d+)', takes(trackForm, needs({ id: 'administer track' })), ({ named, body }) =>
    slots.trackSettings(slots.tracks.update(named.track.id, readTrack(body))!),
  )
  api.delete('/tracks/:id(\\d+)', needs({ id: 'administer track' }), ({ named: { track }, query }) => {
    // Needs the track as it stands, so it comes before the first removal.
    checkSeen(query, toListedState(track))
    // Slots and schedules go before their track, so that none of them points to a track that is
    // gone.
    for (const slot of slots.all.filter(({ trackId }) => trackId === track.id)) slots.remove(slot)
    slots.schedules.removeWhere(({ trackId }) => trackId === track.id)
    slots.tracks.remove(track.id)
  })

  // Their weekly slots

  const scheduleRecord = ({ trackId, nextWeek: _, ...schedule }: StoredSchedule): SlotSchedule => ({
    ...schedule,
    track: { id: trackId },
  })
  function readSchedule(sent: Sent<typeof scheduleForm>) {
    const read = (name: 'start' | 'end') => {
      const [day, hour, minutes] = [sent[`${name}Day`], sent[`${name}Hour`], sent[`${name}Minute`]]
      // Times lie on the full or half hour. The null check is needed because null >= 0 is true in
      // JavaScript.
      const isRight = hour != null && hour >= 0 && hour < 24 && (minutes === 0 || minutes === 30)
      return day && isRight ? { day, hour, minutes } : refuse(400)
    }
    const [start, end] = [read('start'), read('end')]
    // Counts minutes from the start of the week: the day at index 1 at 9:30 gives 1440 + 540 + 30
    // = 2010. Since the end must be greater than the start, a schedule can neither be empty nor
    // run over into the next week.
    const order = ({ day, hour, minutes }: typeof start) => weekDays.indexOf(day) * 1440 + hour * 60 + minutes
    if (order(end) <= order(start)) refuse(400, { message: 'SLOT_DATE_SAME_WEEK' })
    return {
      startDay: start.day,
      startHour: start.hour,
      startMinute: start.minutes,
      endDay: end.day,
      endHour: end.hour,
      endMinute: end.minutes,
    }
  }
  const planning = needs({ trackId: 'administer track' })
  const replanning = needs({ trackId: 'administer track', id: 'administer schedule' })

  api.get('/slot-config/:trackId(\\d+)', planning, ({ named: { track } }) =>
    slots.schedules.filter(({ trackId }) => trackId === track.id).map(scheduleRecord),
  )
  api.post('/slot-config/:trackId(\\d+)', takes(scheduleForm, planning), ({ named, body }) => {
    const trackId = named.track.id
    // Planning starts with the present week, not the next one.
    const fields = { ...readSchedule(body), trackId, nextWeek: mondayOf(now()) }
    // A missing count or 0 makes one schedule, 2.9 makes two, and 80 makes fifty. There is thus
    // always a first one to return.
    const count = Math.min(50, Math.max(1, Math.floor(body.slotsConfigCount ?? 1)))
    // Equal schedules are stored as separate rows, each from its own copy of the fields. Only the
    // first is sent back.
    const [first] = Array.from({ length: count }, () => slots.schedules.insert({ ...fields }))
    slots.provide()
    return scheduleRecord(first)
  })
  api.put('/slot-config/:trackId(\\d+)/:id(\\d+)', takes(scheduleForm, replanning), ({ named, body }) => {
    // Neither trackId nor nextWeek is among the fields from readSchedule, so this sets only the
    // days and times.
    const changed = slots.schedules.update(named.schedule.id, readSchedule(body))!
    slots.reschedule(changed)
    return scheduleRecord(changed)
  })
  api.delete('/slot-config/:trackId(\\d+)/:id(\\d+)', replanning, ({ named, query }) => {
    // Compared in the form that clients receive, which has no nextWeek.
    checkSeen(query, toScheduleState(scheduleRecord(named.schedule)))
    const { id } = named.schedule
    // Slots that are held or have already started outlive their schedule, and keep a scheduleId
    // that no longer leads anywhere.
    const isFree = (slot: StoredSlot) => slot.scheduleId === id && slot.startsAt > now() && !slot.personId
    for (const slot of slots.all.filter(isFree)) slots.remove(slot)
    slots.schedules.remove(id)
  })

  // Lists

  interface Filter {
    track?: string
    status?: string
    week?: string
    year?: string
    user?: string
    excludeStatus?: string
    searchUserId?: string
  }
  const searched = (id: string | undefined) => {
    const person = people.all.get(Number(id) || null)
    return person ? { ...people.ref(person), name: person.full_name } : null
  }
  api.get<{ Querystring: Filter }>('/slots', ({ user, query }) => {
    // Comes before the slots are read, so that whatever it adds is in the list.
    slots.provide()
    const { track, status, week, year, excludeStatus } = query
    // A week without a year is taken from the present year. A year without a week has no effect.
    const monday = Number(week) ? mondayOfWeek(Number(year) || weekOf(now()).year, Number(week)) : null
    // Missing values become NaN and drop out. If both parameters name a person, the slot must
    // match both, so two different people give an empty list.
    const holders = [query.user, query.searchUserId].map(Number).filter(Boolean)
    const offered = slots.tracks
      .filter((one) => (!Number(track) || one.id === Number(track)) && slots.sees(one, user))
      .map(({ id }) => id)
    const shown = slots.all.filter((slot) => {
      if (!offered.includes(slot.trackId) || !holders.every((id) => slot.personId === id)) return false
      // A slot belongs to the week in which it starts.
      if (monday && mondayOf(slot.startsAt) !== monday) return false
      const own = slots.statusOf(slot)
      // Without excludeStatus the second comparison is with undefined, and no slot is left out by
      // it.
      if ((status && own !== status) || own === excludeStatus) return false
      // Expired slots are only listed when their week or their status is requested.
      return Boolean(monday || status) || own !== 'expired'
    })
    return { slots: slots.records(shown, user), searchUser: searched(query.searchUserId) }
  })
  api.get<{ Querystring: Filter }>('/slots/for-admin', ({ user, query }) => {
    const wanted = Number(query.searchUserId) || null
    // Lists only requests that this person can decide about, on the tracks that they administer.
    const waiting = slots.all.filter(
      (slot) =>
        slots.statusOf(slot) === 'waiting_for_validation' &&
        slots.administers(slots.trackOf(slot), user) &&
        (!wanted || slot.personId === wanted),
    )
    return { slots: slots.records(waiting, user) }
  })

  // One slot

  const reading = needs({ id: 'read slot' })
  const managing = needs({ id: 'manage slot' })
  const nameOf = (slot: StoredSlot) => `« ${slots.trackOf(slot).name} »`
  // Gives a list of one person or none. It is empty when nobody holds the slot, and also when the
  // holder is the one acting, so that people get no message about what they did themselves.
  const holderOf = ({ personId }: StoredSlot, but: Person) =>
    personId && personId !== but.id ? [{ id: personId }] : []
  const booking = ({ title, description }: Sent<typeof bookingForm>) => ({
    title: title || null,
    description: description || null,
  })

  discussions.support('slot', {
    // An unknown slot simply can't be read, without an error.
    mayRead: (id, person) => Boolean(slots.all.get(id) && slots.mayRead(slots.all.get(id)!, person)),
    // Comments on slots are the reasons for declining a booking, which the status route stores
    // itself.
    mayComment: () => false,
    // Why a booking was declined is for whoever had asked for it.
    isFor: ({ id, subjectId }, person) => {
      const slot = found(slots.all.get(subjectId))
      // The refusal links the comment to the person who was declined. They can go on reading it
      // after the slot has passed to somebody else, and the new holder does not see it.
      const isTheirs = ({ commentId, personId }: StoredSlot['refusals'][number]) =>
        commentId === id && personId === person.id
      return slots.administers(slots.trackOf(slot), person) || slot.refusals.some(isTheirs)
    },
    mayModerate: (id, person) => slots.administers(slots.trackOf(found(slots.all.get(id))), person),
  })

  api.get('/slots/slot/:id(\\d+)', reading, ({ user, named }) => slots.record(named.slot, user))

  api.post('/slots/slot/:id(\\d+)/booking', takes(bookingForm, reading), ({ user, named: { slot }, body }) => {
    if (slots.statusOf(slot) !== 'free') refuse(409, { message: 'UI_SLOT_TAKEN' })
    const track = slots.trackOf(slot)
    // Administrators of the track need nobody's approval, even where booking is not automatic.
    const isAccepted = track.isAutoBooking || slots.administers(track, user)
    slots.hold(slot, user.id, { ...booking(body), isAccepted })
    // An accepted booking leaves nothing to decide, so no administrator is told.
    if (isAccepted) return
    const admins = slots.adminsOf(track).filter(({ id }) => id !== user.id)
    slots.tell(admins, slot, 'booking', `${user.full_name} souhaite réserver un créneau de ${nameOf(slot)}`)
  })

  const describing = takes(bookingForm, needs({ id: 'hold slot' }))
  api.put('/slots/slot/:id(\\d+)/description', describing, ({ named: { slot }, body }) => {
    // The text can still be changed after the booking has been accepted, until the slot is posted
    // or has expired.
    if (['posted', 'expired'].includes(slots.statusOf(slot))) refuse(409, { error: 'REFUSED_DECIDED' })
    slots.all.update(slot.id, booking(body))
  })

  /** The booking that somebody decides about is the one that they have read. */
  const checkBooking = ({ query, user }: Pick<FastifyRequest, 'query' | 'user'>, slot: StoredSlot) =>
    checkSeen(query, toSlotState(slots.record(slot, user)))

  /** Why nobody can accept or decline a booking any more. */
  function getDecision(slot: StoredSlot) {
    // The order counts: an expired slot is reported as such even if it was declined or is still
    // held. As this is called only for slots that aren't waiting, one that still has a holder
    // counts as accepted.
    if (slots.statusOf(slot) === 'expired') return 'SLOT_TOKEN_EXPIRED_ERROR'
    if (slot.isDeclined) return 'REFUSED_DECLINED'
    return slot.personId ? 'REFUSED_ACCEPTED' : 'REFUSED_DECIDED'
  }
  const deciding = takes({ status: OneOf('waiting_for_post', 'free'), content: LongText }, managing)
  api.put('/slots/slot/:id(\\d+)/status', deciding, ({ user, named: { slot }, body, query }) => {
    if (!body.status) refuse(400)
    // Checked before the comparison with what was read, so that a late decision gets the precise
    // reason.
    if (slots.statusOf(slot) !== 'waiting_for_validation') refuse(409, { error: getDecision(slot) })
    checkBooking({ query, user }, slot)
    const holder = holderOf(slot, user)
    if (body.status === 'waiting_for_post') {
      slots.all.update(slot.id, { isAccepted: true })
      return slots.tell(holder, slot, 'accepted', `Votre créneau de ${nameOf(slot)} est réservé : à vous d’écrire !`)
    }
    // The reason is optional. Blank text declines the booking without storing a comment.
    const content = body.content?.trim()
    if (content) {
      const { id: commentId } = discussions.comments.insert({
        ...blankComment,
        kind: 'slot',
        subjectId: slot.id,
        personId: user.id,
        content,
        created_at: now(),
        updated_at: now(),
        attachmentIds: [],
        reports: [],
      })
      // Recorded before the release, while the slot still names the person concerned. Earlier
      // refusals are kept.
      slots.all.update(slot.id, { refusals: [...slot.refusals, { commentId, personId: slot.personId! }] })
    }
    slots.release(slot)
    // Set after the release, so that the release can't undo it. A second administrator who decides
    // too late learns from it, through getDecision, that the booking was declined.
    slots.all.update(slot.id, { isDeclined: true })
    slots.tell(holder, slot, 'refused', `Votre réservation pour ${nameOf(slot)} n’a pas été retenue`, content)
  })

  api.put('/slots/slot/:id(\\d+)/deadline', takes({ deadline: Text }, managing), ({ named: { slot }, body }) => {
    // An unreadable date is refused before anything is stored. Clearing isReminded allows a
    // reminder for the new deadline.
    slots.all.update(slot.id, { deadline: readDate(body.deadline) ?? refuse(400), isReminded: false })
  })

  api.put('/slots/slot/:id(\\d+)/free', needs({ id: 'free slot' }), ({ user, named: { slot }, query }) => {
    checkBooking({ query, user }, slot)
    const holder = holderOf(slot, user)
    slots.release(slot)
    slots.tell(holder, slot, 'freed', `Votre créneau de ${nameOf(slot)} a été libéré`)
  })

  api.delete('/slots/slot/:id(\\d+)', managing, ({ user, named: { slot }, query }) => {
    checkBooking({ query, user }, slot)
    const holder = holderOf(slot, user)
    slots.remove(slot)
    // Without the id of the slot, since it no longer exists.
    const { slotId: _, ...about } = slots.notice(slot)
    // Type and title come last, so they win over fields of the same name in the general notice.
    const notice = { ...about, type: 'slot_deleted', title: `Votre créneau de ${nameOf(slot)} a été supprimé` }
    const ids = holder.map(({ id }) => id)
    server.notices.give(ids, 'add_slot_notification', notice, (notification) => ({ notification }))
  })

  api.delete<{ Querystring: { start?: string; end?: string; dryRun?: string } }>(
    '/slots/delete/:trackId(\\d+)',
    planning,
    ({ named: { track }, query }) => {
      const isInPeriod = readPeriod(query)
      // Booked slots are left alone, even within the period.
      const isMeant = (slot: StoredSlot) => slot.trackId === track.id && !slot.personId && isInPeriod(slot.startsAt)
      const free = slots.all.filter(isMeant)
      // The thing seen is the number of free slots. If one is booked between the preview and the
      // deletion, that number is no longer the same.
      checkSeen(query, free.length)
      // A dry run goes through the same selection and check, and returns the total without
      // removing anything.
      if (!isTrue(query.dryRun)) for (const slot of free) slots.remove(slot)
      return { total_slots: free.length }
    },
  )

  api.post<{ Params: { targetId: number } }>(
    '/slots/slot/:id(\\d+)/clone/:targetId(\\d+)',
    needs({ id: 'manage slot', targetId: 'manage slot' }),
    ({ user, named: { slot }, params }) => {
      const target = slots.all.get(params.targetId)!
      // A request that is still waiting can be moved as well as an accepted booking.
      const isHeld = !['free', 'posted', 'expired'].includes(slots.statusOf(slot))
      if (slots.statusOf(target) !== 'free') refuse(409, { error: 'UI_SLOT_TAKEN' })
      // A booking stays within its track, so the track's name in the message below fits both
      // slots.
      if (!isHeld || slot.trackId !== target.trackId) refuse(409, { error: 'REFUSED_DECIDED' })
      const holder = holderOf(slot, user)
      // Despite the route's name, the booking is moved, and the answer describes the target.
      slots.move(slot, target)
      slots.tell(holder, target, 'moved', `Votre créneau de ${nameOf(slot)} a changé de date`)
      return slots.record(target, user)
    },
  )

  api.put(
    '/slots/slot/:id(\\d+)/post/postdate',
    takes({ postdated_at: Text }, reading),
    ({ user, named: { slot }, body }) => {
      const post = slots.postOf(slot)
      if (!post || !['waiting_for_review', 'ready_to_post'].includes(slots.statusOf(slot)))
        return refuse(409, { error: 'REFUSED_DECIDED' })
      // Dates are compared as text, and the start and end of the slot both count as inside. A
      // missing date is outside.
      const isWithin = (date: string | null) => Boolean(date && date >= slot.startsAt && date <= slot.endsAt)
      // If the post's date is outside the slot, everybody who can see it may correct that. Otherwise only administrators
      // may change it.
      if (isWithin(post.postdated_at) && !slots.administers(slots.trackOf(slot), user)) refuse(403)
      const postdated_at = readDate(body.postdated_at)
      // Applies to administrators too: nobody can move the date out of the slot.
      if (!postdated_at || !isWithin(postdated_at)) return refuse(400)
      // Takes the later of the two times. For a date half an hour ago the post gets the present
      // time, while postdated_at keeps the date that was sent.
      const time = postdated_at > now() ? postdated_at : now()
      posts.all.update(post.id, { created_at: time, edited_at: time, updated_at: time, postdated_at })
    },
  )

  // Slots created by hand, and bookings with a code

  api.post('/slots/slot/custom', takes(customForm), ({ user, body, named }) => {
    const known = body.id ? named.slot : null
    const track = known ? slots.trackOf(known) : found(named.track)
    const person = people.all.get(body.user)
    // Requires an enabled person, and a title and description that aren't blank.
    const isComplete = person?.enabled && body.title?.trim() && body.description?.trim()
    // A new slot may be created without anybody in it. Once a person is named, or an existing slot
    // is to be filled, everything must be there.
    if ((known || body.user) && !isComplete) refuse(400, { message: 'ALL_FIELDS_NEEDED' })
    if (person && !slots.contributes(track, person)) refuse(400, { message: 'UI_NO_TRACK_CONTRIB' })
    if (known && slots.statusOf(known) !== 'free') refuse(409, { message: 'UI_SLOT_TAKEN' })

    // The dates are read only for a new slot, and before the insert, so a refusal leaves no
    // half-made slot behind.
    const slot = known ?? slots.all.insert({ ...newSlot(), trackId: track.id, ...readDates(body) })
    if (person) {
      slots.hold(slot, person.id, { ...booking(body), isAccepted: true })
      slots.tell(holderOf(slot, user), slot, 'assigned', `${user.full_name} vous confie un créneau de ${nameOf(slot)}`)
    }
    return slots.record(slot, user)
  })
  function readDates({ startsAt, endsAt, deadline }: Sent<typeof customForm>) {
    const dates = { startsAt: readDate(startsAt), endsAt: readDate(endsAt), deadline: readDate(deadline) }
    // Relies on the order in which the object above lists its fields; changing it would mix up the
    // three dates.
    const [start, end, last] = Object.values(dates)
    // The deadline must be in the future and no later than the end, so the end is in the future
    // too. The start may already have passed.
    const isOpen = start && end && last && start < end && last <= end && last > now()
    if (!isOpen) return refuse(400, { message: 'TRACK_AND_DATES_NEEDED' })
    if (mondayOf(start) !== mondayOf(end)) refuse(400, { message: 'SLOT_DATE_SAME_WEEK' })
    // The cast holds because isOpen has ruled out a missing date.
    return dates as Record<keyof typeof dates, string>
  }

  api.put('/slots/slot/token', takes({ token: Text }), ({ user, body }, reply) => {
    // Spaces around the code and small letters don't matter. A blank code finds no slot.
    const token = body.token?.trim().toUpperCase()
    const slot = token && slots.all.find((one) => one.token === token)
    // The first reason that applies is the one sent, so an expired slot is reported as expired
    // even to its own holder.
    const refusal =
      (!slot && 'No slot') ||
      (slot && slots.statusOf(slot) === 'expired' && 'Slot is expired') ||
      (slot && slot.personId === user.id && 'Already your slot') ||
      (slot && !slots.contributes(slots.trackOf(slot), user) && 'User is not track contrib') ||
      (slot && !slots.tokenOf(slot) && 'Slot can not be taken')
    if (refusal || !slot) return reply.code(403).type('text/plain').send(refusal)
    const holder = holderOf(slot, user)
    // Kept from before the release, so that the new holder takes over the text with the slot.
    const { title, description } = slot
    slots.release(slot)
    // Having the code replaces the decision of an administrator: the booking counts as accepted at
    // once.
    slots.hold(slot, user.id, { title, description, isAccepted: true })
    slots.tell(holder, slot, 'taken', `${user.full_name} a repris votre créneau de ${nameOf(slot)}`)
    return slots.record(slot, user)
  })

  // Because of unref, the timer alone doesn't keep the process running.
  const timer = setInterval(() => slots.remind(), minute).unref()
  api.addHook('onClose', async () => clearInterval(timer))
})
