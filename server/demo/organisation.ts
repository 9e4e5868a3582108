import type { Level, OrganizationalUnit } from '../records/people'

/** Orival, a chain of house and garden shops, as its people are sorted: by region, shop and trade. */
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

export const levelConfigs = ['Région', 'Magasin', 'Métier'].map((name, position) => ({
  id: position + 1,
  index: position + 1,
  name,
  show_in_directory: true,
  show_in_metrics: true,
}))

const named = [
  [...new Set(Object.values(regionOfCity))],
  Object.keys(regionOfCity).map((city) => (city === 'Lyon' ? 'Siège de Lyon' : `Orival ${city}`)),
  trades,
]
export const levels: Level[] = named.flatMap((names, dimension) =>
  names.map((name, position) => ({ id: (dimension + 1) * 100 + position + 1, name, index: dimension + 1 })),
)

export function levelsOf(city: string, trade: string): Level[] {
  const shop = city === 'Lyon' ? 'Siège de Lyon' : `Orival ${city}`
  return levels.filter(({ name, index }) => name === [regionOfCity[city], shop, trade][index - 1])
}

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
