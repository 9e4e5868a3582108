/*
 * Lists, for each kind of homepage widget, the settings that an editor can fill in. Lists of
 * choices and groups of settings that several kinds need come first, and the table at the end
 * spreads them into its entries. The conditions refer to other settings by key and compare their
 * stored values, so renaming a key or a value also means changing each when that mentions it.
 * Shared groups put the same definition objects into several kinds, which is why they must be
 * treated as read-only. The lists are built once, when the module loads.
 */
import build from '@build-config'
import { actionTypes } from './actionTypes'
import { choice, color, link, picker, slider, targets, text, when } from './definitions'
import type { WidgetFieldDefinition } from './records'

/**
 * Part of the build configuration, so whether the extra type of shortcut is offered is settled at
 * load time. A falsy value means that there is none.
 */
const { extranet } = build

/**
 * The first item of each pair is the stored value that the conditions on shortcutType test, the
 * second its label. The extranet pair comes last and takes its value and label from the build;
 * without one, the empty array adds nothing to the list. The cast keeps that pair a tuple, since
 * TypeScript would otherwise infer a plain array of strings there.
 */
const shortcutTypes: [string, string][] = [
  ['toFeed', 'UI_SHORTCUT_DATA_FEED_DEFAULT'],
  ['toCategory', 'UI_SHORTCUT_CATEGORY'],
  ['toSharedTag', 'UI_SHORTCUT_SHARED_TAG'],
  ['toCampaignType', 'UI_SHORTCUT_TYPE_CAMPAIGN'],
  ['toMissions', 'UI_SHORTCUT_MISSIONS'],
  ['toLink', 'UI_SHORTCUT_LINK'],
  ['toAndroidPackageName', 'UI_SHORTCUT_ANDROID_APP_APP_PACKAGE'],
  ['toSubscriptionManagement', 'UI_SHORTCUT_MANAGEMENT_SUBSCRIPTIONS'],
  ['toTopAmbassador', 'UI_SHORTCUT_SUGGESTION_POSTS'],
  ...(extranet ? [[extranet.shortcut_type, extranet.label] as [string, string]] : []),
]

/**
 * Shortcuts offer these as they are, starting with 'product'. The campaigns widget puts 'all' in
 * front and starts with that, so 'all' must not be added here, or shortcuts would offer it too.
 */
const campaignTypes: [string, string][] = [
  ['product', 'QV_PRODUCT_TITLE'],
  ['social', 'QV_SOCIAL_TITLE'],
  ['recruiting', 'QV_RECRUITING_TITLE'],
  ['survey', 'QV_SURVEY_TITLE'],
]

/**
 * These belong to shortcuts only. The kinds campaigns, blogArticles and posts also have a setting
 * with the key displayMode, but with values of their own such as 'latest', so a displayMode can
 * only be understood together with the kind of its widget.
 */
const displayModes: [string, string][] = [
  ['posts', 'UI_FEED_DEFAULT'],
  ['calendar', 'UI_AS_A_CALENDAR'],
  ['tables', 'UI_TABLE'],
  ['tile', 'UI_TILES'],
  ['folders', 'UI_DOCUMENTS'],
]

/**
 * The label can be replaced to mark the default, but that is only text: the starting value is the
 * third argument of choice. Keep the two in step, as hideTitle does with true and
 * yes('UI_YES_DEFAULT'), which becomes { value: true, name: 'UI_YES_DEFAULT' }.
 */
const yes = (name = 'UI_YES'): [boolean, string] => [true, name]
/**
 * The value is the boolean false and not a string, because conditions compare without conversion.
 */
const no = (name = 'UI_NO'): [boolean, string] => [false, name]
/**
 * Spread next to a when in the same `more` object. The two don't clash, as one sets `multiple` and
 * the other `condition`.
 */
const several = { multiple: true }

