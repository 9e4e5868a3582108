/*
 * Lists the style settings for each kind of homepage widget, and those for a position as a whole.
 * Most kinds start from box, which adds margins, border, rounding, background and title colour to
 * a choice of widths; groups such as tile, foldable and sliding then add what related kinds have
 * in common. The keys of the first table match the kinds in homepageFields, so a new kind needs an
 * entry in both. As groups are shared by reference, a change to one shows in each kind that uses
 * it.
 */
import { choice, color, slider, when, whenAll } from './definitions'
import type { WidgetFieldDefinition } from './records'

type Choice = [value: string | boolean, name: string]

/**
 * Real booleans, since conditions such as when('customRoundSize', true) would not match the string
 * 'true'.
 */
const yesNo: Choice[] = [
  [false, 'UI_NO_DEFAULT_LABEL'],
  [true, 'UI_YES'],
]
/**
 * This is also the starting value in size, which is why size adds it by itself and callers of box
 * only name the narrower widths.
 */
const full: Choice = ['full', 'UI_FULL_WIDTH_DEFAULT']
const half: Choice = ['one-half', 'UI_ONE_HALF']
const twoThirds: Choice = ['two-third', 'UI_TWO_THIRDS']
const third: Choice = ['one-third', 'UI_ONE_THIRD']

/**
 * Called without arguments, it offers the full width as the only choice. size(half, third) would
 * offer three, with 'full' first.
 */
const size = (...more: Choice[]) => choice('size', 'UI_WIDTH', 'full', [full, ...more])

/**
 * `migrateFromKey` names one key for two sides: top and bottom both refer to marginTopBottomSize,
 * left and right to marginLeftRightSize. Each side still has its own key and starts at 15.
 */
const margin = (key: string, name: string, migrateFromKey: string) =>
  slider(key, name, [0, 30, 1], 'px', 15, { migrateFromKey })

/**
 * Kept apart from box because calendar takes the rounding without the margins, border and
 * background. The size only applies once customRoundSize is true; its starting value 0 survives in
 * slider, which drops only undefined.
 */
const rounding = [
  choice('customRoundSize', 'UI_CUSTOMISE_ROUNDING_WIDGET', false, yesNo),
  slider('roundSize', 'UI_SIZE_ROUNDING', [0, 30, 1], 'px', 0, when('customRoundSize', true)),
]

/** The style settings of a widget's box and title. `widths` are the widths that it can have besides the whole row. */
const box = (...widths: Choice[]): WidgetFieldDefinition[] => [
  size(...widths),
  margin('marginTopSize', 'UI_TOP_MARGIN', 'marginTopBottomSize'),
  margin('marginBottomSize', 'UI_BOTTOM_MARGIN', 'marginTopBottomSize'),
  margin('marginLeftSize', 'UI_LEFT_MARGIN', 'marginLeftRightSize'),
  margin('marginRightSize', 'UI_RIGHT_MARGIN', 'marginLeftRightSize'),
  slider('borderSize', 'UI_BORDER_SIZE', [0, 4, 1], 'px', 0),
  color('borderColor', 'UI_BORDER_COLOUR', when('borderSize', 0, '!=')),
  ...rounding,
  choice('bgGradient', 'UI_USE_GRADIENT_BACKGROUND', false, yesNo),
  color('bgColor', 'UI_BACKGROUND_COLOUR', when('bgGradient', true, '!=')),
  choice(
    'bgGradientType',
    'UI_TYPE_GRADIENT',
    'linear',
    [
      ['linear', 'UI_LINEAR_GRADIENT_DEFAULT'],
      ['radial', 'UI_RADIAL_GRADIENT'],
    ],
    when('bgGradient', true),
  ),
  color('bgGradientStartColor', 'UI_FIRST_COLOUR_GRADIENT', when('bgGradient', true)),
  color('bgGradientEndColor', 'UI_LAST_COLOUR_GRADIENT', when('bgGradient', true)),
  slider(
    'bgGradientAngle',
    'UI_DIRECTION_GRADIENT',
    [0, 360, 10],
    '°',
    180,
    whenAll(['bgGradient', true], ['bgGradientType', 'linear']),
  ),
  color('titleColor', 'UI_TITLE_COLOUR'),
]

/**
 * Used by both textAlign and the titleAlign of the title widget, which start from different
 * values, 'text-left' and 'text-center'. Both values must stay in this list.
 */
const alignments: Choice[] = [
  ['text-left', 'UI_LEFT'],
  ['text-center', 'UI_CENTRE'],
  ['text-right', 'UI_RIGHT'],
]
const textAlign = choice('textAlign', 'UI_TEXT_ALIGNMENT', 'text-left', alignments)
const textColor = color('textColor', 'UI_TEXT_COLOUR')

