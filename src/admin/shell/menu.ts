import { Config } from '@/core/config/config'
import { Route, type Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { capitalize } from '@/presentation/text'
import { CustomComponent } from '@/services/customComponent'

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
      entry('ADMIN_MANAGE_USERS_TITLE', 'users', 'single-man', {
        about: 'Les comptes qui peuvent se connecter',
        isAlike: true,
        isCapitalized: true,
      }),
      entry('EMPLOYEES_MANAGEMENT', 'import-employees', 'single-man', {
        about: "Le personnel, importé d'un fichier",
        isAlike: true,
        roles: ['HAS_EMPLOYEE_ACCOUNT'],
        isCapitalized: true,
      }),
      entry('ADMIN_MANAGE_DIRECTORY_TITLE', 'directory-config', 'single-man', {
        about: "Ce que l'annuaire montre de chacun",
        isAlike: true,
        roles: ['HAS_EMPLOYEE_DIRECTORY_V2'],
        isCapitalized: true,
      }),
      entry('ORGANIZATIONAL_UNITS', 'organizational-units', 'single-man', {
        about: 'Des personnes réunies pour choisir qui voit quoi',
        isAlike: true,
      }),
      entry('ADMIN_MANAGE_GROUPS_TITLE', 'groups', 'single-man', {
        about: "Des groupes créés d'après un level, comme la région",
        isAlike: true,
      }),
      entry('HIDE_LIST_USERS', 'hide-list-users', 'filter-1', {
        about: "À qui masquer l'annuaire ou les likes",
        isAlike: true,
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_PLATFORM_LABEL',
    entries: [
      entry('TOP_CATEGORIES_AND_WORKSPACES', 'tree', 'layout-list', { about: "Où l'on publie, qui lit et qui écrit" }),
      entry('ADMIN_WORKSPACE_FORMS_TITLE', 'forms', 'office-file-text', {
        about: 'Les questions posées à qui publie dans un data feed',
      }),
      entry('TRACKS_MANAGEMENT', 'tracks', 'calendar', {
        about: 'Les créneaux de publication, et qui les gère',
        roles: [superAdmin, 'HAS_TRACKS'],
      }),
      entry('TOP_LEVEL', 'levels', 'filter-1', {
        about: 'Les droits que donne un level, comme la région',
        isAlike: true,
      }),
      entry('ADMIN_LEVELS', 'level-stats', 'filter-1', {
        about: 'Tous les levels, à compléter ou à supprimer',
        isAlike: true,
        roles: [superAdmin],
      }),
      entry('ADMIN_MENU_HELPDESK_HOMESCREENS_LABEL', 'helpdesk.homescreens', 'book', {
        about: 'Ce que chacun doit lire en arrivant sur la plateforme',
      }),
      entry('DATA_FEED_EXPORT_PDF', 'export-pdf', 'office-file-pdf-1', {
        about: 'Des actualités réunies dans un PDF, publié dans un autre data feed',
        roles: ['HAS_WORKSPACE_EXPORT_PDF'],
      }),
      entry('RGPD_MANAGEMENT', 'rgpd', 'book', { about: 'Ce que les candidats cooptés savent et acceptent' }),
      entry('PALVOREN_MANAGEMENT', 'sponsorship-client', 'handshake', {
        about: 'Les programmes dans lesquels des clients recommandent leurs proches',
        roles: ['HAS_SPONSORSHIP_CLIENT'],
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_CUSTOMIZATION_LABEL',
    entries: [
      entry('Gérer les widgets', 'springboard', 'widget', {
        about: "Les blocs de la page d'accueil sur téléphone, et ceux des deux côtés des actualités",
        editor: 'auth.admin.widgets',
      }),
      entry('ADMIN_NAVBAR_MANAGEMENT', 'navbar', 'navigation-menu', {
        about: 'La barre qui mène aux pages de la plateforme',
        editor: 'auth.admin.navbar-widgets',
      }),
      entry('ADMIN_MENU_BRANDS_LABEL', 'brands', 'grid', {
        about: 'Les marques au nom desquelles une campagne est diffusée',
      }),
      entry('Gérer les badges', 'achievements', 'award-trophy', { roles: ['HAS_TROPHIES', superAdmin] }),
      entry('Gérer les champs du profil', 'profile', 'id-card', { about: 'Ce que chacun peut ajouter à son profil' }),
      entry('Gérer les tags partagés', 'tags', 'tag', { about: 'Des tags posés pour tous sur les actualités' }),
      entry('ADMIN_TRIGGERS_MANAGEMENT', 'triggers', 'filter-1', {
        about: 'Des tags partagés, posés automatiquement sur certaines actualités',
      }),
      entry('Gérer les traductions', 'translations', 'translate', {
        about: "Vos propres mots, à la place de ceux de l'application",
        roles: [superAdmin],
      }),
      entry('TOP_APP_CONFIGURATION', 'settings', 'cog', {
        about: 'Ce qui est activé, pour toute la plateforme ou pour un groupe',
        roles: [superAdmin],
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_SHARED_DOCUMENTS_LABEL',
    roles: ['HAS_RESOURCES_SPACE'],
    entries: [
      entry('ADMIN_MENU_HELPDESK_ARTICLES_LABEL', 'sharedDocuments.articles', 'office-file-text', {
        about: "Les fichiers et les liens de l'espace ressources",
      }),
      entry('ADMIN_MENU_HELPDESK_CATEGORIES_LABEL', 'sharedDocuments.categories', 'archive', {
        about: "Les rubriques qui rangent l'espace ressources",
      }),
    ],
  },
  {
    label: 'ADMIN_MENU_HELPDESK_LABEL',
    roles: ['HAS_HELPDESK'],
    entries: [
      entry('ADMIN_MENU_HELPDESK_ARTICLES_LABEL', 'helpdesk.articles', 'office-file-text', {
        about: "Les pages d'aide que chacun peut lire",
      }),
      entry('ADMIN_MENU_HELPDESK_CATEGORIES_LABEL', 'helpdesk.categories', 'archive', {
        about: "Les rubriques qui rangent les pages d'aide",
      }),
    ],
  },
  {
    label: 'MISSIONS',
    roles: ['HAS_MISSIONS'],
    entries: [
      entry('Import des suivis', 'import-missions', 'download', {
        about: "L'avancement des missions, repris d'un fichier",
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
    isShown: () => Boolean(Config.has_homepage),
    entries: [
      entry('AMBASSADOR_OF_THE_MONTH', 'ambassadors', 'medal', {
        about: "Qui est mis à l'honneur sur la page d'accueil",
      }),
      entry('TIPS', 'tips', 'lightbulb', { about: "De courts conseils, affichés sur la page d'accueil" }),
      entry('EVENTS', 'events', 'calendar', { about: "Les rendez-vous annoncés sur la page d'accueil" }),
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
        .map(({ label: key, about, isCapitalized, ...rest }) => {
          const text = label === custom ? key : t(key) // those have words of their own
          return { ...rest, label: isCapitalized ? capitalize(text) : text, about: about && t(about) }
        }),
    }))
    .filter(({ entries }) => entries.length > 0)
}

export const isCurrent = ({ state, editor, params = {} }: MenuEntry) =>
  [state, editor].some((name) => name && `${Route.name}.`.startsWith(`${name}.`)) &&
  Object.entries(params).every(([name, value]) => Route.params[name] === value)

/** The one whose own screen is shown. */
export const findCurrentEntry = () =>
  getMenu()
    .flatMap(({ entries }) => entries)
    .find((each) => each.state === Route.name && isCurrent(each))
