/*
 * With case and accents ignored, "ete" comes before "etude"; 2 precedes 10 by value.
 */
import { expect, test } from 'vitest'
import { compareTexts } from './compareTexts'

test('texts stand in the order in which people look for them', () => {
  const texts = ['n° 10', 'zone', 'Étude', 'N° 2', 'été']
  expect(texts.sort(compareTexts)).toEqual(['été', 'Étude', 'N° 2', 'n° 10', 'zone'])
})
