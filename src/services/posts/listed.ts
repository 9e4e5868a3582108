import { markRaw, reactive, toRaw } from 'vue'
import { whenIdle } from '@/core/later'
import type { FeedItem, Post } from './records'

/** What a live event can be about. */
export type Subject = 'post' | 'article' | 'comment'

const getSubjects = ({ id, blog_article, comments = [] }: Post): Record<Subject, number[]> => ({
  post: [id],
  article: blog_article ? [blog_article.id] : [],
  comment: comments.map((comment) => comment.id),
})

export const isAbout = (post: Post, subject: Subject, id: number) => getSubjects(post)[subject].includes(id)

/** Only what has changed, so that only that is drawn anew. */
function update<Kind extends object>(own: Kind, fresh: Partial<Kind>) {
  const known = toRaw(own) // ten times faster to read
  for (const name of Object.keys(fresh) as (keyof Kind)[])
    if (JSON.stringify(known[name]) !== JSON.stringify(fresh[name])) own[name] = fresh[name]!
}

type Farewell = (item: FeedItem) => void

/** Posts on their way out of memory. */
const leaving = new Map<ListedPost, Farewell | undefined>()
let isPacking = false

async function packLeaving() {
  if (isPacking) return
  isPacking = true
  try {
    const { pack } = await import('./packing')
    while (leaving.size) {
      const time = await whenIdle()
      // Never so long that somebody who scrolls on would notice.
      const end = performance.now() + Math.min(10, time / 2)
      for (const [post, farewell] of leaving) {
        leaving.delete(post)
        post.leave(pack, farewell)
        if (performance.now() > end) break
      }
    }
  } finally {
    isPacking = false
  }
}

/** A post of a long list. While it is put away, its record is packed and takes a twentieth of the memory. */
export class ListedPost {
  readonly id: number
  /** The reader has done something to it: its record stays. */
  isTouched = false
  private record: FeedItem | null
  private unpack: (() => FeedItem) | null = null
  private subjects: Record<Subject, number[]> | null = null

  constructor(item: FeedItem) {
    this.id = item.post.id
    this.record = reactive(item)
    markRaw(this)
  }

  /** The record itself. Whoever asks for it may change it, so it stays until it is put away again. */
  get item(): FeedItem {
    leaving.delete(this)
    return (this.record ??= reactive(this.unpack!()))
  }

  /** Its record is packed. */
  get isAway() {
    return !this.record
  }

  /** Nobody looks at it any more. `farewell` sees the record once more, also when it has gone before. */
  putAway(farewell?: Farewell) {
    if (this.isAway && !farewell) return
    leaving.set(this, farewell)
    packLeaving()
  }

  leave(pack: <Data>(data: Data) => () => Data, farewell?: Farewell) {
    const item = toRaw(this.record) ?? this.unpack!()
    farewell?.(item)
    if (this.isAway || this.isTouched) return
    this.subjects = getSubjects(item.post)
    this.unpack = pack(item)
    this.record = null
  }

  isAbout(subject: Subject, id: number) {
    return this.record ? isAbout(this.record.post, subject, id) : this.subjects![subject].includes(id)
  }

  /** As the server has it now. A record that may be on the screen stays the same and gets what has changed. */
  renew(item: FeedItem) {
    if (!this.record) return (this.record = reactive(item))
    const { post, ...listing } = item
    update(this.record.post, { ...post, alreadyLiked: item.alreadyLiked })
    update(this.record, listing)
  }
}
