/**
 * The back office. Most of its screens list records: `components/ui/list/list`.
 *
 * - `./shell/menu` gives a screen its place and says what it is for, `./shell/switches` which switch it depends on.
 * - A setting of data feeds is a line in `./tree/settings/settingsFields`; one of the platform that the catalogue
 *   doesn't hold, an entry of `./settings/blocks`. `./fields/RightsTable` gives rights in data feeds.
 */
import { loadPart } from '@/core/parts'
import { listAddress } from '@/core/router/listAddress'
import { dynamic, optional } from '@/core/router/params'
import { pending, type State } from '@/core/router/states'
import { Tree } from '@/services/workspaces/tree/tree'

/** Who may enter, on top of being an administrator. */
const onlyWith = (role: string) => ({ roles: [role], otherwise: 'auth.admin.users' })
/**
 * Shared by the screens for super administrators. Whoever lacks the role goes to
 * 'auth.admin.users', which has no `only` of its own in this table, so the same rule doesn't meet
 * them again there.
 */
const only = onlyWith('ROLE_SUPER_ADMIN')

/**
 * For abstract states that group others, as helpdesk and sharedDocuments do. The import runs when
 * the function is called, so naming the component here loads nothing yet.
 */
const container = () => import('@/core/router/Container.vue')

/**
 * Leaves the name to the caller, as two states are built from it. `widgets('/widgets', 3)` gives
 * the url '/widgets/{position:int}?tab' with 3 as the value for `position`; '/navbar-widgets' gets
 * 1.
 */
const widgets = (path: string, position: number): Omit<State, 'name'> => ({
  url: `${path}/{position:int}?tab`,
  params: { position, tab: optional('widgets', dynamic) },
  component: () => import('./widgets/WidgetsAdmin.vue'),
})

/**
 * Dots in a name nest a state under another one, and a url is written without its parent's part:
 * '/categories' and '/articles' each occur twice, under helpdesk and under sharedDocuments.
 * Renaming a state therefore also concerns the names that begin with it and the `otherwise`
 * entries that point to it. Components stand in functions so that a screen's module is imported on
 * demand.
 */
