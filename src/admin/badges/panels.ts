/*
 * Defines how badges and their categories are loaded, edited and saved in the back office. A badge
 * is edited as a `BadgeForm`, which `toForm` makes from a stored badge and `createBadge` from the
 * category of a new one. Loading goes through the list of categories, as badges are found inside
 * them. The field lists are built separately from the panels, on each call.
 */
import { icon } from '@/admin/fields/fields'
import { EditPanel } from '@/components/ui/editing/editPanel'
import { listIfSent, number as numeric, shape } from '@/core/answerShapes'
import { t } from '@/core/translations/translate'
import {
  color,
  field,
  longText,
  number,
  picker,
  select,
  text,
  toggle,
  type FormField,
} from '@/components/ui/form/fields'
import { Achievement } from '@/services/campaigns/achievement/achievement'
import { userBadgeShape, type BadgeCategory, type UserBadge } from '@/services/campaigns/achievement/records'
import BadgePreview from './BadgePreview.vue'

/** A badge as its form holds it: the target as text, the category by its id. */
export type BadgeForm = Omit<Partial<UserBadge>, 'category'> & { category: number }

/**
 * Ids are compared as numbers, so "7" finds 7. Without an id the comparison is with NaN, which
 * equals nothing, and the result is undefined.
 */
const findCategory = async (id?: number) =>
  (await Achievement.getCategories()).find((category) => Number(category.id) === Number(id))

/**
 * The select for the target compares texts, so 3 becomes "3", and a missing target "0".
 */
export const toForm = (badge: UserBadge, category: BadgeCategory): BadgeForm => ({
  ...badge,
  category: category.id,
  target: String(badge.target ?? 0),
})

/** The badge as the server has it now. */
export async function loadBadge({ id, category }: Pick<BadgeForm, 'id' | 'category'>) {
  // The badge is looked for only in the category that the form names. If either is gone, the
  // result is undefined.
  const found = await findCategory(category)
  const badge = found?.achievements?.find((each) => Number(each.id) === Number(id))
  return badge && toForm(badge, found!)
}

export const badgePanel = new EditPanel<BadgeForm, UserBadge>({
  name: 'add_edit_achievement',
  load: loadBadge,
  // The cast is for the type check alone: the form's type leaves nearly all fields optional, and
  // nothing is checked here when it runs.
  save: (badge) => Achievement.postAchievement(badge as Parameters<typeof Achievement.postAchievement>[0]),
  reads: userBadgeShape,
  done: 'UI_BADGE_SAVED',
})

type CategoryForm = Partial<BadgeCategory>

export const categoryPanel = new EditPanel<CategoryForm, BadgeCategory>({
  name: 'add_edit_achievement_category',
  load: ({ id }) => findCategory(id),
  save: (category) => Achievement.postCategory(category),
  reads: shape({ position: numeric, achievements: listIfSent(userBadgeShape) }),
  done: 'UI_CATEGORY_SAVED',
})

export const getCategoryFields = () => [
  text('name', 'ADMIN_MENU_HELPDESK_COMMON_NAME_LABEL', { required: true }),
  number('position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL'),
]

/**
 * Translated whenever the fields are built, whereas `shapes` shows its values as they are and is
 * made once, on import.
 */
const getTargets = () => Achievement.getTargets().map(({ id, name }) => ({ value: String(id), name: t(name) }))
const shapes = Achievement.getShapes().map((shape) => ({ value: shape, name: shape }))

/**
 * `routes` are the choices of the route picker; without them it has none to offer.
 */
export const getBadgeFields = (routes: string[] = []): FormField<BadgeForm>[] => [
  text('name', 'ADMIN_BADGES_BADGE_NAME', { required: true }),
  text('description', 'UI_DESCRIPTION_BADGE'),
  field('', 'preview', BadgePreview),
  color('color', 'ADD_TAGS_COLOR', { props: { palette: Achievement.getColors() } }),
  icon('icon', 'UI_ICON', { required: true }),
  select('shape', 'UI_SHAPE', shapes, { isHalf: true }),
  select('target', 'ADMIN_MENU_HELPDESK_COMMON_TARGET_LABEL', getTargets(), { isHalf: true }),
  number('position', 'ADMIN_MENU_HELPDESK_COMMON_POSITION_LABEL', { isHalf: true }),
  number('points', 'UI_REWARD_POINTS_EARNING_OPTIONAL', { isHalf: true }),
  picker('routes_name', 'UI_HOOK_ROUTES', {
    props: { multiple: true, placeholder: t('UI_ROUTES'), options: routes },
  }),
  longText('condition', 'UI_CONDITION_SQL_QUERY_RETURNS_ROW'),
  longText('progress', 'UI_PROGRESS_SQL_QUERY_RETURNS_2'),
  toggle('unlockable', 'UI_SHOWN_AMONG_BADGES_EARN'),
]

/** A new badge comes after the last one of its category. */
export function createBadge({ id, achievements = [] }: BadgeCategory, icon?: string): BadgeForm {
  // The last badge in the list counts, not the highest position: after one at 4 comes 5. An empty
  // category starts at 0, and a last badge without a usable position gives 1.
  const last = achievements.at(-1)
  return {
    category: id,
    name: '',
    description: '',
    position: last ? (Number(last.position) || 0) + 1 : 0,
    color: Achievement.getColors()[0],
    icon,
    shape: 'octagram',
    target: '0',
    points: null,
    condition: '',
    progress: null,
    routes_name: [],
    unlockable: true,
  }
}
