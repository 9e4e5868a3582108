/*
 * Lists the style settings of each homepage widget type, and those of a whole position. `box`
 * yields the part that most types share, and lists such as `tile`, `foldable` and `slidesOrStack`
 * extend it before the table at the end assigns them to types. The table has the same keys as
 * `homepageFields`, and the two need to be kept in step when a type is added or renamed. Several
 * types point to the very same array, so a list must not be changed in place for one of them.
 */
import { choice, color, slider, when, whenAll } from './definitions'
import type { WidgetFieldDefinition } from './records'

/**
 * Values may be booleans as well as strings, because the conditions below compare with `true`
 * itself, as in `when('customRoundSize', true)`.
 */
type Choice = [value: string | boolean, name: string]

const yesNo: Choice[] = [
  [false, 'Non (par défaut)'],
  [true, 'Oui'],
]
const full: Choice = ['full', 'Pleine largeur (par défaut)']
const half: Choice = ['one-half', 'Un demi']
const twoThirds: Choice = ['two-third', 'Deux tiers']
const third: Choice = ['one-third', 'Un tier']

/**
 * Puts the full width first and makes it the default, so callers name just the extra widths.
 * `size(half, twoThirds)` offers `full`, `one-half` and `two-third`, while `size()` leaves `full`
 * as the single choice.
 */
const size = (...more: Choice[]) => choice('size', "Taille d'affichage", 'full', [full, ...more])

/**
 * `migrateFromKey` names a setting that covered two sides at once. Top and bottom both name
 * `marginTopBottomSize`, and left and right both name `marginLeftRightSize`, so one older value
 * can serve two settings.
 */
const margin = (key: string, name: string, migrateFromKey: string) =>
  slider(key, name, [0, 30, 1], 'px', 15, { migrateFromKey })

/**
 * Kept apart from `box` because `calendar` takes the rounding without the rest of it. The key
 * `roundSize` also exists in `homepageStyling`, with 10 as its default instead of 0; that one
 * belongs to the position and not to a widget.
 */
const rounding = [
  choice('customRoundSize', "Personnaliser l'arrondi du widget", false, yesNo),
  slider('roundSize', "Taille de l'arrondi", [0, 30, 1], 'px', 0, when('customRoundSize', true)),
]

/** The style settings of a widget's box and title. `widths` are the widths that it can have besides the whole row. */
const box = (...widths: Choice[]): WidgetFieldDefinition[] => [
  size(...widths),
  margin('marginTopSize', 'Marge en haut', 'marginTopBottomSize'),
  margin('marginBottomSize', 'Marge en bas', 'marginTopBottomSize'),
  margin('marginLeftSize', 'Marge à gauche', 'marginLeftRightSize'),
  margin('marginRightSize', 'Marge à droite', 'marginLeftRightSize'),
  slider('borderSize', 'Taille de la bordure', [0, 4, 1], 'px', 0),
  color('borderColor', 'Couleur de la bordure', when('borderSize', 0, '!=')),
  ...rounding,
  choice('bgGradient', 'Définir un dégradé comme couleur de fond', false, yesNo),
  color('bgColor', 'Couleur de fond', when('bgGradient', true, '!=')),
  choice(
    'bgGradientType',
    'Type de dégradé',
    'linear',
    [
      ['linear', 'Dégradé linéaire (par défaut)'],
      ['radial', 'Dégradé radial'],
    ],
    when('bgGradient', true),
  ),
  color('bgGradientStartColor', 'Couleur de départ du dégradé', when('bgGradient', true)),
  color('bgGradientEndColor', 'Couleur de fin du dégradé', when('bgGradient', true)),
  slider(
    'bgGradientAngle',
    'Direction du dégradé',
    [0, 360, 10],
    '°',
    180,
    whenAll(['bgGradient', true], ['bgGradientType', 'linear']),
  ),
  color('titleColor', 'Couleur du titre'),
]

/**
 * No label is marked as the default, because the users of this list differ: `textAlign` starts at
 * `text-left` and the `titleAlign` of a title widget at `text-center`.
 */
const alignments: Choice[] = [
  ['text-left', 'À gauche'],
  ['text-center', 'Au centre'],
  ['text-right', 'À droite'],
]
const textAlign = choice('textAlign', 'Alignement du texte', 'text-left', alignments)
const textColor = color('textColor', 'Couleur du texte')

/**
 * `iconShape` starts as `transparent`, so the two icon colours are not asked for until a shape has
 * been chosen.
 */
