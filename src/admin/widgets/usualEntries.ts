import { getDefaultEntries } from '@/components/shell/navbar/defaultEntries'
import { getChildren } from '@/components/shell/navbar/custom/entries'
import { Config } from '@/core/config/config'
import { Navbar } from '@/core/navbar/navbar'
import type { NavbarContext, NavbarEntry } from '@/core/navbar/records'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import type { WidgetConfig } from '@/services/widgets/settings/records'

/** Buttons that do what a usual entry does. */
const actions: Record<string, string> = { openSearch: 'TOP_SEARCH', openMobileAnchor: 'NAVBAR_HOME_TITLE' }

/** Places that stand for each other, such as the views of the feed, have the same name. */
function getUsualName(bar: NavbarContext, state: string) {
  const described = Navbar.getNavbarStateForName(state === 'auth.homepage' ? Config.getHomeStateName() : state)
  return described?.getLabel?.(bar) ?? described?.getAdminLabel?.()
}

function getTargetName(bar: NavbarContext, widget: WidgetConfig) {
  if (widget.type === 'link') {
    const target = NavbarWidgets.getWidgetFieldFirstValueForKey<{ value: string }>(widget, 'link')?.value
    const isSeen = target && Navbar.getNavbarStateForName(target)?.isVisible(bar, { name: target })
    return isSeen ? getUsualName(bar, target) : null
  }
  const action = NavbarWidgets.getWidgetFieldValueForKey<string>(widget, 'action')
  return widget.type === 'button' && action && actions[action] ? t(actions[action]) : null
}

/**
 * The entries of the usual bar that a menu lacks, by their names. It has what whoever composes it would see there. That to
 * the administration is always added.
 */
export function findMissingEntries(menu: WidgetConfig[], bar: NavbarContext) {
  const widgets = menu.flatMap((widget) => (widget.type === 'dropdown' ? getChildren(widget) : [widget]))
  const known = new Set(widgets.map((widget) => getTargetName(bar, widget)))
  const getName = (entry: NavbarEntry) =>
    entry.name ? getUsualName(bar, entry.name) : (entry.getLabel?.(bar, entry) ?? entry.label)
  const isUsual = (entry: NavbarEntry) =>
    entry.springboard ? User.hasRole('HAS_SPRINGBOARD') : Navbar.isEntryVisible(bar, entry) // phones have it
  const usual = getDefaultEntries(bar)
    .flatMap((entry) => entry.children ?? [entry])
    .filter((entry) => entry.name !== 'auth.admin.users' && isUsual(entry))
    .map(getName)
  return [...new Set(usual)].filter((name): name is string => Boolean(name) && !known.has(name))
}
