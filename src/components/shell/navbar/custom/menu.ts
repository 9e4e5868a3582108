import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { t } from '@/core/translations/translate'

export const getVisible = (context: NavbarContext, { children = [] }: NavbarEntry) =>
  children.filter((child) => Navbar.isEntryVisible(context, child))
const getMarked = (context: NavbarContext, entry: NavbarEntry) =>
  getVisible(context, entry).filter((child) => child.hasBadge?.(context, child))

/** A menu shows, counts and is marked as its entries are. */
export const asMenu = {
  isClicked: false,
  callback(_context, entry) {
    entry.isClicked = !entry.isClicked
    for (const child of entry.children ?? []) child.isClicked = false
  },
  hasBadge: (context, entry) => getMarked(context, entry).length > 0,
  getBadge: (context, entry) =>
    getMarked(context, entry).reduce((sum, child) => sum + Number(child.getBadge?.(context, child) ?? 0), 0) || null,
  isActive: (context, entry) => getVisible(context, entry).some((child) => child.isActive?.(context, child)),
  isVisible: (context, entry) => getVisible(context, entry).length > 0,
} satisfies NavbarEntry

const getClasses = ({ classes = [] }: NavbarEntry) => [classes].flat()

/** A menu within a menu stands open: its name, and its entries below it. */
function unfold(entry: NavbarEntry): NavbarEntry[] {
  const { children, label, getLabel } = entry
  if (!children) return getClasses(entry).includes('is-separator') ? [] : [entry]
  const heading = { label, getLabel, classes: 'is-heading' }
  return [heading, ...children.map((child) => ({ ...child, classes: [...getClasses(child), 'is-nested'] }))]
}

/** What the bar has no room for. */
export const toMoreMenu = (moved: NavbarEntry[]): NavbarEntry => ({
  ...asMenu,
  label: t('UI_MORE'),
  classes: ['as-text', 'is-dropdown-right-aligned'],
  children: moved.flatMap(unfold),
  dots: Object.assign({}, ...moved.map(({ dots }) => dots)),
})
