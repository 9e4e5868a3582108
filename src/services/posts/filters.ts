import { decodeText, encodeText } from '@/core/encoders'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { isApplicable } from './form'

/** One option of a form's field, as addresses and requests carry it. */
export const toFormFilter = (inputId: number, option: string) => `${inputId},${encodeText(option)}`

/** A filter as requests carry it. One that can't be decoded goes as it is, for the server to refuse. */
export function decodeFormFilter(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}

/** Throws when the text is no such filter. */
export function readFormFilter(text: string) {
  const [inputId, option] = text.split(',')
  return { inputId: parseInt(inputId, 10), option: decodeText(decodeURIComponent(option)) }
}

/** Chosen options, each with the field that it belongs to. */
export type Selection = Map<string, number>

/**
 * The options that the address chooses, each with its field; an option is chosen for one field at most.
 * When one entry can't be read, none counts.
 */
export function readSelection(query: string[]): Selection {
  try {
    return new Map(query.map(readFormFilter).map(({ inputId, option }) => [option, inputId]))
  } catch {
    return new Map<string, number>()
  }
}

export const getFormFilters = (selection: Selection) =>
  [...selection].filter(([option]) => option).map(([option, inputId]) => toFormFilter(inputId, option))

export const getChosenOptions = (selection: Selection, { id }: Pick<WorkspaceFormInput, 'id'>) =>
  [...selection].filter(([, inputId]) => inputId === id).map(([option]) => option)

/** The fields by whose options posts can be narrowed. Hidden ones are for managers. */
export const getFilterInputs = (inputs: WorkspaceFormInput[], selection: Selection, seesHidden: boolean) =>
  inputs.filter(
    (input) =>
      (seesHidden || !input.hidden) &&
      ['select', 'radio', 'collection'].includes(input.type) &&
      isApplicable(input, inputs, (each) => getChosenOptions(selection, each)),
  )
