/*
 * Checks how an account becomes a form, how ticking changes it, and what body is finally sent. The
 * expected lists are sparse because `toBody` puts values at the position given by an id or a
 * level's index, with null in the gaps.
 */
import { expect, it } from 'vitest'
import {
  createApiKey,
  hasInvisibleCharacter,
  tickRight,
  tickRole,
  toAccountForm,
  toBody,
  toRights,
} from './accountForm'

const levels = [
  { id: 7, name: 'Rennes', index: 2 },
  { id: 9, name: 'Jardin', index: 3 },
]

it('sends rights by the number of the workspace, and roles with those taken away', () => {
  const account = toAccountForm({ id: 3, roles: ['ROLE_INTERNAL', 'ROLE_MLC'] })
  account.rights = toRights([{ workspace: { id: 4 } }], [{ workspace: { id: 2 }, is_readable: true }])
  tickRole(account, 'ROLE_MLC', false)
  tickRole(account, 'ROLE_SUPER_PRODUCT', true)
  tickRole(account, 'ROLE_SUPER_MISSION', true)
  const body = toBody(account, levels)
  // ROLE_MLC is sent as false because the account had it before. ROLE_SUPER_PRODUCT brings
  // ROLE_PRODUCT along, but ROLE_SUPER_MISSION adds nothing, as ROLE_MISSION isn't among the
  // `campaignRoles`.
  expect(body.update_roles).toEqual({
    ROLE_INTERNAL: true,
    ROLE_MLC: false,
    ROLE_SUPER_PRODUCT: true,
    ROLE_PRODUCT: true,
    ROLE_SUPER_MISSION: true,
  })
  expect(body.workspace_admin_rules).toEqual([null, null, null, null, { is_admin: true }])
  expect(body.workspace_rules[2]).toEqual({ is_readable: true, is_half_readable: false, is_writable: false })
})

it('keeps the audience of a campaign role only where its kind is chosen', () => {
  const account = toAccountForm({
    roles: ['ROLE_MISSION'],
    campaign_restricted_targets: { ROLE_RS: 3, ROLE_SURVEY: 1, ROLE_MISSION: 4 },
    campaign_restricted_workspaces: { ROLE_RS: [5], ROLE_SURVEY: [6] },
    missions_manager_levels: ['7'],
  })
  // Code 3 keeps the chosen workspaces, so ROLE_RS still has 5, while ROLE_SURVEY with code 1
  // loses 6. The level '7' is found by its id and lands at position 2, its index.
  expect(toBody(account, levels)).toMatchObject({
    campaign_restricted_workspaces: { ROLE_RS: [5], ROLE_SURVEY: [] },
    missions_manager_levels: [null, null, [{ id: 7, name: 'Rennes' }]],
  })
  tickRole(account, 'ROLE_MISSION', false)
  // The role is no longer held, but `roles` still lists it and its target is still 4, so the
  // levels stay.
  expect(toBody(account, levels).missions_manager_levels).toHaveLength(3)
  account.campaign_restricted_targets!.ROLE_MISSION = '0'
  expect(toBody(account, levels)).toMatchObject({ missions_manager_levels: [] })
  expect(toBody(account, levels).campaign_restricted_targets).toEqual({ ROLE_RS: '3', ROLE_SURVEY: '1' })
})

it('reads half only what is read', () => {
  const account = toAccountForm({})
  tickRight(account, 5, 'is_half_readable')
  expect(account.rights).toEqual([{ id: 5, is_half_readable: true, is_readable: true }])
  // Taking away reading also takes away half reading, which can't exist without it.
  tickRight(account, 5, 'is_readable')
  expect(account.rights).toEqual([{ id: 5, is_half_readable: false, is_readable: false }])
})

it('makes keys that differ, and finds what nobody sees', () => {
  const keys = new Set(Array.from({ length: 50 }, createApiKey))
  expect(keys.size).toBe(50)
  for (const key of keys) expect(key).toMatch(/^[A-Za-z0-9]{40}$/)
  expect(['Zoé', 'Zo\u200bé', '\ufeffZoé', 'Zoé\u200f'].map(hasInvisibleCharacter)).toEqual([false, true, true, true])
})

it("sends an employee's levels only where there are or were some", () => {
  // Passing `employeeLevels` replaces the list that `toAccountForm` took from the employee, as if
  // the levels had been edited.
  const sent = (employee: object, employeeLevels?: []) =>
    toBody({ ...toAccountForm({ employee } as never), ...(employeeLevels && { employeeLevels }) }, levels)
      .employeeLevels
  expect(sent({ id: 1, levels: [levels[0]] })).toEqual([levels[0]])
  expect(sent({ id: 1, levels: [levels[0]] }, [])).toEqual([])
  expect(sent({ id: 1 })).toBeUndefined()
})
