/*
 * Checks how an unsent answer to a step of a mission lives on while others change the same step.
 * Colleagues add photos or choose anew, managers rename or rearrange steps, and another window
 * writes to the same store. The tests change the mission or make a new one, call `beginAnswer`
 * again as a redrawn step would, and compare what is left. Answers outlast a single call, which is
 * why some tests forget theirs at the end.
 */
import '@/core/http'
import { expect, test, vi } from 'vitest'
import { nextTick } from 'vue'
import type { AnswerFile, Mission, MissionStep } from '@/services/missions/records'
import { tellPersonChange } from '@/core/user/person'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import {
  addFiles,
  addFilesOfColleagues,
  choose,
  followChoice,
  forgetAnswer,
  beginAnswer,
  getChoice,
  isLeftToSave,
  keyOf,
  openAnswers,
} from './answers'

vi.mock('@/presentation/images/chooseFiles')

const photo = (id: number): AnswerFile => ({ id, name: `${id}.jpg`, type: 'image/jpeg' })

test('what a colleague sends meanwhile joins the answer, and what one has taken out stays out', () => {
  const mission: Mission = { id: 1, title: 'Vitrine', steps: [{ id: 1, title: 'Photo', answer_files: [photo(1)] }] }
  const [step] = mission.steps!
  const answer = beginAnswer(mission, 0)
  // Takes out photo 1, which the step already had when the answer began.
  answer.files = []
  step.answer_files = [photo(1), photo(2)]
  // Twice, because the same files may be offered again: photo 2 must join only once, and photo 1
  // must not return.
  addFilesOfColleagues(answer, step)
  addFilesOfColleagues(answer, step)
  expect(beginAnswer(mission, 0).files).toEqual([photo(2)])
})

test('a photo that is taken while a colleague answers joins the answer that shows by then', async () => {
  const mission: Mission = { id: 6, title: 'Vitrine', steps: [{ id: 1, title: 'Photo' }] }
  beginAnswer(mission, 0)
  // Gets the resolver of the mocked choice, so that the test decides when the photo is taken.
  let take = (_photos: File[]) => {}
  vi.mocked(chooseFiles).mockReturnValue(new Promise((resolve) => (take = resolve)))
  const added = addFiles(mission, 0)
  // The colleague's photo arrives while the choice of files is still open. The answer that is
  // begun after it is the one that must get the new photo.
  mission.steps![0].answer_files = [photo(1)]
  const shown = beginAnswer(mission, 0)
  take([new File(['…'], '2.jpg', { type: 'image/jpeg' })])
  await added
  expect(shown.files.map(({ name }) => name)).toEqual(['2.jpg', '1.jpg'])
})

test('a remark that is taken back letter by letter stays open', () => {
  const mission: Mission = { id: 3, title: 'Vitrine', steps: [{ id: 1, title: 'Photo' }] }
  const answer = beginAnswer(mission, 0)
  // Typing and deleting leaves the remark as empty as at the start. `toBe` demands the same object
  // nevertheless, as a new one would cut off the field that is being written in.
  answer.comment = 'a'
  answer.comment = ''
  expect(beginAnswer(mission, 0)).toBe(answer)
})

test('what a store has answered stays chosen when a manager corrects its words', () => {
  // Both missions have the same ids and differ only in the title of the first choice. The position
  // 0 was stored by the store, not chosen here, and must survive the correction.
  const ask = (title: string): Mission => ({
    id: 5,
    title: 'Vitrine',
    steps: [{ id: 1, title: 'Vitres', answer: 0, answers: [{ title }, { title: 'Sales' }] }],
  })
  beginAnswer(ask('Propre'), 0)
  const corrected = ask('Propres')
  const answer = beginAnswer(corrected, 0)
  followChoice(answer, corrected.steps![0])
  expect(answer.answer).toBe(0)
})

test('what another window has written since outlasts the answer that was sent from here', async () => {
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  tellPersonChange()
  const mission: Mission = { id: 4, title: 'Vitrine', steps: [{ id: 1, title: 'Photo' }] }
  beginAnswer(mission, 0).comment = 'Fait'
  // Gives whatever reacts to the changed remark a tick to run before the stored answer is read.
  await nextTick()
  const key = keyOf(mission, 0)
  // A second opening of the store plays the part of the other window.
  const other = openAnswers()
  other.set(key, { ...other.get(key)!, comment: 'Fait, sauf la porte' })
  beginAnswer(mission, 0) // its step is drawn anew
  // Forgetting is what follows a sent answer. The entry no longer holds what was written here, so
  // it has to stay.
  forgetAnswer(key)
  expect(openAnswers().get(key)?.comment).toBe('Fait, sauf la porte')
  User.user = null
})

test('what another window has begun shows once the step is opened again', () => {
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  tellPersonChange()
  const mission: Mission = { id: 5, title: 'Vitrine', steps: [{ id: 1, title: 'Photo' }] }
  const { answer, seen } = beginAnswer(mission, 0)
  // Writes an entry as the other window would, with `answer` and `seen` taken from the answer that
  // was begun here, so that only the remark is new.
  openAnswers().set(keyOf(mission, 0), { answer, seen, files: [], comment: 'Fait', asked: 'Photo' })
  expect(beginAnswer(mission, 0).comment).toBe('Fait')
  User.user = null
})

