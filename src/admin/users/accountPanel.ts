/*
 * Opens, loads and saves one account in an editing dialog, for new accounts as well as existing
 * ones. For an existing one, edit() remembers the account as listed and adds its units and rights;
 * load() later searches for its present state and adds the same details. Saving creates an account
 * without an id and updates one that has it. The panel is a single shared object, so the account
 * it remembers is the one opened last.
 */
import { EditPanel } from '@/components/ui/editing/editPanel'
import { quietly } from '@/core/http'
import { t } from '@/core/translations/translate'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { toAccountForm, toBody, toNewBody, toRights, type AccountForm } from '@/services/people/accounts/accountForm'
import { Directory } from '@/services/people/directory/directory'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Search } from '@/services/search/search'
import { Workspaces } from '@/services/workspaces/workspaces'
import { getIdentityFields } from './account/identityFields'

/** Units and rights are not part of a listed account. */
async function addDetails(account: AccountForm): Promise<AccountForm> {
  const id = Number(account.id)
  // All three are needed for a complete form, so one failure rejects the whole.
  const [units, managed, rules] = await Promise.all([
    OrganizationalUnits.getOrganizationalUnitsByUser(id),
    Workspaces.getWorkspaceAdminRulesByUser(id),
    Workspaces.getWorkspaceRulesByUser(id),
  ])
  return {
    ...account,
    organizationalUnitsAlreadySelected: units.linkedToUser ?? [],
    manualOrganizationalUnitsSelected: units.manual ?? [],
    remainingOrganizationalUnits: units.remaining ?? [],
    rights: toRights(managed, rules),
  }
}

/**
 * A common name may fill many pages; the search gives up after this many for each state.
 */
const mostPages = 5

/** The server lists accounts, but gives none alone. Others may have renamed it, or turned it on or off. */
async function findAccount(listed: AccountForm) {
  const id = Number(listed.id)
  // If the profile can't be had, the search goes on with the name from the list.
  const { first_name, last_name } = await quietly(Directory.getUserProfile(id)).catch(() => listed)
  const isOff = listed.enabled === false
  // Starts with the state that the list knew, then tries the other. An account without a value for
  // "enabled" counts as turned on.
  for (const onlyDisabled of [isOff, !isOff])
    for (let page = 1, pages = 1; page <= Math.min(pages, mostPages); page++) {
      const answer = await Search.getUsers(`${first_name} ${last_name}`, page, { fromAdmin: true, onlyDisabled })
      // Several people may share a name, so only the id decides.
      const user = answer.users.find((each) => Number(each.id) === id)
      if (user) return toAccountForm(user)
      // The number of pages is known only after an answer: 3 leads to pages 2 and 3, 12 stops
      // after page 5, and a missing number ends this round.
      pages = Number(answer.paging?.nb_pages) || 0
    }
  // Not found under either state: what the list had is used as it is.
  return listed
}

class AccountPanel extends EditPanel<AccountForm, UserRecord> {
  /**
   * Has to be set before load() runs, which relies on it being there.
   */
  private listed: AccountForm | null = null

  constructor() {
    super({
      name: 'add_edit_user',
      secrets: ['password', 'api_key'],
      // "this" exists only once super() has returned, so the arrow function may run later but not
      // within the constructor of EditPanel.
      load: async () => addDetails(await findAccount(this.listed!)),
      async save(account) {
        if (!account.id) return (await User.createUser(toNewBody(account))) as UserRecord
        // toBody needs the list of levels, so an update waits for it; a new account does without.
        const body = toBody(account, await Levels.getLevels())
        const saved = (await User.updateUserByAdmin(body as { id: number })) as UserRecord
        // After changing their own account, somebody would otherwise go on with the cached user.
        // This comes after the update, so a failed one leaves the cache alone.
        if (Number(account.id) === User.getUserObject()?.id) User.resetCache()
        return saved
      },
      // Takes the labels from the form's own fields, by field name. The blank account is only
      // there to build them, and getIdentityFields gives a single group, hence the first.
      labels: () =>
        Object.fromEntries(
          getIdentityFields({ held: [], rights: [] })[0].fields!.map((each) => [each.name, t(each.label)]),
        ),
      done: ({ id }) => (id ? 'ADMIN_USERS_DIALOG_USER_UPDATED_CONFIRM' : 'ADMIN_USERS_USER_CREATED_CONFIRM'),
      failed: ({ id }) => (id ? 'ADMIN_USERS_DIALOG_USER_UPDATED_ERROR' : 'ADMIN_USERS_USER_CREATED_ERROR'),
    })
  }

  /** The whole account comes first: a draft can only be taken up on top of the rights that it has changed. */
  edit(account: AccountForm) {
    this.listed = account
    // An existing account is handed over as a function that loads it; a new one has nothing to
    // load and is passed as it is.
    return super.edit(account.id ? () => addDetails(account) : account)
  }
}

export const accountPanel = new AccountPanel()
