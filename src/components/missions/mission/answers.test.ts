import '@/core/http'
import { expect, test } from 'vitest'
import type { AnswerFile, Mission } from '@/services/missions/records'
import { getAnswer, addFilesOfColleagues } from './answers'

const photo = (id: number): AnswerFile => ({ id, name: `${id}.jpg`, type: 'image/jpeg' })

test('what a colleague sends meanwhile joins the answer, and what one has taken out stays out', () => {
  const mission: Mission = { id: 1, title: 'Vitrine', steps: [{ id: 1, title: 'Photo', answer_files: [photo(1)] }] }
  const [step] = mission.steps!
  const answer = getAnswer(mission, 0)
  answer.files = []
  step.answer_files = [photo(1), photo(2)]
  addFilesOfColleagues(answer, step)
  addFilesOfColleagues(answer, step)
  expect(getAnswer(mission, 0).files).toEqual([photo(2)])
})
