/*
 * Drives the one shared accountPanel through opening, changing and saving an account, while spies
 * stand in for the services. answer() prepares the replies and hands back the spy on
 * updateUserByAdmin, whose last call shows what would be sent. Loading is asynchronous, so a test
 * has to wait until accountPanel.model is filled before it changes anything. The promise of edit()
 * settles only later: the tests either await it after saving or catch its rejection.
 */
import { expect, it, vi } from 'vitest'
import { Modal, toModalRecord } from '@/core/modal/modal'
import { Accounts } from '@/services/people/accounts/accounts'
import { User } from '@/core/user/user'
import { tickRight, tickRole, toAccountForm } from '@/services/people/accounts/accountForm'
import { Directory } from '@/services/people/directory/directory'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { Search } from '@/services/search/search'
import { WorkspaceAdministration } from '@/services/workspaces/administration'
import { accountPanel } from './accountPanel'

const listed = { id: 5, first_name: 'Zoé', last_name: 'Roy', roles: ['ROLE_MLC'] }

// The name has to be the one that AccountPanel gives to its constructor.
Modal.register(toModalRecord('add_edit_user'))

/**
 * Call this before spying on Search.getUsers, since restoring all mocks would undo that spy too.
 * Without a second argument the server answers a save with the account as it was found.
 */
function answer(found: object, saved: unknown = found) {
  vi.restoreAllMocks()
  Object.assign(User, { user: { id: 1 } })
  // Data feed 2 can be read from the start, so a test that ticks writing there must end up with
  // both rights.
  const rules = [{ workspace: { id: 2 }, is_readable: true }]
  vi.spyOn(OrganizationalUnits, 'getOrganizationalUnitsByUser').mockResolvedValue({} as never)
  vi.spyOn(WorkspaceAdministration, 'getWorkspaceAdminRulesByUser').mockResolvedValue([])
  vi.spyOn(WorkspaceAdministration, 'getWorkspaceRulesByUser').mockResolvedValue(rules as never)
  vi.spyOn(Levels, 'getLevels').mockResolvedValue([])
  vi.spyOn(Directory, 'getUserProfile').mockResolvedValue(found as never)
  return vi.spyOn(Accounts, 'updateUserByAdmin').mockResolvedValue(saved as never)
}

it('takes up changed rights after a reload, and saves them with what a colleague has changed since', async () => {
  // What a colleague has done meanwhile: another last name, turned off, and one more role.
  const renamed = { ...listed, last_name: 'Petit', enabled: false, roles: ['ROLE_MLC', 'ROLE_INTERNAL'] }
  const update = answer(renamed)
  // Only the new name finds the account, and only among those turned off. The panel therefore has
  // to learn the name from Directory.getUserProfile after "Zoé Roy" has found nothing.
  vi.spyOn(Search, 'getUsers').mockImplementation(
    async (name, _page, filters) =>
      ({ users: name === 'Zoé Petit' && filters?.onlyDisabled ? [renamed] : [], letters: [] }) as never,
  )
  const open = async () => {
    // The test doesn't follow how this ends, and a rejection that nobody handles would fail the
    // run.
    accountPanel.edit(toAccountForm(listed)).catch(() => {})
    await vi.waitFor(() => expect(accountPanel.model).toBeTruthy())
    return accountPanel.model!
  }

  const account = await open()
  account.first_name = 'Zoa'
  tickRight(account, 2, 'is_writable')
  account.api_key = 'secret-key'
  // The draft goes to localStorage, but the API key is among the panel's secrets and must not be
  // written there.
  accountPanel.keepDraft()
  expect(JSON.stringify({ ...localStorage })).toContain('Zoa')
  expect(JSON.stringify({ ...localStorage })).not.toContain('secret-key')
  // Reading comes from the rights loaded anew, writing from the draft laid over them.
  expect((await open()).rights).toMatchObject([{ id: 2, is_readable: true, is_writable: true }])
  await accountPanel.save()
  // The first name is from the draft, the last name and the second role from the colleague. Rules
  // are placed by the id of their data feed, so feed 2 comes after two nulls.
  expect(update.mock.lastCall![0]).toMatchObject({
    first_name: 'Zoa',
    last_name: 'Petit',
    update_roles: { ROLE_MLC: true, ROLE_INTERNAL: true },
    workspace_rules: [null, null, { is_readable: true, is_half_readable: false, is_writable: true }],
  })
})

it.each([
  ['agrees', 'ok'],
  ['answers with the account as it was', { ...listed }],
])('lists an account as it was saved, also where the server only %s', async (_, saved) => {
  // Neither answer holds the new name or role, so the result has to take them from what was sent.
  answer(listed, saved)
  vi.spyOn(Search, 'getUsers').mockResolvedValue({ users: [listed], letters: [] } as never)
  const result = accountPanel.edit(toAccountForm(listed))
  await vi.waitFor(() => expect(accountPanel.model).toBeTruthy())
  accountPanel.model!.first_name = 'Zoa'
  tickRole(accountPanel.model!, 'ROLE_INTERNAL', true)
  await accountPanel.save()
  expect(await result).toMatchObject({ id: 5, first_name: 'Zoa', roles: ['ROLE_MLC', 'ROLE_INTERNAL'] })
  // What it has found by the known name needs no more questions.
  for (const ask of [Directory.getUserProfile, Levels.getLevels]) expect(ask).not.toHaveBeenCalled()
})

it('saves the account that it was opened for, also while another is opened', async () => {
  const other = { ...listed, id: 6, first_name: 'Léo' }
  const update = answer(listed)
  vi.spyOn(Search, 'getUsers').mockResolvedValue({ users: [listed, other], letters: [] } as never)
  accountPanel.edit(toAccountForm(listed)).catch(() => {})
  await vi.waitFor(() => expect(accountPanel.model).toBeTruthy())
  accountPanel.model!.last_name = 'Petit'
  // Not awaited yet: the other account has to be opened while this save is still under way.
  const end = accountPanel.save()
  accountPanel.edit(toAccountForm(other)).catch(() => {})
  await end
  expect(update.mock.lastCall![0]).toMatchObject({ id: 5, first_name: 'Zoé', last_name: 'Petit' })
})
