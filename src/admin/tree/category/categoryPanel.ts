/*
 * Defines the form in which a category is created or edited, and loads the categories it needs.
 * `editCategory` opens the panel and, after a save, loads the tree again with the parent opened.
 * The parents on offer depend on the category at hand.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { color, picker, richText, text, type FormField } from '@/components/ui/form/fields'
import { ask } from '@/core/alert/questions'
import { t } from '@/core/translations/translate'
import { striptags } from '@/presentation/text'
import { tagColors } from '@/services/colors'
import { isArchived } from '@/services/workspaces/archived'
import { CategoryAdministration } from '@/services/workspaces/categories/administration'
import { Categories } from '@/services/workspaces/categories/categories'
import type { Category } from '@/services/workspaces/categories/records'
import { refresh } from '@/admin/tree/content'
import { toolbar } from '@/admin/tree/toolbar'

/** Without the workspaces, which the answer brings along. */
export const loadCategories = async (): Promise<Category[]> =>
  (await Categories.getAllCategories(true)).map(({ workspaces: _workspaces, ...category }) => category)

export const categoryPanel = new EditPanel<Partial<Category>, Category>({
  name: 'admin_category_form',
  // Searches the whole list for the one category; undefined if it is no longer there.
  load: async ({ id }) => (await loadCategories()).find((category) => Number(category.id) === Number(id)),
  save: (category) =>
    category.id
      ? CategoryAdministration.putCategory(category as Category)
      : CategoryAdministration.postCategory(category),
  done: ({ name }) => ['ADMIN_TREE_DIALOG_CATEGORY_EDIT_SUCCESS', { name }],
})

/**
 * Without an argument a new category begins. One saved at the top has no parent, so `refresh` gets
 * undefined and opens nothing.
 */
export const editCategory = (category: Partial<Category> = {}) =>
  ask(categoryPanel.edit(category, { savedCallback: ({ parent }) => void refresh(parent?.id) }))

/** Nothing may stand below itself, nor below what it holds. */
function getPossibleParents({ id }: Partial<Category>, categories: Category[]) {
  const byId = new Map(categories.map((category) => [Number(category.id), category]))
  // Climbs from parent to parent until it meets `id` or runs out, which requires that parents form
  // no circle. The map comes first, as a nested `parent` may lack its own parent. With 3 below 2
  // below 1 and 2 being edited, 3 and 2 drop out and 1 stays.
  const isWithin = (category?: Category | null): boolean =>
    Boolean(category) &&
    (Number(category!.id) === Number(id) || isWithin(byId.get(Number(category!.parent?.id)) ?? category!.parent))
  // A new category has no id, so for it only the archived ones drop out.
  return categories.filter((category) => !isArchived(category) && !(id && isWithin(category)))
}

/**
 * While `categories` is null the form can be built already, with no parents to choose from.
 */
export const getCategoryFields = (
  category: Partial<Category>,
  categories: Category[] | null,
): FormField<Partial<Category>>[] => [
  text('name', 'CATEGORY_ADD_INPUT_NAME', { required: true }),
  picker('parent', 'CATEGORY_LINK_TO_PARENT', {
    props: {
      placeholder: t('UI_NO_PARENT_CATEGORY'),
      options: getPossibleParents(category, categories ?? []),
    },
  }),
  richText('description', 'CATEGORY_ADD_INPUT_DESCRIPTION', { props: { toolbar } }),
  // Marked where a description asks for it, but a category can do without.
  color('icon_color', 'CATEGORY_ADD_INPUT_COLOR', {
    // A function, so that the mark follows the description while somebody types. Tags are stripped
    // first: an emptied rich text may still hold some.
    props: ({ description }: Partial<Category>) => ({
      palette: tagColors,
      required: Boolean(striptags(description ?? '').trim()),
    }),
  }),
]
