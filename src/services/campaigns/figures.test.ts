/*
 * Checks the result lines of campaigns and the value of their clicks, as French texts. Platform,
 * texts and page language are set again before each test, so a test may replace the texts without
 * touching the next one.
 */
import { beforeEach, expect, test } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import { Translate } from '@/core/translations/translate'
import french from '@/translations/fr/catalogue.json'
import own from '@/translations/fr/client.json'
import { getFigures, getROI } from './figures'
import type { Campaign } from './records'

beforeEach(() => {
  setUpPlatform()
  Translate.texts = french
  document.documentElement.lang = 'fr'
})

const of = (members: object) => ({ id: 1, title: '', ...members }) as Campaign
const words = (campaign: Campaign) => getFigures(campaign).map(({ text }) => text.replace(/\s/g, ' '))

test('clicks are worth what advertisements cost', () => {
  // The clicks of one network come as a string and must count too. WhatsApp has no cost, so its 99
  // clicks add nothing.
  const networks = [
    { name: 'facebook', clicks: '12' },
    { name: 'linkedin', clicks: 3 },
    { name: 'whatsapp', clicks: 99 },
  ]
  expect(getROI(of({ users: [{ networks }] })).replace(/\s/g, ' ')).toBe('26,70 €')
  expect(getROI(of({})).replace(/\s/g, ' ')).toBe('0,00 €')
  const many = [{ name: 'linkedin', clicks: 500 }]
  // Compared without replacing spaces, to fix the narrow space between thousands and the no-break
  // space before the euro sign. It also shows the cost of a LinkedIn click: 1250 / 500 = 2.50.
  expect(getROI(of({ users: [{ networks: many }] }))).toBe('1\u202f250,00\u00a0€')
})

// 40 right and 60 wrong answers make 100 tries, which is 2.00 for each of 50 people, and 40 / 50
// gives 80.00 percent.
test('a quiz tells how many tries it took, and nothing where nobody has counted', () => {
  const quiz = { type: 'product', total_answers_correct: 40, total_answers_incorrect: 60 }
  const counted = words(of({ ...quiz, total_unique_answers: 50 })).join(' ')
  expect(counted).toContain('2,00')
  expect(counted).toContain('80,00')
  expect(words(of(quiz))).toEqual([])
  expect(words(of({ type: 'social' }))).toEqual([])
})

test('one answer is no plural, and in French none is either', () => {
  Translate.texts = { ...french, ...own }
  expect([0, 1, 2].flatMap((submits_count) => words(of({ type: 'survey', submits_count })))).toEqual([
    '0 réponse',
    '1 réponse',
    '2 réponses',
  ])
})
