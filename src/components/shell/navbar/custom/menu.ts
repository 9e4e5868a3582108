import { Alert } from '@/core/alert/alert'
import type { ActionSheetButton } from '@/core/alert/records'
import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { go } from '@/core/router/router'
import { t } from '@/core/translations/translate'
import { getDotColor } from '@/components/shell/navbar/dotColor'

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
/** It leads nowhere: only a bar needs it. */
const isOrnament = (entry: NavbarEntry) => ['is-separator', 'is-image'].some((name) => getClasses(entry).includes(name))

/** A menu within a menu stands open: its name, and its entries below it. */
function unfold(entry: NavbarEntry): NavbarEntry[] {
  const { children, label, getLabel } = entry
  if (!children) return isOrnament(entry) ? [] : [entry]
  const heading = { label, getLabel, classes: 'is-heading' }
  return [heading, ...children.map((child) => ({ ...child, classes: [...getClasses(child), 'is-nested'] }))]
}

/** What the menu's badge stands for: it has no room for the numbers. */
function getNews(context: NavbarContext, entry: NavbarEntry): ActionSheetButton['icon'] {
  if (!entry.hasBadge?.(context, entry)) return undefined
  const isNew = entry.getBadge?.(context, entry) || getDotColor(entry) === 'tomato'
  return isNew ? { type: 'circle', color: 'var(--badge)' } : undefined
}

/** On a phone a menu comes as a sheet. */
export function openSheet(context: NavbarContext, children: NavbarEntry[], title?: string) {
  const buttons = children.map((child) => ({
    label: child.getLabel?.(context, child) ?? child.label ?? '',
    icon: getNews(context, child),
    callback() {
      if (context.isPreview) return
      if (child.callback) child.callback(context, child)
      else if (child.name) go(child.name)
    },
  }))
  Alert.showActionSheet({ title, buttons })
}

/** What the bar has no room for. */
export const toMoreMenu = (moved: NavbarEntry[]): NavbarEntry => ({
  ...asMenu,
  label: t('UI_MORE'),
  getIcon: (context) => (context.isPhone() ? 'icon-navigation-menu-horizontal' : undefined),
  classes: ['as-text', 'is-dropdown-right-aligned'],
  children: moved.flatMap(unfold),
  callback(context, entry) {
    // A menu among them opens a sheet of its own.
    const shown = moved.filter((each) => !isOrnament(each))
    if (context.isPhone()) openSheet(context, shown, t('UI_MORE'))
    else asMenu.callback(context, entry)
  },
  dots: Object.assign({}, ...moved.map(({ dots }) => dots)),
})
