/*
 * Lists the style settings of each kind of navigation bar entry and of the bar as a whole. Links,
 * external links and buttons share the one list `entry`, and a dropdown extends it. An image has a
 * list of its own, in which the display mode is fixed.
 */
import { choice, color, picker, slider, when, whenAll, whenAny } from './definitions'
import type { WidgetFieldDefinition } from './records'

const visibility = choice('visibility', 'Visibilité', 'all', [
  ['all', 'Web et mobile (par défaut)'],
  ['web', 'Uniquement sur web'],
  ['mobile', 'Uniquement sur mobile'],
])

/**
 * `more` carries the conditions. An image entry passes none, because it shows a picture in any
 * case.
 */
const imageSize = (more?: Partial<WidgetFieldDefinition>) =>
  choice(
    'imageSize',
    "Taille de l'image",
    'regular',
    [
      ['regular', 'Normale (par défaut)'],
      ['larger', 'Pleine hauteur'],
    ],
    more,
  )

/**
 * Kept as arguments for `whenAll`, not as its result, so that `bgColor` can add a third condition
 * to the same two.
 */
const isImage: Parameters<typeof whenAll> = [
  ['visibility', 'mobile', '!='],
  ['displayMode', 'image'],
]

/**
 * The icon is tied to either condition because both mobile modes use one. An entry for `all` with
 * the web mode `text` still asks for an icon, while one for `web` with `text` does not.
 */
const entry: WidgetFieldDefinition[] = [
  visibility,
  choice(
    'displayMode',
    "Mode d'affichage sur le web",
    'text',
    [
      ['text', 'Texte (par défaut)'],
      ['icon', 'Icône'],
      ['image', 'Image'],
    ],
    when('visibility', 'all|web'),
  ),
  choice(
    'mobileDisplayMode',
    "Mode d'affichage sur mobile",
    'classic-icon',
    [
      ['classic-icon', 'Classique (par défaut)'],
      ['big-icon', 'Grande icône'],
    ],
    when('visibility', 'all|mobile'),
  ),
  picker('icons', 'icon', 'Icône', whenAny(['visibility', 'all|mobile'], ['displayMode', 'icon'])),
  picker('image', 'image', 'Image', whenAll(...isImage)),
  imageSize(whenAll(...isImage)),
  color('bgColor', 'Couleur de fond', whenAll(...isImage, ['imageSize', 'regular'])),
]

/** The style settings of each kind of entry. */
export const navbarStyles: Record<string, WidgetFieldDefinition[]> = {
  link: entry,
  externalLink: entry,
  button: entry,
  dropdown: [
    ...entry,
    choice('position', 'Alignement du menu déroulant', 'left', [
      ['left', 'Aligner à gauche (par défaut)'],
      ['right', 'Aligner à droite'],
    ]),
  ],
  image: [
    visibility,
    choice('displayMode', "Mode d'affichage sur le web", 'image', [['image', 'Image']], { disabled: true }),
    imageSize(),
    color('bgColor', 'Couleur de fond', when('imageSize', 'regular')),
  ],
  separator: [],
}

/** The style settings of the whole bar. */
export const navbarStyling: WidgetFieldDefinition[] = [
  slider('marginLeft', 'Marge à gauche', [0, 30, 1], 'px', 15),
  slider('marginRight', 'Marge à droite', [0, 30, 1], 'px', 15),
  picker('customizer', 'customColors', 'Personnalisation des couleurs'),
]