test('what is begun stays with its step and its choice while a manager still arranges them', () => {
  // Each step is given as its title followed by its choices, and its id is merely its position.
  // Rearranged steps therefore change their ids, and the title has to tell which is which.
  const ask = (...steps: [title: string, ...choices: string[]][]): Mission => ({
    id: 2,
    title: 'Tour du parc',
    steps: steps.map(([title, ...choices], id) => ({ id, title, answers: choices.map((each) => ({ title: each })) })),
  })
  const begin = (mission: Mission, index: number, choice: number) =>
    choose(beginAnswer(mission, index), mission.steps![index], choice)
  const first = ask(['Allées', 'Propres', 'Sales'], ['Bassin', 'Plein', 'Vide'], ['Photo'])
  // Chooses "Propres" for "Allées" and "Vide" for "Bassin".
  begin(first, 0, 0)
  begin(first, 1, 1)
  const read = (mission: Mission) =>
    mission.steps!.map((step, index) => {
      const answer = beginAnswer(mission, index)
      followChoice(answer, step)
      // Without a choice the index is -1, which finds nothing and reads as undefined.
      return step.answers![answer.answer ?? -1]?.title
    })
  // "Bassin" moves from second to first and "Vide" from position 1 to 2, yet the choice holds.
  // "Serre" is new and has none, although it now stands where "Bassin" stood.
  expect(read(ask(['Bassin', 'À sec', 'Plein', 'Vide'], ['Serre', 'Ouverte'], ['Allées', 'Propres']))).toEqual([
    'Vide',
    undefined,
    'Propres',
  ])
  // A corrected title takes nothing away, and a choice that is gone is made anew.
  expect(read(ask(['Les allées', 'Propres', 'Sales'], ['Bassin', 'Plein']))).toEqual(['Propres', undefined])
})

test('a photo that was stored while its answer got lost is there once', () => {
  const step: MissionStep = { id: 1, title: 'Vitrine', answer_files: [photo(1)] }
  const mission: Mission = { id: 9, title: 'Vitrine', steps: [step] }
  const answer = beginAnswer(mission, 0)
  // A new photo has no id yet; `hard_name` is all that it shares with its stored copy.
  answer.files.push({ name: 'neuf.jpg', type: 'image/jpeg', hard_name: 'a1' })
  const stored = { ...photo(2), hard_name: 'a1' }
  // The stored copy takes the place of the new photo, and photo 3 of a colleague joins: three
  // files, not four.
  addFilesOfColleagues(answer, { ...step, answer_files: [photo(1), stored, photo(3)] })
  expect(answer.files).toEqual([photo(1), stored, photo(3)])
  forgetAnswer(keyOf(mission, 0))
})

type Answer = ReturnType<typeof beginAnswer>
const chooseThursday = (answer: Answer, step: MissionStep) => void choose(answer, step, 0)
const addPhoto = (answer: Answer) => void answer.files.push({ name: 'neuf.jpg', type: 'image/jpeg' })
// Each case has a name, what is done to the answer, what changes in the step afterwards, the title
// that then counts as chosen, and whether something is left to save. All begin with "Vendredi", at
// position 1, and one photo. In the third, "Jeudi" is chosen here, but the step moves on to
// position 2, so "Samedi" counts and nothing is left.
test.each<[string, typeof chooseThursday, Partial<MissionStep>, string, boolean]>([
  ['nothing of an untouched step', () => {}, { answer_files: [photo(1), photo(2)] }, 'Vendredi', false],
  ['a choice', chooseThursday, {}, 'Jeudi', true],
  ['no choice where a colleague has chosen anew since', chooseThursday, { answer: 2 }, 'Samedi', false],
  ['a photo, beside what a colleague has chosen since', addPhoto, { answer: 2 }, 'Samedi', true],
  ['that a photo was taken away', (answer) => void answer.files.pop(), {}, 'Vendredi', true],
])('with the whole leaves %s', (_, begin, since, choice, isLeft) => {
  const answers = ['Jeudi', 'Vendredi', 'Samedi'].map((title) => ({ title }))
  const step: MissionStep = { id: 1, title: 'Soirée', answers, answer: 1, answer_files: [photo(1)] }
  const mission: Mission = { id: 8, title: 'Vitrine', submit_level: { id: 2, name: 'Nantes' }, steps: [step] }
  begin(beginAnswer(mission, 0), step)
  // Changes the step in place after the answer has begun, so the answer has seen the former state.
  Object.assign(step, since)
  expect([answers[getChoice(mission, 0)!].title, isLeftToSave(mission, 0)]).toEqual([choice, isLeft])
  // All cases use mission 8, and without this the next one would begin with the answer of the one
  // before.
  forgetAnswer(keyOf(mission, 0))
})
