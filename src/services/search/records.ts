import { count, list, needed, number, shape, text } from '@/core/answerShapes'
import type { UserRef } from '@/core/user/records'
import { campaignShape, type Campaign } from '@/services/campaigns/records'
import { fileShape, type FileAttachment, type SecurityLevel } from '@/services/files/attachment/records'
import { documentItemShape, pagingShape, type DocumentItem, type Paging, type Post } from '@/services/posts/records'

/** The criteria of a search, as written in its address. Days are "YYYY-MM-DD". */
export interface SearchCriteria {
  q?: string
  page?: number
  orderBy?: 'pertinence' | 'date' | (string & {}) | null
  start?: string | null
  end?: string | null
  /** The author. */
  user?: number | string | null
  workspace?: number | string | null
  tag?: number | string | null
  documentType?: string | null
}

/** A file, or a post without files. */
export interface DocumentRow {
  type: 'attachment' | 'post'
  attachment?: FileAttachment
  post: Post
}

export interface PostFiles {
  attachments: FileAttachment[]
  post: Post
}

/** Where to search. */
export interface SearchScope {
  category?: number | string | null
  workspace?: number | string | null
  folder?: number | string | null
  tag?: number | string | null
  /** Only this post. */
  postId?: number | string | null
}

export interface AltSearchParams extends SearchScope {
  query?: string
  page?: number
}

export interface MeiliSearchParams extends SearchScope {
  query?: string
  /** The number of days to go back, or "custom" for the two dates ("YYYY-MM-DD"). */
  days?: string | null
  startDate?: string | null
  endDate?: string | null
  userId?: number | null
  page?: number
  documentsPage?: number
  campaignsPage?: number
  sharedDocumentPage?: number
  tab?: string
}

/** A file of the shared documents that a search has found. */
export interface ResourceSearchItem {
  label: string
  attachment: FileAttachment
  security_level: SecurityLevel
  category_id: number
  article_id: number
}

const resourceSearchItemShape = shape<ResourceSearchItem>({
  label: text,
  attachment: fileShape,
  security_level: number,
})

export interface FoundPosts {
  posts: Post[]
  paging: Paging
  postsCount?: number
  /** Only posts by this person. */
  user?: UserRef | null
}

interface FoundDocuments {
  documentPosts: DocumentItem[]
  paging: Paging
  documentPostsCount: number
}

export const foundDocumentsShape = shape<FoundDocuments>({
  documentPosts: needed(list(documentItemShape)),
  paging: pagingShape,
  documentPostsCount: count,
})

interface FoundResources {
  sharedDocumentResources: ResourceSearchItem[]
  paging: Paging
  sharedDocumentResourcesCount: number
}

export const foundResourcesShape = shape<FoundResources>({
  sharedDocumentResources: needed(list(resourceSearchItemShape)),
  paging: pagingShape,
  sharedDocumentResourcesCount: count,
})

export interface FoundCampaigns {
  campaigns: Campaign[]
  paging: Paging
  campaignsCount: number
}

export const foundCampaignsShape = shape<FoundCampaigns>({
  campaigns: needed(list(campaignShape)),
  paging: pagingShape,
  campaignsCount: count,
})
