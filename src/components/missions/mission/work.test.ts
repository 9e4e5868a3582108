/*
 * Runs `saveStep` and `sendMission` against canned replies and checks which requests leave, in
 * what order and with what bodies. Answers are begun with `beginAnswer`, then changed in place;
 * the save finds the same object again by mission, level and step. That memory belongs to the
 * module and not to a test, which is why the scenarios use different mission ids.
 */
import { expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { Modal } from '@/core/modal/modal'
import { answerRequests, refuse, type SentRequest } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Mission } from '@/services/missions/records'
import { Missions } from '@/components/missions/missions'
import { beginAnswer, choose } from './answers'
import { saveStep, sendMission } from './work'

// Before it posts, `saveStep` reads the mission anew. A 500 stops it there, while after a 403 it
// goes on with the mission it was given.
test.each([
  ['waits while nobody can tell what a colleague has added', 500, false],
  ['leaves where the server doesn’t tell this person', 403, true],
])('an answer to a step %s', async (_, status, isSent) => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const mission = { id: 5, title: 'Vitrine', submit_level: { id: 2 }, steps: [{ id: 3, title: 'Photo' }] }
  const requests = answerRequests({
    'GET /dashboard/mission/realization/rm/5': refuse(status),
    'POST /dashboard/missions/campaigns/submits': 'ok',
  })
  expect(await saveStep(mission as unknown as Mission, 0)).toBe(isSent)
  expect(requests.some(({ name }) => name.startsWith('POST'))).toBe(isSent)
})

test('what is written after a failed save goes along with the next one', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: ['HAS_DISABLE_DATA_OBFUSCATION'] } as unknown as UserRecord
  const mission = { id: 6, title: 'Vitrine', submit_level: { id: 2 }, steps: [{ id: 3, title: 'Photo' }] }
  const answers: Record<string, unknown> = {
    'GET /dashboard/mission/realization/rm/6': refuse(500),
    'POST /dashboard/missions/campaigns/submits': 'ok',
  }
  const requests = answerRequests(answers)
  // This very object has to survive the failed save: an answer is forgotten only once the server
  // has accepted it.
  const shown = beginAnswer(mission as unknown as Mission, 0)
  expect(await saveStep(mission as unknown as Mission, 0)).toBe(false)
  shown.comment = 'Fait'
  // Replaces the reply in the object that `answerRequests` was given, so that the second attempt
  // can read the mission.
  answers['GET /dashboard/mission/realization/rm/6'] = mission
  expect(await saveStep(mission as unknown as Mission, 0)).toBe(true)
  expect(requests.at(-1)!.body).toContain('"comment":"Fait"')
})

const saved = 'POST /dashboard/missions/campaigns/submits'
const sent = 'POST /dashboard/missions/campaigns/histories/tos/reviews'
const photo = (id: number) => ({ id, name: `${id}.jpg`, type: 'image/jpeg' })

/** A mission whose two steps are answered: the second one with a photo, which it needs. */
function setUpAnswered(id: number, answers: Record<string, unknown> = {}) {
  setUpPlatform()
  User.user = { id: 1, roles: ['HAS_DISABLE_DATA_OBFUSCATION'] } as unknown as UserRecord
  // Mission 20 gets steps 200 and 201. Drafts of comments are kept by step id, so the ids must
  // differ between missions too.
  const evening = { id: 10 * id, title: 'Soirée', answers: [{ title: 'Jeudi' }, { title: 'Samedi' }], answer: 0 }
  const window = { id: 10 * id + 1, title: 'Vitrine', answer: 0, answer_files: [photo(1)], mandatoryFile: true }
  const steps = [evening, window].map((step) => ({ ...step, user: { id: 1 } }))
  const mission = reactive({ id, title: 'Vitrine', submit_level: { id: 2 }, steps }) as unknown as Mission
  // The server's copy is cloned from the plain steps: the reactive mission writes through to the
  // same objects, and a save would otherwise change what the server tells.
  const requests = answerRequests({
    [`GET /dashboard/mission/realization/rm/${id}`]: structuredClone({ id, steps }),
    [saved]: 'ok',
    [sent]: { status: 'WAITING_FOR_REVIEW' },
    ...answers,
  })
  const getWrites = () =>
    requests.flatMap(({ name, body }) => (name.startsWith('POST') ? [[name, JSON.parse(`${body}`)]] : []))
  return { mission, getWrites }
}

