/*
 * Checks which answers findLostAnswers reports once a survey has changed. Each row holds a name,
 * the question as answered, the question as it is now or null if it is gone, and the text expected
 * back.
 */
import { expect, test } from 'vitest'
import type { CampaignQuestion, QuestionKind } from '@/services/campaigns/records'
import { findLostAnswers } from './lostAnswers'

/**
 * A null kind leaves the type out altogether, which covers questions that have none.
 */
const ask = (kind: QuestionKind | null, more: Partial<CampaignQuestion> = {}): CampaignQuestion => ({
  id: 1,
  title: 'Q',
  ...(kind && { type: { type: kind } }),
  ...more,
})
/**
 * Answers refer to positions, but the ids tell whether a choice still exists: "café" moves from
 * position 1 to 0 and isn't lost.
 */
const offer = (...ids: string[]) => ({ answers: ids.map((id) => ({ id, title: `Le ${id}` })) })
const scale = (max: number) => ({ answers: [{ min: 0, max }] })

// Positions count from 0 but otherIndex from 1, so otherIndex 1 goes with answer 0. The unmoved
// slider stands at 5, the middle of 0 to 10, and isn't reported even though its question is gone.
test.each<[string, CampaignQuestion, CampaignQuestion | null, string]>([
  ['a choice whose question is gone', ask('radio', { ...offer('thé', 'café'), answer: 1 }), null, 'Le café'],
  ['a choice that is gone', ask(null, { ...offer('thé', 'café'), answer: 1 }), ask(null, offer('thé')), 'Le café'],
  ['a choice that has moved', ask('radio', { ...offer('thé', 'café'), answer: 1 }), ask('radio', offer('café')), ''],
  [
    'one of several ticks',
    ask('checkbox', { ...offer('thé', 'café', 'lait'), answer: { 0: true, 1: true, 2: false } }),
    ask('checkbox', offer('café')),
    'Le thé',
  ],
  ['own words', ask('radio', { ...offer('x'), otherIndex: 1, otherIndexValue: 'Un jus', answer: 0 }), null, 'Un jus'],
  ['points', ask('division', { ...offer('thé', 'café'), answer: { 0: 7, 1: 0 } }), null, 'Le thé : 7'],
  ['words that are a choice by now', ask('text', { answer: 'Oui' }), ask('radio', offer('thé')), 'Oui'],
  ['words that are still asked for', ask('text', { answer: 'Oui' }), ask('text'), ''],
  ['a number that is too high', ask('range', { ...scale(10), answer: 8 }), ask('range', scale(5)), '8'],
  ['a slider that nobody has moved', ask('range', { ...scale(10), answer: 5 }), null, ''],
  ['a file', ask('file', { files: [{ name: 'plan.pdf' }] as never }), null, 'plan.pdf'],
])('tells what a changed survey no longer takes: %s', (_, given, now, text) => {
  const lost = findLostAnswers([given], now ? [now] : [])
  // The non-breaking space becomes an ordinary one so that rows such as "Le thé : 7" can be typed
  // plainly. A row without a text expects an empty list.
  expect(lost.map((answer) => answer.text.replace('\u00a0', ' '))).toEqual(text ? [text] : [])
})
