/**
 * Describes which colours and gradient angles of the navigation bar can be customised, as a tree
 * for a settings screen. Groups can hold further groups or variables: the web and mobile blocks
 * have a level of named groups in between, while the badges block lists its variables directly.
 * Code that walks the tree must therefore tell the two apart at each level, for instance by the
 * presence of `key`. The builders below turn short names into CSS custom properties with a common
 * prefix.
 */
interface Variable {
  name: string
  /** The CSS custom property. */
  key: string
  /**
   * The range and unit are set together by direction and left out by color, so their presence
   * tells an angle from a colour.
   */
  min?: number
  max?: number
  step?: number
  unit?: string
}

/**
 * The icon is set on the outermost blocks only; groups made with the builder below have none.
 */
interface ColorGroup {
  name: string
  icon?: string
  values: (ColorGroup | Variable)[]
}

/**
 * 'badge-color' becomes '--navbar-badge-color'. The style sheets have to use the same full name
 * for a chosen colour to have an effect.
 */
const color = (key: string, name: string): Variable => ({ name, key: `--navbar-${key}` })
/**
 * Reuses color for the name and key, then adds the range of an angle: 0 to 360 in steps of 10,
 * with the unit that CSS expects.
 */
const direction = (key: string, name: string): Variable => ({
  ...color(key, name),
  min: 0,
  max: 360,
  step: 10,
  unit: 'deg',
})
const group = (name: string, ...values: Variable[]): ColorGroup => ({ name, values })

/**
 * The prefix must bring its own dash. An empty one gives '--navbar-gradient-angle', while
 * 'mobile-' gives '--navbar-mobile-gradient-angle', so both versions can have a gradient without
 * sharing variables.
 */
const gradient = (prefix: string) => [
  color(`${prefix}gradient-start-color`, 'UI_FIRST_COLOUR_GRADIENT'),
  color(`${prefix}gradient-stop-color`, 'UI_LAST_COLOUR_GRADIENT'),
  direction(`${prefix}gradient-angle`, 'UI_DIRECTION_GRADIENT'),
]

/** The colours of the navigation bar that a platform can choose. */
export const navbarColors: ColorGroup[] = [
  {
    name: 'UI_WEB_VERSION',
    icon: 'icon-desktop-monitor-smiley',
    values: [
      group('UI_BACKGROUND_COLOUR', ...gradient('')),
      group(
        'UI_ELEMENTS_SHOWN_TEXT',
        color('text-color', 'UI_TEXT_COLOUR'),
        color('text-hover-color', 'UI_TEXT_COLOUR_HOVERED'),
        color('text-active-color', 'UI_TEXT_COLOUR_SELECTED'),
        color('text-active-gradient-start-color', 'UI_FIRST_BACKGROUND_COLOUR_GRADIENT_SELECTED'),
        color('text-active-gradient-stop-color', 'UI_LAST_BACKGROUND_COLOUR_GRADIENT_SELECTED'),
        direction('text-active-gradient-angle', 'UI_DIRECTION_BACKGROUND_GRADIENT_SELECTED'),
      ),
      group(
        'UI_ELEMENTS_SHOWN_ICONS',
        color('icon-color', 'UI_ICON_COLOUR_LABEL'),
        color('icon-hover-color', 'UI_ICON_COLOUR_HOVERED'),
        color('icon-active-color', 'UI_ICON_COLOUR_SELECTED'),
      ),
      group(
        'UI_DROP_DOWN_MENU',
        color('dropdown-color', 'UI_BACKGROUND_COLOUR'),
        color('dropdown-text-color', 'UI_TEXT_COLOUR'),
        color('dropdown-icon-color', 'UI_BACKGROUND_COLOUR_ICONS'),
        color('dropdown-icon-text-color', 'UI_ICON_COLOUR_LABEL'),
        color('dropdown-icon-active-color', 'UI_BACKGROUND_COLOUR_ICONS_HOVERED_SELECTED'),
        color('dropdown-icon-active-text-color', 'UI_ICON_COLOUR_HOVERED_SELECTED'),
        color('dropdown-border-color', 'UI_COLOUR_LINE_BETWEEN_ELEMENTS'),
      ),
    ],
  },
  {
    name: 'UI_MOBILE_VERSION',
    icon: 'icon-face-id-smartphone',
    values: [
      group('UI_BACKGROUND_COLOUR', ...gradient('mobile-'), color('mobile-border-color', 'UI_COLOUR_TOP_BORDER')),
      group(
        'UI_ELEMENTS_CLASSIC',
        color('mobile-text-color', 'UI_COLOUR_TEXT_ICONS'),
        color('mobile-active-text-color', 'UI_COLOUR_TEXT_ICONS_SELECTED'),
      ),
      group(
        'UI_ELEMENTS_LARGE_ICON',
        color('mobile-highlight-color', 'UI_BACKGROUND_COLOUR'),
        color('mobile-highlight-text-color', 'UI_ICON_COLOUR_LABEL'),
        color('mobile-highlight-active-color', 'UI_BACKGROUND_COLOUR_SELECTED'),
        color('mobile-highlight-active-text-color', 'UI_ICON_COLOUR_SELECTED'),
      ),
    ],
  },
  {
    name: 'UI_NOTIFICATION_BADGES',
    icon: 'icon-alarm-bell-1',
    values: [color('badge-color', 'UI_BACKGROUND_COLOUR'), color('badge-text-color', 'UI_TEXT_COLOUR')],
  },
]
