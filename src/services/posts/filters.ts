import { decodeText, encodeText } from '@/core/encoders'

/** One option of a form's field, as addresses and requests carry it. */
export const toFormFilter = (inputId: number, option: string) => `${inputId},${encodeText(option)}`

/** Throws when the text is no such filter. */
export function readFormFilter(text: string) {
  const [inputId, option] = text.split(',')
  return { inputId: parseInt(inputId, 10), option: decodeText(decodeURIComponent(option)) }
}

/**
 * The options that the address chooses, each with its field; an option is chosen for one field at most.
 * When one entry can't be read, none counts.
 */
export function readSelection(query: string[]) {
  try {
    return new Map(query.map(readFormFilter).map(({ inputId, option }) => [option, inputId]))
  } catch {
    return new Map<string, number>()
  }
}
