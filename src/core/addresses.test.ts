import { expect, it } from 'vitest'
import { completeAddress } from './addresses'

it.each([
  [' example.org/a?b=1 ', 'https://example.org/a?b=1'],
  ['www.orival.local:8080', 'https://www.orival.local:8080'],
  ['intranet/été', 'https://intranet/été'],
  ['rh@example.org', 'mailto:rh@example.org'],
  ['http://example.org', 'http://example.org'],
  ['tel:112', 'tel:112'],
  ['/posts/12', '/posts/12'],
  ['voir le site', 'voir le site'],
  ['', ''],
])('completes the address "%s" to "%s"', (typed, address) => expect(completeAddress(typed)).toBe(address))
