import { id, list, listIfSent, mapById, number, shape, text } from '@/core/answerShapes'
import { isEmptyHtml } from '@/core/html'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'

export interface HelpdeskCategory {
  id: number
  /** By language; some may be missing. */
  name: Record<string, string>
  position: number
  parent?: HelpdeskCategory | null
}

export const helpdeskCategoryShape = shape<HelpdeskCategory>({ id, name: mapById(text), position: number })

/** An article in one language. */
export interface HelpdeskArticleContent {
  locale: string
  name: string | null
  /** HTML. */
  content: string | null
  /** Files to download, shown below the text. */
  attachments?: FileAttachment[]
}

export const helpdeskArticleContentShape = shape<HelpdeskArticleContent>({ attachments: listIfSent(fileShape) })

/** Whether there is anything to read: servers also send versions that nobody has written. */
export const isWritten = ({ name, content }: Partial<Pick<HelpdeskArticleContent, 'name' | 'content'>>) =>
  Boolean(name?.trim()) || !isEmptyHtml(content)

export interface HelpdeskArticle {
  id: number
  position: number
  category?: HelpdeskCategory | null
  contents: HelpdeskArticleContent[]
}

export const helpdeskArticleShape = shape<HelpdeskArticle>({
  id,
  position: number,
  category: helpdeskCategoryShape,
  contents: list(helpdeskArticleContentShape),
})

/** A category with what the reader finds in it. */
export interface HelpdeskNode extends HelpdeskCategory {
  helpdesk_articles: HelpdeskArticle[]
}

export interface HelpdeskTopNode extends HelpdeskNode {
  helpdesk_categories: HelpdeskNode[]
}
