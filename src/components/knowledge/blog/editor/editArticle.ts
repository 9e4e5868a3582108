/*
 * Turns an article into a form with texts for each offered language, and back into what the server
 * stores. `show` hands the model to the panel together with what belongs to this opening. Loading
 * and saving work on the values they are given and not on `this.model`, so a save under way keeps
 * its own article when the next one is opened.
 */
import { tell } from '@/core/alert/questions'
import { whileHere } from '@/core/router/currentPage'
import { reloadState } from '@/core/router/router'
import type { PlatformLanguage } from '@/core/settings/records'
import { getFieldLabels } from '@/components/knowledge/fieldLabels'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { closed } from '@/core/sending/outcomes'
import { sendFresh } from '@/core/sending/writes'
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
  // Listed before the loop adds to `labels`; otherwise the second language would also build names
  // such as `en/fr/title`. With `fr`, a `title` labelled `Title` gives `fr/title` as `Title (FR)`.
  const names = Object.entries(labels)
  for (const locale of getLocales(offered)) {
    for (const [name, label] of names)
      if (typeof label === 'string') labels[`${locale}/${name}`] = `${label} (${locale.toUpperCase()})`
    // The slug has no label of its own and is tied to the title of the same language.
    labels[`${locale}/slug`] = { follows: `${locale}/title` }
  }
  return labels
}

/**
 * What belongs to one opening of the dialog. `loadStored` puts the newly read article here, where
 * `store` looks for it.
 */
interface Opened extends Offered {
  /** As it is stored; a new one isn't. */
  article: BlogArticle | null
}

/** The dialog in which an article of the blog is written. */
class EditArticleService extends EditPanel<ArticleModel, BlogArticle, Opened> {
  constructor() {
    super({
      name: 'blog_admin_article',
      load: (_model, opened) => this.loadStored(opened),
      save: (model, opened) => this.store(model, opened),
      done: 'UI_ARTICLE_SAVED',
      labels: getLabels,
    })
  }

  show({ article = null, ...offered }: Offered & { article?: BlogArticle | null }) {
    const locales = getLocales(offered)
    const model = article ? toArticleModel(article, locales) : getArticleModel(locales)
    return this.edit(model, { about: { ...offered, article }, savedCallback: whileHere(reloadState) })
  }

  /** A written article that still has no category. */
  tellMissing() {
    // The date is taken out so that it doesn't count as a missing text. The message comes only
    // when the category is all that is missing; with a title missing too, nothing is said here.
    const { category, programmed_at: _date, ...texts } = findMissingOfArticle(this.model!)
    if (category && !Object.values(texts).some(Boolean)) tell(category, 2500)
  }

  protected override toFields(model: ArticleModel) {
    return toFields(model)
  }
  protected override fromFields(fields: object) {
    return fromFields(fields as Record<string, unknown>)
  }

  private async loadStored(opened: Opened) {
    // Counts on a stored article; a new one has no address to read from.
    const { article, slug } = Blog.getAddress(opened.article!)
    opened.article = await Blog.getArticle(article, slug, { isPreview: true })
    return toArticleModel(opened.article, getLocales(opened))
  }

  /** Files that the article has dropped go once it is saved without them. Until then the live article shows them. */
  private async store(model: ArticleModel, { article: stored }: Opened) {
    if (!model.category) {
      tell('UI_CATEGORY_GONE') // while the form was open: it still shows its name
      // Ends the save before anything is sent.
      throw closed
    }
    // Has to be done before `toArticleBody` uses `parse` on the texts.
    await loadOrder()
    // A new article has no stored state to be compared with, hence null.
    const body = toArticleBody(model, model.id ? stored : null, parse)
    const send = () => BlogAdministration.saveArticle(model.id, body)
    const article = await (model.id ? sendFresh(send) : send())
    // Reached only after a successful save: a failed one throws above, and the files stay. The
    // deletions aren't awaited and their failures are dropped, because the article itself is
    // already saved.
    for (const id of body.attachmentsToDelete) withdraw(Attachment.delete(id)).catch(() => {})
    return article
  }
}

export const EditArticle = new EditArticleService()
