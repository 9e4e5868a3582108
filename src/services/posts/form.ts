import type { WorkspaceForm, WorkspaceFormInput } from '@/services/workspaces/records'

export interface ChosenOption {
  id?: number
  value: string
  qualification?: string | null
}

export const isBlank = (value: unknown) => value === undefined || value === null || value === ''

/** Fills in the default answers of a new post. */
export function presetForm(form?: WorkspaceForm | null) {
  for (const input of form?.workspace_form_inputs ?? []) {
    const fallback = input.type === 'date' ? new Date() : null
    input.value = isBlank(input.default) ? fallback : input.default
  }
}

export interface FormPage {
  /** The field that starts the page and names it; none when the form has a single page. */
  start: WorkspaceFormInput | null
  inputs: WorkspaceFormInput[]
}

/** Only a form whose first field is a page field has pages. */
export function getFormPages(form?: WorkspaceForm | null): FormPage[] {
  const inputs = [...(form?.workspace_form_inputs ?? [])].sort((one, other) => one.order - other.order)
  if (inputs[0]?.type !== 'page') return [{ start: null, inputs }]
  const pages: FormPage[] = []
  for (const input of inputs) {
    if (input.type === 'page') pages.push({ start: input, inputs: [] })
    else pages.at(-1)!.inputs.push(input)
  }
  return pages
}

type GetChosen = (input: WorkspaceFormInput) => unknown[]

const getChosen: GetChosen = ({ value }) =>
  [value].flat().map((entry) => (entry && typeof entry === 'object' ? (entry as ChosenOption).value : entry))

/**
 * Whether a field applies, which may depend on the answer to another field. That one must apply too. `read` returns the
 * chosen options of a field; the feed's filters pass their own.
 */
export function isApplicable(input: WorkspaceFormInput, inputs: WorkspaceFormInput[], read = getChosen): boolean {
  if (!input.input_condition) return true
  // Leaves out the field itself: otherwise two fields that depend on each other would never end.
  const others = inputs.filter(({ id }) => id !== input.id)
  const controller = others.find(({ id }) => id === input.input_condition?.id)
  const alternatives = input.value_condition?.split('|') ?? []
  const isMatched = controller && read(controller).some((value) => alternatives.includes(value as string))
  return Boolean(isMatched) && isApplicable(controller!, others, read)
}
