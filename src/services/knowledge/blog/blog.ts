import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { Http, quietly } from '@/core/http'
import { list } from '@/core/answerShapes'
import { go, isWithin } from '@/core/router/router'
import { figureFormat } from '@/core/translations/figures'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { Comments } from '@/services/posts/comments/comments'
import { addComment, removeComment } from '@/services/posts/comments/lists'
import { Like } from '@/services/reactions/likeRequests'
import { addLike, removeLike, toggleLike } from '@/services/reactions/likes'
import type { UserLike } from '@/services/reactions/records'
import {
  blogArticlePageShape,
  blogArticleShape,
  blogCategoryShape,
  type BlogArticle,
  type BlogArticleContent,
  type BlogArticlePage,
  type BlogCategory,
} from './records'

interface ArticleFilters {
  page?: number
  type?: string | null
  category?: number | null
}

interface BlogNotice {
  type?: string
  blogArticleId?: number
  blog_article_id?: number
  blogArticle?: { id: number }
  blog_article?: { id: number }
  dislike_user_id?: number
  /** The id of a comment. */
  id?: number
}
/** A live event about an article, in one of its two forms: a notification, or a record that contains one. */
type BlogEvent = BlogNotice & {
  notification?: BlogNotice
  params?: { like?: UserLike; id?: number }
}

/** "5 minutes" and "5 min.", as editors type them: the text that they come into has the unit. */
const unit = /min\p{L}*\.?/iu

const typeIcons: Partial<Record<string, string>> = {
  article: 'icon-design-file-text-image',
  podcast: 'icon-audio-file',
  video: 'icon-video-file-camera',
  gallery: 'icon-paginate-filter-picture',
  image: undefined, // it shows itself
}

/** The company's magazine: its articles and categories, in the reader's language. */
class BlogService {
  /** False for public articles that don't link to the others. */
  showNavigation = true
  private readonly deletedComments = new Set<number>()

  getLocale() {
    return User.getLang()
  }

  getContent(article?: Pick<BlogArticle, 'contents'> | null, locale = this.getLocale()) {
    return article?.contents?.find((content) => content.locale === locale)
  }

  /** Returns nothing if the article has no version in that language. */
  getLocalizedArticleProperty<Name extends keyof BlogArticleContent>(
    article: Pick<BlogArticle, 'contents'> | null | undefined,
    name: Name,
    locale = this.getLocale(),
  ): BlogArticleContent[Name] | undefined {
    return this.getContent(article, locale)?.[name]
  }

  setLocalizedArticleProperty<Name extends keyof BlogArticleContent>(
    article: BlogArticle,
    name: Name,
    value: BlogArticleContent[Name],
    locale = this.getLocale(),
  ) {
    const content = this.getContent(article, locale)
    if (!content) return undefined
    content[name] = value
    return value
  }

  /** If there is no version in the reader's language, the title in another one shows that the article exists. */
  getTitle(article?: Pick<BlogArticle, 'contents'> | null) {
    return this.getContent(article)?.title || article?.contents?.find(({ title }) => title)?.title
  }

  /** The picture for lists, also taken from another language if needed. */
  getThumbnail(article?: Pick<BlogArticle, 'contents'> | null) {
    const content = this.getContent(article) ?? article?.contents?.find(({ thumbnail }) => thumbnail)
    return content?.thumbnail
  }

  /** Unlike the texts of articles, a category without a name in the reader's language has that of another. */
  getLocalizedCategoryTitle(category?: Pick<BlogCategory, 'name'> | null): string | undefined {
    const names = category?.name
    if (!names) return undefined
    return names[this.getLocale()] || Object.values(names).find(Boolean)
  }

  getArticleTimeToRead(article: BlogArticle | null | undefined, isLong = false) {
    const timeToRead = this.getLocalizedArticleProperty(article, 'timeToRead') ?? 0
    if (Number(timeToRead) === 0) return undefined
    const minutes = figureFormat(String(timeToRead).replace(unit, '').trim())
    return t(isLong ? 'BLOG_TIME_TO_READ_LONG' : 'BLOG_TIME_TO_READ', { timeToRead: minutes })
  }

  getArticleTypeIcon({ type }: Pick<BlogArticle, 'type'>) {
    return typeIcons[type in typeIcons ? type : 'article']
  }

  /** The address works with the title of any language, preferably the reader's. */
  getAddress(article: BlogArticle) {
    const slug = this.getContent(article)?.slug || article.contents?.find((content) => content.slug)?.slug
    return { article: Number(article.id), slug: slug || '-' }
  }
  readMore(article: BlogArticle) {
    return go('auth.blog.article', this.getAddress(article))
  }

  isBlogState() {
    return isWithin('auth.blog.**', 'public.blog.**')
  }
  isPublicState() {
    return isWithin('public.**')
  }
  isAdminRoute() {
    return isWithin('auth.blog.admin', 'auth.blog.admin-search')
  }

