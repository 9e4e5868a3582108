import { EditPanel } from '@/components/ui/editing/editPanel'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { toAccountForm, toBody, toRights, type AccountForm } from '@/services/people/accounts/accountForm'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Search } from '@/services/search/search'
import { Workspaces } from '@/services/workspaces/workspaces'

/** Units and rights are not part of a listed account. */
export async function loadDetails(id: number) {
  const [units, managed, rules] = await Promise.all([
    OrganizationalUnits.getOrganizationalUnitsByUser(id),
    Workspaces.getWorkspaceAdminRulesByUser(id),
    Workspaces.getWorkspaceRulesByUser(id),
  ])
  return {
    remaining: units.remaining ?? [],
    fields: {
      organizationalUnitsAlreadySelected: units.linkedToUser ?? [],
      manualOrganizationalUnitsSelected: units.manual ?? [],
      rights: toRights(managed, rules),
    },
  }
}

/** As it is by now. The server lists accounts, but gives none alone; one that can't be found is saved as it is here. */
async function read({ id, first_name, last_name, enabled }: AccountForm) {
  const filters = { fromAdmin: true, onlyDisabled: enabled === false }
  const { users } = await Search.getUsers(`${first_name} ${last_name}`, 1, filters)
  const user = users.find((each) => Number(each.id) === Number(id))
  return user && { ...toAccountForm(user), ...(await loadDetails(Number(id))).fields }
}

export const accountPanel = new EditPanel<AccountForm, UserRecord>({
  name: 'add_edit_user',
  load: read,
  async save(account) {
    const body = toBody(account, await Levels.getLevels())
    if (!account.id) return (await User.createUser(body)) as UserRecord
    const saved = (await User.updateUserByAdmin(body as { id: number })) as UserRecord
    if (Number(account.id) === User.getUserObject()?.id) User.resetCache()
    return saved
  },
  done: ({ id }) => (id ? 'ADMIN_USERS_DIALOG_USER_UPDATED_CONFIRM' : 'ADMIN_USERS_USER_CREATED_CONFIRM'),
  failed: ({ id }) => (id ? 'ADMIN_USERS_DIALOG_USER_UPDATED_ERROR' : 'ADMIN_USERS_USER_CREATED_ERROR'),
})
