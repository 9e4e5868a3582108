import { id, listIfSent, number, records, shape, text } from '@/core/answerShapes'
import type { Level } from '@/services/people/organisation/records'

/** "0" for the column A up to "51" for AZ; "52" takes the value of `custom_values` for everybody. */
type ColumnIndex = string

/** Which column holds which field, and what to do with the people in the file. */
export interface EmployeeMapping {
  search_field?: 'unique_synchronisation_id' | 'email' | 'registration_number' | null
  levels?: { levelIndex: string | null; column: ColumnIndex | null }[]
  additional_levels?: { name: string | null; index: number | null }[]
  [field: string]: unknown
}

/** Describes one kind of staff list. */
export interface EmployeeImportConfig {
  id?: number
  name: string | null
  /** Empty for ordinary staff. */
  type?: string | null
  connexion_type?: string | null
  label_connexion_button?: string | null
  /** Servers send an empty list for an empty map. */
  configs: EmployeeMapping | []
  custom_values: Record<string, string | null> | []
}

export const importConfigShape = shape<EmployeeImportConfig>({
  configs: shape<EmployeeMapping>({ levels: records, additional_levels: records }),
})

export interface ImportedEmployee {
  id: number
  lastname?: string
  firstname?: string
  email?: string
  registration_number?: string
  unique_synchronisation_id?: string
  phone_number?: string
  birth_date?: string | null
  created_at?: string
  levels?: Pick<Level, 'index' | 'name'>[]
}

export const importedEmployeeShape = shape<ImportedEmployee>({
  id,
  levels: listIfSent(shape({ name: text, index: number })),
})
