import { decodeText, encodeText } from '@/core/encoders'
import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { isApplicable } from './form'

/** A chosen option of a form's field, as written in addresses and requests. */
export const toFormFilter = (inputId: number, option: string) => `${inputId},${encodeText(option)}`

/** Throws if the text can't be read. */
export function readFormFilter(text: string) {
  const [inputId, option] = text.split(',')
  return { inputId: parseInt(inputId, 10), option: decodeText(decodeURIComponent(option)) }
}

/** The chosen options, each with the id of its field. */
export type Selection = Map<string, number>

/**
 * Reads the chosen options from the address. Each option belongs to one field. If one entry can't be read, all are
 * ignored.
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

/** The fields that can be used as filters. Hidden fields are for managers only. */
export const getFilterInputs = (inputs: WorkspaceFormInput[], selection: Selection, seesHidden: boolean) =>
  inputs.filter(
    (input) =>
      (seesHidden || !input.hidden) &&
      ['select', 'radio', 'collection'].includes(input.type) &&
      isApplicable(input, inputs, (each) => getChosenOptions(selection, each)),
  )
