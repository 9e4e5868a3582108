import type { PublicationSlot, PublicationTrack, SlotSchedule, SlotStatus } from '../../src/services/slots/records'
import { weekDays } from '../../src/services/slots/weekDays'
import { day, dateText, mondayOf, toFrenchDay, weekOf } from '../dates'
import { refuse } from '../answers'
import type { Entity, Store } from '../store'
import type { Discussions } from './discussions'
import type { Files } from './files'
import type { Mails } from './mailbox'
import type { Notice, Notices } from './notices'
import { type People, type Person, isAmong } from './people'
import type { Post, Posts } from './posts'
import type { Workspaces } from './workspaces'

export interface StoredTrack extends Entity {
  id: number
  name: string
  description: string | null
  color: string
  weeksInAdvance: number
  slotDeadline: number
  workspaceIds: number[]
  tagId: number | null
  isAutoBooking: boolean
  hideTokens: boolean
  onlyAdminsHandleTrack: boolean
  displayHourEmailPush: boolean
  adminIds: number[]
}

export interface StoredSchedule extends Entity, Omit<SlotSchedule, 'id' | 'trackId' | 'track' | 'slotsConfigCount'> {
  id: number
  trackId: number
  /** The Monday of the first week for which no slots have been created yet. */
  nextWeek: string
}

/** A booked or free slot. Its status isn't stored: `statusOf` computes it from the person, the post and the time. */
export interface StoredSlot extends Entity {
  id: number
  trackId: number
  scheduleId: number | null
  startsAt: string
  endsAt: string
  deadline: string
  personId: number | null
  isAccepted: boolean
  /** Its last booking was declined, and nobody has booked it since. */
  isDeclined?: boolean
  title: string | null
  description: string | null
  token: string | null
  postId: number | null
  /** Whether the person has been reminded of the deadline. */
  isReminded: boolean
  /** Comments with the reasons for refused bookings, and the people who were refused. */
  refusals: { commentId: number; personId: number }[]
}

/** The draft of somebody who has lost their slot. It is moved to their next slot on the same track. */
interface Leftover extends Entity {
  id: number
  trackId: number
}

interface Needed {
  store: Store
  people: People
  workspaces: Workspaces
  posts: Posts
  discussions: Discussions
  notices: Notices
  mails: Mails
  files: Files
  clock: () => number
  now: () => string
}

const unheld = {
  personId: null,
  isAccepted: false,
  title: null,
  description: null,
  token: null,
  postId: null,
  isReminded: false,
  isDeclined: false,
}
export const newSlot = () => ({ ...unheld, scheduleId: null, refusals: [] })

/** For codes of six characters that people can read to each other: without I, O, 0 and 1. */
const signs = 'ABCDEFGHJKLMNPQRSTUVWXYZ23456789'

/** Publication tracks, their weekly slots, and bookings. */
export class Slots {
  private readonly byPost: (postId: number | null) => StoredSlot[]

  constructor(private readonly server: Needed) {
    const { people, workspaces, posts } = server
    this.byPost = this.all.groupedBy(({ postId }) => postId)
    people.describe((person) => ({
      isTrackContrib: this.tracks.all().some((track) => this.contributes(track, person)),
      isTrackAdmin: this.tracks.all().some((track) => this.administers(track, person)),
      isTrackModerator: this.tracks.all().some((track) => this.moderates(track, person)),
    }))
    workspaces.tracksOf = (workspaceId) =>
      this.tracks
        .filter(({ workspaceIds }) => workspaceIds.includes(workspaceId))
        .map((track) => ({ id: track.id, name: track.name, color: track.color, tag: this.tagOf(track) }))
    posts.describe((post, person) => {
      const slot = this.ofPost(post)
      const isConcerned = slot && !posts.isPublished(post) && this.mayReadPost(post, person)
      return { slot: isConcerned ? this.record(slot, person, { hasPost: false }) : null }
    })
    posts.readsEarly = (post, person) => this.mayReadPost(post, person)
  }

  get tracks() {
    return this.server.store.collection<StoredTrack>('tracks')
  }
  get schedules() {
    return this.server.store.collection<StoredSchedule>('slot_schedules')
  }
  get all() {
    return this.server.store.collection<StoredSlot>('slots')
  }
  private get leftovers() {
    return this.server.store.collection<Leftover>('slot_leftovers')
  }
  trackOf({ trackId }: Pick<StoredSlot, 'trackId'>) {
    return this.tracks.get(trackId)!
  }

  // Rights

