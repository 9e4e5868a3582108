/*
 * Turns a prewritten demo text into the answers that a post gives to its workspace form. The text,
 * its author and the creation date first yield a table of answers by field label. Then the fields
 * of the form are walked, and each one takes from that table what stands under its label. The
 * whole table is built for every post, so the draws from `chance` in it happen even when the form
 * lacks those fields.
 */
import type { People, Person } from '../records/people'
import { decorative } from '../records/postForms'
import type { Answer } from '../records/postAnswers'
import type { WorkspaceForm } from '../records/workspaces'
import type { Chance } from './chance'
import type { Demo } from './fill'
import type { Text } from './writing'

interface Given {
  text: Text
  /** The title in the first line, then the description. */
  words: string
  tip: string
  author: Person
  files: number[]
  created_at: string
  chance: Chance
  people: People
  demo: Demo
}

const places: Record<string, [address: string, latitude: number, longitude: number]> = {
  Nantes: ['Route de Vannes, Nantes', 47.2431, -1.6026],
  Rennes: ['Rue de Lorient, Rennes', 48.1118, -1.7085],
  Lille: ['Boulevard de l’Ouest, Lille', 50.6402, 3.1421],
  Strasbourg: ['Route de Colmar, Strasbourg', 48.5502, 7.7471],
  Bordeaux: ['Avenue de Bayonne, Bordeaux', 44.8087, -0.6141],
  Toulouse: ['Route de Narbonne, Toulouse', 43.5566, 1.4737],
  Marseille: ['Boulevard Michelet, Marseille', 43.2601, 5.3958],
}
/**
 * The order matters, as it is read by index: three departments get 0, 1, 0 normally, but 2, 1, 2
 * when the mood is "À revoir".
 */
const qualifications = ['Exemplaire', 'Conforme', 'À améliorer']

/** What a demo post says in each field of its form, by the field's label. */
export function answersOf(form: WorkspaceForm, given: Given): Answer[] {
  const { text, words, tip, author, files, created_at, chance, people, demo } = given
  const [title, ...description] = words.split('\n')
  // A visit report takes place in a drawn city, other forms in the author's own. An author from a
  // city without an entry in `places` gets a drawn one too, so the lookup below finds an address.
  const city =
    author.city in places && form.name !== 'Compte rendu de visite' ? author.city : chance.pick(Object.keys(places))
  const [address, latitude, longitude] = places[city]
  const { mood, nature, urgence, theme, cost, score } = text.details
  const dayAfter = (days: number, time: string) => `${demo.later(created_at, days * 24 * 60).slice(0, 10)} ${time}:00`
  /** Nothing happens in the shops on a Sunday. */
  const openingDay = (days: number) => {
    // Sunday is day 0, the only falsy one, so a single extra day is enough to reach Monday.
    const date = dayAfter(days, '10:00')
    return new Date(date).getDay() ? date : dayAfter(days + 1, '10:00')
  }
  const hosts = people.all.filter((person) => person.city === city && person.enabled)
  const paragraph = { text: `<p>${description.join('</p><p>')}</p>` }
  // A list gives one field several answers, and an empty list gives it none.
  const known: Record<string, Partial<Answer> | Partial<Answer>[]> = {
    'Titre de la vitrine': { text: title },
    Titre: { text: title },
    Objet: { text: title },
    'Sujet de la visite': { text: title },
    Magasin: { text: `Orival ${city}` },
    Thème: { text: theme },
    Photos: { attachmentIds: files },
    Photo: { attachmentIds: files },
    'L’idée': paragraph,
    Description: paragraph,
    Observations: paragraph,
    'Un conseil pour les collègues': { text: tip },
    'Prochaine étape': { text: tip },
    Nature: { text: nature },
    Urgence: { text: urgence },
    'Début des travaux': { date: dayAfter(2, '08:00') },
    'Fin des travaux': { date: dayAfter(2 + chance.below(4), '18:00') },
    'Coût estimé (€)': { number: Number(cost) },
    Jour: { date: openingDay(3 + (words.length % 9)) },
    'Date de la visite': { date: dayAfter(-1, '10:00') },
    Adresse: { address, latitude, longitude },
    'Personnes rencontrées': { recipientIds: chance.some(hosts, 2).map(({ id }) => id) },
    'Rayons visités': chance
      .some(['Accueil', 'Caisses', 'Jardin', 'Décoration', 'Réserve'], 3)
      .map((department, index) => ({
        text: department,
        qualification: qualifications[mood === 'À revoir' ? 2 - (index % 2) : index % 2],
      })),
    'Impression générale': { text: mood },
    'Que faut-il revoir en premier ?': mood === 'À revoir' ? { text: 'Le rangement des allées' } : [],
    'Note sur 20': { number: Number(score) },
    'Adresse pour le suivi': { text: hosts[0]?.email },
  }
  // Labels must match the keys above exactly. A field with an unknown label stays without an
  // answer unless its type is decorative. Ids leave room for ten answers per field: field 12 gets
  // 120, 121 and 122, and an eleventh answer would take the first id of field 13.
  return form.workspace_form_inputs.flatMap((input) =>
    [known[input.label] ?? (decorative.has(input.type) ? { text: input.label || input.type } : [])]
      .flat()
      .filter((answer) => !answer.attachmentIds || answer.attachmentIds.length)
      .map((answer, index) => ({ ...answer, id: input.id * 10 + index, inputId: input.id, order: input.order })),
  )
}
