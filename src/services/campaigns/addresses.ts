import { isEmail } from '@/core/addresses'
import type { InputKind } from './records'

const letter = "[a-z0-9`!#$%&'*+/=?^_{|}~-]"
const label = '[a-z0-9](?:[a-z0-9-]*[a-z0-9])?'
const domain = `@(?:${label}\\.)+${label}`

const somewhere = new RegExp(letter + domain, 'i')
const whole: Partial<Record<InputKind, RegExp>> = {
  email: new RegExp(`^${letter}+(?:\\.${letter}+)*${domain}$`, 'i'),
  phone_number: /^0[1-9]\d{8}$/,
  postal_code: /^\d{5}$/,
}

/** Whether a text holds an e-mail address, other words around it or not. */
export const validateMail = (text?: string | null) => somewhere.test(text ?? '')

/** Those of several addresses, typed with commas between them, that aren't any. "Perrine <perrine@mail.test>" is one. */
export const findWrongAddresses = (typed?: string | null) =>
  (typed ?? '')
    .split(',')
    .map((entry) => entry.trim())
    .filter((entry) => entry && !isEmail(/^[^<>]*<([^<>]*)>$/.exec(entry)?.[1] ?? entry))

/** The typed text, or nothing if it isn't of this kind. A phone number loses what stands between its digits. */
export function readInput(kind: InputKind, typed?: string | null) {
  const text = kind === 'phone_number' ? (typed ?? '').replace(/[\s.-]/g, '') : (typed ?? '').trim()
  return text && (whole[kind]?.test(text) ?? true) ? text : null
}