test('a mission takes along what has been begun, after a save that is under way, and nothing else', async () => {
  let arrive = (_reply: string) => {}
  // Holds a single reply: the first save waits for it, and later ones find the list empty and get
  // "ok".
  const replies = [new Promise((resolve) => (arrive = resolve))]
  const { mission, getWrites } = setUpAnswered(20, { [saved]: () => replies.pop() ?? 'ok' })
  // The store has chosen 0, so choosing 1 makes this an answer that is begun and worth saving.
  choose(beginAnswer(mission, 0), mission.steps![0], 1)
  void saveStep(mission, 0)
  const isSent = sendMission(mission)
  await vi.waitFor(() => expect(getWrites()).toHaveLength(1))
  // Long enough for `sendMission` to look again, every 50, whether the save still runs. It must
  // not post a second one.
  await new Promise((resolve) => setTimeout(resolve, 100))
  expect(getWrites()).toHaveLength(1)
  arrive('ok')
  expect(await isSent).toBeNull()
  // Step 0 was saved once, by the save already under way, and the untouched second step needed
  // none.
  expect(getWrites()).toMatchObject([
    [saved, { stepIndex: 0, answer: 1 }],
    [sent, {}],
  ])
  expect(mission.last_history?.status).toBe('WAITING_FOR_REVIEW')
})

test('a comment that was stored while its answer got lost is there once', async () => {
  const texts: (string | null)[] = []
  const { mission } = setUpAnswered(24, {
    'GET /dashboard/mission/realization/rm/24': () => {
      // The server's comments grow with each save, and their place in the list serves as id.
      const comments = texts.map((content, id) => ({ id, content, user: { id: 1 } }))
      return { ...mission, steps: mission.steps!.map((step) => ({ ...step, comments })) }
    },
    [saved]: ({ body }: SentRequest) => {
      texts.push((JSON.parse(`${body}`) as { comment: string | null }).comment)
      return 'ok'
    },
  })
  Object.assign(beginAnswer(mission, 0), { comment: 'Il manque un spot ' })
  // As if an earlier save had been stored and its reply lost. The draft ends in a space and the
  // stored text doesn't: they match because the draft is trimmed before comparing. The shown step
  // doesn't know this comment, so it counts as arrived and the save carries null instead.
  texts.push('Il manque un spot')
  await saveStep(mission, 0)
  expect(texts).toEqual(['Il manque un spot', null])
})

test('photos of colleagues count before one is called missing, and what lacks one holds the mission up', async () => {
  const joined = setUpAnswered(21, {
    'GET /dashboard/mission/realization/rm/21': () => {
      // Read only when the request comes, by which time `joined` has been assigned.
      const [evening, window] = joined.mission.steps!
      return { ...joined.mission, steps: [evening, { ...window, answer_files: [photo(1), photo(2)] }] }
    },
  })
  // Photo 1 is taken away, which leaves a step that needs a file with none. The save then finds
  // photo 2, unknown to this answer, and adds it before checking what is missing, so only photo 2
  // leaves.
  beginAnswer(joined.mission, 1).files = []
  expect(await sendMission(joined.mission)).toBeNull()
  expect(joined.getWrites()).toMatchObject([
    [saved, { answer_files: [photo(2)] }],
    [sent, {}],
  ])

  const { mission, getWrites } = setUpAnswered(22)
  choose(beginAnswer(mission, 0), mission.steps![0], 1)
  beginAnswer(mission, 1).files = []
  // The index of the step without its photo. Step 0 was saved before it and stays saved, but the
  // mission isn't sent.
  expect(await sendMission(mission)).toBe(1)
  expect(getWrites()).toMatchObject([[saved, { stepIndex: 0 }]])
  expect(Alert.alerts.pop()).toMatchObject({ title: 'Vitrine', text: 'UI_ADD_FILE_FIRST' })
})

test('a mission that is with its reviewer by now shows as it is', async () => {
  const status = 'WAITING_FOR_REVIEW'
  const { mission: read } = setUpAnswered(23, {
    'GET /dashboard/mission/realization/rm/23': () => ({ ...read, last_history: { status } }),
    [saved]: refuse(409, { error: 'MISSION_IN_REVIEW' }),
  })
  // Together with the mocked dialog below, this makes the mission count as open on screen;
  // otherwise `renew` would leave it as it is.
  const mission = (Missions.selectedMission = await Missions.keepOne(read))
  vi.spyOn(Modal, 'isOpen').mockReturnValue(true)
  choose(beginAnswer(mission, 0), mission.steps![0], 1)
  // Step 0 did hold the mission up, but the renewed mission is no longer open, so no step is
  // named.
  expect(await sendMission(mission)).toBeNull()
  expect(mission.last_history?.status).toBe(status)
})
