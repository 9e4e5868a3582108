import { Http } from '@/core/http'
import type { BlogArticle } from './records'

/** The articles of the blog. */
class BlogService {
  getArticles(page = 1, withFrontPage = true) {
    return Http.get<{ articles: BlogArticle[] }>('/blog/articles', { params: { page, withFrontPage } })
  }

  getArticle(id: number, slug: string) {
    return Http.get<BlogArticle>(`/blog/articles/${id}/${slug}`)
  }
}

export const Blog = new BlogService()
