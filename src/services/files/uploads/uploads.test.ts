/*
 * Plays the server's part by hand: `upload` is replaced by promises that a test answers or fails
 * itself through `arrived`, which keeps the requests in the order they came. That shows how many
 * files travel at once, which ones never set out, and what another try does. An upload test
 * chooses files with `toUploads`, starts `sendFile`, lets pending work run with `settle` and then
 * answers, since a request that hasn't arrived can't be answered.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import { upload } from '@/core/sending/upload'
import { copyRecord } from '@/services/copyRecord'
import { toAttachments } from './joinedFiles'
import { findRefusal, largestFile } from './refusals'
import { isStored, toAttachment } from './toAttachment'
import { sendFile, settleFiles, stopUpload, toUploads } from './uploads'

vi.mock('@/core/sending/upload')

/** The uploads that the server has received and not yet answered. */
let arrived: { name: string; answer: (hardName: string) => void; fail: (status: number) => void }[] = []

// Roles, barred types and alerts outlive a test: an administrator left over from one would lift
// the platform's exclusions in the next.
beforeEach(() => {
  arrived = []
  Alert.alerts = []
  RoleStore.replace([])
  Config.excludedExtensions = undefined
  vi.mocked(upload).mockImplementation((_address, form, { signal } = {}) => {
    const { promise, resolve, reject } = withResolvers()
    // A stopped upload has to end, or it would keep one of the two places and the next file would
    // never start.
    signal?.addEventListener('abort', () => reject({ status: 0 }))
    arrived.push({
      name: (form.get('file') as File).name,
      answer: (hard_name) => resolve({ hard_name }),
      fail: (status) => reject({ status, statusText: 'Broken' }),
    })
    return promise as never
  })
})

function withResolvers() {
  let [resolve, reject] = [(_: object) => {}, (_: object) => {}]
  // The executor runs at once, inside the constructor, so both variables hold the promise's own
  // functions before they are returned.
  const promise = new Promise((...functions) => ([resolve, reject] = functions))
  return { promise, resolve, reject }
}

/**
 * A timer fires after the promise callbacks that are already queued, so uploads whose turn has
 * come are in `arrived` by then.
 */
const settle = () => new Promise((resolve) => setTimeout(resolve))
const toFiles = (...names: string[]) => names.map((name) => new File(['a'], name, { type: 'text/plain' }))
const [jpg, exe] = [
  { name: 'a.JPG', type: 'image/jpeg', size: 1 },
  { name: 'a.exe', type: '', size: 1 },
]

test.each([
  [jpg, {}, undefined],
  [{ ...jpg, size: largestFile + 1 }, {}, 'size'],
  [{ ...jpg, name: 'notes.md' }, {}, 'type'],
  [{ ...jpg, name: 'backup.tar.gz', type: '' }, { accept: 'application/zip' }, undefined],
  [exe, { allowedExtensions: ['.exe'] }, 'type'],
  [jpg, { allowedExtensions: ['.png'] }, 'type'],
  [jpg, { accept: 'video/*,audio/*' }, 'type'],
  [jpg, { accept: 'video/*, image/*' }, undefined],
])('of %j, with the limits %j, the refusal is %s', (file, limits, refusal) => {
  expect(findRefusal(file, limits)).toBe(refusal)
})

test('the platform bars types, but not for its administrators nor where a screen asks for them', () => {
  Config.excludedExtensions = ['.zip']
  const zip = { name: 'a.zip', type: '', size: 1 }
  // A screen's list replaces the usual extensions, and the platform's exclusions are taken from
  // the usual ones alone.
  expect([findRefusal(zip), findRefusal(zip, { allowedExtensions: ['.zip'] })]).toEqual(['type', undefined])
  RoleStore.replace(['ROLE_ADMIN'])
  expect(findRefusal(zip)).toBeUndefined()
})