export const states: State[] = [
  {
    name: 'auth.admin',
    url: '/admin',
    abstract: true,
    // The rule below is written out rather than taken from onlyWith, whose way out,
    // 'auth.admin.users', lies inside this very state: somebody without ROLE_ADMIN has to be sent
    // outside it, to the feed.
    component: () => import('./shell/Admin.vue'),
    only: { roles: ['ROLE_ADMIN'], otherwise: 'auth.posts.feed' },
  },
  { name: 'auth.admin.achievements', url: '/achievements', only, component: () => import('./badges/Badges.vue') },
  { name: 'auth.admin.brands', ...listAddress('/brands'), component: () => import('./content/brands') },
  { name: 'auth.admin.tips', ...listAddress('/tips'), component: () => import('./content/tips') },
  { name: 'auth.admin.events', ...listAddress('/events'), component: () => import('./content/events') },
  { name: 'auth.admin.ambassadors', url: '/ambassadors', component: () => import('./content/Ambassadors.vue') },
  {
    name: 'auth.admin.import-employees',
    url: '/import-employees',
    only: onlyWith('HAS_EMPLOYEE_ACCOUNT'),
    component: () => import('./employees/ImportEmployees.vue'),
  },
  { name: 'auth.admin.export-pdf', ...listAddress('/exports-pdf'), component: () => import('./exports/pdfExports') },
  { name: 'auth.admin.forms', ...listAddress('/forms'), component: () => import('./forms/Forms.vue') },
  // The list draws the editor in its place, so that it stays open when a new form gets its address.
  // A new workspace brings itself along.
  { name: 'auth.admin.forms.add', url: '/add?tab&{workspace:int}' },
  { name: 'auth.admin.forms.edit', url: '/edit/{formId:int}?tab' },
  { name: 'auth.admin.helpdesk', url: '/helpdesk', abstract: true, component: container },
  {
    name: 'auth.admin.helpdesk.categories',
    ...listAddress('/categories'),
    component: () => import('./helpdesk/categories'),
  },
  { name: 'auth.admin.helpdesk.articles', ...listAddress('/articles'), component: () => import('./helpdesk/articles') },
  {
    name: 'auth.admin.helpdesk.homescreens',
    ...listAddress('/homescreens'),
    component: () => import('./helpdesk/homescreens'),
  },
  {
    name: 'auth.admin.import-missions',
    url: '/import-missions',
    only: onlyWith('HAS_MISSIONS'),
    component: () => import('./missions/ImportMissions.vue'),
  },
  { name: 'auth.admin.levels', url: '/levels', component: () => import('./organisation/levels/Levels.vue') },
  {
    name: 'auth.admin.level-stats',
    ...listAddress('/levels/stats', 'noEmployees', 'noRules'),
    only,
    // The address continues that of 'auth.admin.levels', but the name doesn't: this is a sibling,
    // not a child, and it is restricted by `only` where the levels aren't.
    component: () => import('./organisation/levels/levelStats'),
  },
  {
    name: 'auth.admin.organizational-units',
    ...listAddress('/organizational-units'),
    // Organizational units are drawn by userGroups; 'auth.admin.groups' below is a different
    // screen with a list of its own.
    component: () => import('./organisation/userGroups'),
  },
  { name: 'auth.admin.groups', ...listAddress('/groups'), component: () => import('./organisation/groups/groups') },
  {
    name: 'auth.admin.directory-config',
    ...listAddress('/directory-configs'),
    component: () => import('./organisation/directory/directories'),
  },
  { name: 'auth.admin.profile', ...listAddress('/profile'), component: () => import('./profile/profileFields') },
  { name: 'auth.admin.sharedDocuments', url: '/shared-documents', abstract: true, component: container },
  {
    name: 'auth.admin.sharedDocuments.categories',
    url: '/categories',
    component: () => import('./resources/Folders.vue'),
  },
  {
    name: 'auth.admin.sharedDocuments.articles',
    ...listAddress('/articles'),
    component: () => import('./resources/binders'),
  },
  {
    name: 'auth.admin.review', // cards recognise the name, and offer what administrators may do
    url: '/review?tab',
    params: { tab: optional('posts', dynamic) },
    component: () => import('./review/Review.vue'),
  },
  { name: 'auth.admin.rgpd', url: '/rgpd', component: () => import('./rgpd/DataProtection.vue') },
  {
    name: 'auth.admin.settings',
    url: '/settings?ou&search',
    params: { search: optional('', dynamic) },
    only: { ...only, otherwise: 'auth.posts.feed' },
    // Only the way out differs from the shared rule: `otherwise` comes after the spread and so
    // replaces 'auth.admin.users', while the roles stay and `only` itself isn't changed. The
    // resolver below reads `ou` from the address and imports openSettings when it runs, not along
    // with this table.
    component: () => import('./settings/Settings.vue'),
    resolve: {
      openingResolver: pending(async ({ ou }) =>
        (await loadPart(() => import('./settings/openSettings'))).loadOpening(ou),
      ),
    },
  },
  {
    name: 'auth.admin.sponsorship-client',
    ...listAddress('/sponsorship-client'),
    // Has no `only` of its own, so the ROLE_ADMIN of 'auth.admin' is the one role that this table
    // asks for.
    component: () => import('./sponsorship/programs'),
  },
  { name: 'auth.admin.tags', ...listAddress('/tags', 'essential'), component: () => import('./tags/tags') },
  { name: 'auth.admin.triggers', ...listAddress('/triggers'), component: () => import('./tags/triggers') },
  {
    name: 'auth.admin.logs',
    url: '/logs?tab',
    params: { tab: optional('errors', dynamic) },
    only,
    component: () => import('./technical/Logs.vue'),
  },
  { name: 'auth.admin.snippets', url: '/snippets', only, component: () => import('./technical/Snippets.vue') },
  { name: 'auth.admin.variables', url: '/variables', only, component: () => import('./technical/Variables.vue') },
  { name: 'auth.admin.queries', url: '/queries', only, component: () => import('./technical/Queries.vue') },
  { name: 'auth.admin.commands', url: '/commands', only, component: () => import('./technical/Commands.vue') },
  { name: 'auth.admin.tracks', url: '/tracks', only, component: () => import('./tracks/Tracks.vue') },
  {
    name: 'auth.admin.translations',
    url: '/translations?{page:int}&query',
    params: { page: optional(1, dynamic), query: optional('', dynamic) },
    only,
    component: () => import('./translations/Translations.vue'),
  },
  {
    name: 'auth.admin.tree',
    url: '/tree?{cId:int}',
    params: { cId: optional(null, dynamic) },
    resolve: { treeResolver: pending(() => Tree.loadFullTree()) },
    // The resolver above loads the full tree whatever `cId` says; the id isn't passed to it.
    component: () => import('./tree/ContentTree.vue'),
  },
  {
    name: 'auth.admin.users',
    ...listAddress('/users', 'letter', 'onlyDisabled', 'onlyExternal', 'onlyAdmins', 'role'),
    // onlyWith sends those it refuses here. A role demanded on this state that they lack as well
    // would leave them without a screen to land on. The names after the address are handed to
    // listAddress, like 'essential' for the tags.
    component: () => import('./users/users'),
  },
  { name: 'auth.admin.hide-list-users', url: '/hide-list-users', component: () => import('./users/HideList.vue') },
  { name: 'auth.admin.springboard', url: '/springboard', component: () => import('./widgets/Positions.vue') },
  { name: 'auth.admin.navbar', url: '/navbar', component: () => import('./widgets/Positions.vue') },
  { name: 'auth.admin.widgets', ...widgets('/widgets', 3) },
  { name: 'auth.admin.navbar-widgets', ...widgets('/navbar-widgets', 1) },
]
