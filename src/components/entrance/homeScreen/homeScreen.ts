/*
 * Holds the articles that wait for the signed-in person and the position among them. Loading
 * starts at the first article and opens the dialog once the page is quiet. Each press moves on by
 * one; on the last screen it first looks for newer articles, then posts the acceptance and resets,
 * which closes the dialog. Title and content both come from the version that getVersion picks for
 * the current index.
 */
import { reactive } from 'vue'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { Modal } from '@/core/modal/modal'
import { id, list, shape } from '@/core/answerShapes'
import { whenQuiet } from '@/core/page/quiet'
import { isEmptyHtml } from '@/core/html'
import { User } from '@/core/user/user'
import { helpdeskArticleContentShape, isWritten, type HelpdeskArticle } from '@/services/knowledge/helpdesk/records'

type HomeScreenArticle = Pick<HelpdeskArticle, 'id' | 'contents'>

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

  getCurrentArticleTitle() {
    if (!this.hasArticles()) return ''
    const position = this.articles.length > 1 ? ` (${this.index + 1}/${this.articles.length})` : ''
    return this.getVersion().name + position
  }

  getCurrentArticleContent() {
    return this.hasArticles() ? this.getVersion().content : ''
  }

  isLastScreen() {
    // With no articles this compares with -1 and is false, so nextScreen never accepts an empty
    // list.
    return this.index === this.articles.length - 1
  }

  async nextScreen() {
    // Comes before the next check, because an added article makes this screen no longer the last:
    // the press then moves on instead of accepting.
    if (this.isLastScreen() && !User.isSwitched()) await this.addNewer()
    if (!this.isLastScreen()) return void this.index++
    // Nobody accepts for the person whom they assist, who is asked at their own next start.
    if (!User.isSwitched()) await this.agreeArticles()
    // A failed post throws before this line, so the articles stay for another press.
    this.reset()
  }

  async getCurrentHomeScreenArticles() {
    Object.assign(this, { articles: await this.load(), index: 0 })
    if (!this.hasArticles()) return null
    // Checked again after the wait, since reset() may have emptied the list meanwhile. The caller
    // gets the articles without waiting for the dialog.
    void whenQuiet().then(() => this.hasArticles() && Modal.open('homescreen'))
    return this.articles
  }

  agreeArticles() {
    return Http.post('/homescreen/user/agree', undefined, { ...options, doubles: false })
  }

  private async load() {
    const articles = await Http.get<HomeScreenArticle[]>('/homescreen/user', {
      ...options,
      reads: list(shape({ id, contents: list(helpdeskArticleContentShape) })),
    })
    // Each article that stays has at least one written version, so getVersion can count on
    // versions[0].
    return articles.filter(({ contents }) => contents.some(isWritten))
  }

  /** The server takes all that wait as accepted: those that have come since are read first. */
  private async addNewer() {
    const known = this.articles.map((article) => article.id)
    this.articles.push(...(await this.load()).filter((article) => !known.includes(article.id)))
  }

  /** Nobody accepts an empty page: another language is better than none. */
  private getVersion() {
    const { contents } = this.articles[this.index]
    const preferred = [this.userLanguage, Config.language]
    // Preferred versions appear twice in this list, which doesn't matter: only the first match
    // counts.
    const versions = [
      ...preferred.flatMap((language) => contents.filter(({ locale }) => locale === language)),
      ...contents,
    ].filter(isWritten)
    const { name, content } = versions.find((version) => !isEmptyHtml(version.content)) ?? versions[0]
    // A chosen version without a name borrows the first name found in the same order of languages.
    return { name: name || versions.find((version) => version.name)?.name || '', content: content ?? '' }
  }
}

export const HomeScreen = reactive(new HomeScreenService()) as HomeScreenService
