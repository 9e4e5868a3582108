import { toId } from '@/core/router/params'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { loadCatalogue } from './loadSettings'
import { loadSettled, PlatformSettings } from './platformSettings'

/** What the page shows: the settings of the platform, or of the unit in the address. */
export async function openSettings(ou: unknown) {
  const asked = toId(ou)
  const [groups, units, stored] = await Promise.all([
    loadCatalogue(),
    OrganizationalUnits.getOnlyEntities(),
    loadSettled(asked),
  ])
  // An unknown one shows the platform: its values would otherwise be saved for everybody.
  const unit = units.find(({ id }) => Number(id) === asked) ?? null
  return { units, settings: await new PlatformSettings(groups, unit).open(asked && !unit ? undefined : stored) }
}
