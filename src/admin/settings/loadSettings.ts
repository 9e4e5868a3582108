/*
 * Loads the stored settings and the records they can refer to, and builds the catalogue from them.
 * loadStored gives the values by name, loadOffered the units, dimensions and levels, and
 * createGroups turns these into choices for the matching entries. The values and the choices have
 * to agree in type, which is why both sides are converted to numbers.
 */
import { createCatalogue } from '@/core/settings/catalogue/catalogue'
import type { Choice } from '@/core/settings/catalogue/records'
import { Languages } from '@/core/settings/languages'
import { AppSettings } from '@/core/settings/settings'
import { Levels } from '@/services/people/organisation/levels'
import { OrganizationalUnits } from '@/services/people/organisation/organizationalUnits'
import { slotStatuses } from '@/services/slots/records'
import { Slot } from '@/services/slots/slots'
import { toInteger, type StoredValues } from './values'

/** Lists that have to be loaded one by one to be reliable. */
const lists = ['DASHBOARD_METRICS_LEVEL', 'TRACK_HIDE_STATUS', 'PALVOREN_METRICS_BY_OUS']
const missionLevel = 'MISSION_LEVEL_TEXT'

/** What the server holds now: for the platform, or for one organisational unit. */
export async function loadStored(unit: number | null) {
  // Both caches are emptied before the requests, as an answer kept from earlier could hide what
  // colleagues have saved since.
  AppSettings.resetCache()
  Languages.resetCache()
  // `texts` collects the answers after the first two, one for each name in `lists` and in that
  // order.
  const [{ configs, configsText = [] }, languages, ...texts] = await Promise.all([
    AppSettings.getLanguagesWithSettings(true, unit),
    Languages.getAll(),
    ...lists.map((name) => AppSettings.getTextConfig(name)),
  ])
  // Later entries win in a Map: a name in both lists takes its value from `configsText`, and the
  // `lists` below replace either.
  const values: StoredValues = new Map([...configs, ...configsText].map(({ name, value }) => [name, value]))
  // A missing or empty text becomes an empty JSON list, so these names have a value in every case.
  lists.forEach((name, index) => values.set(name, texts[index]?.value || '[]'))
  if (values.has(missionLevel)) values.set(missionLevel, toInteger(values.get(missionLevel)))
  return { values, languages: languages ?? [] }
}

/**
 * Ids become numbers, whether the server sent 5 or '5'.
 */
const byId = (records: { id: number; name: string }[]): Choice[] =>
  records.map(({ id, name }) => ({ label: name, value: Number(id) }))

/** The records that some settings offer for choice. */
export async function loadOffered() {
  const [units, dimensions, levels] = await Promise.all([
    OrganizationalUnits.getAll(),
    Levels.getLevelConfigs(),
    Levels.getOnlyLevelMetrics(),
  ])
  return { units, dimensions, levels }
}

/** The catalogue with these choices, in the current language. */
export function createGroups({ units, dimensions, levels }: Awaited<ReturnType<typeof loadOffered>>) {
  const groups = createCatalogue()
  const choices: Record<string, Choice[]> = {
    [missionLevel]: dimensions.map(({ name, index }) => ({ label: name, value: Number(index) })),
    DASHBOARD_METRICS_LEVEL: byId(levels),
    TRACK_HIDE_STATUS: slotStatuses.map((status) => ({ label: Slot.getStatus({ status })!, value: status })),
    PALVOREN_METRICS_BY_OUS: byId(units),
  }
  // Entries are changed in place. Those whose name isn't among the choices keep what the catalogue
  // gave them.
  for (const entry of groups.flatMap(({ settings }) => settings)) {
    if (choices[entry.name]) entry.choices = choices[entry.name]
    if (entry.name === missionLevel) entry.value = null
  }
  return groups
}
