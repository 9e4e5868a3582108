/*
 * Holds the admin menu as a fixed table and turns it into what the current person gets to see.
 * `getMenu` fills in the custom group, drops what roles, configuration or missing states rule out,
 * and translates the rest. It works this out anew at each call, so changes of role, language or
 * configuration show the next time it is asked. `isCurrent` compares an entry with the route,
 * including screens below it and its editor, while `findCurrentEntry` also wants the exact state
 * and so finds nothing on an editor or a screen further down.
 */
import { Config } from '@/core/config/config'
import { Route, type Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { capitalize } from '@/presentation/text'
import { CustomComponent } from '@/services/customComponent'

/**
 * What the menu hands out. In the table below, `label` and `about` are translation keys; after
 * `getMenu` they are finished texts.
 */
interface MenuEntry {
  label: string
  icon: string
  state: string
  params?: Params
  /** The state of the entry's editor, where that has an address of its own. */
  editor?: string
  /** What the screen is for, where its name doesn't tell. It stands below the title. */
  about?: string
  /** Others sound like it: the menu says what it is for, too. */
  isAlike?: boolean
}

/**
 * An entry as it stands in the table, with what decides whether and how it is shown. `getMenu`
 * takes `isCapitalized` off, while `roles` stay on the object although its return type doesn't
 * mention them.
 */
interface Entry extends MenuEntry {
  /** Whoever lacks one of them doesn't see it. */
  roles?: string[]
  /**
   * Applied to the translated text, not to the key.
   */
  isCapitalized?: boolean
}

/**
 * `roles` and `isShown` must both agree before a group appears, and at least one of its entries
 * must be left. A group's roles are checked apart from those of its entries, so both have to be
 * met.
 */
interface Group {
  label: string
  entries: Entry[]
  roles?: string[]
  isShown?: () => boolean
}

const superAdmin = 'ROLE_SUPER_ADMIN'
/**
 * Shortens the table: the state and icon are given without their prefixes, so "groups" becomes
 * "auth.admin.groups" and "single-man" becomes "icon-single-man". `more` is spread last and would
 * win over them. An `editor` passed in it gets no prefix and needs its full name.
 */
const entry = (label: string, state: string, icon: string, more: Partial<Entry> = {}): Entry => ({
  label,
  state: `auth.admin.${state}`,
  icon: `icon-${icon}`,
  ...more,
})

/** What the modules of a customer's build have added. */
const custom = 'Custom component'

/**
 * Groups and entries appear in the order written here. The table is built once, when the module
 * loads, so it holds keys, not translations, which would stay in the language of that moment. Two
 * entries may share a state if their `params` tell them apart, as those for posts and comments do.
 * A new entry stays hidden until its state is registered.
 */
const groups: Group[] = [
  {
    label: 'ADMIN_MANAGE_USERS_GLOBAL_TITLE',
    entries: [
      entry('ADMIN_MANAGE_USERS_TITLE', 'users', 'single-man', {
        about: 'UI_ACCOUNTS_SIGN',
        isAlike: true,
        isCapitalized: true,
      }),
      entry('EMPLOYEES_MANAGEMENT', 'import-employees', 'single-man', {
        about: 'UI_STAFF_IMPORTED_FILE',
        isAlike: true,
        roles: ['HAS_EMPLOYEE_ACCOUNT'],
        isCapitalized: true,
      }),
      entry('ADMIN_MANAGE_DIRECTORY_TITLE', 'directory-config', 'single-man', {
        about: 'UI_WHAT_DIRECTORY_SHOWS_EACH_PERSON',
        isAlike: true,
        roles: ['HAS_EMPLOYEE_DIRECTORY_V2'],
        isCapitalized: true,
      }),
      entry('ORGANIZATIONAL_UNITS', 'organizational-units', 'single-man', {
        about: 'UI_PEOPLE_BROUGHT_TOGETHER_CHOOSE_WHO',
        isAlike: true,
      }),
      entry('ADMIN_MANAGE_GROUPS_TITLE', 'groups', 'single-man', {
        about: 'UI_GROUPS_MADE_LEVEL_SUCH_REGION',
        isAlike: true,
      }),
      entry('HIDE_LIST_USERS', 'hide-list-users', 'filter-1', {
        about: 'UI_WHOM_HIDE_DIRECTORY_LIKES',
        isAlike: true,
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_PLATFORM_LABEL',
    entries: [
      entry('TOP_CATEGORIES_AND_WORKSPACES', 'tree', 'layout-list', { about: 'UI_WHERE_PEOPLE_POST_WHO_READS' }),
      entry('ADMIN_WORKSPACE_FORMS_TITLE', 'forms', 'office-file-text', {
        about: 'UI_QUESTIONS_PEOPLE_WHO_POST_DATA',
      }),
      entry('TRACKS_MANAGEMENT', 'tracks', 'calendar', {
        about: 'UI_PUBLICATION_SLOTS_WHO_MANAGES_THEM',
        roles: [superAdmin, 'HAS_TRACKS'],
      }),
      entry('TOP_LEVEL', 'levels', 'filter-1', {
        about: 'UI_RIGHTS_LEVEL_GIVES_SUCH_REGION',
        isAlike: true,
      }),
      entry('ADMIN_LEVELS', 'level-stats', 'filter-1', {
        about: 'UI_ALL_LEVELS_ADD_DELETE',
        isAlike: true,
        roles: [superAdmin],
      }),
      entry('ADMIN_MENU_HELPDESK_HOMESCREENS_LABEL', 'helpdesk.homescreens', 'book', {
        about: 'UI_WHAT_EVERYONE_READ_WHEN_THEY',
      }),
      entry('DATA_FEED_EXPORT_PDF', 'export-pdf', 'office-file-pdf-1', {
        about: 'UI_POSTS_GATHERED_PDF_WHICH_PUBLISHED',
        roles: ['HAS_WORKSPACE_EXPORT_PDF'],
      }),
      entry('RGPD_MANAGEMENT', 'rgpd', 'book', { about: 'UI_WHAT_REFERRED_CANDIDATES_TOLD_AGREE' }),
      entry('PALVOREN_MANAGEMENT', 'sponsorship-client', 'handshake', {
        about: 'UI_PROGRAMMES_WHICH_CLIENTS_RECOMMEND_PEOPLE',
        roles: ['HAS_SPONSORSHIP_CLIENT'],
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_CUSTOMIZATION_LABEL',
    entries: [
      entry('UI_MANAGE_WIDGETS', 'springboard', 'widget', {
        about: 'UI_BLOCKS_HOME_PAGE_PHONES_BOTH',
        editor: 'auth.admin.widgets',
      }),
      entry('ADMIN_NAVBAR_MANAGEMENT', 'navbar', 'navigation-menu', {
        about: 'UI_BAR_LEADS_PLATFORM_PAGES',
        editor: 'auth.admin.navbar-widgets',
      }),
      entry('ADMIN_MENU_BRANDS_LABEL', 'brands', 'grid', {
        about: 'UI_BRANDS_WHOSE_NAME_CAMPAIGN_PUBLISHED',
      }),
      entry('UI_MANAGE_BADGES', 'achievements', 'award-trophy', { roles: ['HAS_TROPHIES', superAdmin] }),
      entry('UI_MANAGE_PROFILE_FIELDS', 'profile', 'id-card', { about: 'UI_WHAT_EVERYONE_ADD_THEIR_PROFILE' }),
      entry('UI_MANAGE_SHARED_TAGS', 'tags', 'tag', { about: 'UI_TAGS_EVERYONE_SEES_POSTS' }),
      entry('ADMIN_TRIGGERS_MANAGEMENT', 'triggers', 'filter-1', {
        about: 'UI_SHARED_TAGS_PUT_CERTAIN_POSTS',
      }),
      entry('UI_MANAGE_TRANSLATIONS_LABEL', 'translations', 'translate', {
        about: 'UI_OWN_WORDS_PLACE_APP',
        roles: [superAdmin],
      }),
      entry('TOP_APP_CONFIGURATION', 'settings', 'cog', {
        about: 'UI_WHAT_SWITCHED_WHOLE_PLATFORM_GROUP',
        roles: [superAdmin],
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_SHARED_DOCUMENTS_LABEL',
    roles: ['HAS_RESOURCES_SPACE'],
    entries: [
      entry('ADMIN_MENU_HELPDESK_ARTICLES_LABEL', 'sharedDocuments.articles', 'office-file-text', {
        about: 'UI_FILES_LINKS_RESOURCE_SPACE',
      }),
      entry('ADMIN_MENU_HELPDESK_CATEGORIES_LABEL', 'sharedDocuments.categories', 'archive', {
        about: 'UI_SECTIONS_ORDER_RESOURCE_SPACE',
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_HELPDESK_LABEL',
    roles: ['HAS_HELPDESK'],
    entries: [
      entry('ADMIN_MENU_HELPDESK_ARTICLES_LABEL', 'helpdesk.articles', 'office-file-text', {
        about: 'UI_HELP_PAGES_EVERYONE_READ',
      }),
      entry('ADMIN_MENU_HELPDESK_CATEGORIES_LABEL', 'helpdesk.categories', 'archive', {
        about: 'UI_SECTIONS_ORDER_HELP_PAGES',
      }),
    ],
  },
  {
    label: 'MISSIONS',
    roles: ['HAS_MISSIONS'],
    entries: [
      entry('UI_IMPORT_OF_FOLLOW_UPS', 'import-missions', 'download', {
        about: 'UI_PROGRESS_MISSIONS_TAKEN_FILE',
      }),
    ],
  },
  {
    label: 'REVIEW',
    roles: ['ROLE_ADMIN'],
    entries: [
      entry('POSTS_VIEW', 'review', 'office-file-text', { params: { tab: 'posts' } }),
      entry('SUB_COMMENTS', 'review', 'comment-text', { params: { tab: 'comments' } }),
    ],
  },
  {
    label: 'HOME_PAGE',
    // A function, so that the configuration is read each time the menu is built and not when the
    // module loads.
    isShown: () => Boolean(Config.has_homepage),
    entries: [
      entry('AMBASSADOR_OF_THE_MONTH', 'ambassadors', 'medal', {
        about: 'UI_WHO_HONOURED_HOME_PAGE',
      }),
      entry('TIPS', 'tips', 'lightbulb', { about: 'UI_SHORT_TIPS_SHOWN_HOME_PAGE' }),
      entry('EVENTS', 'events', 'calendar', { about: 'UI_DATES_ANNOUNCED_HOME_PAGE' }),
    ],
  },
  { label: custom, entries: [] },
  {
    label: 'UI_TECHNICAL_INFORMATION',
    roles: [superAdmin],
    entries: [
      entry('UI_VARIABLES', 'variables', 'information'),
      entry('UI_COMMANDS', 'commands', 'cursor-click'),
      entry('UI_QUERIES', 'queries', 'database'),
      entry('UI_LOGS', 'logs', 'office-file-text'),
      entry('UI_SNIPPETS', 'snippets', 'office-file-text'),
    ],
  },
]

/**
 * Serves groups and entries alike. Where no roles are given, an empty list is asked about.
 */
const maySee = ({ roles = [] }: { roles?: string[] }) => User.hasRole(roles)

/** The groups and entries that the person may see, in their language. */
export function getMenu(): { label: string; entries: MenuEntry[] }[] {
  // The order of the steps matters. The custom entries are put in first, because that group is
  // empty in the table and would fall out at the end; they go into a copy, so the table stays as
  // it is. Entries are then filtered by role and by whether their state exists in this build.
  // Groups are checked for emptiness last, since only then is it known what is left: a group whose
  // entries are all hidden leaves no bare heading behind.
  return groups
    .map((group) =>
      group.label === custom ? { ...group, entries: CustomComponent.adminCustomRoutes as Entry[] } : group,
    )
    .filter((group) => maySee(group) && (group.isShown?.() ?? true))
    .map(({ label, entries }) => ({
      label: t(label),
      entries: entries
        .filter((each) => maySee(each) && hasState(each.state))
        .map(({ label: key, about, isCapitalized, ...rest }) => {
          // `label` is the key of the group here, still untranslated, which is why it can be
          // compared with `custom`. The heading of that group does go through `t`, unlike its
          // entries.
          const text = label === custom ? key : t(key) // those have words of their own
          return { ...rest, label: isCapitalized ? capitalize(text) : text, about: about && t(about) }
        }),
    }))
    .filter(({ entries }) => entries.length > 0)
}

/**
 * The dot added to both names makes whole segments match: "auth.admin.users" covers
 * "auth.admin.users.edit", but "auth.admin.navbar" doesn't cover "auth.admin.navbar-widgets",
 * which counts through `editor` instead. Params must be strictly equal to those of the route, so
 * of two entries with the same state, the one whose `tab` is open is current. An entry without
 * params passes that part.
 */
export const isCurrent = ({ state, editor, params = {} }: MenuEntry) =>
  [state, editor].some((name) => name && `${Route.name}.`.startsWith(`${name}.`)) &&
  Object.entries(params).every(([name, value]) => Route.params[name] === value)

/** The one whose own screen is shown. */
export const findCurrentEntry = () =>
  getMenu()
    .flatMap(({ entries }) => entries)
    .find((each) => each.state === Route.name && isCurrent(each))
