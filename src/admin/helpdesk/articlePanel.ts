import { EditPanel } from '@/components/ui/editing/editPanel'
import { t } from '@/core/translations/translate'
import {
  adminArticleShape,
  HelpdeskAdministration,
  toArticleForm,
  type AdminArticle,
} from '@/services/knowledge/helpdesk/administration'
import { choices } from './choices'

/** Help pages and home screens are records of one kind: both are changed and saved alike. */
export const createArticlePanel = (name: string, getArticles: () => Promise<AdminArticle[]>) =>
  new EditPanel<AdminArticle, AdminArticle>({
    name,
    load: async ({ id }) => (await getArticles()).find((each) => Number(each.id) === Number(id)),
    save: HelpdeskAdministration.saveArticle,
    toForm: (article) => toArticleForm(article, choices.codes),
    reads: adminArticleShape,
    labels: () => ({ contents: t('ADMIN_MENU_HELPDESK_COMMON_CONTENT_LABEL') }),
  })