  isBlogAdmin() {
    return User.hasRole('ROLE_ADMIN_BLOG')
  }
  canSeeAdminActions() {
    return User.hasAtLeastOneRole(['ROLE_ADMIN_BLOG', 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN'])
  }

  private getOwnLike({ likes }: BlogArticle) {
    return likes?.find(({ user }) => User.isMe(user.id))
  }
  hasLiked(article: BlogArticle) {
    const { alreadyLiked = this.getOwnLike(article)?.id } = article
    return Boolean(alreadyLiked)
  }
  toggleLike(article: BlogArticle, leave: () => void) {
    if (article.alreadyLiked === undefined) article.alreadyLiked = this.getOwnLike(article)?.id
    const add = () => Like.add({ id: article.id, type: 'article' })
    const readId = async () => this.getOwnLike(await this.getArticle(article.id, this.getAddress(article).slug))?.id
    return toggleLike(article, add, leave, readId)
  }

  /** Applies a live event to its article, if that is one of these. */
  addCommentOrLikeFromNotification(event: BlogEvent, articles: BlogArticle[]) {
    const { notification: notice = event, params } = event
    const id = notice.blogArticleId ?? notice.blog_article_id ?? notice.blogArticle?.id ?? notice.blog_article?.id
    const article = articles.find((each) => Number(each.id) === Number(id))
    if (!article) return
    if (notice.type === 'blog_article_like' && params?.like) addLike(article, params.like)
    if (notice.type === 'blog_article_delete_like') removeLike(article, Number(notice.dislike_user_id))
    if (notice.type === 'blog_article_comment' && params?.id) return this.fetchComment(article, params.id)
    if (notice.type === 'blog_article_delete_comment') {
      this.deletedComments.add(Number(notice.id))
      removeComment(article, Number(notice.id))
    }
  }

  private async fetchComment(article: BlogArticle, id: number) {
    this.deletedComments.delete(id) // one that was under review may come back
    if (await Comments.isAnswered(id)) return
    const comment = await quietly(Comments.get(id)).catch(() => null) // deleted meanwhile
    // A comment that was deleted while it was loading isn't added.
    if (comment && !this.deletedComments.has(id)) addComment(article, comment)
  }

  /** The articles that the composer offers to attach to a post. */
  getArticles(page = 1, withFrontPage = true) {
    return Http.get('/blog/articles', { params: { page, withFrontPage }, reads: blogArticlePageShape })
  }

  getArticlePage({ page = 1, type, category }: ArticleFilters, isPublic = false) {
    return Http.get(`${this.getBase(isPublic)}/articles`, {
      params: { page, type, category },
      reads: blogArticlePageShape,
    })
  }

  getArticle(id: number, slug: string, { isPreview = false, isPublic = false } = {}) {
    return Http.get(`${this.getBase(isPublic)}/articles/${id}/${encodeURIComponent(slug)}`, {
      params: { isPreview },
      reads: blogArticleShape,
    })
  }

  getSuggestedArticles(id: number, isPublic = false) {
    return Http.get(`${this.getBase(isPublic)}/suggested/articles/${id}`, { reads: list(blogArticleShape) })
  }

  getBlogCategories(isPublic = false) {
    return Http.get(`${this.getBase(isPublic)}/categories`, { reads: list(blogCategoryShape) })
  }

  /** An empty query finds nothing. */
  async searchArticles(
    query: string | null | undefined,
    category?: number | null,
    onlyTitle = false,
    exactPhrase = false,
    isForAdmin = false,
    page = 1,
  ): Promise<BlogArticlePage> {
    if (!query) return { articles: [], totalPage: 0, totalItems: 0 }
    const params = { query, category, onlyTitle, exactPhrase, isForAdmin, page }
    return Http.get('/blog/articles/search', { params, reads: blogArticlePageShape })
  }

  getPublishedBlogArticles(isForConfig = false, limit?: number | null, category?: number | null) {
    return Http.get('/blog/all/articles/publish', {
      params: { isForConfig, limit, category },
      reads: list(blogArticleShape),
    })
  }

  private getBase(isPublic: boolean) {
    return isPublic ? '/blog/public' : '/blog'
  }

  /** The address of the list of people who have read an article. */
  downloadConsultationsUsers(id: number) {
    return `${Config.apiUrl}/blog/articles/download/${id}/consultations`
  }
  showConsultationUsers(id: number) {
    if (User.userHasRole('ROLE_ADMIN')) return Config.openUrl(this.downloadConsultationsUsers(id))
  }

  /** The addresses of pictures may contain somebody's download token, which must not be saved. */
  deleteUserTokenFromImages(html: string) {
    const token = /([?&](?:amp;)?)token=[^&#"'\s<>]*(&(?:amp;)?)?/g
    if (!token.test(html)) return html
    return html.replace(/<img\b(?:"[^"]*"|'[^']*'|[^"'<>])*>/gi, (image) =>
      image.replace(token, (_, before, after) => (after ? before : '')),
    )
  }
}

export const Blog = reactive(new BlogService())