/**
 * For the kinds shown as a block with an icon. Both icon colours depend on a shape other than
 * 'transparent', so they don't apply with the starting value of iconShape.
 */
const tile: WidgetFieldDefinition[] = [
  ...box(half, twoThirds, third),
  textAlign,
  choice('iconPosition', 'UI_POSITION_ICON', 'bottom-right-icon', [
    ['bottom-right-icon', 'UI_BOTTOM_RIGHT_DEFAULT'],
    ['bottom-left-icon', 'UI_BOTTOM_LEFT'],
    ['top-center-icon', 'UI_TOP_CENTRE'],
    ['top-right-icon', 'UI_TOP_RIGHT'],
    ['top-left-icon', 'UI_TOP_LEFT'],
  ]),
  choice('iconShape', 'UI_SHAPE_ICON', 'transparent', [
    ['transparent', 'UI_NONE_DEFAULT'],
    ['rounded', 'UI_ROUNDED'],
    ['square', 'UI_SQUARE'],
  ]),
  color('iconBgColor', 'UI_BACKGROUND_COLOUR_ICON', when('iconShape', 'transparent', '!=')),
  color('iconColor', 'UI_ICON_COLOUR', when('iconShape', 'transparent', '!=')),
]

/**
 * box gets no widths here, so these kinds always take the full row. isFoldedByDefault starts as
 * true but has no bearing until isFoldable is true as well.
 */
const foldable: WidgetFieldDefinition[] = [
  ...box(),
  textAlign,
  choice('isFoldable', 'UI_LET_PEOPLE_OPEN_CLOSE_WIDGET', false, yesNo),
  choice(
    'isFoldedByDefault',
    'UI_STATE_WIDGET_FIRST',
    true,
    [
      [true, 'UI_CLOSED_DEFAULT'],
      [false, 'UI_OPEN'],
    ],
    when('isFoldable', true),
  ),
]

/**
 * These need a layoutMode setting in the same list: without that sibling, the conditions on
 * autoRotate and paginationColor fail and neither would ever apply.
 */
const sliding = [
  choice('autoRotate', 'UI_SCROLL_AUTOMATICALLY', false, yesNo, when('layoutMode', 'slider')),
  slider('autoRotateTiming', 'UI_TIME_BETWEEN_TWO_PAGES', [1, 30, 1], 's', 4, when('autoRotate', true)),
  color('paginationColor', 'UI_COLOUR_PAGE_DOTS', when('layoutMode', 'slider')),
]
/**
 * `value` must be among `choices`, which differ per kind: 'section-start' begins with 'accordion',
 * the others with 'slider'.
 */
const layoutMode = (value: string, choices: Choice[]) => choice('layoutMode', 'UI_LAYOUT_CONTENT', value, choices)
const slides: Choice = ['slider', 'UI_SLIDER']
/**
 * The layout precedes the sliding settings that depend on it, so people meet the choice before its
 * consequences.
 */
const slidesOrStack = [...box(), layoutMode('slider', [slides, ['stack', 'UI_STACK']]), ...sliding]

/** The style settings of each kind of widget. */
export const homepageStyles: Record<string, WidgetFieldDefinition[]> = {
  'section-start': [
    size(),
    color('bgColor', 'UI_BACKGROUND_COLOUR'),
    layoutMode('accordion', [['accordion', 'UI_ACCORDION'], slides]),
    slider('maxHeight', 'UI_LARGEST_SIZE_BLOCK', [0, 1000, 1], 'px', 375),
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
  rss: [...box(), color('refreshTextColor', 'UI_TEXT_COLOUR_BUTTON'), textColor],
  chats: [
    ...box(),
    textColor,
    color('cardBgColor', 'UI_BACKGROUND_COLOUR_CARDS'),
    color('iconBgColor', 'UI_BACKGROUND_COLOUR_ICONS'),
    color('iconColor', 'UI_ICON_COLOUR_LABEL'),
  ],
  title: [
    ...box(),
    slider('fontSize', 'UI_TEXT_SIZE', [14, 32, 2], 'px', 20),
    choice('titleAlign', 'UI_TITLE_ALIGNMENT', 'text-center', alignments),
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
  color('bgColor', 'UI_BACKGROUND_COLOUR'),
  slider('marginTopBottomSize', 'UI_TOP_BOTTOM_MARGINS', [0, 30, 2], 'px', 4),
  slider('marginLeftRightSize', 'UI_LEFT_RIGHT_MARGINS', [0, 30, 2], 'px', 4),
  slider('gutterSize', 'UI_SPACE_BETWEEN_BLOCKS', [0, 30, 2], 'px', 10),
  slider('roundSize', 'UI_ROUNDING_WIDGETS', [0, 30, 1], 'px', 10),
]
