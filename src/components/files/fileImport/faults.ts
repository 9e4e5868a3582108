import type { ErrorBody } from '@/core/http'
import { Panel } from '@/core/modal/panel'
import { t } from '@/core/translations/translate'

export interface ImportFault {
  id: number
  /** The line of the file, as spreadsheets count them. */
  row?: number | string
  text: string
}

/** A text, or a record with the text in `message` and the values that it takes. */
type SentFault = string | ({ message?: string; row?: number | string } & Record<string, unknown>)

const isKey = (text: string) => /^[A-Z][A-Z\d_]+$/.test(text)

/** What the server has against a file. Nothing where it doesn't say so in words for people. */
export function readFaults({ status, data }: ErrorBody): ImportFault[] {
  if (status < 400 || status >= 500 || !data) return []
  const sent = [(data as { errors?: SentFault[] }).errors ?? (data as SentFault)].flat()
  return sent.flatMap((fault, id) => {
    const { message, ...values } = typeof fault === 'string' ? { message: fault } : Object(fault)
    if (typeof message !== 'string') return []
    const lists = Object.entries(values).map(([name, value]) => [name, Array.isArray(value) ? value.join(', ') : value])
    return values.row || isKey(message) ? [{ id, row: values.row, text: t(message, Object.fromEntries(lists)) }] : []
  })
}

/** Shows what is wrong with a file. Resolves when somebody wants to choose it again. */
class ImportFaultsService extends Panel {
  faults: ImportFault[] = []

  createPanel(faults: ImportFault[]) {
    this.faults = faults
    return this.ask()
  }
}

export const ImportFaults = new ImportFaultsService('import_faults')
