import { Route } from '@/core/router/router'
import type { BaseWidgets } from '@/services/springboard/widgets/baseWidgets'
import { NavbarWidgets } from '@/services/springboard/widgets/navbarWidgets'
import { Widgets } from '@/services/springboard/widgets/widgets'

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
  positions: { position: number; name: string }[]
}

export const springboard: WidgetPage = {
  isNavbar: false,
  service: Widgets,
  title: 'Liste des ancres',
  placeLabel: "Emplacement de l'ancre",
  manageLabel: 'Gérer les widgets',
  list: 'auth.admin.springboard',
  editor: 'auth.admin.widgets',
  positions: [
    { position: 1, name: 'HOMEPAGE_ANCHOR_LEFT' },
    { position: 2, name: 'HOMEPAGE_ANCHOR_RIGHT' },
    { position: 3, name: 'HOMEPAGE_ANCHOR_MOBILE' },
  ],
}

const menus: WidgetPage = {
  isNavbar: true,
  service: NavbarWidgets,
  title: 'Liste des menus',
  placeLabel: 'Nom du menu',
  manageLabel: 'Gérer le menu',
  list: 'auth.admin.navbar',
  editor: 'auth.admin.navbar-widgets',
  positions: [
    { position: 2, name: 'Menu pour les utilisateurs connectés' },
    { position: 1, name: 'Menu pour les utilisateurs non-connectés' },
  ],
}

/** The one that the current address is about. */
export const getPage = () => ([menus.list, menus.editor].includes(Route.name) ? menus : springboard)
