/*
 * Builds the catalogue of entry kinds for the navigation bar once, while the single exported
 * instance is being constructed. Each key of `navbarKinds` becomes one kind with its name, fields
 * and styling. What is handed out is cloned from the imported tables, so changes by a caller don't
 * reach them.
 */
import { BaseWidgets } from './baseWidgets'
import { navbarColors } from './navbarColors'
import { getNavbarFields, navbarKinds } from './navbarFields'
import { navbarStyles, navbarStyling } from './navbarStyles'
import type { WidgetFieldDefinition, WidgetKind } from './records'

type Entry = Pick<WidgetKind, 'name' | 'type'>

/** The entries of a navigation bar that administrators compose. */
class NavbarWidgetsService extends BaseWidgets {
  readonly position = { public: 1, authenticated: 2 }

  constructor() {
    // The 1 is the position that `getConfigs` asks the server for, the same number as `public`
    // above.
    super('navbar', 1)
    this.prepareWidgets()
  }

  prepareWidgets() {
    this.widgets = Object.entries(navbarKinds).map(([type, { name }]) => {
      const entry = { name, type }
      return { ...entry, fields: this.getFieldsForWidget(entry), styling: this.getStyleForWidget(entry) }
    })
  }

  /** Returns a copy, which the caller may change. `isChild` is for entries of a menu. */
  getFieldsForWidget({ name, type }: Entry, isChild = false): WidgetFieldDefinition[] {
    // `getNavbarFields` takes the type before the name, the reverse of the order in `Entry`.
    return structuredClone(getNavbarFields(type, name, isChild))
  }

  getStyleForWidget({ type }: Entry): WidgetFieldDefinition[] {
    // A type without styles of its own gets an empty list, so callers can always iterate.
    return structuredClone(navbarStyles[type] ?? [])
  }

  getSpringboardFieldsConfigs(): WidgetFieldDefinition[] {
    return structuredClone(navbarStyling)
  }

  getGlobalCustomizer() {
    return structuredClone(navbarColors)
  }
}

export const NavbarWidgets = new NavbarWidgetsService()
