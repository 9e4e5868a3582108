/*
 * Builds the admin list in which the categories of the help pages are ordered, nested and edited.
 * Loading fetches the rows together with the shared `choices`, and `toTree` then arranges them.
 * The form takes its languages and possible parents from `choices`, so these have to be there
 * before its fields are built.
 */
import { defineList } from '@/components/shell/list/defineList'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { number, select, text } from '@/components/ui/form/fields'
import { t } from '@/core/translations/translate'
import {
  HelpdeskAdministration,
  toCategoryForm,
  type AdminCategory,
} from '@/services/knowledge/helpdesk/administration'
import { choices, loadChoices, loadWithChoices, toOptions } from './choices'

const { nameOf, getCategories, saveCategory } = HelpdeskAdministration
const parentOf = (category: AdminCategory) =>
  typeof category.parent === 'object' ? category.parent?.id : Number(category.parent) || undefined

const positionOf = ({ position }: AdminCategory) => Number(position) || 0

/** In the order in which readers find them, each one followed by those within it. */
function toTree(categories: AdminCategory[]) {
  // Copies before sorting, since `sort` changes its array in place; equal positions fall back to
  // the lower id. With A (id 1, position 2), B (id 2, position 1) and C (id 3, position 0, parent
  // 1), the sort gives C, B, A and the result is B, A, C.
  const all = [...categories].sort((one, other) => positionOf(one) - positionOf(other) || one.id! - other.id!)
  return all
    .filter((each) => !parentOf(each))
    .flatMap((top) => [top, ...all.filter((each) => parentOf(each) === top.id)])
}

const panel = new EditPanel<AdminCategory, AdminCategory>({
  name: 'add_edit_category',
  // Both ids are turned into numbers, so "7" matches 7; a category that is gone gives undefined.
  load: async ({ id }) => (await getCategories()).find((each) => Number(each.id) === Number(id)),
  save: saveCategory,
  toForm: toCategoryForm,
  labels: () => ({ name: t('ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL') }),
})

/** A category with others in it can't stand within one itself: there are two levels. */
const getParents = ({ id }: AdminCategory) => {
  // For a new category `id` is undefined, and so is `parent?.id` of a top category, so this can be
  // true without any children. The test of `id` below keeps the parents on offer then.
  const hasChildren = choices.categories.some(({ parent }) => parent?.id === id)
  return id && hasChildren ? [] : choices.categories.filter((each) => !each.parent && each.id !== id)
}

/** The categories of the help pages. */
export default defineList<AdminCategory, typeof choices>({
  title: 'ADMIN_MENU_HELPDESK_COMMON_CATEGORIES_TITLE_LABEL',
  load: async () => toTree(await loadWithChoices<AdminCategory>(getCategories)),
  search: (category) => [nameOf(category)],
  columns: () => [
    {
      name: 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL',
      selector: (category) => (parentOf(category) ? '— ' : '') + nameOf(category),
    },
    { name: 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL', selector: ({ position }) => position },
  ],
  edit: {
    panel,
    load: loadChoices, // the form may be opened before the list has come
    title: 'ADMIN_MENU_HELPDESK_CATEGORIES_MODAL_TITLE',
    addLabel: 'ADMIN_MENU_HELPDESK_COMMON_CREATE_CATEGORY_BUTTON_LABEL',
    blank: () => ({ name: {}, position: 0, parent: null }),
    reloads: true, // it may have another place in the list
    fields: (category) => [
      ...choices.codes.map((code) =>
        text(`name.${code}`, `${t('ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL')} (${code.toUpperCase()})`),
      ),
      select('parent', 'ADMIN_MENU_HELPDESK_COMMON_PARENT_CATEGORY_LABEL', toOptions(getParents(category)), {
        props: { emptyText: t('ADMIN_MENU_HELPDESK_COMMON_NO_PARENT_CATEGORY_LABEL') },
      }),
      number('position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL'),
    ],
  },
})
