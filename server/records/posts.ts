import { dateText, day, hour, minute } from '../dates'
import { type Comment, type Discussions, isForAll } from './discussions'
import type { Files } from './files'
import type { Links } from './links'
import { type People, type Person, hasRole, isAmong, isMember } from './people'
import { type Answer, type StoredAnswers, allAnswers, storeAnswers } from './postAnswers'
import type { Connection } from '../session'
import type { Settings } from './settings'
import type { New, Store } from '../store'
import { type PostStatus, type Workspace, type Workspaces, reactionToWire, statusToWire } from './workspaces'
import type * as Wire from '../wire'

interface PostEvent {
  title: string
  dateStart: string
  dateEnd: string
  organizer: string
  comment: string
  /** Its readers get an invitation by e-mail, once the post is out. */
  sendToReaders?: boolean
}

export interface Post {
  id: number
  workspaceId: number
  folderId: number | null
  userId: number
  content: string
  answers: StoredAnswers
  attachmentIds: number[]
  stackedAttachmentId: number | null
  linkId: number | null
  targetIds: number[]
  tagIds: number[]
  statusId: number | null
  statusUserId: number | null
  reviewerId: number | null
  reports: { id: number; personId: number }[]
  /** The ids of attached records: campaign, blog_article, one_mission. */
  attached: Record<string, unknown>
  downloads: number
  /** Whether its readers have been notified. For a scheduled post, that happens at its date. */
  announced: boolean
  /** A moderator has asked the author for changes. The post is reviewed again after the next edit. */
  sent_back: boolean
  created_at: string
  edited_at: string
  updated_at: string
  last_update_reason: string
  postdated_at: string | null
  outdated_at: string | null
  planned_deleted_at: string | null
  drafted_at: string | null
  deleted_at: string | null
  expired_at: string | null
  reviewed_at: string | null
  waiting_for_review: boolean
  push_at_publish: boolean
  email_push_at_publish: boolean
  suggest: boolean
  /** It was created as a suggestion, whether accepted or not. */
  suggested: boolean
  /** When that was, once it is accepted: its readers get it as a new one. */
  suggested_at?: string
  /** The author has removed the suggestion from their list. */
  suggestion_closed: boolean
  locked: boolean
  important: boolean
  security_level: Wire.SecurityLevel
  event: PostEvent | null
  has_feedback: boolean
  has_feedback_action: boolean
  feedback_action_text: string
  has_feedback_rating: boolean
  feedback_reaction_text: string
  display_attachment_in_stacked_view: boolean
  display_attachment_full_width: boolean
  resume: string
  image_resume: string
}

export interface Tag {
  id: number
  name: string
  color: string
  /** Shared with everybody, or with the members of its units. */
  admin: boolean
  isEssential: boolean
  isPostsStacked: boolean
  isWeeklyListing: boolean
  /** The owner of a personal tag; null for shared tags. */
  personId: number | null
  description?: string
  position?: number
  organizationalUnits?: { id: number }[]
  adminOrganizationalUnits?: { id: number }[]
  managerIds?: number[]
}

/** What one person has done with one post. */
export interface Reading {
  id: string
  postId: number
  personId: number
  confirmed_at: string | null
  feedback_confirmed: boolean
  feedback_rating: number | null
}

export interface PostReaction {
  id: number
  postId: number
  personId: number
  reactionId: number
}

/** 1 follows comments, 2 comments and likes. 0 means that an author doesn't follow their own post. */
interface PostFollow {
  id: string
  postId: number
  personId: number
  type: number
  /** It came with a comment, so the person's preferences decide what they hear. */
  isAside?: boolean
}

type Describe = (post: Post, person: Person) => object

