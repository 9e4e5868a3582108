import { list } from '@/core/answerShapes'
import { Config } from '@/core/config/config'
import { apiPath, Http } from '@/core/http'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import type { toArticleBody } from './articleModel'
import { blogArticleShape, type BlogArticle, type BlogArticleStatus, type BlogCategory } from './records'

/** A category while it is changed; a new one has no id. */
export interface CategoryModel extends Omit<BlogCategory, 'id' | 'parent' | 'position'> {
  id?: number
  /** The id of the parent category. */
  parent: string | null
  color: string
  position: number | null
  organizationalUnits: OrganizationalUnit[]
}

/** One language is enough: the others fall back to it. */
export const hasName = ({ name }: CategoryModel) => Object.values(name).some((text) => text?.trim())

/** Requests for the editors of the blog. */
class BlogAdministrationService {
  /** All articles, including drafts and scheduled ones. */
  getArticles(categoryId?: number | null) {
    return Http.get('/blog/admin/articles', { params: { categoryId }, reads: list(blogArticleShape) })
  }

  changeStatus({ id }: BlogArticle, status: BlogArticleStatus) {
    return Http.put(apiPath`/blog/articles/${id}/status`, { status })
  }

  changePublicationDate({ id }: BlogArticle, published_at: string) {
    return Http.put(apiPath`/blog/articles/${id}/publish-date`, { published_at })
  }

  /** Creates a new article if there is no id. */
  saveArticle(id: number | undefined, body: ReturnType<typeof toArticleBody>) {
    return id
      ? Http.put<BlogArticle>(apiPath`/blog/articles/${id}`, body)
      : Http.post<BlogArticle>('/blog/articles', body, { doubles: true })
  }

  deleteArticle({ id }: BlogArticle, seen?: string) {
    return Http.delete(apiPath`/blog/articles/${id}`, { seen })
  }

  saveCategory(category: CategoryModel) {
    return category.id
      ? Http.put(apiPath`/blog/categories/${category.id}`, category)
      : Http.post('/blog/categories', category, { doubles: true })
  }

  deleteCategory({ id }: BlogCategory, seen?: string) {
    return Http.delete(apiPath`/blog/categories/${id}`, { seen })
  }

  exportArticles() {
    return Config.openUrl(`${Config.apiUrl}/blog/admin/articles/export`)
  }

  downloadArticle({ id }: BlogArticle) {
    return Config.openUrl(`${Config.apiUrl}/blog/article/${id}/pdf`)
  }
}

export const BlogAdministration = new BlogAdministrationService()
