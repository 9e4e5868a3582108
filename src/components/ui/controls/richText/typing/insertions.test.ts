/*
 * Checks that video pages become player addresses whatever other parameters they carry, and that a
 * player's own address comes back unchanged.
 */
import { expect, it } from 'vitest'
import { toPlayerAddress } from './insertions'

it.each([
  ['https://www.youtube.com/watch?t=3&v=a-B_1', 'https://www.youtube.com/embed/a-B_1'],
  ['https://youtu.be/a-B_1?si=x', 'https://www.youtube.com/embed/a-B_1'],
  ['https://vimeo.com/12', 'https://player.vimeo.com/video/12'],
  ['https://player.vimeo.com/video/12', 'https://player.vimeo.com/video/12'],
])('finds for %s the player %s', (page, player) => expect(toPlayerAddress(page)).toBe(player))
