/*
 * Creates the demo's staff, with their levels, units, pictures and credentials. Levels and units
 * go into the store first, then one loop adds the sign-in accounts, the named colleagues and the
 * hired ones, in that order. Personal data is computed from the position in this sequence rather
 * than drawn at random, so it is the same on each run apart from dates counted from the current
 * day. Other demo code finds people by address or by low id, so neither the order nor the names
 * can change freely.
 */
import { hashPassword } from '../session'
import type { StoredLevel } from '../records/organisation'
import type { Person } from '../records/people'
import { type Colleague, hireColleagues, womenNames } from './colleagues'
import { defineDemo } from './fill'
import { company, headOffice, levelConfigs, levels, levelsOf, partners, shops, units } from './organisation'

export const demoPassword = 'Quorvel-demo-1'

/** Hashing takes a while, so it starts when the program does, and all servers of a test run share the result. */
const demoHash = hashPassword(demoPassword)

export const demoAccounts = [
  { email: 'employee@demo.test', role: 'employee' },
  { email: 'manager@demo.test', role: 'campaign manager' },
  { email: 'admin@demo.test', role: 'administrator' },
  { email: 'external@demo.test', role: 'outside partner' },
]

/**
 * The number of people who take part in the demo's posts: the accounts and their closest colleagues. They have the
 * lowest ids.
 */
export const countRegulars = () => accounts.length + colleagues.length

/** These two can't sign in: the first must choose a new password, and the second account is disabled. */
export const expiredAccount = 'olivier.blanc@orival.test'
/**
 * Both addresses must equal what the address function builds from a colleague's names. After a
 * change of name on one side only, the comparisons at the end of the loop would no longer match
 * and the account would stay usable.
 */
export const disabledAccount = 'florian.cazaux@orival.test'

/** The colleagues who write, read and comment. */
const colleagues: Colleague[] = [
  ['Antoine', 'Mercier', 'Directeur général', 'Lyon', 'Direction'],
  ['Hélène', 'Vasseur', 'Directrice des ressources humaines', 'Lyon', 'Direction'],
  ['Karim', 'Benali', 'Directeur des ventes', 'Lyon', 'Direction'],
  ['Julie', 'Fontaine', 'Chargée de recrutement', 'Lyon', 'Fonctions support'],
  ['Thomas', 'Lemoine', 'Responsable logistique', 'Lyon', 'Logistique'],
  ['Inès', 'Carvalho', 'Graphiste', 'Lyon', 'Fonctions support'],
  ['Paul', 'Guérin', 'Contrôleur de gestion', 'Lyon', 'Fonctions support'],
  ['Maud', 'Perrin', 'Responsable formation', 'Lyon', 'Fonctions support'],
  ['Yann', 'Le Goff', 'Directeur de magasin', 'Nantes', 'Direction'],
  ['Chloé', 'Barbier', 'Conseillère décoration', 'Nantes', 'Décoration'],
  ['Mehdi', 'Haddad', 'Conseiller de vente', 'Nantes', 'Vente'],
  ['Louise', 'Renaud', 'Hôtesse d’accueil', 'Nantes', 'Vente'],
  ['Erwan', 'Kervella', 'Directeur de magasin', 'Rennes', 'Direction'],
  ['Anaïs', 'Morvan', 'Pépiniériste', 'Rennes', 'Jardin'],
  ['Hugo', 'Salaün', 'Réceptionnaire', 'Rennes', 'Logistique'],
  ['Nadia', 'Cherif', 'Conseillère de vente', 'Rennes', 'Vente'],
  ['Sébastien', 'Dubrulle', 'Directeur de magasin', 'Lille', 'Direction'],
  ['Émilie', 'Vandamme', 'Conseillère jardin', 'Lille', 'Jardin'],
  ['Lucas', 'Delattre', 'Conseiller de vente', 'Lille', 'Vente'],
  ['Fatou', 'Diallo', 'Chef de rayon décoration', 'Lille', 'Décoration'],
  ['Mathilde', 'Schneider', 'Directrice de magasin', 'Strasbourg', 'Direction'],
  ['Jonas', 'Weber', 'Conseiller jardin', 'Strasbourg', 'Jardin'],
  ['Clara', 'Muller', 'Merchandiseuse', 'Strasbourg', 'Décoration'],
  ['David', 'Klein', 'Magasinier', 'Strasbourg', 'Logistique'],
  ['Bérénice', 'Lafargue', 'Directrice de magasin', 'Bordeaux', 'Direction'],
  ['Adrien', 'Castéra', 'Chef de rayon jardin', 'Bordeaux', 'Jardin'],
  ['Manon', 'Dupuy', 'Conseillère de vente', 'Bordeaux', 'Vente'],
  ['Samuel', 'Etcheverry', 'Conseiller décoration', 'Bordeaux', 'Décoration'],
  ['Rachid', 'Amrani', 'Directeur de magasin', 'Toulouse', 'Direction'],
  ['Pauline', 'Soulié', 'Pépiniériste', 'Toulouse', 'Jardin'],
  ['Florian', 'Cazaux', 'Réceptionnaire', 'Toulouse', 'Logistique'],
  ['Leïla', 'Mansouri', 'Conseillère de vente', 'Toulouse', 'Vente'],
  ['Vincent', 'Garnier', 'Conseiller décoration', 'Toulouse', 'Décoration'],
  ['Magali', 'Rossi', 'Directrice de magasin', 'Marseille', 'Direction'],
  ['Enzo', 'Martinelli', 'Conseiller jardin', 'Marseille', 'Jardin'],
  ['Sarah', 'Cohen', 'Chef de caisse', 'Marseille', 'Vente'],
  ['Olivier', 'Blanc', 'Magasinier', 'Marseille', 'Logistique'],
  ['Aïcha', 'Traoré', 'Conseillère décoration', 'Marseille', 'Décoration'],
]

