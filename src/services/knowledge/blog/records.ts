import {
  count,
  flag,
  id,
  list,
  listIfSent,
  mapById,
  maybe,
  needed,
  number,
  person,
  shape,
  text,
} from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'
import { organizationalUnitShape, type OrganizationalUnit } from '@/services/people/organisation/records'
import { commentShape, type Comment } from '@/services/posts/comments/records'
import { likeShape, type UserLike } from '@/services/reactions/records'

export type BlogArticleType = 'article' | 'video' | 'podcast' | 'gallery' | 'image'
export type BlogArticleStatus = 'draft' | 'publish' | 'postdated'

/** An article in one language. */
export interface BlogArticleContent {
  locale: string
  title: string
  /** The title as written in addresses. */
  slug: string
  excerpt?: string | null
  /** HTML, with shortcodes for columns. Lists of articles come without it. */
  content?: string
  /** In minutes: a number, or what an editor has typed, such as "5 à 6". */
  timeToRead?: number | string | null
  thumbnail?: FileAttachment | null
  backgroundFrontPage?: FileAttachment | null
  /** The pictures in its text. */
  attachments?: FileAttachment[]
  /** What readers may download: PDF and ZIP files. */
  pdfs?: FileAttachment[]
}

const blogArticleContentShape = shape<BlogArticleContent>({
  title: text,
  thumbnail: fileShape,
  backgroundFrontPage: fileShape,
  attachments: listIfSent(fileShape),
  pdfs: listIfSent(fileShape),
})

export interface BlogCategory {
  id: number
  /** By language. */
  name: Record<string, string>
  parent?: BlogCategory | null
  /** "#30CCD6" */
  color?: string
  position?: number
  /** The user groups that can see it; none means everybody. */
  organizationalUnits?: OrganizationalUnit[]
}

export const blogCategoryShape = shape<BlogCategory>({
  id,
  name: mapById(text),
  position: number,
  organizationalUnits: listIfSent(organizationalUnitShape),
})

export interface BlogArticle {
  id: number
  type: BlogArticleType
  status?: BlogArticleStatus
  published_at?: string | null
  /** When a scheduled article is published. */
  programmed_at?: string | null
  /** Featured on the blog's home page. */
  isFrontPage?: boolean
  /** Readable without sign-in. */
  isPublic?: boolean
  /** Visitors also see links to the other articles. */
  show_navigation?: boolean
  category?: BlogCategory | null
  /** The user groups that can see it; none means everybody. */
  organizationalUnits?: OrganizationalUnit[]
  /** One for each language. */
  contents: BlogArticleContent[]
  /** The film or sound of a "video" or "podcast". */
  attachment?: FileAttachment | null
  gallery_attachments?: FileAttachment[]
  user?: UserRef
  likes?: UserLike[]
  alreadyLiked?: number | null
  comments?: Comment[]
  readCount?: number
  /** Signed-in readers, each counted once. */
  connectedReadCount?: number
  anonymousReadCount?: number
}

export const blogArticleShape = shape<BlogArticle>({
  id,
  show_navigation: flag,
  category: blogCategoryShape,
  organizationalUnits: listIfSent(organizationalUnitShape),
  contents: list(blogArticleContentShape),
  attachment: fileShape,
  gallery_attachments: listIfSent(fileShape),
  user: maybe(person),
  likes: listIfSent(likeShape),
  alreadyLiked: number,
  comments: listIfSent(commentShape),
  readCount: number,
  connectedReadCount: number,
  anonymousReadCount: number,
})

export interface BlogArticlePage {
  articles: BlogArticle[]
  totalPage: number
  totalItems: number
}

export const blogArticlePageShape = shape<BlogArticlePage>({
  articles: needed(list(blogArticleShape)),
  totalPage: count,
  totalItems: count,
})
