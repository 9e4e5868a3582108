import { completeAddress } from '@/core/addresses'
import { isTelephone, toDialled } from '@/core/telephone'
import { Quill } from '@/services/quill'

/** Where a link leads for which somebody has typed this; undefined if nobody else could open it. */
export function readAddress(typed: string) {
  const text = typed.trim()
  if (isTelephone(text)) return `tel:${toDialled(text)}`
  const address = completeAddress(text)
  // A page of the platform, or a mark that the server fills in.
  if (/^(?:\/|[#?]|\[.*\]$)/.test(address)) return address
  const isOpened = URL.canParse(address) && Quill.toLinkAddress(address) === address
  return isOpened && !/^https?:\/\/https?(?:[/:]|$)/.test(address) ? address : undefined
}
