/** A field that the platform has added to everybody's profile, with the own answer. */
export interface ProfileContent {
  id: number
  /** Its label. */
  field_name: string
  type: 'text' | 'long_text' | 'select' | 'numeric'
  /** What a "select" offers. */
  values?: string[]
  value?: string | number | null
}
