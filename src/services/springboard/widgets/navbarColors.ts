/**
 * Describes the adjustable colours of the navigation bar as a tree of groups, whose leaves are CSS
 * custom properties with a label. The small helpers build the leaves and add the `--navbar-`
 * prefix, so the tree itself names just the rest of each property. The result is constant data
 * without any colour values: it says what can be set, not what is set.
 */
interface Variable {
  name: string
  /** The CSS custom property. */
  key: string
  /**
   * The four range fields go together: `direction` sets them all and `color` sets none, so their
   * presence tells an angle from a colour.
   */
  min?: number
  max?: number
  step?: number
  unit?: string
}

/**
 * Groups can be nested, and the depth varies. The web and mobile versions hold groups of
 * variables, while the group for badges holds its variables directly. Code that walks the tree can
 * tell the two apart by `key`, which a group does not have.
 */
interface ColorGroup {
  name: string
  icon?: string
  values: (ColorGroup | Variable)[]
}

/**
 * `key` is passed without the prefix: `text-color` becomes `--navbar-text-color`.
 */
const color = (key: string, name: string): Variable => ({ name, key: `--navbar-${key}` })
/**
 * Takes name and key from `color`, then adds a range of 0 to 360 degrees in steps of 10.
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
 * `prefix` has to bring its own closing hyphen. An empty one gives `--navbar-gradient-angle`, and
 * `mobile-` gives `--navbar-mobile-gradient-angle`.
 */
const gradient = (prefix: string) => [
  color(`${prefix}gradient-start-color`, 'Couleur de départ du dégradé'),
  color(`${prefix}gradient-stop-color`, 'Couleur de fin du dégradé'),
  direction(`${prefix}gradient-angle`, 'Direction du dégradé'),
]

/** The colours of the navigation bar that a platform can choose. */
export const navbarColors: ColorGroup[] = [
  {
    name: 'Version web',
    icon: 'icon-desktop-monitor-smiley',
    values: [
      group('Couleur de fond', ...gradient('')),
      group(
        'Éléments (affichage Texte)',
        color('text-color', 'Couleur du texte'),
        color('text-hover-color', 'Couleur du texte (au survol)'),
        color('text-active-color', 'Couleur du texte (sélectionné)'),
        color('text-active-gradient-start-color', 'Couleur de départ du fond dégradé (sélectionné)'),
        color('text-active-gradient-stop-color', 'Couleur de fin du fond dégradé (sélectionné)'),
        direction('text-active-gradient-angle', 'Direction du fond dégradé (sélectionné)'),
      ),
      group(
        'Éléments (affichage Icône)',
        color('icon-color', 'Couleur des icônes'),
        color('icon-hover-color', 'Couleur des icônes (au survol)'),
        color('icon-active-color', 'Couleur des icônes (sélectionné)'),
      ),
      group(
        'Menu déroulant',
        color('dropdown-color', 'Couleur de fond'),
        color('dropdown-text-color', 'Couleur du texte'),
        color('dropdown-icon-color', 'Couleur de fond des icônes'),
        color('dropdown-icon-text-color', 'Couleur des icônes'),
        color('dropdown-icon-active-color', 'Couleur de fond des icônes (au survol & sélectionné)'),
        color('dropdown-icon-active-text-color', 'Couleur des icônes (au survol & sélectionné)'),
        color('dropdown-border-color', 'Couleur du séparateur entre les éléments'),
      ),
    ],
  },
  {
    name: 'Version mobile',
    icon: 'icon-face-id-smartphone',
    values: [
      group(
        'Couleur de fond',
        ...gradient('mobile-'),
        color('mobile-border-color', 'Couleur de la bordure supérieure'),
      ),
      group(
        'Éléments (affichage Classique)',
        color('mobile-text-color', 'Couleur du texte et des icônes'),
        color('mobile-active-text-color', 'Couleur du texte et des icônes (sélectionné)'),
      ),
      group(
        'Éléments (affichage Grande icône)',
        color('mobile-highlight-color', 'Couleur de fond'),
        color('mobile-highlight-text-color', 'Couleur des icônes'),
        color('mobile-highlight-active-color', 'Couleur de fond (sélectionné)'),
        color('mobile-highlight-active-text-color', 'Couleur des icônes (sélectionné)'),
      ),
    ],
  },
  {
    name: 'Les badges de notification',
    icon: 'icon-alarm-bell-1',
    values: [color('badge-color', 'Couleur de fond'), color('badge-text-color', 'Couleur du texte')],
  },
]
