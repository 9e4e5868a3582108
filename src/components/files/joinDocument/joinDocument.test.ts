/*
 * Follows requests for files from the choice to the answer, with and without the dialog, and for
 * forms that hold the files themselves. Choosing and uploading are mocked and the clock is fake,
 * so each test decides when files arrive and advances the time to let promises and uploads go on.
 * `JoinDocument` is shared by the tests, so whatever one leaves behind is cancelled before the
 * next.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { QVDevice } from '@/core/device/device'
import type { DeviceRecord } from '@/core/device/records'
import { Broadcast, type Begun } from '@/core/dispatcher'
import { toModalRecord, Modal } from '@/core/modal/modal'
import { upload } from '@/core/sending/upload'
import { person } from '@/core/user/person'
import { chooseFiles } from '@/presentation/images/chooseFiles'
import { wait } from '@/core/later'
import { act } from '@/services/actions'
import { settleFiles } from '@/services/files/uploads/uploads'
import { JoinDocument } from './joinDocument'
import { joinFiles } from './joinFiles'
import * as posters from './posters'

vi.mock('@/core/sending/upload')
vi.mock('@/presentation/images/chooseFiles')

/**
 * Under the default limits the text may be sent and the program is refused, which gives the tests
 * one file of each kind.
 */
const [text, program] = ['a.txt', 'setup.exe'].map((name) => new File(['a'], name))
/**
 * Answers a single call of `chooseFiles`, in the order queued; further calls get the default from
 * `beforeEach`.
 */
const choose = (...files: File[]) => vi.mocked(chooseFiles).mockResolvedValueOnce(files)
const toldTexts = () => Alert.alerts.map((entry) => entry.type === 'toast' && entry.text)

beforeEach(() => {
  vi.useFakeTimers()
  // Ends a request that the previous test left open; the timers are then run so that nothing of it
  // fires later.
  JoinDocument.cancel()
  vi.runAllTimers()
  Modal.register(toModalRecord('join_document'))
  Alert.alerts = []
  // A choice that never ends: the dialog stays open without files unless a test calls `choose`
  // first.
  vi.mocked(chooseFiles).mockReturnValue(new Promise(() => {}))
  vi.mocked(upload).mockResolvedValue({ hard_name: 'a1' })
  // Vitest runs the returned function after each test.
  return () => vi.useRealTimers()
})

test('without a dialog, what can be sent comes back three seconds later, and the rest is told', async () => {
  choose(text, program)
  const answer = JoinDocument.createPanel({ invisible: true, multiple: true })
  // Just before the three seconds only the progress is told; 200 ms later, at 3100 ms, the answer
  // is there.
  await vi.advanceTimersByTimeAsync(2900)
  expect(toldTexts()).toEqual(['JOIN_DOCUMENT_FILE_UPLOAD_IN_PROGRESS_TOAST'])
  await vi.advanceTimersByTimeAsync(200)
  expect((await answer).files.map(({ custom_name }) => custom_name)).toEqual(['a.txt'])
  expect(toldTexts().slice(1)).toEqual(['JOIN_DOCUMENT_FILE_UPLOAD_DONE_TOAST', 'UPLOAD_PATTERN_NOT_ALLOW'])
  expect(Modal.isOpen('join_document')).toBe(false)
})

test.each([
  ['nothing is chosen', [], []],
  ['nothing may be sent', [program], ['UPLOAD_PATTERN_NOT_ALLOW']],
])('without a dialog, the request ends when %s', async (_, files, told) => {
  choose(...files)
  await expect(JoinDocument.createPanel({ invisible: true })).rejects.toEqual({ message: 'closed' })
  expect(toldTexts()).toEqual(told)
})

test('asking anew ends the request before, and begins with an empty list', async () => {
  choose(text)
  // The handler is attached at once, since the second `createPanel` rejects this answer through
  // `cancel`.
  const first = JoinDocument.createPanel().catch(({ message }) => message)
  await vi.advanceTimersByTimeAsync(1)
  expect(JoinDocument.files).toHaveLength(1)
  // No choice is queued for this request, so a file in the list could only come from the one
  // before.
  JoinDocument.createPanel({ multiple: true }).catch(() => {})
  expect(await first).toBe('closed')
  await vi.advanceTimersByTimeAsync(10)
  expect([JoinDocument.files.length, Modal.isOpen('join_document')]).toEqual([0, true])
})

test('the dialog waits unseen until there are files, and hands them to the folder that must take them', async () => {
  const folders = [12, 13].map((id) => ({ id, name: `${id}`, workspace_id: 1 }))
  choose(text)
  const answer = JoinDocument.createPanel({ invisibleAtStartup: true, folders, forceFolder: '12' })
  expect(Modal.isOpen('join_document')).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect(Modal.isOpen('join_document')).toBe(true)
  // Folder 13 is selected on purpose: `forceFolder` must win, and its text '12' must match the
  // numeric id 12.
  JoinDocument.selectedFolder = folders[1]
  void JoinDocument.submit()
  await vi.advanceTimersByTimeAsync(10)
  expect((await answer).folder).toEqual(folders[0])
})

