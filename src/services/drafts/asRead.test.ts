/*
 * Checks that a sent text and its stored form reduce to the same reading.
 */
import { expect, test } from 'vitest'
import { asRead } from './asRead'

test.each([
  ["l'été", 'l&#039;été'],
  ['Bonjour \n', 'Bonjour'],
  ['<p>Un&nbsp;mot</p><p>Deux</p>', '<p>Un mot</p>\n<p>Deux</p>'],
  ['un\ndeux', 'un<br />deux'],
  ['a <b> c & d', 'a &lt;b&gt; c &amp; d'],
])('%j comes back as %j, and reads the same', (sent, stored) => {
  expect(asRead(sent)).toBe(asRead(stored))
  // Rules out a reduction that makes all texts equal.
  expect(asRead(`${sent}!`)).not.toBe(asRead(stored))
})