  private workspacesOf({ workspaceIds }: StoredTrack) {
    return workspaceIds.flatMap((id) => this.server.workspaces.all.get(id) ?? [])
  }
  moderates(track: StoredTrack, person: Person) {
    return isAmong(this.moderatorsOf(track), person)
  }
  administers(track: StoredTrack, person: Person) {
    return isAmong(this.adminsOf(track), person)
  }
  /** Whether the person can write in one of the track's workspaces. */
  contributes(track: StoredTrack, person: Person) {
    const { workspaces } = this.server
    return this.workspacesOf(track).some((workspace) => workspaces.rightsOf(workspace, person).is_writable)
  }
  sees(track: StoredTrack, person: Person) {
    return this.contributes(track, person) || this.administers(track, person) || this.moderates(track, person)
  }
  /** The managers of the track's workspaces. */
  private managersOf(track: StoredTrack) {
    const managers = this.workspacesOf(track).flatMap((workspace) => this.server.workspaces.managersOf(workspace))
    return [...new Set(managers.map(({ id }) => id))].sort((one, other) => one - other)
  }
  /** Who publishes what is written for its slots. */
  moderatorsOf(track: StoredTrack) {
    return this.server.people.deciders(this.managersOf(track))
  }
  /** Who decides about bookings. */
  adminsOf(track: StoredTrack) {
    return this.server.people.deciders(track.onlyAdminsHandleTrack ? track.adminIds : this.managersOf(track))
  }

  /** Whether a person may see a slot: its track is open to them, or they hold it. */
  mayRead(slot: StoredSlot, person: Person) {
    return slot.personId === person.id || this.sees(this.trackOf(slot), person)
  }

  /** Whether the person can read the post before it is published. A draft is for its author alone. */
  private mayReadPost(post: Post, person: Person) {
    const slot = this.ofPost(post)
    const track = slot && this.tracks.get(slot.trackId)
    if (!track) return false
    return post.userId === person.id || (!post.drafted_at && this.sees(track, person))
  }

  // The state of a slot

  ofPost({ id }: Pick<Post, 'id'>): StoredSlot | undefined {
    return this.byPost(id)[0]
  }
  postOf({ postId }: StoredSlot) {
    const post = this.server.posts.all.get(postId)
    return post && !this.server.posts.isGone(post) ? post : undefined
  }
  statusOf(slot: StoredSlot): SlotStatus {
    const post = this.postOf(slot)
    if (post && !post.drafted_at) {
      if (post.waiting_for_review) return 'waiting_for_review'
      return this.server.posts.isScheduled(post) ? 'ready_to_post' : 'posted'
    }
    if (slot.deadline <= this.server.now()) return 'expired'
    if (!slot.personId) return 'free'
    if (!slot.isAccepted) return 'waiting_for_validation'
    return post ? 'post_is_draft' : 'waiting_for_post'
  }

  /** The code with which a colleague can take the slot over, as long as that is possible. */
  tokenOf(slot: StoredSlot) {
    const isOpen = ['waiting_for_post', 'post_is_draft'].includes(this.statusOf(slot))
    return isOpen && !this.trackOf(slot).hideTokens ? slot.token : null
  }

  /** Creates the slots of all weeks that can now be booked. */
  provide() {
    const thisWeek = mondayOf(this.server.now())
    for (const schedule of this.schedules.all()) {
      const end = mondayOf(thisWeek, this.trackOf(schedule).weeksInAdvance + 1)
      let monday = schedule.nextWeek > thisWeek ? schedule.nextWeek : thisWeek
      if (monday >= end) continue
      for (; monday < end; monday = mondayOf(monday, 1)) this.all.insert(this.slotIn(schedule, monday))
      this.schedules.update(schedule.id, { nextWeek: end })
    }
  }
  /** From next week on, its free slots take its new times. Booked ones stay, and so do weeks without a slot. */
  reschedule(schedule: StoredSchedule) {
    const nextWeek = mondayOf(this.server.now(), 1)
    const isMoved = (slot: StoredSlot) => slot.scheduleId === schedule.id && !slot.personId && slot.startsAt >= nextWeek
    for (const { id, startsAt } of this.all.filter(isMoved))
      this.all.update(id, this.timesIn(schedule, mondayOf(startsAt)))
  }
  private slotIn(schedule: StoredSchedule, monday: string) {
    const { id: scheduleId, trackId } = schedule
    return { ...newSlot(), trackId, scheduleId, ...this.timesIn(schedule, monday) }
  }
  private timesIn(schedule: StoredSchedule, monday: string) {
    const moment = (name: 'start' | 'end') => {
      const date = new Date(Date.parse(`${monday}T00:00Z`) + weekDays.indexOf(schedule[`${name}Day`]) * day)
      const time = [schedule[`${name}Hour`], schedule[`${name}Minute`]].map((part) => String(part).padStart(2, '0'))
      return `${date.toISOString().slice(0, 10)} ${time.join(':')}:00`
    }
    const endsAt = moment('end')
    return { startsAt: moment('start'), endsAt, deadline: endsAt }
  }

