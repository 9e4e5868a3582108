import type { WorkspaceForm, WorkspaceFormInput, WorkspaceFormInputType } from '@/services/workspaces/records'

export interface ChosenOption {
  id?: number
  value: string
  qualification?: string | null
}

export const isBlank = (value: unknown) => value === undefined || value === null || value === ''

const nothing = () => null
/** A default is a text or a number, whatever the answers to its field are. */
const presets: Partial<Record<WorkspaceFormInputType, (preset: string | number) => unknown>> = {
  collection: (preset): ChosenOption[] => [{ value: `${preset}`, qualification: null }],
  position: (preset) => ({ address: `${preset}`, lat: null, lng: null }),
  file: nothing,
  files: nothing,
  recipients: nothing,
}

/** Fills in the default answers of a new post. */
export function presetForm(form?: WorkspaceForm | null) {
  for (const input of form?.workspace_form_inputs ?? []) {
    const { type, default: preset } = input
    const toAnswer = presets[type]
    if (isBlank(preset)) input.value = type === 'date' ? new Date() : null
    else input.value = toAnswer ? toAnswer(preset!) : preset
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
