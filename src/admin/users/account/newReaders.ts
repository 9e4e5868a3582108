/*
 * Works out which existing things somebody could not read before and can read after a change to
 * their account, for a question to the administrator. An account before and one after are compared
 * by data feeds, by groups and by roles, and joinThings merges the findings. Where the account
 * passes to another person, a blank account takes the place of the earlier one, so that what the
 * successor gets counts as new. Reopening an account is treated much the same way, starting from
 * no rights at all.
 */
import { simplify } from '@/core/simplify'
import { t } from '@/core/translations/translate'
import { createAccount, toAccountForm, type AccountForm } from '@/services/people/accounts/accountForm'
import { isSuccessor } from '@/services/people/successor'
import { loadFilled, loadRights, showsMore, type Reading } from '@/services/newReaders/feeds'
import { loadGroupsBy, loadRightsBy } from '@/services/newReaders/levels'
import { findShownToMembers } from '@/services/newReaders/members'
import { joinThings, type Shown } from '@/services/newReaders/question'
import { findShownByRoles } from './newRoles'

/** By data feed. */
type Readings = Map<number, Reading>
/**
 * The same id may occur twice, once from the person's own rights and once from a level; toReadings
 * merges them.
 */
type Rights = (Reading & { id: number })[]

/**
 * An administrator reads data feeds without having a right in each of them.
 */
const readsAll = ({ held }: AccountForm) => held.includes('ROLE_ADMIN')
const idsOf = ({ employeeLevels = [] }: AccountForm) => employeeLevels.map(({ id }) => Number(id))
const nameOf = ({ first_name, last_name }: AccountForm) => `${first_name} ${last_name}`

/** Their levels that are new: rights and groups also come with them. */
const findNewLevels = (before: AccountForm, after: AccountForm) =>
  idsOf(after).filter((id) => !idsOf(before).includes(id))

/**
 * Rights add up: if feed 7 is readable by one entry and managed by another, the result has both. A
 * later entry can't take away what an earlier one gave. Ids become numbers, so that "7" and 7 meet
 * in one entry.
 */
function toReadings(rights: Rights) {
  const readings: Readings = new Map()
  for (const { id, is_readable, is_admin } of rights) {
    const known = readings.get(Number(id))
    readings.set(Number(id), {
      is_readable: known?.is_readable || is_readable,
      is_admin: known?.is_admin || is_admin,
    })
  }
  return readings
}

/** Another person gets it, with another address. */
const isHandedOver = (before: AccountForm, after: AccountForm) =>
  simplify(before.email ?? '') !== simplify(after.email ?? '') && isSuccessor(after, before)

/**
 * Compares the rights somebody had with those they have, feed by feed. A feed without an entry
 * counts as one without rights.
 */
function findFeeds(feeds: Awaited<ReturnType<typeof loadFilled>>, account: AccountForm, had: Rights, has: Rights) {
  const [were, are] = [had, has].map(toReadings)
  const readings = feeds.map((feed) => {
    const [was, is] = [were, are].map((some) => some.get(Number(feed.id)) ?? {})
    // The role of an administrator counts as managing each feed, even where no right says so.
    return { feed, was, is: { ...is, is_admin: is.is_admin || readsAll(account) } }
  })
  const isInternal = account.held.includes('ROLE_INTERNAL')
  const namesOf = (found: typeof readings) => found.map(({ feed }) => feed.name)
  return {
    TREE_WORKSPACES: namesOf(readings.filter(({ feed, was, is }) => showsMore(feed, was, is, isInternal))),
    // No box shows what is copied.
    ADMIN_USERS_DIALOG_MANAGER_LABEL: account.to_copy
      ? namesOf(readings.filter(({ was, is }) => is.is_admin && !was.is_admin))
      : [],
  }
}

/**
 * Whoever read everything before can gain nothing, so nothing is loaded for them.
 */
async function findNewFeeds(before: AccountForm, after: AccountForm) {
  if (readsAll(before)) return {}
  // With an account to copy, the rights of that account count instead of those in the form.
  const copied = after.to_copy && loadRights(after.to_copy.id)
  const [rights, given] = await Promise.all([copied ?? after.rights, loadRightsBy(findNewLevels(before, after))])
  const had = toReadings(before.rights)
  // Reading and managing are looked at apart: somebody who could read feed 4 and now manages it
  // has something new.
  const isNew = ({ id, is_readable, is_admin }: Rights[number]) =>
    (is_readable && !had.get(Number(id))?.is_readable) || (is_admin && !had.get(Number(id))?.is_admin)
  const has = [...rights, ...given]
  // The feeds are loaded only when there is something to compare. If feed 4 was readable and still
  // is, and nothing else is given, the answer is empty without that request.
  return readsAll(after) || has.some(isNew) ? findFeeds(await loadFilled(), after, before.rights, has) : {}
}

/** What comes with groups that somebody gets by hand, or with other levels. The `reader` is who they were: another one had none. */
async function findReserved(before: AccountForm, after: AccountForm, reader: AccountForm) {
  const given = await loadGroupsBy(findNewLevels(before, after))
  const { manualOrganizationalUnitsSelected: own = [], organizationalUnitsAlreadySelected: linked = [] } = before
  // For the same person, groups given by hand are known already. For a successor only the linked
  // ones are: with group 3 by hand and 8 linked, keeping 3 is nothing new in an ordinary edit, but
  // it is when the account is handed over.
  const known = reader === before ? [...own, ...linked] : linked
  const had = toReadings(reader.rights)
  const joined = [...(after.manualOrganizationalUnitsSelected ?? []), ...given]
  // Groups already known are left out by numeric id. The last argument tells what the reader could
  // do in a feed, with no rights where there is no entry.
  return findShownToMembers(
    joined.filter(({ id }) => !known.some((group) => Number(group.id) === Number(id))),
    known,
    ({ id }) => (readsAll(reader) ? { is_admin: true } : (had.get(Number(id)) ?? {})),
  )
}

/** The older things that somebody comes to read by other roles, rights, levels or groups, or with a colleague's account. */
export async function findShownByAccount(after: AccountForm, before?: AccountForm): Promise<Shown | null> {
  // A new account has no earlier state to compare with, so there is nothing to tell.
  if (!before) return null
  const isOther = isHandedOver(before, after)
  // Roles and feeds are compared with this account, while findReserved also needs the real earlier
  // one for its levels and groups.
  const own = isOther ? createAccount() : before
  const [feeds, reserved, byRoles] = await Promise.all([
    findNewFeeds(own, after),
    findReserved(before, after, own),
    findShownByRoles(own, after),
  ])
  // Conversations are named only when the account is handed over, since they stay with it.
  return {
    readers: [nameOf(after)],
    things: joinThings(feeds, reserved, byRoles, {
      NAVBAR_CHAT: isOther ? [t('UI_ALL_THOSE_OF', { name: nameOf(before) })] : [],
    }),
  }
}

/** What somebody reads again whose account is opened again. */
export async function findShownByReturn(listed: AccountForm & { id: number }): Promise<Shown> {
  const account = toAccountForm(listed)
  // The empty list says that nothing was readable while the account was closed, so each right they
  // have counts as new.
  const [feeds, byRoles] = await Promise.all([
    Promise.all([loadFilled(), loadRights(listed.id)]).then(([feeds, rights]) => findFeeds(feeds, account, [], rights)),
    findShownByRoles(createAccount(), account),
  ])
  return { readers: [nameOf(account)], things: joinThings(feeds, byRoles) }
}