export class Posts {
  /** Whether a person can read a post before it is published. The slots set this; authors and managers always can. */
  readsEarly: (post: Post, person: Person) => boolean = () => false
  private readonly descriptions: Describe[] = []
  private readonly readingsBy: (postId: number) => Reading[]
  private readonly reactionsBy: (postId: number) => PostReaction[]
  private readonly followsBy: (postId: number) => PostFollow[]

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly workspaces: Workspaces,
    private readonly discussions: Discussions,
    private readonly files: Files,
    private readonly links: Links,
    private readonly settings: Settings,
    private readonly clock: () => number,
  ) {
    this.readingsBy = this.readings.groupedBy(({ postId }) => postId)
    this.reactionsBy = this.reactions.groupedBy(({ postId }) => postId)
    this.followsBy = this.follows.groupedBy(({ postId }) => postId)
    people.describe((person) => this.newsFor(person))
    links.allow(this.all, (post, person) => this.mayRead(post, person))
    files.allow(({ id, postId }, person) => {
      const post = this.all.get(postId)
      if (!post || !person || !this.mayRead(post, person)) return false
      const carries = (comment: Comment) => comment.attachmentIds.includes(id) && discussions.mayRead(comment, person)
      return this.filesFor(post, person).includes(id) || discussions.commentsOf('post', post.id).some(carries)
    })
    files.protect(({ postId }) => this.all.get(postId)?.security_level)
    // What a workspace has deleted by itself stays so, whatever its settings say from now on.
    workspaces.all.follow((id, before) => {
      if (!before?.auto_delete_posts) return
      const outlived = this.all.filter((post) => post.workspaceId === id && this.isOutlived(post, before))
      for (const post of outlived) if (!this.isGone(post)) this.all.update(post.id, { deleted_at: this.now() })
    })
  }

  private now() {
    return dateText(new Date(this.clock()))
  }

  get all() {
    return this.store.collection<Post>('posts')
  }
  get tags() {
    return this.store.collection<Tag>('tags')
  }
  get readings() {
    return this.store.collection<Reading>('post_readings')
  }
  get reactions() {
    return this.store.collection<PostReaction>('post_reactions')
  }
  get follows() {
    return this.store.collection<PostFollow>('post_follows')
  }

  /** Adds the records of what is attached to a post, from the ids in `attached`. Other modules call this. */
  describe(describe: Describe) {
    this.descriptions.push(describe)
  }

  workspaceOf(post: Pick<Post, 'workspaceId'>): Workspace {
    return this.workspaces.all.get(post.workspaceId)!
  }

  isGone(post: Post) {
    const { deleted_at, planned_deleted_at } = post
    return Boolean(deleted_at || (planned_deleted_at && planned_deleted_at <= this.now()) || this.isOutlived(post))
  }
  /** Some workspaces keep their posts only for a number of days. What isn't published yet stays. */
  private isOutlived(post: Post, workspace = this.workspaces.all.get(post.workspaceId)) {
    const { created_at, drafted_at, waiting_for_review, suggest } = post
    const days = workspace?.auto_delete_posts ? Number(workspace.auto_delete_posts_day_number) : 0
    if (!days || drafted_at || waiting_for_review || suggest) return false
    return created_at <= dateText(new Date(this.clock() - days * day))
  }
  isScheduled({ postdated_at }: Post) {
    return Boolean(postdated_at && postdated_at > this.now())
  }
  /** Whether the post is in the feeds: it is no draft or suggestion, has been approved, and its date has come. */
  isPublished(post: Post) {
    return !(post.drafted_at || post.suggest || post.waiting_for_review || this.isScheduled(post) || this.isGone(post))
  }

  /** Whether a person can see a post. All requests and events about a post must check this. */
  mayRead(post: Post, person: Person): boolean {
    const workspace = this.workspaceOf(post)
    if (!workspace || this.isGone(post)) return false
    if (post.userId === person.id && !this.hasLeft(post, person)) return true
    if (!this.isPublished(post) && this.readsEarly(post, person)) return true
    if (post.drafted_at) return false
    if (post.suggest) return this.answersSuggestion(post, person)
    if (this.workspaces.mayManage(workspace, person)) return true
    if (!this.isPublished(post)) return false
    // In a workspace with readers of its own, nobody sees for whom the post once was.
    if (workspace.subscription_less) return post.targetIds.includes(person.id)
    return this.workspaces.rightsOf(workspace, person).is_readable
  }

  /**
   * What others write in a secret workspace is for those who are in there, also below the posts of somebody who was. To
   * outsiders, each counts as one.
   */
  private hasLeft(post: Post, person: Person) {
    const workspace = this.workspaceOf(post)
    const isClosed = workspace.is_secret || !hasRole(person, 'ROLE_INTERNAL')
    return (
      isClosed && !workspace.subscription_less && this.isPublished(post) && !this.workspaces.mayOpen(workspace, person)
    )
  }

  /**
   * Whether a post is for somebody, so that they may be told of it. Whoever runs its workspace may also read what was
   * written to others, but it is no news to them.
   */
  isFor(post: Post, person: Person) {
    const isAddressed = post.userId === person.id || post.targetIds.includes(person.id)
    return (isAddressed || !this.workspaceOf(post).subscription_less) && this.mayRead(post, person)
  }

  answersSuggestion(post: Post, person: Person) {
    return isAmong(this.workspaces.suggestionDeciders(this.workspaceOf(post)), person)
  }

  /** A final status closes a post for everybody except the person who set it. */
  isClosed({ statusId }: Post) {
    return Boolean(this.workspaces.statuses.get(statusId)?.final)
  }

  mayEdit(post: Post, person: Person): boolean {
    const workspace = this.workspaceOf(post)
    if (hasRole(person, 'ROLE_ADMIN')) return true
    if (post.suggest && this.answersSuggestion(post, person)) return true
    if (workspace.allow_workspace_admin_to_edit_all_posts && this.workspaces.isManager(workspace, person)) return true
    if (workspace.allow_writer_to_edit_all_posts && this.workspaces.mayWrite(workspace, person)) return true
    if (post.userId !== person.id || this.isClosed(post) || workspace.not_editable) return false
    const isApproved = Boolean(workspace.post_must_be_reviewed) && !post.waiting_for_review && !post.drafted_at
    return !isApproved || Boolean(workspace.allow_user_to_edit_after_moderation)
  }

  mayDelete(post: Post, person: Person): boolean {
    const workspace = this.workspaceOf(post)
    if (hasRole(person, 'ROLE_ADMIN') || workspace.ownerId === person.id) return true
    const isManager = this.workspaces.isManager(workspace, person)
    if (post.waiting_for_review && isManager) return true
    return (post.userId === person.id || isManager) && !workspace.not_editable
  }

  mayComment(post: Post, person: Person): boolean {
    const workspace = this.workspaceOf(post)
    if (this.isClosed(post) && post.statusUserId && post.statusUserId !== person.id) return false
    if (post.locked && post.userId !== person.id) return false
    return !workspace.only_writer_can_comment || this.workspaces.mayWrite(workspace, person)
  }

  /** The post, unless it has been deleted. */
  present(id: number | undefined) {
    const post = this.all.get(id)
    return post && !this.isGone(post) ? post : null
  }

  /** For whom the post is: the people chosen for it, or all who have subscribed to its workspace. */
  meantFor(post: Pick<Post, 'workspaceId' | 'targetIds'>): Person[] {
    const workspace = this.workspaceOf(post)
    if (!workspace.subscription_less) return this.workspaces.peopleWith(workspace, 'is_readable')
    return post.targetIds.flatMap((id) => this.people.all.get(id) ?? []).filter(({ enabled }) => enabled)
  }

  /** The ids of everybody who can see the post. They get its live events. */
  readers(post: Post): number[] {
    return this.people.all.filter((person) => person.enabled && this.mayRead(post, person)).map(({ id }) => id)
  }
  /** Those of some people who can see the post. */
  readersAmong(post: Post, ids: number[]): number[] {
    return ids.filter((id) => {
      const person = this.people.all.get(id)
      return person?.enabled && this.mayRead(post, person)
    })
  }

  /** The people to notify: the author, unless they have stopped following the post, and its followers. */
  followers(post: Post, forLikes = false): number[] {
    const follows = this.choicesFor(post)
    const author = this.people.all.get(post.userId)
    const isOwnChoice = follows.some(({ personId }) => personId === post.userId)
    const own = author && !isOwnChoice ? [{ personId: author.id, type: author.default_subscription_type }] : []
    const wanted = [...own, ...follows].filter(({ type }) => type >= (forLikes ? 2 : 1))
    return this.readersAmong(
      post,
      wanted.map(({ personId }) => personId),
    )
  }
  /** Who has commented on somebody else's post, and hasn't chosen whether to follow it. */
  commenters(post: Post): number[] {
    const known = new Set([post.userId, ...this.choicesFor(post).map(({ personId }) => personId)])
    const ids = new Set([...this.followsBy(post.id), ...this.commentsOn(post)].map(({ personId }) => personId))
    return this.readersAmong(
      post,
      [...ids].filter((id) => !known.has(id) && this.wantsAnswers(id)),
    )
  }
  /** Whether somebody hears of new comments, for whatever reason. */
  isFollowedBy(post: Post, { id }: Pick<Person, 'id'>) {
    const isTheirs = ({ personId }: { personId: number }) => personId === id
    const own = this.followsBy(post.id).find(isTheirs)
    if (own && !own.isAside) return own.type > 0
    return post.userId === id || (this.wantsAnswers(id) && Boolean(own ?? this.commentsOn(post).some(isTheirs)))
  }
  /** Clients let people follow what they comment on. That replaces no choice of theirs. */
  follow(post: Post, { id: personId }: Person, type: number) {
    const id = `${post.id}/${personId}`
    const lately = dateText(new Date(this.clock() - minute))
    const isAside =
      type === 1 &&
      post.userId !== personId &&
      this.discussions.commentsOf('post', post.id).some((one) => one.personId === personId && one.created_at > lately)
    if (!isAside || !this.follows.get(id)?.type)
      this.follows.insert({ id, postId: post.id, personId, type, ...(isAside && { isAside }) })
  }
  private choicesFor(post: Post) {
    return this.followsBy(post.id).filter(({ isAside }) => !isAside)
  }
  private commentsOn(post: Post) {
    return this.discussions.commentsOf('post', post.id).filter(isForAll)
  }
  private wantsAnswers(personId: number) {
    return Boolean(this.settings.choiceOf('HAS_ALLOW_NOTIFICATIONS_ON_COMMENTS', personId) ?? true)
  }

  /** The published posts that a person can read, the latest moved or edited first. */
  feed(
    person: Person,
    isMeant: (post: Post) => boolean = () => true,
    order: 'updated_at' | 'edited_at' = 'updated_at',
  ) {
    return this.all
      .filter((post) => isMeant(post) && this.isPublished(post) && this.mayRead(post, person))
      .sort((one, other) => other[order].localeCompare(one[order]) || other.id - one.id)
  }

  /** The date of the person's previous visit. */
  lastVisit(person: Person): string | undefined {
    const recent = dateText(new Date(this.clock() - hour))
    return this.store
      .collection<Connection>('connections')
      .filter(({ personId, at }) => personId === person.id && at < recent)
      .at(-1)?.at
  }

  /** The general feed: posts of the workspaces that the person follows and hasn't silenced. */
  homeFeed(person: Person, isMeant: (post: Post) => boolean = () => true) {
    return this.feed(person, (post) => {
      if (!isMeant(post)) return false
      const workspace = this.workspaceOf(post)
      if (!workspace || this.workspaces.isArchived(workspace)) return false
      const rule = this.workspaces.rightsOf(workspace, person)
      const isAddressed = post.userId === person.id || post.targetIds.includes(person.id)
      return isAddressed || (!workspace.subscription_less && rule.is_readable && !rule.is_half_readable)
    })
  }

  /** Whether the person was named as a manager of a shared tag, or belongs to a user group that manages it. */
  managesTag({ managerIds = [], adminOrganizationalUnits }: Tag, person: Person) {
    return managerIds.includes(person.id) || isMember(person, adminOrganizationalUnits)
  }
  /** A tag without its managers: readers only learn whether they are one of them. */
  tagRecord({ personId, managerIds: _managerIds, ...tag }: Tag, managers: Person[] = []) {
    return {
      ...tag,
      user: personId ? { id: personId } : null,
      tagUsers: managers.map(({ id, email }) => ({ id, email })),
    }
  }
  tagFor(tag: Tag, reader: Person) {
    return this.tagRecord(tag, this.managesTag(tag, reader) ? [reader] : [])
  }
  managersOf(tag: Tag) {
    const { managerIds = [], adminOrganizationalUnits } = tag
    const people = adminOrganizationalUnits?.length
      ? this.people.all.filter((person) => this.managesTag(tag, person))
      : managerIds.flatMap((id) => this.people.all.get(id) ?? [])
    return people.filter(({ enabled }) => enabled)
  }

  tagsFor(person: Person) {
    const isOffered = (tag: Tag) =>
      !tag.organizationalUnits?.length ||
      hasRole(person, 'ROLE_ADMIN') ||
      isMember(person, tag.organizationalUnits) ||
      this.managesTag(tag, person)
    return this.tags.filter((tag) => (tag.admin ? isOffered(tag) : tag.personId === person.id))
  }

  /** A post as an entry of a list. */
  item(post: Post, person: Person) {
    const tagIds = this.tagsFor(person).map(({ id }) => id)
    const record = this.record(post, person)
    return {
      post: record,
      alreadyLiked: record.alreadyLiked,
      download: post.downloads,
      post_consultations: this.readingsBy(post.id).length,
      tags_id: post.tagIds.filter((id) => tagIds.includes(id)),
    } satisfies Wire.FeedItem
  }

  record(post: Post, person: Person) {
    const { workspaceId, folderId, userId, answers, attachmentIds, stackedAttachmentId, linkId, ...more } = post
    const { targetIds, tagIds, statusId, statusUserId, reviewerId, reports, attached, ...others } = more
    const { downloads, suggested_at, ...fields } = others
    const workspace = this.workspaceOf(post)
    const folder = this.workspaces.folders.get(folderId)
    const manages = this.workspaces.mayManage(workspace, person)
    const readings = this.readingsBy(post.id)
    const descriptions = this.descriptions.map((describe) => describe(post, person))
    return {
      ...fields,

      is_campaign: false,
      displayFull: false,
      postdated_at: this.isScheduled(post) ? post.postdated_at : null,
      workspace: this.workspaces.record(workspace, person),
      folder: folder ? this.workspaces.folder(folder) : null,
      user: this.people.ref(userId),
      reviewer: reviewerId ? this.people.ref(reviewerId) : null,
      workspace_form_input_values: this.answerRecords(post, person),
      attachments: this.files.records(attachmentIds),
      stacked_attachment:
        this.files.records(this.filesFor(post, person).filter((id) => id === stackedAttachmentId))[0] ?? null,
      link: this.links.record(linkId),
      targetUsers: targetIds.map((id) => ({ id, name: this.people.ref(id).full_name ?? '' })),
      post_status: this.status(statusId, statusUserId),
      reports: reports
        .filter(({ personId }) => manages || personId === person.id)
        .map(({ id, personId }) => ({ id, user: this.people.ref(personId) })),
      ...this.discussions.likeMembers('post', post.id, person),
      ...this.reactionMembers(post, person),
      comments: this.discussions.commentRecords('post', post.id, person),
      user_is_subscribed: this.isFollowedBy(post, person),
      post_consultation_history: this.readingRecord(readings.find(({ personId }) => personId === person.id)),
      ...(manages && { confirmed_post_consultations: readings.filter((reading) => reading.confirmed_at).length }),
      ...(Object.assign({}, ...descriptions) as Record<string, unknown>),
    } satisfies Wire.Post
  }

  readingRecord(reading: Reading | undefined) {
    return {
      confirmed: Boolean(reading?.confirmed_at),
      confirmed_at: reading?.confirmed_at ?? null,
      feedback_confirmed: reading?.feedback_confirmed ?? false,
      feedback_rating: reading?.feedback_rating ?? null,
    }
  }
  readingsOf(post: Post) {
    return this.readingsBy(post.id)
  }
  /** Stores what a person did with a post. Without changes, only that they have opened it. */
  read(post: Post, person: Person, changes: Partial<Reading> = {}): Reading {
    const id = `${post.id}/${person.id}`
    const blank = { confirmed_at: null, feedback_confirmed: false, feedback_rating: null }
    const known = this.readings.get(id)
    if (known && !Object.keys(changes).length) return known
    return this.readings.insert({ ...blank, ...known, ...changes, id, postId: post.id, personId: person.id })
  }

  status(statusId: number | null, personId: number | null): Wire.PostStatus | null {
    const status: PostStatus | undefined = this.workspaces.statuses.get(statusId)
    return status ? { ...statusToWire(status), user: personId ? this.people.ref(personId) : null } : null
  }

  reactionRecord({ id, reactionId, personId }: PostReaction): Wire.PostReaction {
    // Kinds of reactions are switched off, but never deleted.
    return { id, reaction: reactionToWire(this.workspaces.reactions.get(reactionId)!), user: this.people.ref(personId) }
  }
  reactionsOf(post: Post) {
    return this.reactionsBy(post.id)
  }

  add(post: Partial<New<Post>> & Pick<Post, 'workspaceId' | 'userId'>): Post {
    const now = post.created_at ?? this.now()
    return this.all.insert({ ...blankPost(), created_at: now, edited_at: now, updated_at: now, ...post })
  }

  /** The fields whose answers a person can see. Hidden ones are only for the author and the managers. */
  inputsFor(post: Post, person: Person | null) {
    const workspace = this.workspaceOf(post)
    const inputs = this.workspaces.forms.get(workspace?.formId)?.workspace_form_inputs ?? []
    const seesAll = person && (post.userId === person.id || (workspace && this.workspaces.mayManage(workspace, person)))
    return inputs.filter(({ hidden, hidden_for_admin }) => seesAll || !(hidden || hidden_for_admin))
  }
  answersFor(post: Post, person: Person | null): Answer[] {
    const shown = new Set(this.inputsFor(post, person).map(({ id }) => id))
    return allAnswers(post).filter(({ inputId }) => shown.has(inputId))
  }
  hidesAnswers(post: Post, person: Person) {
    return this.answersFor(post, person).length < this.answersHere(post).length
  }
  /** Without the answers to deleted fields, and to the forms of workspaces that the post has left: it keeps them unseen. */
  answersHere({ workspaceId, answers }: Pick<Post, 'workspaceId' | 'answers'>) {
    const form = this.workspaces.forms.get(this.workspaces.all.get(workspaceId)?.formId)
    return allAnswers({ answers }).filter(({ inputId }) => form?.workspace_form_inputs.some(({ id }) => id === inputId))
  }

  /** The files that a person can see: those of the post itself, and those of its answers, or of one field. */
  filesFor(post: Post, person: Person | null, inputId?: number): number[] {
    const answers = this.answersFor(post, person).filter((answer) => !inputId || answer.inputId === inputId)
    return [...(inputId ? [] : post.attachmentIds), ...answers.flatMap(({ attachmentIds = [] }) => attachmentIds)]
  }

  private answerRecords(post: Post, person: Person) {
    const form = this.workspaces.form(this.workspaceOf(post).formId)
    return this.answersFor(post, person).flatMap(({ inputId, recipientIds, attachmentIds, ...answer }) => {
      const input = form!.workspace_form_inputs.find(({ id }) => id === inputId)!
      const attachments = this.files.records(attachmentIds)
      return {
        ...answer,
        workspace_form_input: input,
        ...(recipientIds && {
          recipients: recipientIds.map((id) => ({ id, name: this.people.ref(id).full_name ?? '' })),
        }),
        ...(input.type === 'file' && { attachment: attachments[0] ?? null }),
        ...(input.type === 'files' && { attachments }),
      }
    })
  }

  private reactionMembers(post: Post, person: Person) {
    const reactions = this.reactionsBy(post.id)
    const counts: Record<number, { count: number; data: ReturnType<Posts['reactionRecord']>[] }> = {}
    for (const reaction of reactions) {
      const entry = (counts[reaction.reactionId] ??= { count: 0, data: [] })
      entry.count += 1
      entry.data.push(this.reactionRecord(reaction))
    }
    const own = reactions.find(({ personId }) => personId === person.id)
    return {
      post_reactions: reactions.length ? counts : [],
      post_reaction_current_user: own ? this.reactionRecord(own) : null,
      react_people: reactions.map(({ personId }) => this.people.ref(personId).full_name ?? ''),
    }
  }

  /** The ids of unread posts and comments. */
  private newsFor(person: Person) {
    const unread = this.unreadPosts(person)
    const isAddressed = (post: Post) => post.targetIds.includes(person.id)
    const date = this.lastVisit(person)
    return {
      bottom_line_date: date ? { date } : null,
      unread_posts: unread.filter((post) => !isAddressed(post)).map(({ id }) => id),
      own_unread_posts: unread.filter(isAddressed).map(({ id }) => id),
      unread_comments: this.unreadComments(person),
    }
  }

  unreadPosts(person: Person) {
    const marks = new Map(this.workspaces.rulesOf(person).map((rule) => [rule.workspace_id, rule.read_until]))
    const isNew = (post: Post) =>
      post.created_at > (marks.get(post.workspaceId) ?? '') &&
      post.userId !== person.id &&
      !this.readings.get(`${post.id}/${person.id}`)?.confirmed_at
    return this.homeFeed(person, isNew)
  }

  private unreadComments(person: Person) {
    const marks = new Map(this.workspaces.rulesOf(person).map((rule) => [rule.workspace_id, rule.read_until]))
    const oldest = [...marks.values()].sort()[0] ?? ''
    return this.discussions.comments
      .filter((comment) => comment.kind === 'post' && comment.created_at > oldest && comment.personId !== person.id)
      .filter((comment) => {
        const post = this.all.get(comment.subjectId)
        if (!post || comment.created_at <= (marks.get(post.workspaceId) ?? '')) return false
        return !comment.waiting_for_review && this.isFollowedBy(post, person) && this.mayRead(post, person)
      })
      .map(({ id }) => id)
  }
}

const blankPost = (): Omit<Post, 'id' | 'workspaceId' | 'userId' | 'created_at' | 'edited_at' | 'updated_at'> => ({
  folderId: null,
  content: '',
  answers: storeAnswers([]),
  attachmentIds: [],
  stackedAttachmentId: null,
  linkId: null,
  targetIds: [],
  tagIds: [],
  statusId: null,
  statusUserId: null,
  reviewerId: null,
  reports: [],
  attached: {},
  downloads: 0,
  announced: true,
  sent_back: false,
  last_update_reason: '',
  postdated_at: null,
  outdated_at: null,
  planned_deleted_at: null,
  drafted_at: null,
  deleted_at: null,
  expired_at: null,
  reviewed_at: null,
  waiting_for_review: false,
  push_at_publish: false,
  email_push_at_publish: false,
  suggest: false,
  suggested: false,
  suggestion_closed: false,
  locked: false,
  important: false,
  security_level: 0,
  event: null,
  has_feedback: false,
  has_feedback_action: false,
  feedback_action_text: '',
  has_feedback_rating: false,
  feedback_reaction_text: '',
  display_attachment_in_stacked_view: false,
  display_attachment_full_width: false,
  resume: '',
  image_resume: '',
})