/** Either an icon with a title, or a picture. */
const iconTextOrImage = [
  choice('displayType', 'UI_DISPLAY', 'displayIconText', [
    ['displayIconText', 'UI_ICON_TEXT_DEFAULT'],
    ['displayImage', 'UI_IMAGE'],
  ]),
  picker('icons', 'icon', 'UI_ICON_LABEL', when('displayType', 'displayIconText')),
  picker('image', 'image', 'UI_IMAGE', when('displayType', 'displayImage')),
]

/**
 * Differs from iconTextOrImage in the stored value, 'displayIcon' instead of 'displayIconText', so
 * the condition on the icon differs as well. Swapping one group for the other in a kind would
 * leave its stored displayType without a matching choice.
 */
const iconOrImage = [
  choice('displayType', 'UI_DISPLAY', 'displayIcon', [
    ['displayIcon', 'UI_ICON_DEFAULT'],
    ['displayImage', 'UI_IMAGE'],
  ]),
  picker('icons', 'icon', 'UI_ICON_LABEL', when('displayType', 'displayIcon')),
  picker('image', 'image', 'UI_IMAGE', when('displayType', 'displayImage')),
]

/** Where a shortcut leads. Used for single shortcuts and for lists of them. */
const shortcutTargets = [
  picker('feeds', 'feed', 'UI_CHOOSE_THE_DATA_FEED', { ...several, ...when('shortcutType', 'toFeed') }),
  picker('categories', 'category', 'UI_CHOOSE_CATEGORY', when('shortcutType', 'toCategory')),
  picker('tags', 'tag', 'UI_CHOOSE_SHARED_TAG', when('shortcutType', 'toSharedTag')),
]
/**
 * The same object serves the single shortcut and each row of a list. Its starting value 'toFeed'
 * has to remain one of shortcutTypes, and makes the feed picker and displayMode the settings that
 * apply at first.
 */
const shortcutType = choice('shortcutType', 'UI_TYPE_SHORTCUT', 'toFeed', shortcutTypes)
/**
 * The two never apply together, since they test for different shortcut types. With 'toCategory',
 * the first test splits into 'toFeed' and 'toCategory' and passes, while the second one fails;
 * with 'toCampaignType' it is the other way round.
 */
const shortcutDisplay = [
  choice('displayMode', 'UI_HOW_POSTS_SHOWN', 'posts', displayModes, when('shortcutType', 'toFeed|toCategory')),
  choice('campaignType', 'UI_CHOOSE_TYPE_CAMPAIGN', 'product', campaignTypes, when('shortcutType', 'toCampaignType')),
]
/**
 * The condition is merged into the link's own properties, so isLink stays set. The linkTarget
 * settings below repeat this test, so that the address and the way it opens appear together.
 */
const shortcutLink = link('link', 'UI_LINK', when('shortcutType', 'toLink'))

/**
 * The settings of one row in the list of shortcuts. A row has a title and an audience of its own,
 * which is why the targets are included here but not in the single shortcut. Its conditions are
 * meant to be tested against the settings of the same row, so the keys can be the same in each
 * row. The '!=' test on displayType passes for 'toFeed' and fails for 'toSharedTag', and also
 * fails if the row has no shortcutType at all.
 */
const shortcutRow: WidgetFieldDefinition[] = [
  text('title', 'UI_TITLE_SHORTCUT', { value: 'UI_TITLE_SHORTCUT' }),
  shortcutType,
  ...targets,
  ...shortcutTargets,
  ...shortcutDisplay,
  shortcutLink,
  choice(
    'linkTarget',
    'UI_HOW_LINK_OPENS',
    '_blank',
    [
      ['_blank', 'UI_OPEN_NEW_TAB_DEFAULT'],
      ['_self', 'UI_OPEN_SAME_TAB'],
    ],
    when('shortcutType', 'toLink'),
  ),
  choice(
    'displayType',
    'UI_DISPLAY',
    'displayFirstLetterText',
    [
      ['displayFirstLetterText', 'UI_FIRST_LETTER_TITLE_TEXT_DEFAULT'],
      ['displayIconText', 'UI_ICON_TEXT'],
    ],
    when('shortcutType', 'toSharedTag', '!='),
  ),
  picker('icons', 'icon', 'UI_ICON_LABEL', when('displayType', 'displayIconText')),
  color('iconBgColor', 'UI_BACKGROUND_COLOUR_ICON'),
  color('iconColor', 'UI_COLOUR_ICON_LETTER'),
]

