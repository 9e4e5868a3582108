import { toId } from '@/core/router/params'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { createGroups, loadOffered } from './loadSettings'
import { loadSettled, PlatformSettings } from './platformSettings'

/** What the server holds: the settings of the platform, or of the unit in the address. */
export async function loadOpening(ou: unknown) {
  const asked = toId(ou)
  const [offered, units, stored] = await Promise.all([
    loadOffered(),
    OrganizationalUnits.getOnlyEntities(),
    loadSettled(asked),
  ])
  return { asked, offered, units, stored }
}

/** The page calls this, not its state: a state loads before the person's language is there. */
export async function openSettings({ asked, offered, units, stored }: Awaited<ReturnType<typeof loadOpening>>) {
  // An unknown one shows the platform: its values would otherwise be saved for everybody.
  const unit = units.find(({ id }) => Number(id) === asked) ?? null
  const settings = new PlatformSettings(createGroups(offered), unit)
  return { units, settings: await settings.open(asked && !unit ? undefined : stored) }
}
