/*
 * Checks how a typed link address is completed and how the page of a video becomes the address of
 * its player, each by pairs of input and exact result.
 */
import { expect, it } from 'vitest'
import { completeAddress, toPlayerAddress } from './insertions'

it.each([
  ['example.org/a', 'https://example.org/a'],
  ['rh@example.org', 'mailto:rh@example.org'],
  ['http://example.org', 'http://example.org'],
  ['tel:+33123456789', 'tel:+33123456789'],
  ['/posts/12', '/posts/12'],
])('completes the address %s to %s', (written, address) => expect(completeAddress(written)).toBe(address))

// Parameters other than v don't reach the player, wherever they stand.
it.each([
  ['https://www.youtube.com/watch?t=3&v=a-B_1', 'https://www.youtube.com/embed/a-B_1'],
  ['https://youtu.be/a-B_1?si=x', 'https://www.youtube.com/embed/a-B_1'],
  ['https://vimeo.com/12', 'https://player.vimeo.com/video/12'],
  ['https://player.vimeo.com/video/12', 'https://player.vimeo.com/video/12'],
])('finds for %s the player %s', (page, player) => expect(toPlayerAddress(page)).toBe(player))
