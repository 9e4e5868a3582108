import type { MissionStatus } from '../../src/services/missions/records'
import { simplify } from '../../src/core/simplify'
import { type Missions, statusNames } from './missions'
import type { Person } from './people'

const toName = (text = '') => simplify(text)
const fromFiles = Object.entries(statusNames) as [MissionStatus, string][]

/**
 * Takes over from a spreadsheet how far stores are with their missions: all lines, or none. Returns what is wrong with
 * them, by the lines of the file.
 */
export function followStores(missions: Missions, lines: string[][], sender: Person) {
  const errors: { row: number; message: string }[] = []
  const moves = lines.flatMap(([title, shop, status], index) => {
    if (!title && !shop && !status) return []
    // A check that comes back each month keeps its title.
    const called = missions.all.filter((one) => toName(one.title) === toName(title))
    const running = called.filter((one) => missions.isStarted(one) && !missions.isOver(one))
    const mission = running[0] ?? called.at(-1)
    const level = mission && missions.levelsOf(mission).find(({ name }) => toName(name) === toName(shop))
    const [wanted] = fromFiles.find(([, name]) => toName(name) === toName(status)) ?? []
    const message =
      (running.length > 1 && `Plusieurs missions en cours s’appellent «\u00a0${title}\u00a0».`) ||
      (!mission && `La mission «\u00a0${title}\u00a0» n’existe pas.`) ||
      (!level && `Le magasin «\u00a0${shop}\u00a0» n’a pas cette mission.`) ||
      (!wanted && `Le statut est l’un de ceux-ci\u00a0: ${fromFiles.map(([, name]) => name).join(', ')}.`)
    if (message) errors.push({ row: index + 2, message })
    return mission && level && wanted ? { mission, level, wanted } : []
  })
  if (errors.length) return errors
  for (const { mission, level, wanted } of moves)
    if (missions.statusOf(mission, level.id) !== wanted) missions.move(mission, level.id, wanted, sender)
  return []
}
