import { isEmptyHtml } from '@/services/emptyHtml'
import type { FileAttachment } from '@/services/files/attachment/records'

export interface HelpdeskCategory {
  id: number
  /** By language; some may be missing. */
  name: Record<string, string>
  position: number
  parent?: HelpdeskCategory | null
}

/** An article in one language. */
export interface HelpdeskArticleContent {
  locale: string
  name: string | null
  /** HTML. */
  content: string | null
  /** Files to download, shown below the text. */
  attachments?: FileAttachment[]
}

/** Whether there is anything to read: servers also send versions that nobody has written. */
export const isWritten = ({ name, content }: Partial<Pick<HelpdeskArticleContent, 'name' | 'content'>>) =>
  Boolean(name?.trim()) || !isEmptyHtml(content)

export interface HelpdeskArticle {
  id: number
  position: number
  category?: HelpdeskCategory | null
  contents: HelpdeskArticleContent[]
}

/** A category with what the reader finds in it. */
export interface HelpdeskNode extends HelpdeskCategory {
  helpdesk_articles: HelpdeskArticle[]
}

export interface HelpdeskTopNode extends HelpdeskNode {
  helpdesk_categories: HelpdeskNode[]
}
