/*
 * Holds the tables for the optional parts of the interface, as plain data: blog, search,
 * sponsorship, tracks, feed and metrics. `createCatalogue` puts them after the application's group
 * and before the rules, in the order in which they stand here, and `createGroup` turns each row
 * into a setting. A row gives the setting's name, the key of its label and, where the defaults
 * don't do, its marks. Labels and titles are keys that are translated only when a catalogue is
 * built, so nothing here depends on the language.
 */
import { perUnit, type GroupTable } from './records'

/**
 * A row without `type` and `value` is a switch that starts at 0; HAS_SEARCH_BY_ID starts at 1.
 * Lists are written `() => []`, so that each catalogue gets its own: a shared array would keep
 * what a screen pushes into it. `needed` must name a setting of the catalogue, here or in another
 * table, as HAS_TRACKS does. Needs can form a chain: DASHBOARD_METRICS_LEVEL needs
 * HAS_DASHBOARD_METRICS, which needs HAS_METRICS. Marks of a group such as `allowEntities` or
 * `is_v5` stay on the group, so a row that needs them itself repeats them.
 */
export const features: GroupTable[] = [
  {
    title: 'BLOG_MANAGEMENT',
    allowEntities: true,
    rows: [
      ['HAS_BLOG', 'APP_PARAMETERS_BLOG', perUnit],
      ['BLOG_HIDE_COMMENTS', 'APP_PARAMETERS_BLOG_HIDE_COMMENTS', perUnit],
      ['BLOG_HIDE_LIKES', 'APP_PARAMETERS_BLOG_HIDE_LIKES', perUnit],
      ['BLOG_HIDE_AUTHOR', 'APP_PARAMETERS_BLOG_HIDE_AUTHOR', perUnit],
      ['BLOG_HIDE_DATES', 'APP_PARAMETERS_BLOG_HIDE_DATES', perUnit],
      ['BLOG_HIDE_TYPE_FILTERS', 'APP_PARAMETERS_BLOG_HIDE_TYPE_FILTERS', perUnit],
      ['BLOG_HIDE_LOGO', 'APP_PARAMETERS_BLOG_HIDE_LOGO', perUnit],
    ],
  },
  {
    title: 'SEARCH_MANAGEMENT',
    allowEntities: true,
    rows: [
      ['HAS_NEW_SEARCH', 'ENABLE_NEW_SEARCH'],
      ['HAS_MEILI_SEARCH', 'ENABLE_MEILI_SEARCH', { is_v5: true }],
      ['HAS_SEARCH_BY_ID', 'ENABLE_SEARCH_BY_ID', { value: 1, is_v5: true }],
      [
        'SEARCH_HAS_DEFAULT_VIEW_BY_DEFAULT',
        'ENABLE_DEFAULT_VIEW_BY_DEFAULT',
        { needed: 'HAS_MEILI_SEARCH', is_v5: true },
      ],
      ['SEARCH_HIDE_DOCUMENT_TAB', 'SEARCH_HIDE_DOCUMENT_TAB', { needed: 'HAS_MEILI_SEARCH', is_v5: true }],
      ['SEARCH_HIDE_RESOURCE_TAB', 'SEARCH_HIDE_RESOURCE_TAB', { needed: 'HAS_MEILI_SEARCH', is_v5: true }],
      ['SEARCH_HIDE_CAMPAIGN_TAB', 'SEARCH_HIDE_CAMPAIGN_TAB', { needed: 'HAS_MEILI_SEARCH', is_v5: true }],
    ],
  },
  {
    title: 'PALVOREN_MANAGEMENT',
    allowEntities: false,
    rows: [
      ['HAS_SPONSORSHIP_CLIENT', 'ENABLE_SPONSORSHIP_CLIENT', perUnit],
      [
        'HAS_SPONSORSHIP_RECO_STATS_HIDDEN',
        'PALVOREN_RECO_STATS_HIDE',
        { needed: 'HAS_SPONSORSHIP_CLIENT', allowEntities: true },
      ],
      [
        'PALVOREN_METRICS_BY_OUS',
        'PALVOREN_LIMIT_METRICS_BY_OUS',
        { type: 'multi_select', value: () => [], needed: 'HAS_SPONSORSHIP_CLIENT' },
      ],
      [
        'PALVOREN_METRICS_FIRST_LEVEL_INDEX',
        'PALVOREN_METRICS_FIRST_LEVEL_INDEX',
        { type: 'integer', value: null, needed: 'HAS_SPONSORSHIP_CLIENT' },
      ],
      [
        'PALVOREN_METRICS_SECOND_LEVEL_INDEX',
        'PALVOREN_METRICS_SECOND_LEVEL_INDEX',
        { type: 'integer', value: null, needed: 'HAS_SPONSORSHIP_CLIENT' },
      ],
    ],
  },
  {
    title: 'TRACKS_MANAGEMENT',
    allowEntities: false,
    needed: 'HAS_TRACKS',
    rows: [
      ['TRACK_HIDE_STATUS', 'TRACK_HIDE_STATUS', { type: 'multi_select', value: () => [] }],
      ['TRACK_EXPIRE_DRAFT_AT_DEADLINE', 'TRACK_EXPIRE_DRAFT_AT_DEADLINE'],
    ],
  },
  {
    title: 'FEED_MANAGEMENT',
    allowEntities: true,
    is_v5: true,
    rows: [
      ['HAS_STACKED_VIEW', 'ENABLE_STACKED_VIEW', perUnit],
      [
        'MAX_BOTTOM_LINE_DAYS',
        'UI_MOST_DAYS_LOADED_COMPACT_VIEW',
        { type: 'integer', value: 10, needed: 'HAS_STACKED_VIEW' },
      ],
      [
        'STACKED_VIEW_PREVIEW_MAX_LINES',
        'APP_PARAMETERS_STACKED_VIEW_PREVIEW_MAX_LINES',
        { type: 'integer', value: 2, needed: 'HAS_STACKED_VIEW' },
      ],
      [
        'HAS_STACKED_VIEW_DEFAULT',
        'ENABLE_STACKED_VIEW_BY_DEFAULT',
        { needed: 'HAS_STACKED_VIEW', allowEntities: true, manageable: true },
      ],
      [
        'HAS_AUTO_MEDIA_THUMBNAIL_STACKED_VIEW',
        'ENABLE_AUTO_MEDIA_THUMBNAIL_STACKED_VIEW',
        { needed: 'HAS_STACKED_VIEW', allowEntities: true, manageable: true },
      ],
      [
        'HAS_AUTOLOAD_OLD_POSTS_STACKED_VIEW',
        'ENABLE_AUTOLOAD_OLD_POSTS_STACKED_VIEW',
        { needed: 'HAS_STACKED_VIEW', allowEntities: true, manageable: true },
      ],
      ['HAS_ESSENTIAL_VIEW', 'ENABLE_ESSENTIAL_VIEW', perUnit],
      [
        'HAS_ESSENTIAL_VIEW_DEFAULT',
        'ENABLE_ESSENTIAL_VIEW_BY_DEFAULT',
        { needed: 'HAS_ESSENTIAL_VIEW', allowEntities: true, manageable: true },
      ],
    ],
  },
  {
    title: 'METRICS_MANAGEMENT',
    allowEntities: true,
    rows: [
      ['HAS_METRICS', 'APP_PARAMETERS_ENABLE_METRICS'],
      ['HAS_DASHBOARD_METRICS', 'APP_PARAMETERS_ENABLE_METRICS_DASHBOARD', { needed: 'HAS_METRICS' }],
      ['DISPLAY_REACH_METRICS', 'APP_PARAMETERS_ENABLE_DISPLAY_REACH_METRICS', { needed: 'HAS_METRICS' }],
      ['DISPLAY_STRICT_REACH_METRICS', 'APP_PARAMETERS_ENABLE_DISPLAY_STRICT_REACH_METRICS', { needed: 'HAS_METRICS' }],
      ['METRICS_HIDE_BDR', 'APP_PARAMETERS_METRICS_HIDE_BDR', { needed: 'HAS_METRICS' }],
      ['METRICS_HIDE_BDR_MS', 'APP_PARAMETERS_METRICS_HIDE_BDR_MS', { needed: 'HAS_METRICS' }],
      [
        'DASHBOARD_METRICS_LEVEL',
        'APP_PARAMETERS_ENABLE_METRICS_DASHBOARD_LEVELS',
        { type: 'multi_select', value: () => [], needed: 'HAS_DASHBOARD_METRICS' },
      ],
    ],
  },
]
