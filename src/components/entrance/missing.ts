import { isEmail } from '@/core/addresses'

/** What the fields of the entrance lack: the keys of texts for `useFaults`. */
export const findMissing = (value: unknown) => !value && 'UI_FILL_IN'
export const findMissingOfEmail = (email: string) => findMissing(email) || (!isEmail(email) && 'LOGIN_NOT_VALID_EMAIL')
export const findMissingOfTerms = (isAccepted: boolean) => ({ terms: !isAccepted && 'UI_AGREE_FIRST' })
