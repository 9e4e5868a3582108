import type { WorkspaceFormInput } from '@/services/workspaces/records'
import { getChosenOptions, type Selection } from './filters'
import { isApplicable } from './form'

/**
 * Chooses an option of a field, or removes it. Choices in fields that no longer apply are removed too. The tiles also
 * offer fields that don't apply yet: what is chosen there stays.
 */
export function toggleOption(inputs: WorkspaceFormInput[], selection: Selection, inputId: number, option: string) {
  const next = new Map(selection)
  next.delete(option)
  if (selection.get(option) !== inputId) next.set(option, inputId)
  const applies = (id: number, chosen: Selection) => {
    const input = inputs.find((each) => each.id === id)
    return !input || isApplicable(input, inputs, (each) => getChosenOptions(chosen, each))
  }
  return new Map([...next].filter(([, id]) => applies(id, next) || !applies(id, selection)))
}

/** Chooses exactly these options of a field. */
export function chooseOptions(
  inputs: WorkspaceFormInput[],
  selection: Selection,
  input: Pick<WorkspaceFormInput, 'id'>,
  chosen: string[],
) {
  const before = getChosenOptions(selection, input)
  const changed = [
    ...chosen.filter((option) => !before.includes(option)),
    ...before.filter((option) => !chosen.includes(option)),
  ]
  return changed.reduce((next, option) => toggleOption(inputs, next, input.id, option), selection)
}
