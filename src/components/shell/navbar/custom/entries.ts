/*
 * Turns stored widgets into the entries a navbar can show. Each widget is merged with its defaults
 * and gets a base entry of label, looks and visibility, which its type then refines: a link
 * borrows the behaviour of a registered place, and a dropdown sends its rows through the same
 * steps to get children. Looks are settled when an entry is built, while visibility and the way a
 * menu opens are worked out at each call, so those can follow the width without a rebuild.
 */
import { Config } from '@/core/config/config'
import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { picture } from '@/core/pictures'
import { t } from '@/core/translations/translate'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { KeyValue, WidgetConfig } from '@/services/widgets/settings/records'
import { getMenuDots } from './missionDots'
import { toButton } from './buttons'
import { asMenu, getVisible, openSheet } from './menu'
import { openExternalLink } from '@/services/widgets/externalLink'

/** What the entries need to know about the bar that is being made of them. */
export interface Bar {
  /**
   * Asked again at each check of visibility and each press of a menu, so the answer may change
   * during an entry's life.
   */
  isMobile: () => boolean
  getEntries: () => NavbarEntry[]
}

interface Option {
  value: string
}

/**
 * A null from the store becomes undefined, which optional members of an entry accept. Values such
 * as 0, false or an empty string pass unchanged.
 */
const field = <Value>(widget: WidgetConfig, key: string) =>
  NavbarWidgets.getWidgetFieldValueForKey<Value>(widget, key) ?? undefined
const style = <Value>(widget: WidgetConfig, key: string) =>
  NavbarWidgets.getWidgetStyleValueForKey<Value>(widget, key) ?? undefined

/** The entries of a composed bar, one for each widget. */
export const processStates = (widgets: WidgetConfig[], bar: Bar) =>
  widgets.map((widget) => getItemAsState(NavbarWidgets.mergeWithDefaultConfigs(widget), bar))

/**
 * Whoever administers the platform always gets back there, also from a bar that has no such entry. Phones have it in
 * their top bar.
 */
export function withAdministration(entries: NavbarEntry[], bar: Bar): NavbarEntry[] {
  const target = 'auth.admin.users'
  // A hidden menu rules out its children too: a visible link inside it can't be reached, so it
  // doesn't count.
  const leadsThere = (context: NavbarContext, entry: NavbarEntry): boolean =>
    Navbar.isEntryVisible(context, entry) &&
    (entry.name === target || Boolean(entry.children?.some((child) => leadsThere(context, child))))
  const fields = [
    { key: 'title', value: t('TOP_ADMIN') },
    { key: 'link', value: [{ value: target }] },
  ]
  const styling = [
    { key: 'visibility', value: 'web' },
    { key: 'icon', value: [{ value: 'cog' }] },
  ]
  const [entry] = processStates([{ type: 'link', fields, styling }], bar)
  // Taken out before the replacement below, which calls it. Reading it from the entry there would
  // make the function call itself without end.
  const { isVisible } = entry
  // The list searched here lacks the new entry, so it can't find itself and hide. The search runs
  // at each call, so the entry appears as soon as no other one leads there.
  entry.isVisible = (context, self) => isVisible!(context, self) && !entries.some((other) => leadsThere(context, other))
  return [...entries, entry]
}

/** A phone shows a long name in two lines, as narrow as its words allow. Elsewhere the break is a blank. */
function inTwoLines(name?: string) {
  // Up to 13 characters stay on one line.
  if (!name || name.length <= 13) return name
  const blanks = [...name.matchAll(/ /g)].map(({ index }) => index)
  const middle = name.length / 2
  // The blank closest to the middle wins. "Notre guide pratique" has 20 characters and blanks at 5
  // and 11; 11 is nearer to 10, which gives "Notre guide" above "pratique".
  const [nearest] = blanks.sort((one, other) => Math.abs(one - middle) - Math.abs(other - middle))
  // Without a blank there is nothing to break at, and the name stays whole.
  return nearest ? `${name.slice(0, nearest)}\n${name.slice(nearest + 1)}` : name
}

/**
 * Expects a widget already merged with its defaults. The parent is given for the rows of a
 * dropdown only, and a type without a branch of its own gets the plain base entry.
 */
function getItemAsState(widget: WidgetConfig, bar: Bar, parent?: WidgetConfig): NavbarEntry {
  const visibility = style<NavbarEntry['visibility']>(widget, 'visibility')
  const base: NavbarEntry = {
    label: inTwoLines(field(widget, 'title')),
    visibility,
    icon: getIcon(widget),
    // On a phone a name alone would stand crooked beside the others.
    getIcon: (context, { image }) => (context.isPhone() && !image ? 'icon-link' : undefined),
    image: picture.read(style(widget, 'image') ?? field(widget, 'image')),
    classes: getClasses(widget),
    styles: getStyles(widget),
    isActive: () => false,
    // "web" hides the entry on mobile and "mobile" hides it elsewhere. With another value, or
    // none, it shows on both.
    isVisible: () => visibility !== (bar.isMobile() ? 'web' : 'mobile'),
  }
  if (widget.type === 'link') return toLink(widget, base)
  if (widget.type === 'button') return toButton(widget, base, bar, parent)
  if (widget.type === 'dropdown') return toDropdown(widget, base, bar)
  if (widget.type !== 'externalLink') return base
  const [link, linkTarget, popupTitle] = ['link', 'linkTarget', 'popupTitle'].map((key) => field<string>(widget, key))
  return { ...base, callback: () => openExternalLink({ link, linkTarget, popupTitle }) }
}

