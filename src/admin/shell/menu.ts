import { Config } from '@/core/config/config'
import type { Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { capitalize } from '@/filters/text'
import { CustomComponent } from '@/services/customComponent'

export interface MenuEntry {
  label: string
  icon: string
  state: string
  params?: Params
  /** The state of the entry's editor, where that has an address of its own. */
  editor?: string
}

interface Entry extends MenuEntry {
  /** Whoever lacks one of them doesn't see it. */
  roles?: string[]
  isCapitalized?: boolean
}

interface Group {
  label: string
  entries: Entry[]
  roles?: string[]
  isShown?: () => boolean
}

const superAdmin = 'ROLE_SUPER_ADMIN'
const entry = (label: string, state: string, icon: string, more: Partial<Entry> = {}): Entry => ({
  label,
  state: `auth.admin.${state}`,
  icon: `icon-${icon}`,
  ...more,
})

/** What the modules of a customer's build have added. */
const custom = 'Custom component'

const groups: Group[] = [
  {
    label: 'ADMIN_MANAGE_USERS_GLOBAL_TITLE',
    entries: [
      entry('ADMIN_MANAGE_USERS_TITLE', 'users', 'single-man', { isCapitalized: true }),
      entry('EMPLOYEES_MANAGEMENT', 'import-employees', 'single-man', {
        roles: ['HAS_EMPLOYEE_ACCOUNT'],
        isCapitalized: true,
      }),
      entry('ADMIN_MANAGE_DIRECTORY_TITLE', 'directory-config', 'single-man', {
        roles: ['HAS_EMPLOYEE_DIRECTORY_V2'],
        isCapitalized: true,
      }),
      entry('ORGANIZATIONAL_UNITS', 'organizational-units', 'single-man'),
      entry('ADMIN_MANAGE_GROUPS_TITLE', 'groups', 'single-man'),
      entry('HIDE_LIST_USERS', 'hide-list-users', 'filter-1'),
    ],
  },
  {
    label: 'ADMIN_MENU_PLATFORM_LABEL',
    entries: [
      entry('TOP_CATEGORIES_AND_WORKSPACES', 'tree', 'layout-list'),
      entry('ADMIN_WORKSPACE_FORMS_TITLE', 'forms', 'office-file-text'),
      entry('TRACKS_MANAGEMENT', 'tracks', 'calendar', { roles: [superAdmin, 'HAS_TRACKS'] }),
      entry('TOP_LEVEL', 'levels', 'filter-1'),
      entry('ADMIN_LEVELS', 'level-stats', 'filter-1', { roles: [superAdmin] }),
      entry('ADMIN_MENU_HELPDESK_HOMESCREENS_LABEL', 'helpdesk.homescreens', 'book'),
      entry('DATA_FEED_EXPORT_PDF', 'export-pdf', 'office-file-pdf-1', { roles: ['HAS_WORKSPACE_EXPORT_PDF'] }),
      entry('RGPD_MANAGEMENT', 'rgpd', 'book'),
      entry('PALVOREN_MANAGEMENT', 'sponsorship-client', 'handshake', { roles: ['HAS_SPONSORSHIP_CLIENT'] }),
    ],
  },
  {
    label: 'ADMIN_MENU_CUSTOMIZATION_LABEL',
    entries: [
      entry('Gérer les widgets', 'springboard', 'widget', { editor: 'auth.admin.widgets' }),
      entry('ADMIN_NAVBAR_MANAGEMENT', 'navbar', 'navigation-menu', { editor: 'auth.admin.navbar-widgets' }),
      entry('ADMIN_MENU_BRANDS_LABEL', 'brands', 'grid'),
      entry('Gérer les badges', 'achievements', 'award-trophy', { roles: ['HAS_TROPHIES', superAdmin] }),
      entry('Gérer les champs du profil', 'profile', 'id-card'),
      entry('Gérer les tags partagés', 'tags', 'tag'),
      entry('ADMIN_TRIGGERS_MANAGEMENT', 'triggers', 'filter-1'),
      entry('Gérer les traductions', 'translations', 'translate', { roles: [superAdmin] }),
      entry('TOP_APP_CONFIGURATION', 'settings', 'cog', { roles: [superAdmin] }),
    ],
  },
  {
    label: 'ADMIN_MENU_SHARED_DOCUMENTS_LABEL',
    roles: ['HAS_RESOURCES_SPACE'],
    entries: [
      entry('ADMIN_MENU_HELPDESK_ARTICLES_LABEL', 'sharedDocuments.articles', 'office-file-text'),
      entry('ADMIN_MENU_HELPDESK_CATEGORIES_LABEL', 'sharedDocuments.categories', 'archive'),
    ],
  },
  {
    label: 'ADMIN_MENU_HELPDESK_LABEL',
    roles: ['HAS_HELPDESK'],
    entries: [
      entry('ADMIN_MENU_HELPDESK_ARTICLES_LABEL', 'helpdesk.articles', 'office-file-text'),
      entry('ADMIN_MENU_HELPDESK_CATEGORIES_LABEL', 'helpdesk.categories', 'archive'),
    ],
  },
  {
    label: 'MISSIONS',
    roles: ['HAS_MISSIONS'],
    entries: [entry('Import des suivis', 'import-missions', 'download')],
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
    isShown: () => Boolean(Config.has_homepage),
    entries: [
      entry('AMBASSADOR_OF_THE_MONTH', 'ambassadors', 'medal'),
      entry('TIPS', 'tips', 'lightbulb'),
      entry('EVENTS', 'events', 'calendar'),
    ],
  },
  { label: custom, entries: [] },
  {
    label: 'Informations techniques',
    roles: [superAdmin],
    entries: [
      entry('Variables', 'variables', 'information'),
      entry('Commandes', 'commands', 'cursor-click'),
      entry('Requêtes', 'queries', 'database'),
      entry('Logs', 'logs', 'office-file-text'),
      entry('Snippets', 'snippets', 'office-file-text'),
    ],
  },
]

const maySee = ({ roles = [] }: { roles?: string[] }) => User.hasRole(roles)

/** The groups and entries that the person may see, in their language. */
export function getMenu(): { label: string; entries: MenuEntry[] }[] {
  return groups
    .map((group) =>
      group.label === custom ? { ...group, entries: CustomComponent.adminCustomRoutes as Entry[] } : group,
    )
    .filter((group) => maySee(group) && (group.isShown?.() ?? true))
    .map(({ label, entries }) => ({
      label: t(label),
      entries: entries
        .filter((each) => maySee(each) && hasState(each.state))
        .map(({ label: key, isCapitalized, ...rest }) => {
          const text = label === custom ? key : t(key) // those have words of their own
          return { ...rest, label: isCapitalized ? capitalize(text) : text }
        }),
    }))
    .filter(({ entries }) => entries.length > 0)
}
