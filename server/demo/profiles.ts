/*
 * Creates four profile fields, then saves values for the people whose id is not a multiple of
 * three. Nothing is drawn at random: values follow from a person's position in the filtered list
 * and, for the topics, from the name of their last level.
 */
import type { ProfileField } from '../records/profiles'
import { defineDemo } from './fill'

const fields: Omit<ProfileField, 'id'>[] = [
  { field_name: 'Langues parlées', type: 'text', order: 1 },
  { field_name: 'Mes sujets', type: 'long_text', order: 2 },
  { field_name: 'Secouriste du travail', type: 'select', values: ['Oui', 'Non', 'Formation prévue'], order: 3 },
  { field_name: 'Arrivée dans l’entreprise', type: 'numeric', order: 4 },
]

const languages = [
  'Français, anglais',
  'Français, espagnol',
  'Français',
  'Français, arabe, anglais',
  'Français, breton',
]
const subjects: Record<string, string> = {
  Jardin: 'Le potager, les plantes de balcon et l’arrosage économe.',
  Décoration: 'Les couleurs, les luminaires et les petites surfaces.',
  Logistique: 'Les livraisons, les quais et les inventaires.',
  Vente: 'L’accueil, les devis et la carte de fidélité.',
  Direction: 'L’équipe, le budget et les projets du magasin.',
}

/** Not everybody has filled in their profile. */
export default defineDemo(13, ({ people, profiles }) => {
  // `insert` runs in the order of `fields`, so these four names must keep that order.
  const [spoken, topics, firstAid, since] = fields.map((field) => profiles.fields.insert(field).id)
  for (const [position, person] of people.all.filter(({ id }) => id % 3 !== 0).entries()) {
    const trade = person.employee.levels.at(-1)?.name ?? ''
    // Languages repeat every five people and 'Oui' comes every fourth. The year stays between 2006
    // and 2023: position 3 gives 21 % 18 = 3, so 2009.
    profiles.save(person, [
      { id: spoken, value: languages[position % languages.length] },
      { id: topics, value: subjects[trade] ?? '' },
      { id: firstAid, value: position % 4 ? '' : 'Oui' },
      { id: since, value: 2006 + ((position * 7) % 18) },
    ])
  }
})
