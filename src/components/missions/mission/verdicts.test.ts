/*
 * Checks how a reviewer's verdict and the remark beside it travel together. Requests get canned
 * replies and are listed in the order they leave; prompts are taken off `Alert.alerts` and
 * confirmed by the test itself. The steps have different ids because drafts of step comments are
 * kept by step id alone, so one test's words can't turn up in another's prompt.
 */
import { expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import type { AlertEntryOf } from '@/core/alert/records'
import { setUpPlatform } from '@/core/config/setup'
import { answerRequests } from '@/core/testing'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import type { Mission } from '@/services/missions/records'
import { judgeStep } from './verdicts'
import { addComment, getDraftKey, openDrafts } from './work'

const commented = 'POST /campaigns/comments'
const read = 'GET /dashboard/mission/full/realization/1'
const reviewed = 'POST /dashboard/reviews/missions/campaigns/submits'

test('while the remark to a verdict is on its way, nobody gives another verdict', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  // The promise below puts its own `resolve` here, so that the comment stays on its way until the
  // test lets it arrive.
  let arrive = (_comment: object) => {}
  const mission = { id: 1, title: 'Vitrine', submit_level: { id: 2 }, steps: [{ id: 3 }] } as unknown as Mission
  const requests = answerRequests({
    [read]: { realizations: { 1: { 2: mission } } },
    [commented]: new Promise((resolve) => (arrive = resolve)),
    [reviewed]: { last_history: { status: 'TO_BE_IMPROVED' } },
  })
  // Not awaited: it ends only after the prompt is confirmed and the comment has arrived, both of
  // which happen further down.
  const judged = judgeStep(mission, 0, 'TO_BE_IMPROVED')
  await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
  const prompt = Alert.alerts.pop() as AlertEntryOf<'textarea'>
  prompt.confirm([{ label: '', value: 'Plus près' }])
  // Two reads and the comment. The verdict itself is not among them, since `explain` still waits
  // for the comment's reply.
  await vi.waitFor(() => expect(requests).toHaveLength(3))
  // The first verdict still occupies the step, so this one gives false at once and leaves no
  // request, as the list below shows.
  expect(await judgeStep(mission, 0, 'VALIDATED')).toBe(false)
  arrive({ id: 9 })
  expect(await judged).toBe(true)
  expect(requests.map(({ name }) => name)).toEqual([read, read, commented, reviewed])
  expect(mission.steps![0]).toMatchObject({ comments: [{ id: 9 }], last_history: { status: 'TO_BE_IMPROVED' } })
})

test('what somebody has written beside their decision is offered to go along with it', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: ['HAS_DISABLE_DATA_OBFUSCATION'] } as unknown as UserRecord
  const mission = { id: 7, title: 'Vitrine', submit_level: { id: 2 }, steps: [{ id: 8 }] } as unknown as Mission
  const requests = answerRequests({
    'GET /dashboard/mission/full/realization/7': { realizations: { 7: { 2: mission } } },
    [commented]: { id: 9 },
    [reviewed]: { last_history: { status: 'VALIDATED' } },
  })
  const key = getDraftKey(mission, mission.steps![0])
  // Stands for words typed beside the step but never sent.
  openDrafts().set(key, { text: 'Bravo' })
  const judged = judgeStep(mission, 0, 'VALIDATED')
  await vi.waitFor(() => expect(Alert.alerts).toHaveLength(1))
  const prompt = Alert.alerts.pop() as AlertEntryOf<'textarea'>
  // Approving asks for no remark by itself, so this prompt is there only because of the draft. Its
  // fields are handed back unchanged, which sends the draft's own words.
  prompt.confirm(prompt.textAreas!)
  expect(await judged).toBe(true)
  expect(requests.find(({ name }) => name === commented)!.body).toContain('Bravo')
  expect(openDrafts().get(key)).toBeNull()
})

test('a comment that is on its way is not offered again', async () => {
  setUpPlatform()
  User.user = { id: 1, roles: [] } as unknown as UserRecord
  const mission = { id: 10, title: 'Vitrine', submit_level: { id: 2 }, steps: [{ id: 11 }] } as unknown as Mission
  let arrive = (_comment: object) => {}
  const requests = answerRequests({
    'GET /dashboard/mission/full/realization/10': { realizations: { 10: { 2: mission } } },
    [commented]: new Promise((resolve) => (arrive = resolve)),
    [reviewed]: { last_history: { status: 'VALIDATED' } },
  })
  const [step] = mission.steps!
  const [drafts, key] = [openDrafts(), getDraftKey(mission, step)]
  drafts.set(key, { text: 'Bravo' })
  // The draft is still there while the comment travels. Were `explain` to read it at once, it
  // would open a prompt that nobody here answers, and the verdict would never end.
  void addComment(mission, step, 'Bravo').then(() => drafts.remove(key))
  const judged = judgeStep(mission, 0, 'VALIDATED')
  // Later than the 50 that `explain` waits between two looks at the running comment.
  setTimeout(() => arrive({ id: 9 }), 100)
  expect(await judged).toBe(true)
  expect(requests.filter(({ name }) => name === commented)).toHaveLength(1)
})