test('two files travel at a time; one that is stopped, or fails, leaves its place to the next', async () => {
  const files = toUploads(toFiles('a.txt', 'b.txt', 'c.txt', 'd.txt', 'e.exe'))
  const sendings = files.map((file) => sendFile(file))
  // c.txt is still queued: when its turn comes, its signal is aborted and no request is made.
  stopUpload(files[2])
  await settle()
  expect(arrived.map(({ name }) => name)).toEqual(['a.txt', 'b.txt'])
  stopUpload(files[0])
  await settle()
  expect(arrived.map(({ name }) => name)).toEqual(['a.txt', 'b.txt', 'd.txt'])

  // The index counts requests, not files: 1 is b.txt and 2 is d.txt, as c.txt never set out.
  arrived[1].fail(500)
  arrived[2].answer('d1')
  await Promise.all(sendings)
  expect(files.map(({ errorMessage }) => errorMessage)).toEqual([, '500: Broken', , , ,])
  expect(await settleFiles([files[0], files[2], files[3]])).toBe(true) // nobody waits for what was stopped
  expect(files.filter(isStored)).toEqual([files[3]])

  // The failure left neither a `hard_name` nor a running upload, so the same record may go again,
  // as the fourth request.
  const again = sendFile(files[1])
  await settle()
  arrived[3].answer('b1')
  await again
  expect(files[1]).toMatchObject({ hard_name: 'b1', errorMessage: undefined })
})

test('a file that is too large for the server is sent once', async () => {
  const [film] = toUploads(toFiles('film.txt'))
  const sending = sendFile(film)
  await settle()
  arrived[0].fail(413)
  await sending
  // Status 413 became a refusal instead of an error message, so neither this call nor
  // `settleFiles` sends the file again.
  await sendFile(film)
  expect([film.refusal, await settleFiles({ film }), arrived.length]).toEqual(['size', false, 1])
})

test('a file whose place nobody names hasn’t arrived', async () => {
  const [file] = toUploads(toFiles('plan.txt'))
  const sending = sendFile(file)
  await settle()
  arrived[0].answer('')
  await sending
  expect([isStored(file), file.errorMessage]).toEqual([false, expect.any(String)])
})

test('a name typed while the file travels stays', async () => {
  const [file] = toUploads(toFiles('IMG_0042.txt'))
  const sending = sendFile(file)
  // The request is already built by now, and the answer fills in a custom name only where there is
  // none.
  file.custom_name = 'Vitrine'
  await settle()
  arrived[0].answer('x')
  await sending
  expect(toAttachment(file)).toMatchObject({ name: 'Vitrine', custom_name: 'Vitrine', hard_name: 'x' })
})

// Here `name` wins over `custom_name`, the reverse of `toAttachment`, where a custom name comes
// first.
test('a stored file goes back under the name that it has by now', () => {
  const stored = { id: 5, name: 'Zinnias.png', custom_name: 'IMG_5.png', type: 'image/png' }
  expect(toAttachments([stored])).toEqual([{ ...stored, custom_name: 'Zinnias.png' }])
})

test('a record takes its files along: it waits for them, tries again, and says which one keeps it', async () => {
  const [logo, plan] = toUploads(toFiles('logo.txt', 'plan.txt'))
  const record = { logo, languages: { fr: { files: [plan] } } }
  // Copied before anything is sent, so the results can show up in the copy only if it shares the
  // file records.
  const sent = copyRecord(record)
  const sending = [logo, plan].map((file) => sendFile(file))
  await settle()
  arrived[0].answer('l1')
  arrived[1].fail(500)
  await Promise.all(sending)

  // Sends plan.txt again because it has an error message, as the third request. Awaiting it here
  // would never end, since its answer is given below.
  const settled = settleFiles(sent)
  await settle()
  arrived[2].answer('p1')
  expect(await settled).toBe(true)
  expect(JSON.parse(JSON.stringify(sent))).toMatchObject({
    logo: { name: 'logo.txt', hard_name: 'l1' },
    languages: { fr: { files: [{ name: 'plan.txt', hard_name: 'p1' }] } },
  })

  expect(await settleFiles([toUploads(toFiles('setup.exe'))])).toBe(false)
  expect(Alert.alerts.map((entry) => entry.type === 'toast' && entry.title)).toContain('setup.exe')
})
