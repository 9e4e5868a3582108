import { list } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { apiPath, Http } from '@/core/http'
import { User } from '@/core/user/user'
import { isEmptyHtml } from '@/core/html'
import { byPosition } from '@/services/byPosition'
import {
  helpdeskArticleShape,
  type HelpdeskArticle,
  type HelpdeskArticleContent,
  type HelpdeskCategory,
  type HelpdeskNode,
  type HelpdeskTopNode,
} from './records'

/** By position, and by id where positions are equal. */
const inOrder = <Node extends { id: number; position: number }>(nodes: Map<number, Node>) =>
  [...nodes.values()].sort((one, other) => byPosition(one, other) || one.id - other.id)

/**
 * The help pages that the reader may see. The server has no list of their categories, so these are taken from the
 * articles.
 */
class HelpdeskService {
  getArticles() {
    return Http.get('/helpdesk/articles', { reads: list(helpdeskArticleShape) })
  }

  getArticle(id: number | string) {
    return Http.get(apiPath`/helpdesk/article/${id}`, { reads: helpdeskArticleShape })
  }

  /** Builds a tree of two levels from the categories of the articles, which lose theirs. */
  extractCategoriesFromArticles(articles: HelpdeskArticle[]): HelpdeskTopNode[] {
    const tops = new Map<number, HelpdeskTopNode>()
    const subs = new Map<number, Map<number, HelpdeskNode>>()

    for (const article of articles) {
      const { category } = article
      delete article.category
      if (!category) continue
      const top = category.parent ?? category
      const id = Number(top.id)
      if (!tops.has(id)) {
        tops.set(id, Object.assign(top, { helpdesk_categories: [], helpdesk_articles: [] }))
        subs.set(id, new Map())
      }
      const siblings = subs.get(id)!
      const subId = Number(category.id)
      if (category.parent && !siblings.has(subId))
        siblings.set(subId, Object.assign(category, { helpdesk_articles: [] }))
      const node = category.parent ? siblings.get(subId)! : tops.get(id)!
      node.helpdesk_articles.push(article)
    }

    for (const [id, top] of tops) {
      top.helpdesk_categories = inOrder(subs.get(id)!)
      for (const node of [top, ...top.helpdesk_categories]) node.helpdesk_articles.sort(byPosition)
    }
    return inOrder(tops)
  }

  getLanguage() {
    return User.getUserObject()?.lang || Config.language
  }

  /** Returns nothing if the article has no version in that language. */
  getArticleContent<Field extends keyof HelpdeskArticleContent>(
    { contents }: HelpdeskArticle,
    field: Field,
    language = this.getLanguage(),
  ): HelpdeskArticleContent[Field] | null {
    return contents?.find(({ locale }) => locale === language)?.[field] ?? null
  }

  /** Whether there is anything to read or download in the reader's language. */
  isReadable(article: HelpdeskArticle) {
    return (
      !isEmptyHtml(this.getArticleContent(article, 'content')) ||
      Boolean(this.getArticleContent(article, 'attachments')?.length)
    )
  }

  /** If there is no version in the reader's language, the name in another one shows that the article exists. */
  getArticleName(article: HelpdeskArticle) {
    return this.getArticleContent(article, 'name') || article.contents?.find(({ name }) => name)?.name
  }

  getCategoryName({ name }: HelpdeskCategory) {
    return name?.[this.getLanguage()] || Object.values(name ?? {}).find(Boolean) || ''
  }
}

export const Helpdesk = new HelpdeskService()
