/*
 * Mounts a quiz question by itself and checks when the note about the person's name shows: on the
 * last question, unless it is locked.
 */
import { expect, test } from 'vitest'
import { createApp } from 'vue'
import { Translate } from '@/core/translations/translate'
import type { Campaign } from '@/services/campaigns/records'
import QuizQuestion from './QuizQuestion.vue'

test('whoever is about to send a quiz reads that managers see whose result it is', () => {
  Translate.texts = { UI_ANSWERS_BEAR_NAME: 'À votre nom' }
  const questions = [{ title: 'Semis' }, { title: 'Récolte' }]
  const read = (step: number, isLocked: boolean) => {
    const props = {
      campaign: { id: 1, questions } as Campaign,
      question: questions[step],
      step,
      isLocked,
      choice: null,
    }
    const place = document.createElement('div')
    const app = createApp(QuizQuestion, props)
    app.mount(place)
    // Read before `unmount`, which empties the place.
    const text = place.textContent
    app.unmount()
    return text?.includes('À votre nom')
  }
  // Step 0 of two isn't the last; step 1 is, but shows no note once locked.
  expect([read(0, false), read(1, false), read(1, true)]).toEqual([false, true, false])
})
