import { completeAddress } from '@/core/addresses'
import { Quill } from '@/services/quill'

/** Groups of figures, but for the four numbers of a machine. */
const isTelephone = (text: string) =>
  /^\+?[\d\s().\u2011/-]+$/.test(text) &&
  text.replace(/\D/g, '').length > 2 &&
  !/^(?:(?:0|[1-9]\d{0,2})\.){3}(?:0|[1-9]\d{0,2})(?:\/.*)?$/.test(text)

/** Where a link leads for which somebody has typed this; undefined if nobody else could open it. */
export function readAddress(typed: string) {
  const text = typed.trim()
  // Abroad, the "0" in "+33 (0)1" isn't dialled.
  if (isTelephone(text)) return `tel:${text.replace(/^(\+.*)\(0\)/, '$1').replace(/[^+\d]/g, '')}`
  const address = completeAddress(text)
  // A page of the platform, or a mark that the server fills in.
  if (/^(?:\/|[#?]|\[.*\]$)/.test(address)) return address
  const isOpened = URL.canParse(address) && Quill.toLinkAddress(address) === address
  return isOpened && !/^https?:\/\/https?(?:[/:]|$)/.test(address) ? address : undefined
}
