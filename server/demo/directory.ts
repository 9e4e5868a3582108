/*
 * Adds one phonebook configuration, built from the levels and dimensions of the demo organisation.
 * Level names are looked up to get coloured chips, and the details on a card combine personal
 * fields with the dimensions marked for the directory.
 */
import type { DirectoryLevel } from '../../src/services/people/organisation/records'
import { defineDemo } from './fill'
import { levelConfigs, levels } from './organisation'

const colors: Record<string, [ground: string, text: string]> = {
  Vente: ['#e3f0fd', '#17508f'],
  Jardin: ['#e2f4e8', '#1c6137'],
  Décoration: ['#fbe8f1', '#8c2459'],
  Logistique: ['#fdf0dc', '#7d4a05'],
}

/** Settings of the second phonebook, shown once the platform has switched it on. */
export default defineDemo(13, ({ organisation }) => {
  // A name without a level yields nothing, but the others keep their numbers: without Jardin, the
  // ids would be 1, 3 and 4.
  const chips = Object.entries(colors).flatMap(([name, [ground, text]], position): DirectoryLevel[] => {
    const level = levels.find((each) => each.name === name)
    if (!level) return []
    const look = { directoryColor: text, directoryBackgroundColor: ground, directoryBorderColor: text }
    return [{ id: position + 1, level, directoryLabel: name, directoryPosition: position, ...look }]
  })
  const infos = ['job', 'phoneNumber', 'mobilePhoneNumber', 'email'].map((name) => ({
    type: 'userInfo' as const,
    name,
  }))
  const dimensions = levelConfigs
    .filter(({ show_in_directory }) => show_in_directory)
    .map(({ id, index, name }) => ({ type: 'levelConfig' as const, id, index, name }))
  // The job comes first, then the dimensions after the first one, then both phone numbers and the
  // e-mail address.
  organisation.directoryConfigs.insert({
    name: 'Annuaire Orival',
    enabled: true,
    restrictedOrganizationalUnits: [],
    directoryLevelConfigs: chips,
    displayConfigs: [infos[0], ...dimensions.slice(1), ...infos.slice(1)],
  })
})
