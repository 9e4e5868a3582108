import { figureFormat } from './figures'

const most = 5

/** The first names of a list, and how many there are: "Paie, Direction, Achats, Marketing, Juridique… (12)". */
export const nameSome = (names: string[]) =>
  names.slice(0, most).join(', ') + (names.length > most ? `… (${figureFormat(names.length)})` : '')
