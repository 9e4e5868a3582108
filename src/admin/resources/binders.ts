/*
 * Defines the list of articles in the shared resources, with links to each article and its
 * category, buttons to move it, and actions to create, edit, announce and delete. Creating and
 * editing share one function, and a save or a move loads the list again, so that order, names and
 * neighbours come from the server and not from a local change.
 */
import { compareTexts } from '@/core/compareTexts'
import { h } from 'vue'
import { SharedDocumentArticle } from '@/components/knowledge/resources/panels/binderPanel'
import { announce } from '@/components/knowledge/resources/announce'
import { editArticle } from '@/components/knowledge/resources/editing'
import { defineList } from '@/components/shell/list/defineList'
import type { List } from '@/components/ui/list/list'
import { ask } from '@/core/alert/questions'
import { href } from '@/core/router/router'
import { newWindow } from '@/core/page/links'
import { SharedDocumentsOrder } from '@/services/knowledge/resources/order'
import type { ResourceArticle } from '@/services/knowledge/resources/records'
import { SharedDocuments } from '@/services/knowledge/resources/sharedDocuments'
import { toBinderState } from '@/services/knowledge/resources/comparedState'
import MoveButtons from './MoveButtons.vue'

/**
 * Used as it is for links to a category, and with '.article' added for links to one article.
 */
const state = 'auth.sharedDocuments.categories'
/**
 * An article may have no category. The fallback keeps sorting, searching and the cell working with
 * a text in that case.
 */
const categoryOf = ({ category }: ResourceArticle) => category?.name ?? ''
/**
 * Titles count only where the categories compare as equal: article B in category Travel comes
 * before article A in category Work.
 */
const byCategory = (one: ResourceArticle, other: ResourceArticle) =>
  compareTexts(categoryOf(one), categoryOf(other)) || compareTexts(one.title, other.title)

const news = 'UI_TELL_USERS_ARTICLE_RESOURCES_CONTENT'

/**
 * Opens the editor for a given article, or the panel for a new one if there is none. Both get the
 * same callback, which starts loading the list without waiting for it.
 */
function edit(list: List<ResourceArticle>, article?: ResourceArticle) {
  const savedCallback = () => void list.load()
  return article
    ? editArticle(article, false, savedCallback)
    : ask(SharedDocumentArticle.createPanel({ savedCallback }))
}

/** The binders of the shared resources. */
export default defineList<ResourceArticle>({
  title: 'ADMIN_MENU_HELPDESK_COMMON_ARTICLES_TITLE_LABEL',
  load: () => SharedDocumentsOrder.getArticles(),
  sort: byCategory,
  search: (article) => [article.title, categoryOf(article)],
  columns: (list) => [
    {
      key: 'name',
      name: 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL',
      selector: ({ title }) => title,
      // The selector above gives the plain title; this cell shows it as a link. An article without
      // a category passes undefined as its categoryId.
      cell: ({ id, title, category }) =>
        h('a', { href: href(`${state}.article`, { articleId: id, categoryId: category?.id }), ...newWindow }, title),
      sortable: true,
    },
    {
      key: 'category',
      name: 'ADMIN_MENU_HELPDESK_COMMON_CATEGORY_LABEL',
      selector: categoryOf,
      cell: (article) =>
        h('a', { href: href(state, { categoryId: article.category?.id }), ...newWindow }, categoryOf(article)),
      sortable: true,
    },
    {
      name: 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL',
      // An article moves among the rows of its own category, so the siblings are filtered by
      // category id. Articles without a category are siblings of each other, because undefined
      // equals undefined here.
      cell: (article) =>
        h(MoveButtons, {
          kind: 'articles',
          item: article,
          name: article.title,
          siblings: list.rows.filter(({ category }) => category?.id === article.category?.id),
          onMoved: () => void list.load(),
        }),
    },
  ],
  actions: (list) => [
    {
      label: 'ADMIN_MENU_HELPDESK_COMMON_CREATE_ARTICLE_BUTTON_LABEL',
      icon: 'icon-add-circle',
      isMain: true,
      run: () => edit(list),
    },
  ],
  rowActions: (article, list) => [
    { icon: 'pencil-1', label: 'ADMIN_MENU_HELPDESK_COMMON_EDIT_BUTTON_LABEL', run: () => edit(list, article) },
    {
      icon: 'alarm-bell',
      label: 'ADMIN_USERS_SEND_NOTIFICATION_LABEL',
      run: ({ id }) => announce('article', id, news),
    },
  ],
  remove: {
    send: ({ id }, seen) => SharedDocuments.deleteArticle(id, seen),
    toState: toBinderState,
    title: 'UI_DELETE_ARTICLE',
    text: 'UI_SURE_DELETE_ARTICLE',
    label: 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL',
  },
})