  // Changes of a slot

  /** Books a slot for a person, together with the draft that they wrote for an earlier one. */
  hold(slot: StoredSlot, personId: number, changes: Partial<StoredSlot>) {
    const { posts } = this.server
    const begun = this.leftovers.find(
      ({ id, trackId }) => trackId === slot.trackId && posts.all.get(id)?.userId === personId,
    )
    if (begun) this.leftovers.remove(begun.id)
    const held = { personId, token: this.newToken(), postId: begun?.id ?? null, isReminded: false, isDeclined: false }
    this.all.update(slot.id, { ...held, ...changes })
  }
  private newToken(): string {
    const token = Array.from({ length: 6 }, () => signs[Math.floor(Math.random() * signs.length)]).join('')
    return this.all.find((slot) => slot.token === token) ? this.newToken() : token
  }

  /** Turns the slot's post into a draft again, so that its author keeps the text. */
  private withdrawPost(slot: StoredSlot) {
    const post = this.postOf(slot)
    if (!post || this.statusOf(slot) === 'posted') return
    const changes = { waiting_for_review: false, sent_back: false, postdated_at: null }
    this.server.posts.all.update(post.id, { ...changes, drafted_at: this.server.now() })
    this.leftovers.insert({ id: post.id, trackId: slot.trackId })
  }
  release(slot: StoredSlot) {
    this.withdrawPost(slot)
    this.all.update(slot.id, unheld)
  }
  remove(slot: StoredSlot) {
    this.withdrawPost(slot)
    this.server.discussions.removeFrom('slot', slot.id)
    this.all.remove(slot.id)
  }
  /** Moves a booking with its texts and its post to another slot. */
  move(slot: StoredSlot, target: StoredSlot) {
    const { personId, isAccepted, title, description, token, postId } = slot
    this.all.update(slot.id, unheld)
    this.all.update(target.id, { personId, isAccepted, title, description, token, postId, isReminded: false })
  }

  /** Returns the slot for which a person writes a post, if they have booked it and it is still open. */
  writable(id: unknown, workspaceId: number, person: Person, post?: Post): StoredSlot {
    const slot = this.all.get(Number(id))
    const isOwn = slot?.personId === person.id && this.trackOf(slot).workspaceIds.includes(workspaceId)
    if (!slot || !isOwn) return refuse(403, { message: 'UI_SLOT_TAKEN' })
    const isOpen = ['waiting_for_post', 'post_is_draft'].includes(this.statusOf(slot))
    const known = this.postOf(slot)
    return isOpen && (!known || known.id === post?.id) ? slot : refuse(409, { message: 'UI_SLOT_TAKEN' })
  }
  /** The post must be published during its slot. Without a date, it is published at once. */
  checkDate({ startsAt, endsAt }: StoredSlot, date: string | null | undefined) {
    const time = date ?? this.server.now()
    if (time < startsAt || time > endsAt) refuse(400)
  }
  attach(slot: StoredSlot, post: Post) {
    const { tagId } = this.trackOf(slot)
    this.all.update(slot.id, { postId: post.id })
    if (tagId && !post.tagIds.includes(tagId)) {
      this.server.posts.all.update(post.id, { tagIds: [...post.tagIds, tagId] })
    }
  }
  /** For posts that don't come back. */
  forget(postIds: Set<number | null>) {
    for (const slot of this.all.filter(({ postId }) => postIds.has(postId))) this.all.update(slot.id, { postId: null })
    this.leftovers.removeWhere(({ id }) => postIds.has(id))
  }

  // Notifications and e-mails

