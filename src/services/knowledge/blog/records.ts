import type { FileAttachment } from '@/services/files/attachment/records'

export interface BlogArticleContent {
  locale: string
  title: string
  slug: string
  thumbnail?: FileAttachment | null
}

export interface BlogArticle {
  id: number
  type: 'article' | 'video' | 'podcast' | 'gallery' | 'image'
  /** By language. */
  category?: { name: Record<string, string> }
  contents: BlogArticleContent[]
}
