/*
 * Presses choices faster than the server answers them, and checks what is sent, shown, completed
 * and returned. A fake record keeps each request open until the test settles it, so a test decides
 * what happens while one is under way. The later tests cover a server that stores another value, a
 * line that is cut, and double clicks. The toast spy and the connection are shared by all tests,
 * so calls are cleared before each.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { setUpPlatform } from '@/core/config/setup'
import { announceFirstScreen } from '@/core/firstScreen'
import { wait } from '@/core/later'
import { Connection } from '@/core/sending/connection'
import type { UserRecord } from '@/core/user/records'
import { User } from '@/core/user/user'
import { isActing } from './actions'
import { choose } from './choices'

beforeEach(() => {
  setUpPlatform()
  announceFirstScreen()
  User.user = { id: 1 } as UserRecord
  // The spy outlives a test, so without the reset the toasts of earlier rows would add to the
  // count expected below.
  vi.spyOn(Alert, 'showToast')
    .mockReset()
    .mockImplementation(() => {})
})

/** A record with a choice that the server answers one after the other, as the test says. */
function createRecord(stored = 'a') {
  const record = reactive({ value: stored })
  const sent: string[] = []
  const completed: string[] = []
  const answers: ((failure?: unknown) => void)[] = []
  const pick = (to: string) =>
    choose(record, 'value', {
      from: record.value,
      to,
      show: (value) => (record.value = value),
      send: (value, from) =>
        new Promise<void>((resolve, reject) => {
          sent.push(`${from}${value}`)
          // Leaves the request pending and hands its outcome to `answer`, which settles the oldest
          // first.
          answers.push((failure) => (failure ? reject(failure) : resolve()))
        }),
      done: 'SETTINGS_SAVED',
      complete: () => completed.push(to),
      failed: 'TRY_AGAIN',
    })
  const answer = async (failure?: unknown) => {
    // A following request leaves only after the one before it has ended, so there may be nothing
    // to answer yet.
    await vi.waitFor(() => expect(answers).not.toHaveLength(0))
    answers.shift()!(failure)
    // Lets what follows the answer run, such as the next request or the final value, before the
    // test goes on.
    await wait(0)
  }
  return { record, sent, completed, pick, answer }
}
/**
 * After a 403 the old value surely still stands, so going back to it needs no request. After a 500
 * either value may be stored, so "a" is sent again, as "aa".
 */
const refusal = { status: 403, data: null }
const unclear = { status: 500, data: null }

// In the first row "b" leaves at once as "ab"; "c" is replaced by "d" while waiting, so "bd"
// follows and "c" is never sent. The last column counts toasts: one for the whole series, however
// many requests it took.
test.each([
  // what is pressed while the first is under way, its answers, what leaves, what shows at the end, what is completed, and the results
  ['the last one counts', 'bcd', [undefined, undefined], ['ab', 'bd'], 'd', 'd', [true, true, true], 1],
  ['back to what it was', 'ba', [undefined, undefined], ['ab', 'ba'], 'a', 'a', [true, true], 1],
  ['the same again', 'bb', [undefined], ['ab'], 'b', 'b', [true, true], 1],
  ['another, and the first again', 'bcb', [undefined], ['ab'], 'b', 'b', [true, true, true], 1],
  ['back, and the first is refused', 'ba', [refusal], ['ab'], 'a', '', [true, true], 0],
  ['another, and the first is refused', 'bc', [refusal, undefined], ['ab', 'ac'], 'c', 'c', [true, true], 1],
  ['the last one is refused', 'bc', [undefined, refusal], ['ab', 'bc'], 'b', 'b', [true, false], 1],
  [
    'back, and nobody knows whether the first arrived',
    'ba',
    [unclear, undefined],
    ['ab', 'aa'],
    'a',
    'a',
    [true, true],
    1,
  ],
])('%s', async (_, picked, answers, sent, end, done, results, told) => {
  const { record, pick, answer, completed, sent: left } = createRecord()
  // Nothing is awaited between presses, so all but the first fall while its request is open. Each
  // must show at once, before any answer.
  const presses = [...picked].map((value) => {
    const isDone = pick(value)
    expect(record.value).toBe(value)
    return isDone
  })
  for (const each of answers) await answer(each)
  expect(await Promise.all(presses)).toEqual(results)
  expect([left, record.value, completed.join(), isActing(record, 'value')]).toEqual([sent, end, done, false])
  expect(Alert.showToast).toHaveBeenCalledTimes(told)
})

test('an answer ends a choice, also where something else is stored, and another press sends again', async () => {
  const record = reactive({ value: 'a' })
  const sent: string[] = []
  const pick = (to: string) =>
    choose(record, 'value', {
      from: record.value,
      to,
      show: (value) => (record.value = value),
      send: async (value, from) => void sent.push(`${from}${value}`),
      settle: () => 'x',
    })
  expect([await pick('b'), record.value, sent]).toEqual([true, 'x', ['ab']])
  // The second press starts from the "x" that was settled on, so "b" is a change again and leaves
  // as "xb".
  expect([await pick('b'), record.value, sent]).toEqual([true, 'x', ['ab', 'xb']])
})

test('what is taken back before the line returns never leaves', async () => {
  const { record, pick, answer, sent } = createRecord()
  Connection.isCut = true
  const presses = [pick('b'), pick('a')]
  expect(await Promise.all(presses)).toEqual([true, true])
  expect([sent, record.value]).toEqual([[], 'a'])
  const other = pick('c')
  // The noted answer ends the cut, and only then does the waiting "c" leave; until here `answer`
  // would find no request.
  Connection.noteAnswer(Infinity)
  await answer()
  expect([await other, sent]).toEqual([true, ['ac']])
})

test('a double click on a switch counts once, and two presses count twice', async () => {
  const record = reactive({ isOn: false })
  const sent: boolean[] = []
  const flip = () =>
    choose(record, 'switch', {
      from: record.isOn,
      to: !record.isOn,
      show: (isOn) => (record.isOn = isOn),
      send: async (isOn) => void sent.push(isOn),
    })
  const press = (detail: number) => dispatchEvent(new MouseEvent('mousedown', { detail }))
  press(1)
  await flip()
  press(2)
  // The first flip is already complete, so it is the click count of 2 that makes this one return
  // false and send nothing.
  expect([await flip(), record.isOn, sent]).toEqual([false, true, [true]])
  await wait(360)
  press(2) // browsers call it a double click for half a second
  // The click count is 2 again, but enough time has passed, so the press counts and switches back.
  expect([await flip(), record.isOn, sent]).toEqual([true, false, [true, false]])
})
