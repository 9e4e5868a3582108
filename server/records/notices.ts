import type { Live } from '../live'
import type { People, Person } from './people'
import { pageOf } from '../answers'
import type { Store } from '../store'
import type { Settings } from './settings'

/** A notification in a person's list. Its other members (postId, workspaceId, channelId …) say what it is about. */
export interface Notice {
  id: number
  personId: number
  type: string
  title: string
  subtitle?: string
  image?: string
  read: boolean
  created: string
  postId?: number
  commentReviewId?: number
  postReviewId?: number
  /** In the grouped list, it belongs to the row of important posts. */
  important?: boolean
  [subject: string]: unknown
}

type NewNotice = Omit<Notice, 'id' | 'personId' | 'read' | 'created'>

/** Returns the post of a grouped row. The module that owns posts sets this function. */
type DescribePost = (postId: number, personId: number) => { post: unknown; subscribed: boolean } | undefined

interface Group {
  type: 'important' | 'moderation' | 'post' | 'default'
  key: string | null
}

/** The profile picture of the person who caused the notification. */
export const pictureOf = ({ image_profile_name }: { image_profile_name?: string | null }) =>
  `download/user/avatar/${image_profile_name}`

export class Notices {
  private describePost: DescribePost = () => undefined
  /** Whether what a notification asks to moderate still waits for that. The module that owns posts sets this function. */
  isWaiting: (notice: Notice) => boolean = () => true
  private readonly given: (personId: number) => Notice[]
  private isKnown = false

  constructor(
    private readonly store: Store,
    private readonly settings: Settings,
    private readonly live: Live,
    private readonly now: () => string,
  ) {
    this.given = this.all.groupedBy(({ personId }) => personId)
  }

  get all() {
    return this.store.collection<Notice>('notices')
  }

  /** What somebody has taken back, such as a like: who was told of it needn't hear of it again. */
  private get takenBack() {
    return this.store.collection<{ id: string }>('taken_back')
  }
  noteTakenBack(deed: string) {
    this.takenBack.insert({ id: deed })
  }
  /** Runs what tells of a deed. Open pages learn of it in any case. */
  tellOnce(deed: string, tell: () => void) {
    this.isKnown = Boolean(this.takenBack.get(deed))
    try {
      tell()
    } finally {
      this.isKnown = false
    }
  }

  /**
   * Adds a notification to each person's list and informs their open pages. Some topics need a larger record: `wrap`
   * creates it from the notification. Whoever doesn't want to be disturbed gets it as read: their pages show what is new
   * all the same.
   */
  give(personIds: Iterable<number>, topic: string, notice: NewNotice, wrap = (given: Notice): unknown => given) {
    if (this.isKnown) return
    for (const personId of new Set(personIds)) {
      const read = this.mustNotDisturb(personId, isPrivate(notice))
      const given = this.all.insert({ ...notice, personId, read, created: this.now() } as Notice)
      const live = isPrivate(given) ? this.live.inPrivate : this.live
      live.notify([personId], topic, wrap(given))
    }
  }

  /** Somebody may no longer know what these are about. */
  takeBack(personIds: Iterable<number>, isMeant: (notice: Notice) => boolean) {
    for (const id of personIds) for (const notice of this.given(id).filter(isMeant)) this.all.remove(notice.id)
  }

  private mustNotDisturb(personId: number, isMessage: boolean) {
    const has = (name: string) => Boolean(this.settings.choiceOf(name, personId))
    return has('HAS_DO_NOT_DISTURB') && !(isMessage && has('HAS_DO_NOT_DISTURB_PRIVATE_MESSAGE'))
  }

  setPostDescription(describe: DescribePost) {
    this.describePost = describe
  }

  /** Newest first. */
  of(personId: number, key?: string): Notice[] {
    return this.given(personId)
      .filter((notice) => !key || groupOf(notice).key === key)
      .reverse()
  }

  /** Those that somebody may see who reads for themselves, or assists the person. */
  for(reader: Person, key?: string): Notice[] {
    return this.of(reader.id, key).filter((notice) => !reader.isAssisted || !isPrivate(notice))
  }

  stackedFor(reader: Person, page?: unknown, limit?: unknown) {
    const rows = new Map<string, { type: Group['type']; notices: Notice[] }>()
    for (const notice of this.for(reader)) {
      const { type, key } = groupOf(notice)
      const row = rows.get(key ?? `notice-${notice.id}`) ?? { type, notices: [] }
      row.notices.push(notice)
      rows.set(key ?? `notice-${notice.id}`, row)
    }
    return pageOf([...rows], page, limit, 40).map(([key, { type, notices }]) => {
      const newest = notices[0]
      if (type === 'default') return { id: newest.id, type, data: newest }
      const post = type === 'post' ? this.describePost(newest.postId!, reader.id) : undefined
      if (type === 'post' && !post) return { id: newest.id, type: 'default', data: newest }
      const read = notices.every((notice) => notice.read)
      const notifications = type === 'moderation' ? notices.filter((notice) => this.isWaiting(notice)) : notices
      const data = { key, read, created_at: newest.created, notifications }
      if (!post) return { id: newest.id, type, data }
      const subscription = post.subscribed ? [{ pId: newest.postId }] : []
      return { id: newest.id, type, data: { ...data, post: post.post, notification_subscription: subscription } }
    })
  }

  markRead(personId: number, isMeant: (notice: Notice) => boolean = () => true) {
    for (const notice of this.given(personId).filter((one) => !one.read && isMeant(one))) {
      this.all.update(notice.id, { read: true })
    }
  }

  /** Adds the list and its counter to the signed-in person's record. */
  joinRecords(people: People) {
    people.describe((person) => {
      const notices = this.for(person)
      const isNew = ({ id, read }: Notice) => !read && id > person.last_notification_id_viewed_from_panel
      return { notificationsData: notices.slice(0, 40), unread_notifications: notices.filter(isNew).length }
    })
  }
}

/** Conversations are open to their members alone, and so are their names. */
const isPrivate = ({ channelId }: Partial<Notice>) => channelId !== undefined

function groupOf(notice: Notice): Group {
  if (notice.postReviewId || notice.commentReviewId) return { type: 'moderation', key: 'moderation' }
  if (notice.important) return { type: 'important', key: 'important' }
  if (notice.postId) return { type: 'post', key: `post-${notice.postId}` }
  return { type: 'default', key: null }
}
