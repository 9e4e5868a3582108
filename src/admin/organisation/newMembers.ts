/*
 * Works out what a changed user group opens to people: who joins by the new conditions and what
 * they then get to see, and separately what is reserved for the group alone. Both answers come
 * from `findShownToMembers`, the second with all the other groups passed along.
 */
import { t } from '@/core/translations/translate'
import { toAddressKey } from '@/services/newReaders/feeds'
import { findShownToMembers } from '@/services/newReaders/members'
import type { Shown } from '@/services/newReaders/question'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import type { OrganizationalUnitForm } from '@/services/people/organisation/records'
import { nameOfLevel } from './structure'

type Named = { id: number; name?: string }
type Emails = 'manualUserEmails' | 'excluded_emails'
type Targets = 'readable_workspaces_target' | 'writable_workspaces_target' | 'levels_target'

/** Who joins a user group by other conditions, as far as these name them. */
function findJoining(before: OrganizationalUnitForm, after: OrganizationalUnitForm) {
  const findAddresses = (name: Emails, some: OrganizationalUnitForm, others: OrganizationalUnitForm) => {
    // Addresses are compared by their key, and a missing list gives an empty set, so every address
    // then counts as new.
    const known = new Set(others[name]?.map(toAddressKey))
    return (some[name] ?? []).filter((address) => address.trim() && !known.has(toAddressKey(address)))
  }
  const findTargets = (name: Targets, toText: (target: Named) => string) =>
    ((after[name] ?? []) as Named[])
      .filter(({ id }) => !before[name]?.some((known) => Number(known.id) === Number(id)))
      .map(toText)
  // The exclusions are compared the other way round: an address that was excluded before and isn't
  // any more is one that joins.
  return [
    ...findAddresses('manualUserEmails', after, before),
    ...findAddresses('excluded_emails', before, after),
    ...findTargets('readable_workspaces_target', ({ name }) => `${t('UI_FOLLOWERS')} ${name}`),
    ...findTargets('writable_workspaces_target', ({ name }) => `${t('UI_CONTRIBUTORS')} ${name}`),
    ...findTargets('levels_target', (level) => nameOfLevel(level as Parameters<typeof nameOfLevel>[0])),
  ]
}

export async function findShownByGroup(
  after: OrganizationalUnitForm,
  before?: OrganizationalUnitForm,
): Promise<Shown | null> {
  // A new group has no earlier state to compare with, so it names no readers and the result is
  // null.
  const readers = before ? findJoining(before, after) : []
  return readers.length ? { readers, things: await findShownToMembers([{ id: after.id! }]) } : null
}

/** What a group has for itself alone. Where no group is named, everybody may read: without it, that may open. */
export async function findReserved({ id }: OrganizationalUnitForm) {
  const others = (await OrganizationalUnits.getAll()).filter((unit) => Number(unit.id) !== Number(id))
  return Object.values(await findShownToMembers([{ id: id! }], others)).flat()
}