function getIcon(widget: WidgetConfig) {
  // The style comes first. The field is needed for the rows of a dropdown, as getChildren stores
  // their icon there.
  const icon =
    NavbarWidgets.getWidgetStyleFirstValueForKey<Option>(widget, 'icon') ??
    NavbarWidgets.getWidgetFieldFirstValueForKey<Option>(widget, 'icon')
  return icon?.value ? `icon-${icon.value}` : undefined
}

/**
 * A dropdown with display mode "text" and no other setting gets "is-dropdown" and "as-text";
 * settings without a value leave no class.
 */
function getClasses(widget: WidgetConfig) {
  const [mode, mobileMode, size] = ['displayMode', 'mobileDisplayMode', 'imageSize'].map((key) => style(widget, key))
  return [
    `is-${widget.type}`,
    mode && `as-${mode}`,
    mobileMode && `with-${mobileMode}`,
    size && `with-${size}-image`,
    style(widget, 'position') === 'right' && 'with-right-aligned-dropdown',
  ].filter(Boolean) as string[]
}

function getStyles(widget: WidgetConfig) {
  const backgroundColor = style<string>(widget, 'bgColor')
  // The side padding belongs to a visible background, so without one, or with a larger image, no
  // style is set at all.
  const isPlain = !backgroundColor || backgroundColor === 'transparent' || style(widget, 'imageSize') === 'larger'
  return isPlain ? undefined : { backgroundColor, paddingLeft: '10px', paddingRight: '10px' }
}

function toLink(widget: WidgetConfig, base: NavbarEntry): NavbarEntry {
  const name = NavbarWidgets.getWidgetFieldFirstValueForKey<Option>(widget, 'link')?.value
  const described = name ? Navbar.getNavbarStateForName(name) : undefined
  // A place that nobody has registered yet: the entry waits for it.
  if (!described) return { ...base, name }
  return {
    ...base,
    name: name === 'auth.homepage' ? Config.getHomeStateName() : name,
    label: undefined,
    // The plain label is emptied above so that this decides: the place's label for this user
    // first, then the widget's title.
    getLabel: (context) => inTwoLines(described.getUserLabel?.(context)) ?? base.label,
    classes: [described.getClasses?.() ?? [], base.classes ?? []].flat(),
    callback: described.getCallback,
    template: described.getTemplate?.(),
    hasBadge: described.hasBadge,
    getBadge: described.getBadge,
    isActive: described.isActive,
    // Both must agree: the widget's setting for the width and the place's own rule.
    isVisible: (...given) => base.isVisible!(...given) && described.isVisible(...given),
  }
}

/** The entries of a menu. A stored row has the settings of all kinds: takes those of its own kind. */
export function getChildren(widget: WidgetConfig): WidgetConfig[] {
  const rows = field<KeyValue[][]>(widget, 'children') ?? []
  return rows.map((row) => {
    const read = (key: string) => row.find((entry) => entry.key === key)?.value
    const type = read('repeaterType') as string
    // For a row of type "link", "repeater-link-title" becomes "title", while
    // "repeater-button-title" is dropped.
    const prefix = `repeater-${type}-`
    const fields = row
      .filter(({ key }) => key.startsWith(prefix))
      .map(({ key, value }) => ({ key: key.slice(prefix.length), value }))
    // Rows don't pass through processStates, so their defaults are merged here.
    const merged = NavbarWidgets.mergeWithDefaultConfigs({ type, fields })
    return { ...merged, fields: [...(merged.fields ?? []), { key: 'icon', value: read('repeaterIcon') }] }
  })
}

function toDropdown(widget: WidgetConfig, base: NavbarEntry, bar: Bar): NavbarEntry {
  const children = getChildren(widget).map((child) => getItemAsState(child, bar, widget))
  // The order counts: the menu's behaviour replaces that of the base entry, and the callback and
  // visibility below replace the menu's in turn.
  return {
    ...base,
    ...asMenu,
    children,
    dots: getMenuDots(widget),
    // On mobile the sheet gets only the children visible at that moment, and the entry isn't
    // marked as clicked.
    callback(context, entry) {
      if (bar.isMobile()) openSheet(context, getVisible(context, entry), base.label)
      else asMenu.callback(context, entry)
    },
    isVisible: (context, entry) => asMenu.isVisible(context, entry) && base.isVisible!(context, entry),
  }
}
