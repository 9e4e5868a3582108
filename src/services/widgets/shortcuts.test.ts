/*
 * Checks who gets to see an entry, and how the address of the extranet is signed. The signature is
 * calculated a second time with Node's own hash functions and compared with the result, for each
 * supported digest.
 */
import { createHash } from 'node:crypto'
import { expect, test, vi } from 'vitest'
import { signExtranetAddress } from './extranet'
import { isTargeted } from './targeting'

/**
 * Ids may be numbers or text, as in answers from a server. The cast lets text through, which the
 * type of a picked item forbids.
 */
const units = (...ids: (number | string)[]) => ids.map((value) => ({ value, name: String(value) }) as never)

test.each([
  ['somebody without a group', [], units(3), units(), true],
  ['an entry without targets', [1, 2], units(), units(), true],
  ['another group', [1, 2], units(3), units(), false],
  ['one of the groups, sent as text', [1, 2], units('2', 3), units(), true],
  ['a group that is meant and excluded', [1, 2], units(1), units(2), false],
  ['only others excluded', [1, 2], units(), units(4), true],
])('an entry is shown to whom it is meant for: %s', (_case, groups, targets, excluded, isShown) => {
  expect(isTargeted(groups, targets, excluded)).toBe(isShown)
})

test.each(['SHA-1', 'SHA-256', 'SHA-384', 'SHA-512'] as const)(
  'the address of the extranet is signed for one person and one moment, by %s',
  (digest) => {
    // The moment is part of the signature, so the clock is held still: 08:00 UTC on this day is
    // 1772438400 in seconds.
    vi.useFakeTimers({ now: new Date('2026-03-02T08:00:00Z') })
    const extranet = { host: 'extranet.test', key: '0123456789abcdef', digest, shortcut_type: '', label: '' }
    const address = signExtranetAddress(extranet, 'hélène@b.test')
    vi.useRealTimers()
    // Node calls the digest `SHA256` where the settings say `SHA-256`.
    const signature = createHash(digest.replace('-', ''))
      .update('hélène@b.test;1772438400;0123456789abcdef')
      .digest('hex')
    expect(address).toBe(`https://extranet.test/?t=${signature}&uid=hélène@b.test&d=1772438400`)
  },
)
