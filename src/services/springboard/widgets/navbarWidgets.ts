/*
 * Sets out the kinds of entry a navigation bar can hold, each with its settings and their
 * defaults, and passes them to `BaseWidgets` through the constructor. The lists are built once,
 * when the module loads, and several kinds share the same arrays and objects, so changing one in
 * place would change it for the others.
 */
import { getCache } from '@/core/cache'
import { BaseWidgets } from './baseWidgets'
import type { WidgetFieldDefinition, WidgetKind } from './records'

const targets: WidgetFieldDefinition[] = [{ key: 'organizationUnits' }, { key: 'excludedOrganizationUnits' }]

const imageStyles: WidgetFieldDefinition[] = [{ key: 'imageSize', value: 'regular' }, { key: 'bgColor' }]

const entryStyles: WidgetFieldDefinition[] = [
  { key: 'visibility', value: 'all' },
  { key: 'displayMode', value: 'text' },
  { key: 'mobileDisplayMode', value: 'classic-icon' },
  { key: 'icon' },
  { key: 'image' },
  ...imageStyles,
]

/**
 * `name` serves twice, as the kind's label and as the default of its title. Even the separator,
 * without fields of its own, gets three: title, organizationUnits and excludedOrganizationUnits.
 */
const kind = (
  type: string,
  name: string,
  fields: WidgetFieldDefinition[],
  styling: WidgetFieldDefinition[],
): WidgetKind => ({
  type,
  name,
  fields: [{ key: 'title', value: name }, ...targets, ...fields],
  styling,
})

/**
 * The button has `displayMode` twice, 'popup' among its fields and 'text' in its styling, so a
 * reader must ask the right list.
 */
const kinds = [
  kind('link', 'Lien interne', [{ key: 'link' }], entryStyles),
  kind(
    'externalLink',
    'Lien externe',
    [{ key: 'link' }, { key: 'linkTarget', value: '_self' }, { key: 'popupTitle' }],
    entryStyles,
  ),
  kind('dropdown', 'Menu déroulant', [{ key: 'children' }], [...entryStyles, { key: 'position', value: 'left' }]),
  kind(
    'button',
    "Bouton d'action",
    [
      { key: 'action', value: 'openComposer' },
      { key: 'actionType', value: 'postToFeed' },
      { key: 'feeds' },
      { key: 'category' },
      { key: 'displayMode', value: 'popup' },
      { key: 'hideHeader', value: false },
      { key: 'openDirection', value: 'from-bottom' },
    ],
    entryStyles,
  ),
  kind(
    'image',
    'Image',
    [{ key: 'image' }],
    [{ key: 'visibility', value: 'all' }, { key: 'displayMode', value: 'image' }, ...imageStyles],
  ),
  kind('separator', 'Séparateur', [], []),
]

/** The entries of a navigation bar that administrators compose. */
class NavbarWidgetsService extends BaseWidgets {
  readonly position = { public: 1, authenticated: 2 }

  constructor() {
    super('navbar', 1, getCache('navbar-widgets'), kinds)
  }

  getSpringboardFieldsConfigs() {
    return [{ key: 'marginLeft', value: 15 }, { key: 'marginRight', value: 15 }, { key: 'customColors' }]
  }
}

export const NavbarWidgets = new NavbarWidgetsService()
