/*
 * Orders, groups and filters people for the directory, and turns one of them into the card that
 * clients show. Sorting and grouping remember their results per list, so repeated requests for the
 * same array cost nothing more. Grouping keeps the order it is given, so a list has to be sorted
 * first for its groups to be sorted too. A card combines the employee's record, the account if
 * there is one, and the profile answers, as the directory's settings choose.
 */
import type { DirectoryConfig, DisplayConfig, LevelConfig } from '../../src/services/people/organisation/records'
import type { ProfileAnswer } from '../../src/core/user/records'
import { compareTexts } from '../../src/core/compareTexts'
import { simplify } from '../../src/core/simplify'
import type { Level, Person } from './people'
import type { Employee } from './staff'

interface Named {
  first_name: string
  last_name: string
}

const byName = (one: Named, other: Named) =>
  compareTexts(one.last_name, other.last_name) || compareTexts(one.first_name, other.first_name)

/**
 * The array itself is the key: a list changed in place would still get its earlier order, so
 * changes need a new array. Entries vanish along with their lists.
 */
const sorted = new WeakMap<Named[], Named[]>()

/** Returns the list sorted by name. Each list is sorted only once, as it may have thousands of names. */
export function inOrder<Kind extends Named>(list: Kind[]): Kind[] {
  const known = sorted.get(list) as Kind[] | undefined
  if (known) return known
  // Sorting works in place, so a copy keeps the caller's list as it was.
  const ordered = [...list].sort(byName)
  sorted.set(list, ordered)
  return ordered
}

/** The letter under which a person is listed. */
const letterOf = ({ last_name, first_name }: Named) =>
  simplify(last_name || first_name)
    .charAt(0)
    .toUpperCase()

const letters = new WeakMap<Named[], Map<string, Named[]>>()

/** Groups a list by letter. */
export function byLetter<Kind extends Named>(list: Kind[]): Map<string, Kind[]> {
  const known = letters.get(list) as Map<string, Kind[]> | undefined
  if (known) return known
  const groups = new Map<string, Kind[]>()
  // All groups are created empty before any is filled, so a letter that comes up again merely
  // replaces one empty array with another.
  for (const one of list) groups.set(letterOf(one), [])
  for (const one of list) groups.get(letterOf(one))!.push(one)
  letters.set(list, groups)
  return groups
}

/** Whether somebody has at least one of the wanted levels in each dimension. */
export function hasLevels(own: Level[], wanted: Level[]) {
  // With A and B wanted in one dimension and C in another, somebody with B and C passes, and
  // somebody with A and B doesn't. If nothing is wanted, everybody passes.
  return wanted.every(({ index }) =>
    wanted.some((level) => level.index === index && own.some(({ id }) => id === level.id)),
  )
}

/** A person in the directory, with or without an account. */
interface Entry {
  employee: Employee
  person?: Person
  answers: ProfileAnswer[]
}

/**
 * What the settings can show by name. For job and city the account goes before the staff record,
 * and the address appears only if its owner allows it.
 */
const fields: Record<string, { label: string; of: (entry: Entry) => string | undefined }> = {
  firstName: { label: 'Prénom', of: ({ employee }) => employee.first_name },
  lastName: { label: 'Nom', of: ({ employee }) => employee.last_name },
  job: { label: 'Poste', of: ({ employee, person }) => person?.job ?? employee.job },
  company: { label: 'Entreprise', of: ({ person }) => person?.company },
  city: { label: 'Ville', of: ({ employee, person }) => person?.city ?? employee.city },
  email: { label: 'Email', of: ({ person }) => (person?.show_email_in_directory ? person.email : undefined) },
  mobilePhoneNumber: { label: 'Portable', of: ({ person }) => person?.mobile_phone_number },
  phoneNumber: { label: 'Téléphone', of: ({ person }) => person?.phone_number },
  birthdate: { label: 'Date de naissance', of: ({ employee }) => employee.birth_date },
}

/**
 * Shown when the settings choose no fields at all.
 */
const usual: DisplayConfig[] = ['job', 'city', 'phoneNumber', 'email'].map((name) => ({ type: 'userInfo', name }))

/** Builds a card with the members that the directory's settings show, and with the dimensions that are for the directory. */
export function toCard(entry: Entry, configs: DirectoryConfig[], dimensions: LevelConfig[]) {
  const { employee, person, answers } = entry
  // Only dimensions can be closed to the directory; other kinds of fields pass.
  const isOpen = ({ type, index }: DisplayConfig) =>
    type !== 'levelConfig' || dimensions.some((one) => one.index === index && one.show_in_directory)
  const shown = configs.flatMap(({ displayConfigs }) => displayConfigs)
  const rows = (shown.length ? shown : usual).filter(isOpen).map(({ type, name, label, id, index }) => {
    // A name that isn't in the table gives a row without a value instead of failing.
    if (type === 'userInfo') return { name, label: label || fields[name]?.label, value: fields[name]?.of(entry) }
    if (type === 'levelConfig')
      return { name, label: label || name, value: employee.levels.find((level) => level.index === index)?.name }
    // Any other type is a profile question, whose answer is found by the id of its content.
    return { name, label: label || name, value: answers.find((one) => one.profile_content.id === id)?.value }
  })
  // Chips appear just for levels that the employee has; a setting without a level matches nobody.
  const chips = configs
    .flatMap(({ directoryLevelConfigs }) => directoryLevelConfigs)
    .filter(({ level }) => employee.levels.some(({ id }) => id === level?.id))
  // Used below to keep the first row of each name: for job, city, job, the third finds position 0
  // rather than 2 and is dropped.
  const names = rows.map(({ name }) => name)
  return {
    key: person ? `user-${person.id}` : `employee-${employee.id}`,
    type: person ? 'user' : 'employee',
    id: person?.id ?? employee.id,
    first_name: employee.first_name,
    last_name: employee.last_name,
    image_profile_name: person?.image_profile_name ?? null,
    image_profile: person?.image_profile ?? null,
    levels: chips.map((chip) => ({
      id: chip.id,
      label: chip.directoryLabel,
      style: {
        color: chip.directoryColor,
        backgroundColor: chip.directoryBackgroundColor,
        border: `1px solid ${chip.directoryBorderColor ?? 'transparent'}`,
      },
    })),
    fields: rows.filter(({ name }, position) => names.indexOf(name) === position),
  }
}
