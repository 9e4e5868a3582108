/*
 * Sets up who belongs where and what that gives them. Existing units get their levels first, then
 * new units and level rules are stored and the enabled rules applied. After that come two settings
 * for automatic groups, and last a list of seasonal workers is read from a CSV file with the same
 * settings that are stored for it. Levels are written by name throughout and turned into ids by
 * levelId, so a name must match a known level.
 */
import { readFileSync } from 'node:fs'
import { join } from 'node:path'
import type { OrganizationalUnit, WorkspaceRights } from '../../src/services/people/organisation/records'
import { simplify } from '../../src/core/simplify'
import type { LevelRule } from '../records/organisation'
import type { Employee } from '../records/staff'
import { readStaffList, type ImportConfig } from '../records/staffImport'
import { defineDemo } from './fill'
import { headOffice, levelId, levels, shops } from './organisation'
import { demoWorkspaces, type DemoWorkspace } from './workspaces'

/**
 * Each set of rights extends the one before it, so writing includes reading.
 */
const none: WorkspaceRights = { is_readable: false, is_half_readable: false, is_writable: false, is_admin: false }
const reads = { ...none, is_readable: true }
const writes = { ...reads, is_writable: true }

/**
 * Turns readable names into the stored form. The rights { garden: writes, climate: reads } become
 * two entries, each with a workspace id followed by the four flags.
 */
const rule = (name: string, of: string[], rights: Partial<Record<DemoWorkspace, WorkspaceRights>>, enable = true) => ({
  name,
  enable,
  levels: of.map(levelId),
  rights: Object.entries(rights).map(([key, given]) => ({
    workspaceId: demoWorkspaces[key as DemoWorkspace],
    ...given,
  })),
})
/**
 * The last rule is passed false for enable: it is stored with the others but not applied.
 */
const rules: Omit<LevelRule, 'id'>[] = [
  rule('Les directeurs rédigent les visites de magasin', ['Direction'], { visits: writes }),
  rule('Le rayon jardin partage ses conseils', ['Jardin'], { garden: writes, climate: reads }),
  rule('La logistique suit les travaux', ['Logistique'], { works: writes }),
  rule('La région Ouest découvre le projet Orival 2030', ['Ouest'], { committee: reads }, false),
]

/**
 * Common values for the units below. It is spread first so that a unit can override it, as the
 * first does with a staff_count of '9'.
 */
const group = { entity: false, for_externals: false, targetable: true, staff_count: '' }
const units: Omit<OrganizationalUnit, 'id'>[] = [
  { ...group, name: 'Directions de magasin', levels_target: [levelId('Direction')], staff_count: '9' },
  { ...group, name: 'Équipes jardin', levels_target: [levelId('Jardin')] },
  { ...group, name: 'Auteurs des fiches', writable_workspaces_target: [demoWorkspaces.sheets], targetable: false },
  {
    ...group,
    name: 'Ambassadeurs du recrutement',
    levels_target: [levelId('Alternance')],
    manualUserEmails: ['julie.fontaine@orival.test', 'maud.perrin@orival.test'],
  },
]

/**
 * Gives the zero-based position as text: 'A' has code 65 and becomes '0', 'H' becomes '7'. Only
 * single capital letters work.
 */
const column = (letter: string) => String(letter.charCodeAt(0) - 65)
/**
 * Describes a file with one heading row and columns A to J. It is both stored as a record and used
 * below to read the list, so the columns must match the CSV file.
 */
const seasonal: Omit<ImportConfig, 'id'> = {
  name: 'Saisonniers',
  type: 'saisonniers',
  connexion_type: 'email_only',
  label_connexion_button: 'Je suis saisonnier',
  configs: {
    search_field: 'unique_synchronisation_id',
    key: column('A'),
    last_name: column('B'),
    first_name: column('C'),
    email: column('D'),
    phone_number: column('E'),
    birth_date: column('F'),
    birth_date_format: 'DD/MM/YYYY',
    out_date: column('G'),
    out_date_format: 'DD/MM/YYYY',
    lang: '52',
    ignore_first_row: true,
    UTF8: true,
    levels: [
      { levelIndex: '2', column: column('H') },
      { levelIndex: '3', column: column('I') },
      { levelIndex: '4', column: column('J') },
    ],
  },
  custom_values: { lang: 'fr' },
}

/** User groups, rights that come with levels, and settings for importing staff lists. */
export default defineDemo(21, ({ store, organisation }, { at }) => {
  organisation.units.update(headOffice.id, { levels_target: [levelId('Siège')] })
  organisation.units.update(shops.id, { levels_target: ['Ouest', 'Nord-Est', 'Sud'].map(levelId) })
  // The size is read again for each unit, so the positions carry on from the units already there.
  for (const unit of units) organisation.saveUnit({ ...unit, position: organisation.units.size + 1 })
  // All rules are stored before any is applied, and it is the stored ones, which have an id, that
  // are passed to applyRule.
  for (const each of rules) organisation.levelRules.insert(each)
  for (const each of organisation.levelRules.filter(({ enable }) => enable)) organisation.applyRule(each)

  // Level 2 is the shop and level 3 the trade. Each shop gets a group run by its management, and
  // the Lyon head office is left out.
  organisation.groupConfigs.insert({
    name: 'Un groupe par magasin',
    description: 'Chaque équipe se retrouve ; sa direction administre le groupe.',
    level_index: 2,
    excluded_level_values: [levelId('Siège de Lyon')],
    admin_level_index: 3,
    admin_level_values: [levelId('Direction')],
  })
  // Here the trade makes the group. With null and an empty list, no level provides administrators.
  organisation.groupConfigs.insert({
    name: 'Un groupe par métier',
    description: 'Pour s’entraider d’un magasin à l’autre.',
    level_index: 3,
    excluded_level_values: [levelId('Direction'), levelId('Fonctions support')],
    admin_level_index: null,
    admin_level_values: [],
  })

  // Stored first, as each seasonal worker below refers to it by import_id.
  const { id: import_id } = store.collection<ImportConfig>('employee_imports').insert(seasonal)
  const list = readFileSync(join(import.meta.dirname, 'imports', 'saisonniers-mars.csv'))
  for (const { identity: _key, levels: own, ...fields } of readStaffList(list, seasonal).people) {
    const { first_name, last_name, email, birth_date, phone_number, unique_synchronisation_id } = fields
    // These people have no staff number and are known by unique_synchronisation_id instead. A
    // level is kept when both its index and its simplified name match one read from the file, so a
    // name that matches nothing adds no level.
    store.collection<Employee>('employees').insert({
      first_name,
      last_name,
      email,
      birth_date,
      phone_number,
      unique_synchronisation_id,
      import_id,
      registration_number: '',
      registration_number_suffix: '',
      job: 'Renfort de saison',
      city: '',
      created_at: at(-40, '09:30'),
      levels: levels.filter((level) =>
        own.some(({ index, name }) => index === level.index && simplify(name) === simplify(level.name)),
      ),
    })
  }
})
