import type { Files } from './files'
import type { Links } from './links'
import { type People, type Person, hasRole } from './people'
import { refuse } from '../answers'
import type { Store } from '../store'
import { type Workspaces, statusToWire } from './workspaces'
import type * as Wire from '../wire'

/** "post", "comment", "blog_article" or a kind of campaign. */
export type SubjectKind = string

export interface Like {
  id: number
  /** Those of earlier releases have none. */
  created_at?: string
  kind: SubjectKind
  subjectId: number
  personId: number
}

export interface Comment {
  id: number
  kind: SubjectKind
  subjectId: number
  personId: number
  /** The store whose work on a mission is discussed. */
  levelId?: number
  content: string
  created_at: string
  updated_at: string
  sticky: boolean
  waiting_for_review: boolean
  /** Written by a moderator to the author of a post under review. */
  isReviewInstruction: boolean
  /** Set for comments that announce a new status. */
  statusId: number | null
  attachmentIds: number[]
  linkId: number | null
  reports: { id: number; personId: number }[]
}

/** What most comments begin with. */
export const blankComment = {
  sticky: false,
  waiting_for_review: false,
  isReviewInstruction: false,
  statusId: null,
  linkId: null,
}

/**
 * A kind of record that people can like and comment on. The module that owns it checks the rights and sends its live
 * events, as these differ between kinds.
 */
export interface Subject {
  /** False also if the record is gone. */
  mayRead: (id: number, person: Person) => boolean
  mayComment?: (id: number, person: Person, levelId?: number) => boolean
  /** Where a comment is only for some of those who read the record. */
  isFor?: (comment: Comment, person: Person) => boolean
  /** The authors of posts also read what moderators write to them. */
  isAuthor?: (id: number, person: Person) => boolean
  /** Whether comments can't be changed any more. */
  isClosed?: (id: number) => boolean
  /** Whether the person can pin and delete comments. */
  mayModerate: (id: number, person: Person) => boolean
  /** The members by which a list of comments under review shows the record. */
  describe?: (id: number) => object
  onLike?: (like: Like) => void
  onUnlike?: (like: Like) => void
  onComment?: (comment: Comment, mentionIds: number[]) => void
  /** Called when the text, the files or the pin have changed. */
  onCommentChanged?: (comment: Comment, mentionIds: number[]) => void
  onCommentRemoved?: (comment: Comment) => void
}

/** Neither held back, nor a moderator's word to the author. */
export const isForAll = ({ waiting_for_review, isReviewInstruction }: Comment) =>
  !waiting_for_review && !isReviewInstruction

/** Whatever is held back also waits for the administrators, who have a page for it. */
const isForAdministrators = ({ waiting_for_review }: Pick<Comment, 'waiting_for_review'>, person: Person) =>
  waiting_for_review && hasRole(person, 'ROLE_ADMIN')

const keyOf = (kind: SubjectKind, id: number) => `${kind}/${id}`

