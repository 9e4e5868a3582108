/*
 * Stores two brands, the tips and three events. The logos are attached while the list of brands is
 * built, so their ids are known when the brands are inserted. Dates count from the day of the
 * fill: the logos lie 120 days back, the events 12 to 40 days ahead.
 */
import type { StoredBrand } from '../routes/brands'
import { defineDemo } from './fill'

const tips = [
  'Un message adressé à une seule personne ? Le chat vaut mieux qu’un commentaire.',
  'Suivez une actualité pour savoir quand on y répond.',
  'Vos brouillons vous attendent, même sur un autre appareil… à condition de les avoir enregistrés.',
  'Maintenez une actualité appuyée pour choisir une réaction.',
]

/** The brands of campaigns, and the content of the platform's own home page. */
export default defineDemo(45, ({ store }, { at, attach, person }) => {
  const personId = person('admin').id
  // Attaches a single picture and takes its id out of the list that comes back.
  const logoOf = (picture: string) => attach([picture], { personId, created_at: at(-120, '09:00') })[0]
  const brands = store.collection<StoredBrand>('brands')
  // Only what differs between the brands; the loop below adds the fields they share.
  const names = [
    { name: 'Orival Jardin', industry: 'Jardinerie', color: '#0b7049', default: true, logoId: logoOf('serre') },
    { name: 'Orival Maison', industry: 'Décoration', color: '#6b3fa0', default: false, logoId: logoOf('lampes') },
  ]
  for (const brand of names)
    brands.insert({
      ...brand,
      workforce: '1 200 personnes',
      description: 'Des magasins où l’on prend le temps de conseiller.',
      career_website: 'https://recrutement.exemple.fr',
    })
  // The collection is typed with nothing but an id, so the cast is needed to pass the text.
  for (const description of tips) store.collection<{ id: number }>('tips').insert({ description } as never)
  // All four parts are strings, so the compiler wouldn't notice if two of them were swapped.
  const events = [
    ['Portes ouvertes des serres', 'Visite guidée, semis et café.', 'Serres de Saint-Aubin', at(12, '10:00')],
    [
      'Forum des métiers',
      'Chaque équipe présente son travail en dix minutes.',
      'Siège, salle Horizon',
      at(26, '14:00'),
    ],
    ['Course des magasins', '5 ou 10 km, marcheurs bienvenus.', 'Parc des Rives', at(40, '09:30')],
  ]
  for (const [name, description, geolocation, date] of events)
    store.collection<{ id: number }>('events').insert({ name, description, geolocation, date, target: 1 } as never)
})
