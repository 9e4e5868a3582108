/*
 * Defines the administration's list of help pages together with the form for editing and the
 * action for deleting them. Categories and language codes come from the shared `choices`, which
 * both the list and the form load before they use them. Saving goes through the panel that
 * createArticlePanel makes, which looks up an article by its id in the result of getArticles.
 */
import { audience } from '@/admin/fields/fields'
import { defineList } from '@/components/shell/list/defineList'
import { number, select } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import {
  createArticle,
  hasCompleteContent,
  HelpdeskAdministration,
  type AdminArticle,
} from '@/services/knowledge/helpdesk/administration'
import { toHelpPageState } from '@/services/knowledge/helpdesk/comparedState'
import { createArticlePanel } from './articlePanel'
import { choices, loadChoices, loadWithChoices, toOptions } from './choices'
import { getLanguageFields } from './languageFields'

/**
 * Taken off their object, these functions are called without it and must not rely on `this`.
 */
const { getArticles, deleteArticle, nameOf, titleOf } = HelpdeskAdministration
/**
 * Only a category that is given as a record has a name to show; a bare id gives an empty text, in
 * the column as well as in the search.
 */
const categoryOf = ({ category }: AdminArticle) => (typeof category === 'object' ? nameOf(category) : '')

const panel = createArticlePanel('add_edit_article', getArticles)

/** The help pages, in each language. */
export default defineList<AdminArticle, typeof choices>({
  title: 'ADMIN_MENU_HELPDESK_COMMON_ARTICLES_TITLE_LABEL',
  load: () => loadWithChoices(getArticles),
  search: (article) => [titleOf(article), categoryOf(article)],
  columns: () => [
    { key: 'name', name: 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', selector: titleOf, sortable: true },
    { key: 'category', name: 'ADMIN_MENU_HELPDESK_COMMON_CATEGORY_LABEL', selector: categoryOf, sortable: true },
    {
      key: 'position',
      name: 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL',
      selector: ({ position }) => position,
      sortable: true,
    },
  ],
  edit: {
    panel,
    load: loadChoices, // the form may be opened before the list has come
    title: 'ADMIN_MENU_HELPDESK_ARTICLES_MODAL_TITLE',
    addLabel: 'ADMIN_MENU_HELPDESK_COMMON_CREATE_ARTICLE_BUTTON_LABEL',
    isFullscreen: true,
    // Reads the codes when a new article is begun, not when this module loads, so `load` has to
    // have finished by then.
    blank: () => createArticle(choices.codes),
    // The content check yields false for complete contents, meaning no fault, and otherwise the
    // key of the message.
    fields: (article) => [
      getLanguageFields(
        article,
        (contents) =>
          !hasCompleteContent(contents) && 'ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NEITHER_NAME_NEITHER_CONTENT_ERROR',
      ),
      select('category', 'ADMIN_MENU_HELPDESK_COMMON_CATEGORY_LABEL', () => toOptions(choices.categories), {
        required: 'ADMIN_MENU_HELPDESK_COMMON_ARTICLE_NO_CATEGORY_ERROR',
        props: { emptyText: t('ADMIN_MENU_HELPDESK_COMMON_CHOOSE_CATEGORY_LABEL') },
      }),
      audience(),
      number('position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL'),
    ],
  },
  remove: {
    send: deleteArticle,
    toState: toHelpPageState,
    label: 'ADMIN_MENU_HELPDESK_COMMON_DELETE_BUTTON_LABEL',
  },
})
