/*
 * Lists the style settings for each kind of navigation bar entry and for the bar as a whole. Links
 * and buttons share one list, which dropdown extends, while image has a shorter one with a fixed
 * display mode. Within the lists, visibility decides whether the web settings, the phone settings
 * or both apply.
 */
import { choice, color, picker, slider, when, whenAll, whenAny } from './definitions'
import type { WidgetFieldDefinition } from './records'

const visibility = choice('visibility', 'UI_VISIBILITY', 'all', [
  ['all', 'UI_WEB_MOBILE_DEFAULT'],
  ['web', 'UI_WEB_ONLY'],
  ['mobile', 'UI_MOBILE_ONLY'],
])

/**
 * `more` carries the conditions; the image kind passes none, so there the size always applies.
 */
const imageSize = (more?: Partial<WidgetFieldDefinition>) =>
  choice(
    'imageSize',
    'UI_IMAGE_SIZE',
    'regular',
    [
      ['regular', 'UI_NORMAL_DEFAULT'],
      ['larger', 'UI_FULL_HEIGHT'],
    ],
    more,
  )

/**
 * Excludes 'mobile' because displayMode may still hold 'image' then. The annotation keeps the
 * tests as tuples that can be spread into whenAll.
 */
const isImage: Parameters<typeof whenAll> = [
  ['visibility', 'mobile', '!='],
  ['displayMode', 'image'],
]

/**
 * The icon needs just one of its tests: with visibility 'all' it applies even if the web shows
 * text, as phones use it, whereas with 'web' it takes displayMode 'icon'.
 */
const entry: WidgetFieldDefinition[] = [
  visibility,
  choice(
    'displayMode',
    'UI_DISPLAY_WEB',
    'text',
    [
      ['text', 'UI_TEXT_DEFAULT'],
      ['icon', 'UI_ICON_LABEL'],
      ['image', 'UI_IMAGE'],
    ],
    when('visibility', 'all|web'),
  ),
  choice(
    'mobileDisplayMode',
    'UI_DISPLAY_PHONES',
    'classic-icon',
    [
      ['classic-icon', 'UI_CLASSIC_DEFAULT'],
      ['big-icon', 'UI_LARGE_ICON'],
    ],
    when('visibility', 'all|mobile'),
  ),
  picker('icons', 'icon', 'UI_ICON_LABEL', whenAny(['visibility', 'all|mobile'], ['displayMode', 'icon'])),
  picker('image', 'image', 'UI_IMAGE', whenAll(...isImage)),
  imageSize(whenAll(...isImage)),
  color('bgColor', 'UI_BACKGROUND_COLOUR', whenAll(...isImage, ['imageSize', 'regular'])),
]

/** The style settings of each kind of entry. */
export const navbarStyles: Record<string, WidgetFieldDefinition[]> = {
  link: entry,
  externalLink: entry,
  button: entry,
  dropdown: [
    ...entry,
    choice('position', 'UI_ALIGNMENT_DROP_DOWN_MENU', 'left', [
      ['left', 'UI_ALIGN_LEFT_DEFAULT'],
      ['right', 'UI_ALIGN_RIGHT'],
    ]),
  ],
  image: [
    visibility,
    choice('displayMode', 'UI_DISPLAY_WEB', 'image', [['image', 'UI_IMAGE']], { disabled: true }),
    imageSize(),
    color('bgColor', 'UI_BACKGROUND_COLOUR', when('imageSize', 'regular')),
  ],
  separator: [],
}

/** The style settings of the whole bar. */
export const navbarStyling: WidgetFieldDefinition[] = [
  slider('marginLeft', 'UI_LEFT_MARGIN', [0, 30, 1], 'px', 15),
  slider('marginRight', 'UI_RIGHT_MARGIN', [0, 30, 1], 'px', 15),
  picker('customizer', 'customColors', 'UI_CUSTOMISE_COLOURS'),
]
