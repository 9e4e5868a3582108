import { tell } from '@/core/alert/questions'
import { whileHere } from '@/core/router/place'
import { reloadState } from '@/core/router/router'
import type { PlatformLanguage } from '@/core/settings/records'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { ofPerson } from '@/core/user/person'
import { sendFresh } from '@/core/writes'
import { parse } from '@/presentation/html/markup'
import { loadOrder } from '@/presentation/html/untangle'
import { withdraw } from '@/services/actions'
import { Attachment } from '@/services/files/attachment/attachment'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import {
  findMissingOfArticle,
  fromFields,
  getArticleModel,
  toArticleBody,
  toArticleModel,
  toFields,
  type ArticleModel,
} from '@/services/knowledge/blog/articleModel'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle, BlogCategory } from '@/services/knowledge/blog/records'
import type { OrganizationalUnit } from '@/services/people/organisation/records'

/** What an editor may choose from. */
export interface Offered {
  categories: BlogCategory[]
  organizationalUnits: OrganizationalUnit[]
  availableLanguages: PlatformLanguage[]
}

const getLocales = ({ availableLanguages }: Offered) => availableLanguages.map(({ code }) => code)

/** Texts are named with their language. */
function getLabels(offered: Offered) {
  const places = offered.categories.map((each) => ({ id: each.id, name: Blog.getLocalizedCategoryTitle(each) ?? '' }))
  const labels = getFieldLabels(places)
  const names = Object.entries(labels)
  for (const locale of getLocales(offered)) {
    for (const [name, label] of names)
      if (typeof label === 'string') labels[`${locale}/${name}`] = `${label} (${locale.toUpperCase()})`
    labels[`${locale}/slug`] = { follows: `${locale}/title` }
  }
  return labels
}

/** By id, as they are stored: one may still be on its way while the next is written. */
const stored = ofPerson(new Map<number, BlogArticle>())

/** The dialog in which an article of the blog is written. */
class EditArticleService extends EditPanel<ArticleModel, BlogArticle, Offered> {
  constructor() {
    super({
      name: 'blog_admin_article',
      load: (model, offered) => this.loadStored(Number(model.id), offered),
      save: (model) => this.store(model),
      done: 'UI_ARTICLE_SAVED',
      labels: getLabels,
    })
  }

  show({ article = null, ...offered }: Offered & { article?: BlogArticle | null }) {
    if (article) stored.set(Number(article.id), article)
    const locales = getLocales(offered)
    const model = article ? toArticleModel(article, locales) : getArticleModel(locales)
    return this.edit(model, { about: offered, savedCallback: whileHere(reloadState) })
  }

  /** A written article that still has no category. */
  tellMissing() {
    const { category, programmed_at: _date, ...texts } = findMissingOfArticle(this.model!)
    if (category && !Object.values(texts).some(Boolean)) tell(category, 2500)
  }

  protected override toFields(model: ArticleModel) {
    return toFields(model)
  }
  protected override fromFields(fields: object) {
    return fromFields(fields as Record<string, unknown>)
  }

  private async loadStored(id: number, offered: Offered) {
    const { article, slug } = Blog.getAddress(stored.get(id)!)
    const now = await Blog.getArticle(article, slug, { isPreview: true })
    stored.set(id, now)
    return toArticleModel(now, getLocales(offered))
  }

  /** Files that the article has dropped go once it is saved without them. Until then the live article shows them. */
  private async store(model: ArticleModel) {
    await loadOrder()
    const body = toArticleBody(model, stored.get(Number(model.id)) ?? null, parse)
    const send = () => BlogAdministration.saveArticle(model.id, body)
    const article = await (model.id ? sendFresh(send) : send())
    for (const id of body.attachmentsToDelete) withdraw(Attachment.delete(id)).catch(() => {})
    return article
  }
}

export const EditArticle = new EditArticleService()
