/*
 * Builds the demo company's structure as constants when the module loads. The city table yields
 * the regions and shops, which join the trades and contracts in one flat list of levels. People
 * are later matched to that list by name, so a name must be spelled alike wherever it is built.
 */
import type { Level, OrganizationalUnit } from '../records/people'

/** Orival is a chain of house and garden shops. Its staff is sorted by region, shop, trade and contract. */
export const company = 'Orival'

const regionOfCity: Record<string, string> = {
  Lyon: 'Siège',
  Nantes: 'Ouest',
  Rennes: 'Ouest',
  Lille: 'Nord-Est',
  Strasbourg: 'Nord-Est',
  Bordeaux: 'Sud',
  Toulouse: 'Sud',
  Marseille: 'Sud',
}

const trades = ['Vente', 'Jardin', 'Décoration', 'Logistique', 'Direction', 'Fonctions support']

const contracts = ['CDI', 'CDD', 'Alternance', 'Saisonnier']

export const levelConfigs = ['Région', 'Magasin', 'Métier', 'Contrat'].map((name, position) => ({
  id: position + 1,
  index: position + 1,
  name,
  // Colleagues don't see each other's contracts.
  show_in_directory: name !== 'Contrat',
  show_in_metrics: name !== 'Contrat',
}))

const named = [
  [...new Set(Object.values(regionOfCity))],
  Object.keys(regionOfCity).map((city) => (city === 'Lyon' ? 'Siège de Lyon' : `Orival ${city}`)),
  trades,
  contracts,
]
/**
 * The id holds the dimension in its hundreds and the position in the rest: Siège is 101, Orival
 * Nantes 202, Jardin 302 and CDI 401. Reordering a list above changes ids.
 */
export const levels: Level[] = named.flatMap((names, dimension) =>
  names.map((name, position) => ({ id: (dimension + 1) * 100 + position + 1, name, index: dimension + 1 })),
)

/**
 * Gives one level per dimension, in that order: Nantes and Jardin give 102, 202, 302 and 401. A
 * city missing from the table matches no region or shop.
 */
export function levelsOf(city: string, trade: string, contract = 'CDI'): Level[] {
  const shop = city === 'Lyon' ? 'Siège de Lyon' : `Orival ${city}`
  return levels.filter(({ name, index }) => name === [regionOfCity[city], shop, trade, contract][index - 1])
}

export const levelId = (name: string) => levels.find((level) => level.name === name)!.id

const unit = (id: number, name: string, more: Partial<OrganizationalUnit> = {}): OrganizationalUnit => ({
  id,
  position: id,
  name,
  staff_count: '',
  entity: true,
  for_externals: false,
  targetable: true,
  ...more,
})

export const headOffice = unit(1, 'Siège')
export const shops = unit(2, 'Réseau des magasins')
export const partners = unit(3, 'Partenaires', { for_externals: true })
export const units = [headOffice, shops, partners]
