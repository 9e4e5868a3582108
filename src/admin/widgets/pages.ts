/*
 * Describes two kinds of admin page as plain records, one for the springboard and one for the
 * menus, each pairing a widget service with its texts, route names and positions. Code that works
 * with such a record needs no branches of its own, since getPage picks it by the current route
 * name.
 */
import { Route } from '@/core/router/router'
import type { BaseWidgets } from '@/services/widgets/settings/baseWidgets'
import { NavbarWidgets } from '@/services/widgets/settings/navbarWidgets'
import { Widgets } from '@/services/widgets/settings/widgets'

/** What has widgets: the springboard and its columns beside the feed, or the menus. */
export interface WidgetPage {
  isNavbar: boolean
  service: BaseWidgets
  /** Keys or texts. */
  title: string
  placeLabel: string
  manageLabel: string
  list: string
  editor: string
  /**
   * The number identifies a place and the array gives the sequence, so the menus can put 2 before
   * 1.
   */
  positions: { position: number; name: string }[]
}

export const springboard: WidgetPage = {
  isNavbar: false,
  service: Widgets,
  title: 'UI_LIST_ANCHORS',
  placeLabel: 'UI_PLACE_ANCHOR',
  manageLabel: 'UI_MANAGE_WIDGETS',
  list: 'auth.admin.springboard',
  editor: 'auth.admin.widgets',
  positions: [
    { position: 1, name: 'HOMEPAGE_ANCHOR_LEFT' },
    { position: 2, name: 'HOMEPAGE_ANCHOR_RIGHT' },
    { position: 3, name: 'HOMEPAGE_ANCHOR_MOBILE' },
  ],
}

/**
 * Its list and editor names are what getPage compares with; every other route name gives
 * springboard.
 */
const menus: WidgetPage = {
  isNavbar: true,
  service: NavbarWidgets,
  title: 'UI_LIST_MENUS',
  placeLabel: 'UI_NAME_MENU',
  manageLabel: 'UI_MANAGE_MENU',
  list: 'auth.admin.navbar',
  editor: 'auth.admin.navbar-widgets',
  positions: [
    { position: 2, name: 'UI_MENU_SIGNED_USERS' },
    { position: 1, name: 'UI_MENU_SIGNED_OUT_USERS' },
  ],
}

/** The one that the current address is about. */
export const getPage = () => ([menus.list, menus.editor].includes(Route.name) ? menus : springboard)
