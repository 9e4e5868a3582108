import { LastingStore } from '@/core/storage'
import { User } from '@/core/user/user'
import type { WriteId } from '@/core/sending/writes'
import { lifetime } from './lifetime'

/** One press, until somebody knows what has become of it. */
export interface Sent extends WriteId {
  /** Differs once somebody has changed what they write. */
  mark: string
  at: number
  /** The greatest id that such a record had until then. */
  after: number
  /** Of the stored version whose place it takes. */
  id?: number
}

export const name = 'unanswered'
/** Of the page, by writer: for browsers that store nothing. */
let kept: Record<string, Sent> = {}
export const toKey = (draft: string) => `${User.user?.id} ${draft}`
/** After that time, the server doesn't know them any more. */
export const read = (): typeof kept =>
  Object.fromEntries(
    Object.entries(LastingStore.get<typeof kept>(name) ?? kept).filter(([, { at }]) => at > Date.now() - lifetime),
  )

export function note(key: string, sent?: Sent) {
  const others = Object.entries(read()).filter(([each]) => each !== key)
  kept = Object.fromEntries(sent ? [...others, [key, sent]] : others)
  LastingStore.set(name, kept)
}

/** The draft is gone: what its writer sends next is something else. */
export const forgetSent = (draft: string) => void (read()[toKey(draft)] && note(toKey(draft)))
