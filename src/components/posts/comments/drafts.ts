import { effectScope, reactive, toRaw, watch } from 'vue'
import { withoutTags } from '@/core/html'
import { askBeforeLeaving } from '@/core/page/leaving'
import { User } from '@/core/user/user'
import { isActing } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import type { FileAttachment } from '@/services/files/attachment/records'
import type { Link } from '@/services/files/links/records'
import type { Comment, Commented } from '@/services/posts/comments/records'
import type { Readers } from './readersOf'
import { getWaiting, isWithServer, toAttachments, type JoinedFile } from '@/services/files/uploads/joinedFiles'

interface StoredDraft {
  content: string
  files: FileAttachment[]
  link: Link | null
  /** The status that the post is to take with it, once the person has chosen one. */
  statusId?: number | null
  /** For whom it was begun, under a post. */
  readers?: Readers
  /** The one that is rewritten, and where it stands. */
  comment?: Comment
  place?: string
  /** As it was before anything was changed. */
  original: { content: string; mark: string }
}

/** A comment that is being written or rewritten. */
export interface Draft extends Omit<StoredDraft, 'files'> {
  files: JoinedFile[]
  /** What it was written on has gone. */
  isLate?: boolean
}

export const hasText = ({ content }: Pick<Draft, 'content'>) => withoutTags(content) !== ''

/** Differs once somebody has changed the text, the files or the link. */
const toMark = (draft: Pick<Draft, 'content' | 'files' | 'link'>) =>
  JSON.stringify([hasText(draft) ? draft.content : '', draft.files.map(({ name }) => name), draft.link?.url])
export const isBegun = (draft?: Draft) => Boolean(draft) && toMark(draft!) !== draft!.original.mark

/**
 * Of the person, by what they are written on, so that a card that is folded or drawn anew finds its own again. They are
 * there as soon as the person's record is.
 */
const drafts = reactive(new Map<string, Draft>())
/** Of the person: drafts that they agreed to leave, with their content at that moment: nobody is asked about these again. */
const left = new Map<string, string>()
const keepers = new WeakMap<Draft, { keep: () => void; stop: () => void }>()
/** Of the person: where they are kept. */
let stored: Drafts<StoredDraft>

export const getDraft = (key: string) => drafts.get(key)
/** What it is called while its answer is missing. */
export const toName = (key: string) => stored.toSentName(key)
/** When it was last changed. */
export const getDate = (key: string) => stored.getDate(key)
export const keyOfComment = ({ id }: Pick<Comment, 'id'>) => `comment ${id}`

/** Tells somebody's part in a campaign from the campaign itself, which may have the same type and id. */
const toPlace = (object: Commented) => `${'submit' in object ? 'activity ' : ''}${object.type ?? 'post'} ${object.id}`

/** Comments that were deleted while the reader rewrites them. The new text stays. */
export function getLostComments(object: Commented): Comment[] {
  const place = toPlace(object)
  return [...drafts.values()].flatMap((draft) => {
    const { comment } = draft
    if (!comment || draft.place !== place || !object.comments || !isBegun(draft)) return []
    return object.comments.some(({ id }) => id === comment.id) ? [] : { ...comment, isDeleted: true }
  })
}

/** From now on it is stored as it changes, also when the person has gone meanwhile. */
function add(key: string, content: Draft) {
  const [draft, keeper] = [reactive(content) as Draft, stored]
  const keep = () => {
    if (isBegun(draft)) keeper.set(key, { ...draft, files: toAttachments(draft.files) })
    else keeper.remove(key)
    keeper.files.set(key, getWaiting(draft.files))
  }
  const scope = effectScope(true)
  scope.run(() => watch(draft, keep, { deep: true }))
  keepers.set(toRaw(draft), { keep, stop: () => scope.stop() })
  drafts.set(key, draft)
}

export function startDraft(key: string, { content = '', attachments: files = [], link = null }: Partial<Comment> = {}) {
  const original = { content, mark: toMark({ content, files, link }) }
  if (!drafts.has(key)) add(key, { content, files: [...files], link, original })
}

export function startRewriting(comment: Comment, object: Commented) {
  const key = keyOfComment(comment)
  startDraft(key, comment)
  // A comment under review isn't listed. It gets no place, or it would count as deleted.
  if (comment.waiting_for_review) return
  const own = { ...comment, likes: [], likers: [], reports: [] } // the draft outlasts the session, and these name others
  Object.assign(drafts.get(key)!, { comment: own, place: toPlace(object) })
}

/** Whether it was changed here last. What another window has written is completed there, or both would write over each other. */
export const isWrittenHere = (key: string) => isBegun(getDraft(key)) && toMark(getDraft(key)!) !== left.get(key)

/** Its writer knows that it isn't sent: nobody asks about it when they leave the page. */
export const leaveDraft = (key: string) => void left.set(key, toMark(drafts.get(key)!))

/** Call it when somebody sends it. What was typed last is in the stored one by now. */
export function pressDraft(key: string) {
  keepers.get(toRaw(getDraft(key)!))!.keep()
  return stored.press(key)
}

export function dropDraft(key: string) {
  const draft = drafts.get(key)
  if (!draft) return
  keepers.get(toRaw(draft))!.stop()
  drafts.delete(key)
  stored.remove(key)
  stored.files.set(key, [])
}

/** Takes over what was stored by an earlier page or another window. Files that still travel from here stay. */
function take(key: string, news: StoredDraft | null) {
  if (!news) return dropDraft(key)
  const { content, files, link, statusId, readers, comment, place, original } = news
  const fields = { content, files, link, statusId, readers, comment, place, original }
  const draft = drafts.get(key)
  if (!draft) add(key, fields)
  else Object.assign(draft, fields, { files: [...draft.files.filter((file) => !isWithServer(file)), ...files] })
  leaveDraft(key)
}

/** Of the person. */
let stopFollowing = () => {}
watch(
  [() => User.getUserObject()?.id, () => User.isSwitched()],
  () => {
    stopFollowing()
    stored?.files.leave()
    drafts.clear()
    left.clear()
    stored = new Drafts('comments.drafts')
    stopFollowing = stored.follow(take)
    for (const [key, draft] of stored.getAll()) take(key, draft)
    recoverFiles(stored)
  },
  { immediate: true, flush: 'sync' },
)

/** Sends the files that a closed page could not. */
export async function recoverFiles(keeper = stored) {
  const found = await keeper.files.recover()
  if (!found.length) return
  const { sendFiles } = await import('@/components/files/joinDocument/joinFiles')
  for (const { id, file } of found) {
    const draft = keeper === stored && drafts.get(id)
    if (!draft) continue
    const isLeft = !isWrittenHere(id)
    draft.files.unshift(...sendFiles([file]))
    if (isLeft) leaveDraft(id)
  }
}

const getUnsent = () => [...drafts].filter(([key, draft]) => isBegun(draft) && toMark(draft) !== left.get(key))
askBeforeLeaving({
  isThere: () => getUnsent().length > 0,
  question: 'COMMENT_ARE_YOU_SURE_QUIT_WRITING',
  isOnItsWay: () => getUnsent().every(([, draft]) => isActing(draft, 'send')),
  keep: () => getUnsent().forEach(([, draft]) => keepers.get(toRaw(draft))!.keep()),
  // The drafts are kept; only the question isn't asked again.
  forget: () => drafts.forEach((_, key) => leaveDraft(key)),
})