/** Likes and comments on posts, articles and campaigns. */
export class Discussions {
  private readonly subjects = new Map<SubjectKind, Subject>()
  private authorMembers: (kind: SubjectKind, person: Person) => object = () => ({})
  private readonly commentsBy: (key: string) => Comment[]
  private readonly likesBy: (key: string) => Like[]

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly workspaces: Workspaces,
    private readonly files: Files,
    private readonly links: Links,
  ) {
    this.commentsBy = this.comments.groupedBy(({ kind, subjectId }) => keyOf(kind, subjectId))
    links.allow(this.comments, (comment, person) => this.mayRead(comment, person))
    this.likesBy = this.likes.groupedBy(({ kind, subjectId }) => keyOf(kind, subjectId))
  }

  get comments() {
    return this.store.collection<Comment>('comments')
  }
  get likes() {
    return this.store.collection<Like>('likes')
  }

  support(kind: SubjectKind, subject: Subject) {
    this.subjects.set(kind, subject)
  }
  /** Sets additional members for the authors of comments. */
  describeAuthors(describe: (kind: SubjectKind, person: Person) => object) {
    this.authorMembers = describe
  }
  subject(kind: SubjectKind): Subject {
    return this.subjects.get(kind) ?? refuse(400)
  }
  /** The subject, for somebody who wants to take part: refused to those who may not read the record. */
  readable(kind: SubjectKind, id: number, person: Person) {
    const subject = this.subject(kind)
    if (!subject.mayRead(id, person)) refuse(403)
    return subject
  }

  mayRead(comment: Comment, person: Person) {
    if (isForAdministrators(comment, person)) return true
    return this.subject(comment.kind).mayRead(comment.subjectId, person) && this.isFor(comment, person)
  }
  /** The same for somebody who reads the record. What is held back, and what moderators write to an author, few read. */
  isFor(comment: Comment, person: Person) {
    const { kind, subjectId, personId, waiting_for_review, isReviewInstruction } = comment
    const subject = this.subject(kind)
    if (subject.isFor?.(comment, person) === false) return false
    if ((!waiting_for_review && !isReviewInstruction) || personId === person.id) return true
    const isAddressee = !waiting_for_review && subject.isAuthor?.(subjectId, person)
    return isAddressee || subject.mayModerate(subjectId, person)
  }
  mayChange(comment: Comment, person: Person) {
    return comment.personId === person.id && this.mayRead(comment, person) && !this.isClosed(comment)
  }
  /** What waits for review can be turned down at any time, as it can be published. */
  mayDelete(comment: Comment, person: Person) {
    const moderates = this.mayModerate(comment, person)
    if (!this.mayRead(comment, person) || (!moderates && comment.personId !== person.id)) return false
    return (moderates && comment.waiting_for_review) || !this.isClosed(comment)
  }
  mayModerate(comment: Comment, person: Person) {
    return isForAdministrators(comment, person) || this.subject(comment.kind).mayModerate(comment.subjectId, person)
  }
  private isClosed({ kind, subjectId }: Comment) {
    return this.subject(kind).isClosed?.(subjectId)
  }

  commentsOf(kind: SubjectKind, id: number) {
    return this.commentsBy(keyOf(kind, id))
  }
  /** What every reader of the record finds below it. */
  countComments(kind: SubjectKind, id: number) {
    return this.commentsOf(kind, id).filter(isForAll).length
  }
  likesOf(kind: SubjectKind, id: number) {
    return this.likesBy(keyOf(kind, id))
  }

  /**
   * Reports a post or comment, or withdraws the report. Returns the new list of reports and the answer for the client.
   */
  toggleReport({ id, reports }: Pick<Comment, 'id' | 'reports'>, person: Person) {
    const own = reports.find(({ personId }) => personId === person.id)
    if (own) return { reports: reports.filter((report) => report !== own), answer: { removed: own.id } }
    const report = { id: id * 1000 + person.id, personId: person.id }
    return { reports: [...reports, report], answer: { id: report.id, user: this.people.ref(person) } }
  }

  likeRecord({ id, personId }: Like): Wire.Like {
    return { id, user: this.people.ref(personId) }
  }

  /** The members about likes that all kinds of records share. */
  likeMembers(kind: SubjectKind, id: number, person: Person) {
    const likes = this.likesOf(kind, id)
    return {
      likes: likes.map((like) => this.likeRecord(like)),
      likers: likes.map(({ personId }) => this.people.ref(personId).full_name ?? ''),
      alreadyLiked: likes.find(({ personId }) => personId === person.id)?.id ?? null,
    }
  }

  commentRecord(comment: Comment, person: Person) {
    const { kind, subjectId, personId, levelId, statusId, attachmentIds, linkId, reports, ...fields } = comment
    const status = this.workspaces.statuses.get(statusId)
    const seesReports = hasRole(person, 'ROLE_ADMIN')
    const author = this.people.all.get(personId)
    return {
      ...fields,
      user: { ...this.people.ref(personId), ...(author && this.authorMembers(kind, author)) },
      ...this.likeMembers('comment', comment.id, person),
      reports: reports
        .filter((report) => seesReports || report.personId === person.id)
        .map((report) => ({ id: report.id, user: this.people.ref(report.personId) })),
      attachments: this.files.records(attachmentIds),
      link: this.links.record(linkId),
      post_status: status ? statusToWire(status) : null,
    } satisfies Wire.Comment
  }

  /** The published comments that somebody reads who reads the record, oldest first. */
  commentRecords(kind: SubjectKind, id: number, person: Person) {
    return this.commentsOf(kind, id)
      .filter((comment) => !comment.waiting_for_review && this.isFor(comment, person))
      .map((comment) => this.commentRecord(comment, person))
  }

  removeFrom(kind: SubjectKind, id: number) {
    for (const comment of [...this.commentsOf(kind, id)]) this.removeComment(comment)
    for (const like of [...this.likesOf(kind, id)]) this.likes.remove(like.id)
  }

  removeComment(comment: Comment) {
    for (const like of [...this.likesOf('comment', comment.id)]) this.likes.remove(like.id)
    this.files.removeAll(comment.attachmentIds)
    this.comments.remove(comment.id)
  }
}
