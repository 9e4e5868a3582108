import { EditPanel, type Opening } from '@/components/ui/editing/editPanel'
import type { ErrorBody } from '@/core/http'
import { isFinal } from '@/core/refusals'

export interface ShortOpening extends Opening {
  lightVersion?: boolean
}

/** A form that opens short or whole: `./AdvancedOptions` folds what people seldom change. */
export class OptionsPanel<Model extends { id?: number }> extends EditPanel<Model> {
  /** The advanced options are hidden. */
  lightVersion = false

  protected show({ lightVersion = false, ...opening }: ShortOpening, model: Model) {
    this.lightVersion = lightVersion
    return this.edit(model, opening)
  }

  toggleOptions() {
    this.lightVersion = !this.lightVersion
  }
}

/** A refusal is mostly about the folder around the record, which another person may have deleted: it shows to be changed. */
export function showOptions(panel: { lightVersion: boolean }, failure: ErrorBody): never {
  if (isFinal(failure)) panel.lightVersion = false
  throw failure
}