const tile: WidgetFieldDefinition[] = [
  ...box(half, twoThirds, third),
  textAlign,
  choice('iconPosition', "Position de l'icône", 'bottom-right-icon', [
    ['bottom-right-icon', 'En bas à droite (par défaut)'],
    ['bottom-left-icon', 'En bas à gauche'],
    ['top-center-icon', 'En haut au milieu'],
    ['top-right-icon', 'En haut à droite'],
    ['top-left-icon', 'En haut à gauche'],
  ]),
  choice('iconShape', "Forme de l'icône", 'transparent', [
    ['transparent', 'Aucune (par défaut)'],
    ['rounded', 'Arrondie'],
    ['square', 'Carrée'],
  ]),
  color('iconBgColor', "Couleur de fond de l'icône", when('iconShape', 'transparent', '!=')),
  color('iconColor', "Couleur de l'icône", when('iconShape', 'transparent', '!=')),
]

/**
 * `fillIn` supplies defaults without looking at conditions. With nothing stored, the result is
 * `isFoldable` false and `isFoldedByDefault` true, so code that reads the second setting has to
 * check the first as well, or it would fold a widget that cannot be unfolded.
 */
const foldable: WidgetFieldDefinition[] = [
  ...box(),
  textAlign,
  choice('isFoldable', 'Permettre de déplier/replier le widget', false, yesNo),
  choice(
    'isFoldedByDefault',
    'État par défaut du widget',
    true,
    [
      [true, 'Replier (par défaut)'],
      [false, 'Déplier'],
    ],
    when('isFoldable', true),
  ),
]

/**
 * Belongs in a list that also has a `layoutMode` setting, because two of the conditions name that
 * key.
 */
const sliding = [
  choice('autoRotate', 'Défilement automatique', false, yesNo, when('layoutMode', 'slider')),
  slider('autoRotateTiming', 'Timing pour le défilement', [1, 30, 1], 's', 4, when('autoRotate', true)),
  color('paginationColor', 'Couleur de la pagination', when('layoutMode', 'slider')),
]
/**
 * The key is fixed so that the conditions in `sliding` find it. `value` has to be among `choices`:
 * `accordion` for the start of a section, `slider` for the others.
 */
const layoutMode = (value: string, choices: Choice[]) => choice('layoutMode', 'Mise en page du contenu', value, choices)
const slides: Choice = ['slider', 'Slider']
const slidesOrStack = [...box(), layoutMode('slider', [slides, ['stack', 'Empiler']]), ...sliding]

/** The style settings of each kind of widget. */
export const homepageStyles: Record<string, WidgetFieldDefinition[]> = {
  'section-start': [
    size(),
    color('bgColor', 'Couleur de fond'),
    layoutMode('accordion', [['accordion', 'Accordéon'], slides]),
    slider('maxHeight', 'Taille maximum du bloc', [0, 1000, 1], 'px', 375),
    ...sliding,
  ],
  'section-end': [],
  action: tile,
  shortcut: tile,
  missions: tile,
  sharedDocument: tile,
  shortcuts: foldable,
  tags: foldable,
  category: foldable,
  posts: slidesOrStack,
  campaigns: slidesOrStack,
  blogArticles: [...box(), layoutMode('slider', [slides]), ...sliding],
  ambassador: [...box(half, twoThirds), textColor],
  text: [...box(), textColor],
  rss: [...box(), color('refreshTextColor', 'Couleur du texte du bouton'), textColor],
  chats: [
    ...box(),
    textColor,
    color('cardBgColor', 'Couleur de fond des cartes'),
    color('iconBgColor', 'Couleur de fond des icônes'),
    color('iconColor', 'Couleur des icônes'),
  ],
  title: [
    ...box(),
    slider('fontSize', 'Taille du texte', [14, 32, 2], 'px', 20),
    choice('titleAlign', 'Alignement du titre', 'text-center', alignments),
  ],
  image: box(half, twoThirds, third),
  tree: box(),
  search: box(),
  notifications: box(),
  feedback: box(),
  separator: box(),
  iframe: box(),
  calendar: [size(), ...rounding],
}

/** The style settings of a position as a whole. */
export const homepageStyling: WidgetFieldDefinition[] = [
  color('bgColor', 'Couleur de fond'),
  slider('marginTopBottomSize', 'Marge en haut et en bas', [0, 30, 2], 'px', 4),
  slider('marginLeftRightSize', 'Marge à gauche et à droite', [0, 30, 2], 'px', 4),
  slider('gutterSize', 'Marge entre les blocs', [0, 30, 2], 'px', 10),
  slider('roundSize', 'Arrondi des widgets', [0, 30, 1], 'px', 10),
]
