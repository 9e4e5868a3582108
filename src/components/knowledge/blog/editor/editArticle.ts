import { reactive } from 'vue'
import { areChangesGivenUp, tell } from '@/core/alert/questions'
import { later } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import type { PlatformLanguage } from '@/core/settings/records'
import { User } from '@/core/user/user'
import { act, withdraw } from '@/services/actions'
import { copyRecord } from '@/services/copy'
import { Drafts } from '@/services/drafts/drafts'
import { askForDraft } from '@/services/drafts/question'
import { Attachment } from '@/services/files/attachment/attachment'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import {
  getArticleContentModel,
  getArticleModel,
  fromFields,
  toArticleBody,
  toArticleModel,
  toFields,
  type ArticleModel,
} from '@/services/knowledge/blog/articleModel'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle, BlogCategory } from '@/services/knowledge/blog/records'
import { findChanges, resumeChanges, type Changes } from '@/services/changes'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { joinChanges } from '@/components/ui/editing/joinChanges'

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
  /** Only what was changed: others may change the rest until it is taken up again. */
  private drafts: Drafts<Changes> | null = null
  /** As it was when somebody began to change it. */
  private original: ArticleModel | null = null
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
    this.articleModel = article ? toArticleModel(article, this.getLocales()) : this.getArticleModel()
    this.original = copyRecord(this.articleModel)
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

  private getLocales() {
    return this.availableLanguages.map(({ code }) => code)
  }
  getArticleModel() {
    return getArticleModel(this.getLocales())
  }

  getArticleContentModel(locale: string) {
    return getArticleContentModel(locale)
  }

  private getChanges() {
    const { articleModel: model, original } = this
    return model && original && findChanges(toFields(original), toFields(model))
  }
  isChanged() {
    return Boolean(this.getChanges())
  }

  /** It survives a reload and an ended session. */
  keepDraft() {
    const changes = this.getChanges()
    if (!changes) return this.forgetDraft()
    this.drafts?.set(this.getDraftId(), changes)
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

  /** Texts are named with their language. */
  private getLabels() {
    const places = this.categories.map((each) => ({ id: each.id, name: Blog.getLocalizedCategoryTitle(each) ?? '' }))
    const labels = getFieldLabels(places)
    const names = Object.entries(labels)
    for (const locale of Object.keys(this.articleModel!.contents)) {
      for (const [name, label] of names)
        if (typeof label === 'string') labels[`${locale}/${name}`] = `${label} (${locale.toUpperCase()})`
      labels[`${locale}/slug`] = { follows: `${locale}/title` }
    }
    return labels
  }

  /** What others have stored since stays. */
  private async join(model: ArticleModel) {
    const [changes, locales] = [this.getChanges(), this.getLocales()]
    if (!this.stored) return { model, stored: null }
    const { article, slug } = Blog.getAddress(this.stored)
    const stored = await Blog.getArticle(article, slug, { isPreview: true })
    const joined = await joinChanges(toFields(toArticleModel(stored, locales)), changes, () => this.getLabels())
    return joined && { model: fromFields(joined), stored }
  }

  /** Files that the article has dropped go once it is saved without them. Until then the live article shows them. */
  async save() {
    const model = this.articleModel
    if (!model) return
    if (!model.category) return tell('ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR', 2500)
    let dropped: number[] = []
    await act(model, 'save', {
      send: async () => {
        const joined = await this.join(model)
        if (!joined) return null
        const body = toArticleBody(joined.model, joined.stored)
        dropped = body.attachmentsToDelete
        return { article: await BlogAdministration.saveArticle(model.id, body) }
      },
      settle: (saved) => {
        if (!saved) return
        for (const id of dropped) withdraw(Attachment.delete(id)).catch(() => {})
        // Somebody may have closed it, or opened another article, meanwhile.
        if (this.articleModel !== model) return
        this.endDraft()
        this.confirm(saved.article)
      },
    })
  }

  private getDraftId() {
    return this.articleModel?.id ?? 'new'
  }

  private async offerDraft() {
    const { drafts, articleModel: opened } = this
    const draft = drafts?.get(this.getDraftId())
    if (!draft?.after) return
    const answer = await askForDraft(draft.date)
    if (this.articleModel !== opened || !opened) return
    if (answer === 'refused') drafts!.remove(this.getDraftId())
    if (answer !== 'taken') return
    const { original, model } = resumeChanges(toFields(opened), draft)
    Object.assign(this, { original: fromFields(original), articleModel: fromFields(model), hasDraft: true })
  }
}

export const EditArticle = reactive(new EditArticleService()) as EditArticleService