/**
 * Decides between the two kinds of portrait by first name alone. A woman added to the accounts or
 * colleagues needs her first name here, otherwise she gets a man's portrait.
 */
const women = new Set([
  ...womenNames,
  ...'Camille Sophie Hélène Julie Inès Maud Chloé Louise Anaïs Nadia Émilie Fatou Mathilde Clara'.split(' '),
  ...'Bérénice Manon Pauline Leïla Magali Sarah Aïcha'.split(' '),
])

/**
 * The manager account gets this list, and the administrator gets both this one and the next.
 */
const managerRoles = ['ROLE_RS', 'ROLE_PRODUCT', 'ROLE_RECRUITING', 'ROLE_SURVEY', 'ROLE_SUPER_MISSION']
const superManagerRoles = ['ROLE_SUPER_RS', 'ROLE_SUPER_PRODUCT', 'ROLE_SUPER_RECRUITING', 'ROLE_SUPER_SURVEY']

/**
 * Only the address and names are required. What an entry sets here wins over the computed values
 * of the loop below, which is how the outside partner keeps a company of his own.
 */
const accounts: (Partial<Person> & Pick<Person, 'email' | 'first_name' | 'last_name'>)[] = [
  {
    email: 'employee@demo.test',
    first_name: 'Camille',
    last_name: 'Roussel',
    job: 'Conseillère jardin',
    city: 'Nantes',
    roles: ['ROLE_INTERNAL'],
    employee: { levels: levelsOf('Nantes', 'Jardin') },
    organizational_units: [shops],
  },
  {
    email: 'manager@demo.test',
    first_name: 'Nicolas',
    last_name: 'Ferrand',
    job: 'Responsable de la communication interne',
    city: 'Lyon',
    roles: ['ROLE_INTERNAL', ...managerRoles],
    hasAccessReviews: true,
    employee: { levels: levelsOf('Lyon', 'Fonctions support') },
    organizational_units: [headOffice],
  },
  {
    email: 'admin@demo.test',
    first_name: 'Sophie',
    last_name: 'Delmas',
    job: 'Responsable des outils numériques',
    city: 'Lyon',
    roles: [
      'ROLE_INTERNAL',
      'ROLE_ADMIN',
      'ROLE_SUPER_ADMIN',
      'ROLE_ADMIN_BLOG',
      'ROLE_RESOURCES',
      'ROLE_TOP_AMBASSADOR',
      ...managerRoles,
      ...superManagerRoles,
    ],
    hasAccessReviews: true,
    employee: { levels: levelsOf('Lyon', 'Fonctions support') },
    organizational_units: [headOffice],
  },
  {
    email: 'external@demo.test',
    first_name: 'Marc',
    last_name: 'Ollivier',
    job: 'Paysagiste',
    city: 'Angers',
    company: 'Ollivier Paysages',
    roles: [],
    organizational_units: [partners],
  },
]

