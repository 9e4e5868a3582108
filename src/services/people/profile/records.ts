import { choices, id, shape } from '@/core/answerShapes'

/** A profile field of the platform, with the person's answer. */
export interface ProfileContent {
  id: number
  /** The label of the field. */
  field_name: string
  type: 'text' | 'long_text' | 'select' | 'numeric'
  /** What a "select" offers. */
  values?: string[]
  value?: string | number | null
}

export const profileContentShape = shape<ProfileContent>({ id, values: choices })
