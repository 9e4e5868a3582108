import { withoutKeys } from '@/core/addressKeys'
import { decodeEntities, toLine } from '@/core/html'

/**
 * A text as people read it, to find again what somebody has sent: servers store "'" as "&#039;", trim, and break lines in
 * their own way.
 */
export const asRead = (text?: string | null) => toLine(decodeEntities(withoutKeys(text ?? '')))