/**
 * Returns two settings, to be spread into a kind's fields. The interval only applies while
 * autoRefresh is the boolean true. `minutes` is just its starting value and should fit the slider,
 * which runs from 5 to 120 in steps of 5: rss passes 30 and iframe passes 5.
 */
const refreshing = (minutes: number) => [
  choice('autoRefresh', 'UI_REFRESH_WIDGET_AUTOMATICALLY', true, [yes('UI_YES_DEFAULT'), no()]),
  slider(
    'autoRefreshInterval',
    'UI_INTERVAL_AUTOMATIC_REFRESH',
    [5, 120, 5],
    'UI_MINUTE',
    minutes,
    when('autoRefresh', true),
  ),
]

/**
 * Allows 3, 6 or 9 elements. No starting value is given, so the definition has no `value`
 * property, and code that reads it must cope with that.
 */
const elementLimit = slider('limit', 'UI_NUMBER_ELEMENTS_SHOWN', [3, 9, 3], 'UI_ELEMENT')

/**
 * The kinds of widgets on the homepage, in the order in which they are offered. The settings for the title and the
 * audience are added to these.
 */
export const homepageFields: Record<string, { name: string; fields: WidgetFieldDefinition[] }> = {
  'section-start': { name: 'UI_START_SECTION', fields: [] },
  'section-end': { name: 'UI_END_SECTION', fields: [] },
  action: {
    name: 'UI_ACTION',
    fields: [
      choice('actionType', 'UI_TYPE_ACTION', 'postToFeed', actionTypes),
      picker('feeds', 'feeds', 'UI_CHOOSE_DATA_FEEDS', { ...several, ...when('actionType', 'postToFeed') }),
      picker('categories', 'category', 'UI_CHOOSE_CATEGORY', when('actionType', 'postToCategory')),
      ...iconTextOrImage,
    ],
  },
  shortcut: {
    name: 'UI_SHORTCUT',
    fields: [
      shortcutType,
      ...shortcutTargets,
      choice(
        'subscriptionTarget',
        'UI_CHOOSE_WHERE_LINK_LEADS',
        'first-opened',
        [
          ['first-opened', 'UI_FIRST_CATEGORY_OPEN_DEFAULT'],
          ['all-opened', 'UI_ALL_CATEGORIES_OPEN'],
          ['all-closed', 'UI_ALL_CATEGORIES_CLOSED'],
          ['one-opened', 'UI_ONE_CATEGORY_OPEN'],
        ],
        { required: false, ...when('shortcutType', 'toSubscriptionManagement') },
      ),
      picker('categories', 'subscriptionCategoryTarget', 'UI_CHOOSE_OPEN_CATEGORY', {
        ...several,
        ...when('subscriptionTarget', 'one-opened'),
      }),
      ...shortcutDisplay,
      shortcutLink,
      text('androidPackageName', 'UI_ANDROID_PACKAGE_NAME', when('shortcutType', 'toAndroidPackageName')),
      link('playStoreLink', 'UI_GOOGLE_PLAY_LINK', when('shortcutType', 'toAndroidPackageName')),
      choice(
        'linkTarget',
        'UI_HOW_LINK_OPENS',
        '_blank',
        [
          ['_popup', 'UI_OPEN_POP_UP'],
          ['_self', 'UI_OPEN_SAME_TAB'],
          ['_blank', 'UI_OPEN_NEW_TAB'],
        ],
        when('shortcutType', 'toLink'),
      ),
      text('popupTitle', 'UI_TITLE_POP_UP', when('linkTarget', '_popup')),
      ...iconTextOrImage,
    ],
  },
  shortcuts: {
    name: 'UI_LIST_SHORTCUTS',
    fields: [picker('repeater', 'shortcuts', 'UI_LIST_OF_SHORTCUTS', { fields: shortcutRow })],
  },
  tree: {
    name: 'UI_FILTER_DATA_FEEDS',
    fields: [choice('hideStroke', 'UI_HIDE_ARROW_WHILE_FILTER_APPLIED', false, [yes(), no('UI_NO_DEFAULT_LABEL')])],
  },
  category: { name: 'UI_CATEGORY', fields: [picker('categories', 'category', 'UI_CHOOSE_CATEGORY')] },
  search: { name: 'UI_SEARCH', fields: [] },
  campaigns: {
    name: 'UI_CAMPAIGNS',
    fields: [
      choice('displayMode', 'UI_DISPLAY_MODE', 'latest', [
        ['latest', 'UI_LATEST_CAMPAIGNS_DEFAULT'],
        ['latestByCount', 'UI_NUMBER_RUNNING_CAMPAIGNS'],
        ['selectedCampaigns', 'UI_SELECTED_CAMPAIGNS'],
      ]),
      choice(
        'campaignType',
        'UI_FILTER_TYPE',
        'all',
        [['all', 'UI_ALL_TYPES'], ...campaignTypes],
        when('displayMode', 'latest'),
      ),
      slider('limit', 'UI_NUMBER_CAMPAIGNS_SHOWN', [1, 5, 1], 'UI_CAMPAIGN', undefined, when('displayMode', 'latest')),
      picker('campaigns', 'campaigns', 'UI_CHOOSE_CAMPAIGNS_SHOW', when('displayMode', 'selectedCampaigns')),
    ],
  },
  blogArticles: {
    name: 'UI_BLOG_ARTICLES',
    fields: [
      choice('displayMode', 'UI_DISPLAY_MODE', 'latest', [
        ['latest', 'UI_LATEST_ARTICLES_PUBLISHED_DEFAULT'],
        ['selectedBlogArticles', 'UI_SELECTED_ARTICLES'],
        ['categoryBlogArticles', 'UI_ARTICLES_CATEGORY'],
      ]),
      choice('displayType', 'UI_DISPLAY', 'small', [
        ['small', 'UI_SMALL_DEFAULT'],
        ['big', 'UI_LARGE_LABEL'],
      ]),
      picker(
        'categoryBlogArticles',
        'categoryBlogArticle',
        'UI_CHOOSE_CATEGORY_ARTICLES_SHOW',
        when('displayMode', 'categoryBlogArticles'),
      ),
      slider(
        'limit',
        'UI_NUMBER_ARTICLES_SHOWN',
        [1, 5, 1],
        'UI_ARTICLE',
        undefined,
        when('displayMode', 'latest|categoryBlogArticles'),
      ),
      picker('blogArticles', 'blogArticles', 'UI_CHOOSE_ARTICLES_SHOW', when('displayMode', 'selectedBlogArticles')),
    ],
  },
  posts: {
    name: 'UI_POSTS_LABEL',
    fields: [
      choice('displayMode', 'UI_DISPLAY_MODE', 'latest', [
        ['latest', 'UI_LATEST_POSTS_DEFAULT'],
        ['latestByFeeds', 'UI_LATEST_POSTS_DATA_FEED'],
        ['latestBySharedTag', 'UI_LATEST_POSTS_SHARED_TAG'],
      ]),
      picker('feeds', 'feeds', 'UI_CHOOSE_THE_DATA_FEED_S', {
        ...several,
        ...when('displayMode', 'latestByFeeds'),
      }),
      picker('tags', 'tag', 'UI_CHOOSE_SHARED_TAG', when('displayMode', 'latestBySharedTag')),
      slider('limit', 'UI_NUMBER_POSTS_SHOWN', [1, 5, 1], 'UI_POST'),
      choice('openMode', 'UI_HOW_OPENS', 'link', [
        ['link', 'UI_GO_POST_DEFAULT'],
        ['popup', 'UI_OPEN_POST_POP_UP'],
      ]),
    ],
  },
  missions: { name: 'UI_MISSIONS', fields: iconOrImage },
  notifications: { name: 'UI_NOTIFICATIONS', fields: [elementLimit] },
  chats: { name: 'UI_CHATS', fields: [elementLimit] },
  tags: {
    name: 'UI_TAGS',
    fields: [
      choice('tagsType', 'UI_TYPE_TAGS', 'personal', [
        ['personal', 'UI_PERSONAL_TAGS_DEFAULT'],
        ['shared', 'UI_SHARED_TAGS'],
        ['essential', 'UI_ESSENTIAL_TAGS'],
      ]),
    ],
  },
  ambassador: {
    name: 'UI_AMBASSADOR',
    fields: [picker('ambassador', 'ambassador', 'UI_CHOOSE_AMBASSADOR_HIGHLIGHT')],
  },
  title: { name: 'UI_HEADING_LINE', fields: [] },
  text: { name: 'UI_TEXT', fields: [text('text', 'UI_TEXT_SHOW')] },
  separator: { name: 'UI_SEPARATOR', fields: [] },
  image: {
    name: 'UI_IMAGE_LABEL',
    fields: [
      picker('image', 'image', 'UI_IMAGE_SHOW'),
      choice('hideTitle', 'UI_HIDE_TITLE_BLOCK', true, [yes('UI_YES_DEFAULT'), no()]),
    ],
  },
  rss: {
    name: 'UI_RSS_FEED',
    fields: [
      link('link', 'UI_LINK_RSS_FEED'),
      choice('showTitle', 'UI_REPLACE_TITLE_BLOCK_FEED', true, [yes('UI_YES_DEFAULT'), no()]),
      slider('offset', 'UI_NUMBER_LINKS_PER_PAGE', [1, 10, 1], 'UI_LINK_S', 4),
      choice('showContent', 'UI_SHOW_CONTENT_ARTICLE', false, [yes(), no('UI_NO_DEFAULT_LABEL')]),
      choice('showDate', 'UI_SHOW_DATE', true, [yes('UI_YES_DEFAULT'), no()]),
      ...refreshing(30),
    ],
  },
  feedback: { name: 'UI_REQUEST_FEEDBACK', fields: [] },
  sharedDocument: {
    name: 'UI_SHARED_RESOURCES',
    fields: [...iconOrImage, picker('sharedDocumentCategories', 'category', 'UI_CHOOSE_CATEGORY', { multiple: false })],
  },
  iframe: {
    name: 'UI_EMBEDDED_WEBSITE',
    fields: [link('link', 'UI_LINK_PAGE_EMBED'), ...refreshing(5)],
  },
  calendar: {
    name: 'UI_CALENDAR',
    fields: [
      choice('dataFrom', 'UI_TAKE_EVENTS', 'all', [
        ['all', 'UI_ALL_DATA_FEEDS_CALENDAR_DEFAULT'],
        ['categories', 'UI_RESTRICT_ONE_SEVERAL_CATEGORIES'],
        ['feeds', 'UI_RESTRICT_ONE_SEVERAL_DATA_FEEDS'],
      ]),
      picker('categories', 'categories', 'UI_CHOOSE_ONE_SEVERAL_CATEGORIES', {
        ...several,
        ...when('dataFrom', 'categories'),
      }),
      picker('feeds', 'feeds', 'UI_CHOOSE_THE_DATA_FEED_S', { ...several, ...when('dataFrom', 'feeds') }),
      choice('hasShowMore', 'UI_SHOW_NO_MORE_THAN_3', true, [yes('UI_YES_DEFAULT'), no()]),
      choice('hideCalendar', 'UI_NOT_SHOW_CALENDAR', false, [no('UI_NO_DEFAULT'), yes()]),
    ],
  },
}