test('a file that fails is tried again once somebody confirms, and holds the others back if it fails again', async () => {
  choose(program)
  const answer = JoinDocument.createPanel({ multiple: true })
  await vi.advanceTimersByTimeAsync(1)
  // The refused program is in the list but doesn't count as a file to hand over.
  expect(JoinDocument.findMissing()).toMatchObject({ file: 'UI_ADD_FILE_FIRST' })
  const failure = { status: 500, statusText: '' }
  // One rejection is for the first sending, the other for the retry that `submit` starts. The next
  // `submit` gets the default answer and succeeds.
  vi.mocked(upload).mockRejectedValueOnce(failure).mockRejectedValueOnce(failure)
  await JoinDocument.upload([text])
  // A failed file still counts as present, because confirming is what sends it again.
  expect(JoinDocument.findMissing()).toEqual({ file: false, upload: false })
  await vi.advanceTimersByTimeAsync(1)
  void JoinDocument.submit()
  await vi.advanceTimersByTimeAsync(10)
  expect([toldTexts(), Modal.isOpen('join_document')]).toEqual([['JOIN_DOCUMENT_ERROR_TOAST'], true])
  void JoinDocument.submit()
  await vi.advanceTimersByTimeAsync(10)
  expect((await answer).files.map(({ name }) => name)).toEqual(['a.txt'])
})

test('who confirms while files are on their way gets them all, also those that they add meanwhile', async () => {
  // Uploads take 5 s and posters 1 s. The first two files are stored at about 5 s, and the third
  // is added at 5.5 s, while their posters are being made. `handOver` then finds a file it hasn't
  // waited for and starts over: that upload ends at about 10.5 s and the posters at 11.5 s. So the
  // dialog is still open at 9.5 s and the answer is there by 13.5 s.
  vi.spyOn(posters, 'addMissingPoster').mockImplementation(() => wait(1000))
  vi.mocked(upload).mockImplementation(() => wait(5000).then(() => ({ hard_name: 'a1' })) as never)
  const [other, last] = ['b.txt', 'c.txt'].map((name) => new File(['a'], name))
  choose(text)
  const answer = JoinDocument.createPanel({ multiple: true })
  await vi.advanceTimersByTimeAsync(1)
  void JoinDocument.submit()
  await JoinDocument.upload([other])
  await vi.advanceTimersByTimeAsync(5500)
  await JoinDocument.upload([last])
  await vi.advanceTimersByTimeAsync(4000)
  expect(Modal.isOpen('join_document')).toBe(true)
  await vi.advanceTimersByTimeAsync(4000)
  expect((await answer).files.map(({ name }) => name)).toEqual(['a.txt', 'b.txt', 'c.txt'])
})

test('files that are on their way when the session ends count as lost', async () => {
  // Listens before `submit`, which dispatches the event at once.
  const begun = new Promise<Begun>((hear) => Broadcast.addListener('press:begun', hear))
  vi.mocked(upload).mockReturnValue(new Promise(() => {}))
  JoinDocument.createPanel().catch(() => {})
  await JoinDocument.upload([text])
  void JoinDocument.submit()
  await vi.advanceTimersByTimeAsync(1)
  // Raised before `cancel`, because `submit` compares the person once the handover has ended, and
  // ends with `closed` if it is another one.
  person.generation++
  JoinDocument.cancel()
  await vi.advanceTimersByTimeAsync(1)
  expect(await (await begun).ended).toBeTruthy()
})

test('on Android, a form gets files as soon as they are chosen, refused ones too, and waits for a film and its poster', async () => {
  vi.spyOn(QVDevice, 'getDevice').mockReturnValue({ platform: 'android' } as DeviceRecord)
  vi.spyOn(posters, 'addMissingPoster').mockImplementation(async (video) => {
    // Sets the poster a second after the upload, through `act`, so that it is a pending action of
    // the file itself.
    const draw = () => wait(1000).then(() => (video.poster = 'a1-poster'))
    await act(video, 'poster', { send: draw, isAside: true })
  })
  vi.mocked(upload).mockImplementation(() => wait(5000).then(() => ({ hard_name: 'a1' })) as never)
  const answer = joinFiles()
  // `joinFiles` has set up its request synchronously by now, so these files fall under its
  // `holdsFiles` and are answered without waiting for the server.
  await JoinDocument.upload([text, program])
  const [film, refused] = await answer
  // No `hard_name` yet shows that the form got the film before its upload ended.
  expect([film.name, film.hard_name, refused.refusal]).toEqual(['a.txt', undefined, 'type'])
  const isThere = settleFiles(film)
  // Covers 5 s of upload and 1 s for the poster.
  await vi.advanceTimersByTimeAsync(7000)
  expect([await isThere, film.hard_name, film.poster]).toEqual([true, 'a1', 'a1-poster'])
})

test('places that need no dialog get their files side by side', async () => {
  choose(text)
  // An invisible request returns before `createPanel` calls `cancel`, so the second one doesn't
  // end the first.
  const first = JoinDocument.createPanel({ invisible: true })
  choose(new File(['a'], 'b.txt'))
  const second = JoinDocument.createPanel({ invisible: true })
  await vi.advanceTimersByTimeAsync(4000)
  expect((await Promise.all([first, second])).map(({ files }) => files[0].name)).toEqual(['a.txt', 'b.txt'])
})