  notice(slot: StoredSlot): Partial<Notice> {
    return { slotId: slot.id, trackId: slot.trackId, ...weekOf(slot.startsAt) }
  }
  tell(people: Pick<Person, 'id'>[], slot: StoredSlot, type: string, title: string, subtitle?: string) {
    const ids = people.map(({ id }) => id)
    const notice = { type: `slot_${type}`, title, ...(subtitle && { subtitle }), ...this.notice(slot) }
    this.server.notices.give(ids, 'add_slot_notification', notice, (notification) => ({ notification }))
  }
  /** Notifies the moderators of a post for a slot. Such posts don't appear among the other posts under review. */
  tellModerators(slot: StoredSlot, author: Person) {
    const track = this.trackOf(slot)
    const others = this.moderatorsOf(track).filter(({ id }) => id !== author.id)
    this.tell(others, slot, 'post_to_review', `${author.full_name} a rédigé une actualité pour « ${track.name} »`)
  }
  /** Reminds people once of a deadline that is near, if they still have to write. */
  remind() {
    const { people, mails, clock } = this.server
    for (const slot of this.all.filter(({ personId, isReminded }) => Boolean(personId) && !isReminded)) {
      const track = this.trackOf(slot)
      const near = dateText(new Date(clock() + (track.slotDeadline || 48) * 3_600_000))
      const person = people.all.get(slot.personId)
      if (!person || slot.deadline > near) continue
      if (!['waiting_for_post', 'post_is_draft'].includes(this.statusOf(slot))) continue
      this.all.update(slot.id, { isReminded: true })
      const [date, time] = slot.deadline.split(' ')
      const hour = track.displayHourEmailPush ? ` à ${time.slice(0, 5)}` : ''
      const title = `Votre actualité pour « ${track.name} » est attendue avant le ${toFrenchDay(date)}`
      this.tell([person], slot, 'reminder', title + hour)
      mails.send({ to: person.email, subject: `Votre créneau « ${track.name} »`, text: `${title}${hour}.` })
    }
  }

  // Records for the client

  private tagOf({ tagId }: StoredTrack) {
    const { posts } = this.server
    const tag = posts.tags.get(tagId)
    return tag ? posts.tagRecord(tag) : null
  }

  /** The track with those whom administrators have chosen for it. */
  trackSettings(track: StoredTrack) {
    const { workspaceIds: _ids, tagId: _tagId, adminIds, ...fields } = track
    const { people } = this.server
    return {
      ...fields,
      workspaces: this.workspacesOf(track).map(({ id, name, icon_color }) => ({ id, name, icon_color })),
      tag: this.tagOf(track),
      trackAdmins: adminIds.map((id) => ({ ...people.ref(id), name: people.ref(id).full_name })),
      trackWorkspaceAdmins: this.managersOf(track).map((id) => people.ref(id)),
    } satisfies PublicationTrack
  }
  /** The track with those who decide about its slots: clients show them what there is to decide. */
  trackRecord(track: StoredTrack): PublicationTrack {
    const [trackAdmins, trackWorkspaceAdmins] = [this.adminsOf(track), this.moderatorsOf(track)].map((group) =>
      group.map((person) => ({ ...this.server.people.ref(person), name: person.full_name })),
    )
    return { ...this.trackSettings(track), trackAdmins, trackWorkspaceAdmins }
  }

  record(
    slot: StoredSlot,
    reader: Person,
    { hasPost = true, track = this.trackRecord(this.trackOf(slot)) } = {},
  ): PublicationSlot {
    const { people, posts, discussions } = this.server
    const { id, startsAt, endsAt, deadline, title, description, personId } = slot
    const administers = this.administers(this.trackOf(slot), reader)
    const token = this.tokenOf(slot)
    const post = this.postOf(slot)
    const isShown = hasPost && post && posts.mayRead(post, reader)
    const item = isShown ? posts.item(post, reader) : null
    const own = posts.tagsFor(reader).map((tag) => tag.id)
    return {
      id,
      startsAt,
      endsAt,
      deadline,
      title,
      description,
      track,
      status: this.statusOf(slot),
      user: personId ? people.ref(personId) : null,
      ...(token && (administers || personId === reader.id) && { token }),
      post: item && { ...item.post, tags_id: item.tags_id },
      tags: (post?.tagIds ?? [track.tag?.id ?? 0]).filter((tagId) => own.includes(tagId)),
      comments: discussions.commentRecords('slot', id, reader),
    }
  }
  records(slots: StoredSlot[], reader: Person) {
    const tracks = new Map<number, ReturnType<Slots['trackRecord']>>()
    const recordOf = (track: StoredTrack) => {
      if (!tracks.has(track.id)) tracks.set(track.id, this.trackRecord(track))
      return tracks.get(track.id)!
    }
    return [...slots]
      .sort((one, other) => one.startsAt.localeCompare(other.startsAt) || one.id - other.id)
      .map((slot) => this.record(slot, reader, { track: recordOf(this.trackOf(slot)) }))
  }
}
