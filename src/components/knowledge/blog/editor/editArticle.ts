import { reactive } from 'vue'
import { areChangesGivenUp, tell } from '@/core/alert/questions'
import { Http, toJson } from '@/core/http'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import type { PlatformLanguage } from '@/core/settings/records'
import { User } from '@/core/user/user'
import { act, withdraw } from '@/services/actions'
import { Drafts } from '@/services/drafts/drafts'
import { askForDraft } from '@/services/drafts/question'
import { Attachment } from '@/services/files/attachment/attachment'
import {
  getArticleContentModel,
  getArticleModel,
  toArticleBody,
  toArticleModel,
  type ArticleModel,
} from '@/services/knowledge/blog/articleModel'
import type { BlogArticle, BlogCategory } from '@/services/knowledge/blog/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'

/** What an editor may choose from. */
export interface Offered {
  categories: BlogCategory[]
  organizationalUnits: OrganizationalUnit[]
  availableLanguages: PlatformLanguage[]
}
interface Saved {
  article: BlogArticle | ArticleModel
}

const modalName = 'blog_admin_article'

/** The dialog in which an article of the blog is written. Whoever opens it hears when the article is saved. */
class EditArticleService {
  articleModel: ArticleModel | null = null
  categories: BlogCategory[] = []
  organizationalUnits: OrganizationalUnit[] = []
  availableLanguages: PlatformLanguage[] = []
  private stored: BlogArticle | null = null
  private answer: { resolve: (saved: Saved) => void; reject: () => void } | null = null
  private drafts: Drafts<{ model: ArticleModel }> | null = null
  /** As it was when the dialog opened. */
  private original = ''
  /** The draft that is kept holds what stands in this dialog. */
  private hasDraft = false

  show({
    article = null,
    organizationalUnits = [],
    availableLanguages = [],
    categories = [],
  }: Partial<Offered> & { article?: BlogArticle | null } = {}) {
    this.reset()
    Object.assign(this, { organizationalUnits, availableLanguages, categories, stored: article })
    const locales = availableLanguages.map(({ code }) => code)
    this.articleModel = article ? toArticleModel(article, locales) : this.getArticleModel()
    this.original = toJson(this.articleModel)!
    this.drafts = new Drafts('article.drafts')
    this.hasDraft = false
    // Opened again right after it was closed, it has to wait until that has taken effect.
    if (Modal.isOpen(modalName)) later(() => Modal.open(modalName))
    else Modal.open(modalName)
    this.offerDraft()
    return new Promise<Saved>((resolve, reject) => (this.answer = { resolve, reject }))
  }

  confirm(article: BlogArticle | null = null) {
    this.answer?.resolve({ article: article ?? this.articleModel! })
    this.answer = null
    this.close()
  }

  reject(close = true) {
    this.answer?.reject()
    this.answer = null
    if (close) this.close()
  }

  /** What would be lost is asked about. */
  cancel() {
    return Modal.dismiss(modalName)
  }

  close() {
    Modal.close(modalName)
  }

  reset() {
    this.reject(false)
    Object.assign(this, { articleModel: null, stored: null, categories: [], organizationalUnits: [] })
    this.availableLanguages = []
  }

  getArticleModel() {
    return getArticleModel(this.availableLanguages.map(({ code }) => code))
  }

  getArticleContentModel(locale: string) {
    return getArticleContentModel(locale)
  }

  isChanged() {
    return Boolean(this.articleModel) && toJson(this.articleModel) !== this.original
  }

  /** It survives a reload and an ended session. */
  keepDraft() {
    if (!this.isChanged()) return this.forgetDraft()
    this.drafts?.set(this.getDraftId(), { model: this.articleModel! })
    this.hasDraft = true
  }

  /** The article is saved, or given up. A draft that nobody has decided about stays. */
  forgetDraft() {
    if (this.hasDraft) this.drafts?.remove(this.getDraftId())
    this.hasDraft = false
  }

  /** Whatever the form still wants to keep while it closes comes too late. */
  private endDraft() {
    this.forgetDraft()
    this.drafts = null
  }

  /** Somebody closes it without having saved. */
  async mayClose() {
    const isGivenUp = !this.isChanged() || (await areChangesGivenUp())
    if (isGivenUp) this.endDraft()
    return isGivenUp
  }

  /** The page has gone: with the consent of the person, or because their session has ended. */
  leave() {
    if (User.isLoggedIn()) this.endDraft()
    else this.keepDraft()
    this.close()
  }

  /** Files that the article has dropped go once it is saved without them. Until then the live article shows them. */
  async save() {
    const model = this.articleModel
    if (!model) return
    if (!model.category) return tell('ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR', 2500)
    const body = toArticleBody(model, this.stored)
    await act(model, 'save', {
      send: () =>
        model.id
          ? Http.put<BlogArticle>(`/blog/articles/${model.id}`, body)
          : Http.post<BlogArticle>('/blog/articles', body),
      settle: (article) => {
        for (const id of body.attachmentsToDelete) withdraw(Attachment.delete(id)).catch(() => {})
        // Somebody may have closed it, or opened another article, meanwhile.
        if (this.articleModel !== model) return
        this.endDraft()
        this.confirm(article)
      },
    })
  }

  private getDraftId() {
    return this.articleModel?.id ?? 'new'
  }

  private async offerDraft() {
    const { drafts, articleModel: opened } = this
    const draft = drafts?.get(this.getDraftId())
    if (!draft) return
    const answer = await askForDraft(draft.date)
    if (this.articleModel !== opened || !opened) return
    if (answer === 'refused') drafts!.remove(this.getDraftId())
    if (answer !== 'taken') return
    // A draft doesn't keep the order of the languages, and whether the article is out may have changed meanwhile.
    const contents = { ...opened.contents, ...draft.model.contents }
    this.articleModel = { ...draft.model, contents, status: opened.status }
    this.hasDraft = true
  }
}

export const EditArticle = reactive(new EditArticleService()) as EditArticleService
