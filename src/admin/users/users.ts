/*
 * Defines the account administration as a list whose pages come from the server. load turns the
 * list's query into a search or a directory request and gives both answers the same shape. The
 * columns, the actions above the list and the row menu are handed that list, so that what they do
 * can reload or change it. The dialogs are drawn below it and open by their modal names.
 */
import { defineComponent, h } from 'vue'
import { SendNotification } from '@/components/notifications/sendNotification/sendNotification'
import { defineList } from '@/components/shell/list/defineList'
import type { AnyEditPanel } from '@/components/ui/editing/editPanel'
import { editRow } from '@/components/ui/list/editing'
import type { List, ListQuery } from '@/components/ui/list/list'
import { ask } from '@/core/alert/questions'
import { go } from '@/core/router/router'
import { User } from '@/core/user/user'
import { createAccount } from '@/services/people/accounts/accountForm'
import { Directory } from '@/services/people/directory/directory'
import { Search } from '@/services/search/search'
import AccountName from './AccountName.vue'
import { accountPanel } from './account/accountPanel'
import { getActions, isAdministrable, type Account } from './actions'
import AccountDialog from './account/AccountDialog.vue'
import LastConnectionsDialog from './LastConnectionsDialog.vue'
import LetterFilter from './LetterFilter.vue'
import { RewardsImport } from './rewardsImport'
import RewardsImportDialog from './RewardsImportDialog.vue'

/**
 * Each kind yields a pair: 'RS' becomes ROLE_RS and ROLE_SUPER_RS. The four pairs and the seven
 * single roles make fifteen options, offered in this order.
 */
const roles = [
  ...['RS', 'RECRUITING', 'PRODUCT', 'SURVEY'].flatMap((kind) => [`ROLE_${kind}`, `ROLE_SUPER_${kind}`]),
  ...['ROLE_API', 'ROLE_ADMIN_BLOG', 'ROLE_METRICS', 'ROLE_MISSION', 'ROLE_SUPER_MISSION'],
  ...['ROLE_ADMIN', 'ROLE_SUPER_ADMIN'],
]

async function load({ search, letter, page, role, ...flags }: ListQuery) {
  // Flags are compared as text: only 'true' switches one on, while 'false' or an absent flag
  // leaves it off.
  const is = (name: string) => flags[name] === 'true'
  const filters = {
    fromAdmin: true,
    onlyDisabled: is('onlyDisabled'),
    onlyExternal: is('onlyExternal'),
    onlyAdmins: is('onlyAdmins'),
    role: (role as string) || null,
  }
  // A search text wins over the letter, which is then ignored; the other filters apply to both
  // requests.
  const answer = search
    ? await Search.getUsers(search, page, filters)
    : await Directory.getAllUsers((letter as string) || null, page, filters)
  const { users, letters, paging } = answer
  // Without paging, Number(undefined) is NaN, which becomes 0 pages.
  return { rows: users as Account[], pages: Number(paging?.nb_pages) || 0, total: paging?.total, letters }
}

/** Opens the new account once it is stored, since its roles and rights can be given only then. */
async function createUser(list: List<Account>) {
  const saved = await ask(accountPanel.edit(createAccount()))
  if (!saved) return
  // Not awaited: the list is read again while the new account is looked up and opened.
  list.load()
  const created = saved.id ? saved : await findByAddress(saved.email!)
  // If the account can't be found, the reloaded list is all that happens.
  if (created) editRow(list, created as Account)
}

/** For a server that doesn't tell the id of a new account. */
async function findByAddress(email: string) {
  const { users } = await Search.getUsers(email, 1, { fromAdmin: true })
  // A search can also bring up other people, so the address has to be equal except for capitals.
  // Only the first page of results is looked at.
  return users.find((user) => user.email?.toLowerCase() === email.toLowerCase())
}

/** The accounts of the platform. */
const dialogs = [AccountDialog, LastConnectionsDialog, RewardsImportDialog]

/**
 * Editing and the row menu obey the same rule: isOffered is isAdministrable, and getActions starts
 * with that check.
 */
export default defineList<Account>({
  title: 'ADMIN_MANAGE_USERS_TITLE',
  load,
  isPagedByServer: true,
  searchLabel: 'ADMIN_USERS_SEARCH_LABEL',
  // As a function, it checks the role when the list asks for its filters, not when the module is
  // loaded, at which time nobody may be signed in yet.
  filters: () => [
    { name: 'role', label: 'UI_FILTER_ROLE', options: roles.map((role) => ({ name: role, value: role })) },
    { name: 'onlyDisabled', label: 'UI_DISABLED_USERS', keepsPage: true },
    { name: 'onlyExternal', label: 'ROLE_EXTERNAL', keepsPage: true },
    ...(User.hasRole('ROLE_SUPER_ADMIN') ? [{ name: 'onlyAdmins', label: 'UI_ADMINISTRATORS', keepsPage: true }] : []),
  ],
  columns: (list) => [
    {
      name: 'SEARCH_TABLE_HEADER_NAME',
      selector: ({ first_name, last_name }) => `${first_name} ${last_name}`,
      cell: (user) => h(AccountName, { user, list }),
    },
    { name: 'ADMIN_USERS_DIALOG_JOB_LABEL', selector: ({ job }) => job },
    { name: 'ADMIN_USERS_DIALOG_COMPANY_LABEL', selector: ({ company }) => company },
  ],
  actions: (list) => [
    { label: 'ADMIN_USERS_ADD_USER_LABEL', icon: 'icon-add-circle', isMain: true, run: () => createUser(list) },
    ...(User.hasRole('ALLOW_IMPORT_EMPLOYEES')
      ? [{ label: 'ADMIN_USERS_IMPORT_EMPLOYEES_LABEL', run: () => void go('auth.admin.import-employees') }]
      : []),
    { label: 'ADMIN_USERS_SEND_NOTIFICATION_LABEL', run: () => SendNotification.show() },
    { label: 'ADMIN_USERS_IMPORT_REWARDS', run: () => RewardsImport.open() },
  ],
  edit: {
    panel: accountPanel as AnyEditPanel<Account>,
    label: 'UI_EDIT_USER',
    isOffered: isAdministrable,
  },
  rowActions: getActions,
  parts: {
    above: LetterFilter,
    below: defineComponent(() => () => dialogs.map((dialog) => h(dialog))),
  },
})
