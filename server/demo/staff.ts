/*
 * Fills the employees collection from two sources. People who have the internal role get a line
 * copied from their account, and the two are linked both ways: the line holds the user's id, and
 * the user then receives the id of the line. The newcomers follow with no user_id, their email and
 * levels being worked out from the table.
 */
import { simplify } from '../../src/core/simplify'
import type { Employee } from '../records/staff'
import { defineDemo } from './fill'
import { levelsOf } from './organisation'

/** Employees without an account: first and last name, staff number, birth date, job, city, trade. */
const newcomers: [string, string, string, string, string, string, string][] = [
  ['Margaux', 'Tessier', '48213', '1994-03-08', 'Conseillère de vente', 'Nantes', 'Vente'],
  ['Bilal', 'Ferhat', '48227', '1989-11-21', 'Magasinier', 'Lille', 'Logistique'],
  ['Élodie', 'Charpentier', '48240', '2001-07-02', 'Conseillère jardin', 'Bordeaux', 'Jardin'],
  ['Rémi', 'Aubert', '48256', '1976-01-30', 'Chef de caisse', 'Toulouse', 'Vente'],
  ['Inaya', 'Belmas', '48263', '1998-05-17', 'Hôtesse de caisse', 'Marseille', 'Vente'],
  ['Loris', 'Cantegrel', '48271', '1992-09-04', 'Conseiller peinture', 'Marseille', 'Vente'],
  ['Maïssa', 'Zerrouki', '48279', '1985-12-11', 'Fleuriste', 'Marseille', 'Jardin'],
  ['Gaspard', 'Vernhes', '48284', '2000-02-25', 'Magasinier', 'Marseille', 'Logistique'],
  ['Odile', 'Castagnet', '48290', '1969-06-08', 'Merchandiseuse', 'Toulouse', 'Décoration'],
  ['Tiago', 'Nogueira', '48296', '1995-10-19', 'Réceptionnaire', 'Toulouse', 'Logistique'],
  ['Philippine', 'Darrigade', '48301', '1991-04-02', 'Conseillère jardin', 'Toulouse', 'Jardin'],
  ['Sélim', 'Ouardi', '48307', '1988-07-27', 'Conseiller de vente', 'Bordeaux', 'Vente'],
  ['Maylis', 'Laborde', '48315', '1997-01-14', 'Conseillère décoration', 'Bordeaux', 'Décoration'],
  ['Aurèle', 'Pommiès', '48322', '1979-08-30', 'Pépiniériste', 'Bordeaux', 'Jardin'],
]

export default defineDemo(11, ({ store, people }) => {
  const employees = store.collection<Employee>('employees')
  for (const person of people.all.filter(({ roles }) => roles.includes('ROLE_INTERNAL'))) {
    const { first_name, last_name, email, job, city, birth_date, employee } = person
    // Derived from the account's id, so it is distinct for each person and the same on every run:
    // id 3 gives 41000 + 111, which is '41111'.
    const registration_number = String(41000 + person.id * 37)
    const line = { first_name, last_name, email, job, city, birth_date, registration_number }
    const { id } = employees.insert({
      ...line,
      registration_number_suffix: 'A',
      levels: employee.levels,
      user_id: person.id,
    })
    // This has to wait for the insertion, which provides the id. The levels are passed again
    // because employee is given as a whole object.
    people.all.update(person.id, { employee: { id, levels: employee.levels } })
  }
  // The suffix B tells these lines from those with an account, which have A. The trade is not
  // stored; it only serves, with the city, to find the levels.
  for (const [first_name, last_name, registration_number, birth_date, job, city, trade] of newcomers) {
    employees.insert({
      first_name,
      last_name,
      email: `${simplify(first_name)}.${simplify(last_name)}@orival.test`,
      registration_number,
      registration_number_suffix: 'B',
      birth_date,
      job,
      city,
      levels: levelsOf(city, trade),
    })
  }
})