/**
 * Splits accented letters into letter and accent, then drops accents, apostrophes and spaces: Yann
 * Le Goff becomes yann.legoff and Hélène becomes helene. The demo posts name their authors by
 * these results.
 */
const address = (text: string) =>
  text
    .normalize('NFD')
    .replace(/[\u0300-\u036f’' ]/g, '')
    .toLowerCase()

export default defineDemo(10, async ({ store, people, sessions }, { at }) => {
  for (const config of levelConfigs) store.collection('level_configs').insert(config)
  for (const level of levels)
    store.collection<StoredLevel>('levels').insert({ ...level, created_at: at(-800, '10:00') })
  for (const unit of units) store.collection('organizational_units').insert(unit)

  const hash = await demoHash
  // The position counts staff without the four accounts. Position 17 gives CDD, since 17 % 9 is 8,
  // and position 25 gives Alternance, since 25 % 13 is 12. Where both rules apply, as at 116, CDD
  // wins. People in Direction skip this and keep a CDI.
  const contractOf = (position: number) => (position % 9 === 8 ? 'CDD' : position % 13 === 12 ? 'Alternance' : 'CDI')
  const staff = [...colleagues, ...hireColleagues()].map(([first_name, last_name, job, city, trade], position) => ({
    email: `${address(first_name)}.${address(last_name)}@orival.test`,
    first_name,
    last_name,
    job,
    city,
    roles: ['ROLE_INTERNAL'],
    employee: { levels: levelsOf(city, trade, trade === 'Direction' ? 'CDI' : contractOf(position)) },
    organizational_units: [city === 'Lyon' ? headOffice : shops],
  }))
  // Accounts come first, then colleagues, then hires, because countRegulars counts on the first
  // two groups having the lowest ids. The position here includes the accounts, so it is four
  // higher than the one used for contracts.
  for (const [position, given] of [...accounts, ...staff].entries()) {
    // Gives four digits from 1000 to 9999, with a space after the second: position 1 gives 11 73.
    // As 173 and 9000 share no factor, numbers repeat only after 9000 people.
    const digits = String(1000 + ((position * 173) % 9000)).replace(/^(..)/, '$1 ')
    // Positions 24, 49, 74 and so on joined recently: position 49 gets day -19, while the others
    // lie 60 to 1459 days back. In the birth date, months stay within 1 to 9 because the zero
    // before them is fixed, and days within 10 to 28 so that they exist in February too. Position
    // 1 is born on 1975-02-11.
    const isNew = position % 25 === 24
    const person = people.add({
      company,
      phone_number: `04 65 71 ${digits}`,
      mobile_phone_number: `06 39 98 ${digits}`,
      birth_date: `${1964 + ((position * 11) % 38)}-0${1 + (position % 9)}-${10 + (position % 19)}`,
      created_at: at(isNew ? -position % 30 : -60 - ((position * 97) % 1400), '09:00'),
      allow_sponsorship: isNew,
      ...given,
    })
    // New colleagues have no portrait yet, so their initials are shown.
    if (!isNew) people.setPicture(person, `portrait-${women.has(person.first_name) ? 'f' : 'm'}-${person.id}.svg`)
    // Everyone gets the same hash, so one password opens each account that can sign in. This needs
    // the id that people.add has just given.
    sessions.setCredentials({ id: person.id, hash, expired: person.email === expiredAccount })
    // The disabled person is switched off only after being added like the rest, so the portrait
    // and credentials exist all the same.
    if (person.email === disabledAccount) people.all.update(person.id, { enabled: false, disable_reason: 'by_admin' })
  }
})
