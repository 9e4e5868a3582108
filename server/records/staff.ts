import { simplify } from '../../src/core/simplify'
import type { Level } from './people'

/** An entry of the company's staff register. `user_id` is there once the person has an account. */
export interface Employee {
  id: number
  first_name: string
  last_name: string
  email: string
  registration_number: string
  registration_number_suffix: string
  /** "YYYY-MM-DD" */
  birth_date: string
  job: string
  city: string
  levels: Level[]
  user_id?: number
  unique_synchronisation_id?: string
  phone_number?: string
  created_at?: string
  /** The staff list from which this entry was imported. */
  import_id?: number
  /** The person was missing in a later import of that list. */
  has_left?: boolean
}

/** The form in which new users identify themselves. All values are texts. */
interface IdentityForm {
  registration_type?: string | null
  email?: string | null
  first_name?: string | null
  last_name?: string | null
  registration_number?: string | null
  registration_number_suffix?: string | null
  birth_date_day?: string | null
  birth_date_month?: string | null
  birth_date_year?: string | null
}

type Proof = 'email' | 'first_name' | 'last_name' | 'birth_date' | 'registration_number' | 'registration_number_suffix'

const proofs: Record<string, Proof[]> = {
  email_only: ['email'],
  mirad2: ['email', 'birth_date'],
  birthdate: ['first_name', 'last_name', 'birth_date', 'registration_number'],
  matricule: ['first_name', 'last_name', 'registration_number'],
  matriculeconcat: ['first_name', 'last_name', 'registration_number', 'registration_number_suffix'],
}

/** What colleagues, and often strangers, know of somebody. All other proofs could be guessed. */
const isName = (proof: Proof) => ['email', 'first_name', 'last_name'].includes(proof)

/** Who somebody says that they are: tests for `find`, of their name alone and of all that they have to know. */
export function readIdentity(form: IdentityForm) {
  const birthDate = [form.birth_date_year, form.birth_date_month, form.birth_date_day]
  const typed = { ...form, birth_date: birthDate.map((part) => String(part).padStart(2, '0')).join('-') }
  const needed = proofs[form.registration_type ?? ''] ?? proofs.matricule
  const given = needed.map((proof) => [proof, simplify(String(typed[proof] ?? ''))] as const)
  const names = given.filter(([proof]) => isName(proof))
  const toTest = (wanted: typeof given) => (employee: Employee) =>
    !employee.has_left && wanted.every(([proof, text]) => text !== '' && text === simplify(employee[proof]))
  return {
    name: names.map(([, text]) => text).join(' '),
    isNamed: toTest(names),
    isEmployee: toTest(given),
    hasProof: names.length < given.length,
  }
}
