import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { addLists } from '@/core/records'

interface ArticleContent {
  locale: string
  name: string
  /** HTML. */
  content: string
}

interface HomeScreenArticle {
  id: number
  contents: ArticleContent[]
}

const options = { params: { isForApp: true } }

/** Articles that people read and accept after signing in, one after the other. */
class HomeScreenService {
  articles: HomeScreenArticle[] = []
  index = 0
  userLanguage = ''

  reset() {
    this.articles = []
    this.index = 0
    Modal.close('homescreen')
  }

  hasArticles() {
    return this.articles.length > 0
  }

  setUserLang(language: string) {
    this.userLanguage = language
  }

  getArticleContent(article: HomeScreenArticle, field: 'name' | 'content', language: string) {
    return article.contents.find(({ locale }) => locale === language)?.[field] ?? null
  }

  getCurrentArticleTitle() {
    if (!this.hasArticles()) return ''
    const position = this.articles.length > 1 ? ` (${this.index + 1}/${this.articles.length})` : ''
    return this.readCurrent('name') + position
  }

  getCurrentArticleContent() {
    return this.hasArticles() ? this.readCurrent('content') : ''
  }

  isLastScreen() {
    return this.index === this.articles.length - 1
  }

  async nextScreen() {
    if (!this.isLastScreen()) return void this.index++
    await this.agreeArticles()
    this.reset()
  }

  async getCurrentHomeScreenArticles() {
    const data = await Http.get<HomeScreenArticle[]>('/homescreen/user', options)
    if (!data.length) return null
    this.articles = data.map((article) => addLists(article, 'contents'))
    Modal.open('homescreen')
    return this.articles
  }

  agreeArticles() {
    return Http.post('/homescreen/user/agree', undefined, options)
  }

  /** Nobody accepts an empty page: another language is better than none. */
  private readCurrent(field: 'name' | 'content') {
    const article = this.articles[this.index]
    const read = (language: string) => this.getArticleContent(article, field, language)
    return read(this.userLanguage) ?? read(Config.language) ?? article.contents[0]?.[field] ?? ''
  }
}

export const HomeScreen = reactive(new HomeScreenService()) as HomeScreenService
