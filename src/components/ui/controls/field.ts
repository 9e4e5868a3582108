/** What every form control takes beside its value. */
export interface FieldProps {
  /** Names the control, also where it is hidden. */
  label: string
  isLabelHidden?: boolean
  hint?: string
  /** What is wrong with the value; shown instead of the hint. */
  error?: string
  required?: boolean
}
