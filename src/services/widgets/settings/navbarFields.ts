/*
 * Defines the settings for entries of the navigation bar and assembles the full list for one
 * entry. getNavbarFields puts the title and audience before the settings of the kind. For a
 * dropdown it calls menuEntries, which calls getNavbarFields again for each kind allowed inside a
 * menu and lets toRowField rename the results, so that they can share one row.
 */
import { actionTypes } from './actionTypes'
import { choice, link, picker, targets, text, when, whenAll } from './definitions'
import type { WidgetCondition, WidgetFieldDefinition } from './records'

const notImported = { ignoreFromImport: true }
/**
 * Copies each definition, because the homepage tables use the same target objects and must not
 * receive the import flag.
 */
const navbarTargets = targets.map((definition) => ({ ...definition, ...notImported }))

/**
 * Both tests are needed: displayMode can still hold 'popup' while another action is selected, and
 * conditions look at values, not at whether the other setting applies.
 */
const popupOnly = whenAll(['action', 'openMobileAnchor'], ['displayMode', 'popup'])

/**
 * The kinds of entries in a navigation bar, in the order in which they are offered. The settings for the title and the
 * audience are added to these.
 */
export const navbarKinds: Record<string, { name: string; fields: WidgetFieldDefinition[] }> = {
  link: {
    name: 'UI_INTERNAL_LINK',
    fields: [picker('routes', 'link', 'UI_WHERE_LINK_LEADS', { hint: 'UI_PAGE_PLATFORM_DATA_FEED_OTHERWISE' })],
  },
  externalLink: {
    name: 'UI_EXTERNAL_LINK',
    fields: [
      link('link', 'UI_WHERE_LINK_LEADS', { canBeFeed: true }),
      choice('linkTarget', 'UI_HOW_LINK_OPENS', '_self', [
        ['_self', 'UI_OPEN_SAME_TAB'],
        ['_blank', 'UI_OPEN_NEW_TAB'],
        ['_popup', 'UI_OPEN_POP_UP'],
      ]),
      text('popupTitle', 'UI_TITLE_POP_UP', when('linkTarget', '_popup')),
    ],
  },
  dropdown: { name: 'UI_DROP_DOWN_MENU', fields: [] },
  button: {
    name: 'UI_ACTION_BUTTON',
    fields: [
      choice('action', 'UI_WHEN_PRESSED', 'openComposer', [
        ['openComposer', 'UI_WRITE_POST'],
        ['openMobileAnchor', 'UI_OPEN_MOBILE_ANCHOR'],
        ['openSearch', 'UI_SEARCH_LABEL'],
        ['openTree', 'UI_FILTER_POSTS'],
        ['openMissions', 'UI_OPEN_MISSIONS_STORES'],
        ['openRealizations', 'UI_OPEN_SUBMISSIONS'],
        ['openEssentials', 'UI_OPEN_ESSENTIALS'],
      ]),
      choice('actionType', 'UI_TYPE_ACTION', 'postToFeed', actionTypes, when('action', 'openComposer')),
      picker('feeds', 'feeds', 'UI_CHOOSE_DATA_FEEDS', {
        multiple: true,
        ...notImported,
        ...whenAll(['action', 'openComposer'], ['actionType', 'postToFeed']),
      }),
      picker('categories', 'category', 'UI_CHOOSE_CATEGORY', {
        ...notImported,
        ...whenAll(['action', 'openComposer'], ['actionType', 'postToCategory']),
      }),
      choice(
        'displayMode',
        'UI_DISPLAY_MODE',
        'popup',
        [
          ['popup', 'UI_POP_UP_WINDOW_DEFAULT'],
          ['fixed', 'UI_FIXED_WINDOW'],
        ],
        when('action', 'openMobileAnchor'),
      ),
      choice(
        'hideHeader',
        'UI_HIDE_HEADER',
        false,
        [
          [false, 'UI_NO_DEFAULT_LABEL'],
          [true, 'UI_YES'],
        ],
        popupOnly,
      ),
      choice(
        'openDirection',
        'UI_SIDE_WHICH_OPENS',
        'from-bottom',
        [
          ['from-bottom', 'UI_BOTTOM_DEFAULT'],
          ['from-right', 'UI_FROM_THE_RIGHT'],
          ['from-left', 'UI_FROM_THE_LEFT'],
        ],
        popupOnly,
      ),
    ],
  },
  image: { name: 'UI_IMAGE', fields: [picker('image', 'image', 'UI_IMAGE')] },
  separator: { name: 'UI_SEPARATOR_LABEL', fields: [] },
}

/** The settings of one kind of entry. Entries within a menu have no audience of their own. */
export function getNavbarFields(type: string, name: string, isChild = false): WidgetFieldDefinition[] {
  // A dropdown's settings are built on demand from the other kinds. An unknown type gives an empty
  // list, so its entry still has a title and an audience.
  const own = type === 'dropdown' ? [menuEntries()] : (navbarKinds[type]?.fields ?? [])
  return [text('title', 'UI_TITLE_LINK', { value: name }), ...(isChild ? [] : navbarTargets), ...own]
}

/** An entry of a menu can have any kind, so it gets the settings of all kinds, under names of their own. */
function menuEntries() {
  // Leaves link, externalLink and button. Excluding 'dropdown' also ends the recursion:
  // getNavbarFields would otherwise call this function again without end.
  const kinds = Object.entries(navbarKinds).filter(([type]) => !['image', 'dropdown', 'separator'].includes(type))
  const fields = kinds.flatMap(([type, { name }]) =>
    getNavbarFields(type, name, true).map((definition) => toRowField(type, definition)),
  )
  // The annotation keeps each pair a tuple, as choice requires.
  const types = kinds.map(([type, { name }]): [string, string] => [type, name])
  // repeaterType and repeaterIcon exist once per row and carry no kind in their keys, unlike the
  // settings between them. The conditions added by toRowField rely on the key repeaterType.
  return picker('repeater', 'children', 'UI_LIST_MENU_ELEMENTS', {
    fields: [
      choice('repeaterType', 'UI_TYPE_ELEMENT', 'link', types),
      ...fields,
      picker('icons', 'repeaterIcon', 'UI_ICON_LABEL'),
    ],
  })
}

/**
 * Takes both forms of condition out of the definition, so that the old `condition` with its
 * unprefixed key isn't copied along.
 */
function toRowField(type: string, { condition, conditions = [], ...definition }: WidgetFieldDefinition) {
  // Kinds share keys such as 'title' and 'link', which would collide within one row. The kind
  // keeps them apart, as in 'repeater-link-title' and 'repeater-button-title'.
  const toRowKey = (key: string) => `repeater-${type}-${key}`
  const own = [...(condition ? [condition] : []), ...conditions]
  const isOfThisKind: WidgetCondition = { key: 'repeaterType', operator: '=', value: type }
  // The keys inside the conditions are renamed too, or they would find no sibling and fail. For
  // externalLink, popupTitle ends up requiring repeaterType 'externalLink' and
  // 'repeater-externalLink-linkTarget' '_popup'.
  return {
    ...definition,
    key: toRowKey(definition.key),
    conditions: [isOfThisKind, ...own.map((each) => ({ ...each, key: toRowKey(each.key) }))],
  }
}
