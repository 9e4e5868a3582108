/*
 * Reads, saves and deletes the platform's own profile fields. The server's form of a field differs
 * from the one used here, so `toField` converts what comes in and `toBody` what goes out. The
 * exported service is reactive and holds the fixed list of types.
 */
import { reactive } from 'vue'
import { apiPath, Http } from '@/core/http'
import { list, number, savedRecord, shape, text } from '@/core/answerShapes'

type ProfileFieldType = 'text' | 'long_text' | 'select' | 'numeric'

interface ProfileFieldKind {
  value: ProfileFieldType
  /** A key of the catalogue. */
  name: string
  need_values: boolean
}

/** A profile field that the platform has added. */
export interface ProfileField {
  id?: number
  field_name: string | null
  type: ProfileFieldType
  values: string[]
  order: number | null
}

/** The server sends only the value of a type, but expects its whole entry. */
type StoredField = Omit<ProfileField, 'type'> & { type: ProfileFieldType | ProfileFieldKind }

/**
 * Accepts a type as bare text or as a whole entry, and turns missing values into an empty list, so
 * that `toBody` can filter them without a check.
 */
const toField = ({ type, values, ...rest }: StoredField): ProfileField => ({
  ...rest,
  values: values ?? [],
  type: typeof type === 'object' ? type.value : type,
})

const fieldShape = shape<StoredField>({ values: list(text), order: number })

class ProfileSettingsService {
  readonly types: ProfileFieldKind[] = [
    { value: 'text', name: 'ADMIN_PROFILE_TYPE_TEXT', need_values: false },
    { value: 'long_text', name: 'ADMIN_PROFILE_TYPE_LONG_TEXT', need_values: false },
    { value: 'select', name: 'ADMIN_PROFILE_TYPE_SELECT', need_values: true },
    { value: 'numeric', name: 'ADMIN_PROFILE_TYPE_NUMERIC', need_values: false },
  ]

  needsValues({ type }: ProfileField) {
    return this.types.some(({ value, need_values }) => value === type && need_values)
  }

  async getAllSettings() {
    return (await Http.get('/profile/settings', { reads: list(fieldShape) })).map(toField)
  }

  /**
   * Swaps the type for its whole entry, or sends it unchanged if none matches. Blank values are
   * dropped but the others aren't trimmed: [' a ', ' '] becomes [' a '].
   */
  private toBody(field: ProfileField) {
    const type = this.types.find(({ value }) => value === field.type) ?? field.type
    return { setting: { ...field, type, values: field.values.filter((value) => value?.trim()) } }
  }

  async save(field: ProfileField) {
    const body = this.toBody(field)
    // A field without an id is new and gets created; otherwise its stored record is replaced.
    const answer = field.id
      ? Http.put<StoredField>(apiPath`/profiles/${field.id}/setting`, body)
      : Http.post<StoredField>('/profile/setting', body, { doubles: true })
    return toField(await savedRecord(answer, field, fieldShape))
  }

  delete(field: ProfileField, seen?: string) {
    return Http.delete(apiPath`/profile/setting/${field.id}`, { seen })
  }
}

export const ProfileSettings = reactive(new ProfileSettingsService())
