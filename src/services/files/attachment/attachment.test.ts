/*
 * These tests pin down the addresses that `Attachment` builds, the questions it asks before a
 * download and how it sorts files by type. They work on three small records and compare addresses
 * with the static base shortened to `~`. Server answers, the confirmation and the opening of a
 * window are replaced where a test needs them, so the outcome shows in the calls made.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { QVDevice } from '@/core/device/device'
import { answerRequests } from '@/core/testing'
import { User } from '@/core/user/user'
import { Attachment } from './attachment'
import { getFileKind } from './types'

/**
 * The records differ in nothing but their type, so a different address can come from the type
 * alone.
 */
const [pdf, picture, video] = ['application/pdf', 'image/png', 'video/mp4'].map((type) => ({ id: 5, name: 'a', type }))
const forge = (...[file, options]: Parameters<typeof Attachment.forgeAttachmentUrl>) =>
  Attachment.forgeAttachmentUrl(file, options)?.replace(Config.staticUrl, '~')

beforeEach(setUpPlatform)
// The first test switches the shared device object to Android; without this reset, later tests
// would get the Android addresses.
afterEach(() => {
  QVDevice.getDevice().platform = 'web'
})

test('every kind of file has its address', () => {
  expect(forge(picture)).toBe('~download/attachments/5/internal.json?isFull=false&source=null')
  expect(forge(video, { isFull: true })).toBe('~download/attachments/5/internal.json?isFull=true&source=mp4')
  // Strings and null bypass the record logic: a full address stays, one starting with `download`
  // gets the base, null gives undefined.
  expect(['https://a.test/b', 'download/c', null].map((file) => forge(file))).toEqual([
    'https://a.test/b',
    '~download/c',
    undefined,
  ])
  expect(Attachment.forgeTmpAttachmentUrl({ hard_name: 'a.svg', type: 'image/svg+xml' })).toMatch(
    /download\/tmp\/attachments\?hard_name=a\.svg&type=image%2Fsvg%2Bxml$/,
  )
  QVDevice.getDevice().platform = 'android'
  expect(forge(pdf)).toBe('~before/download/attachments/5?isFull=false&source=null')
  // `keepDirect` spares a document the detour over `before/`, and a picture never takes it by
  // default.
  expect([forge(pdf, { keepDirect: true }), forge(picture)]).toEqual(
    Array(2).fill('~download/attachments/5/internal.json?isFull=false&source=null'),
  )
})

test("the key to the person's files goes to the platform's own server only", async () => {
  answerRequests({ 'GET /user/token': { token: 'secret' } })
  User.resetToken()
  const addresses = [forge(pdf), 'https://films.test/a.mp4', `${location.origin}/posts`]
  const own = `${Config.staticUrl}download/a.pdf`
  expect(await Config.getUrlWithToken(own)).toBe(`${own}?token=secret`)
  // Sharing the page's origin isn't enough: `/posts` comes back without a token, just like the
  // film elsewhere.
  for (const address of addresses.slice(1)) expect(await Config.getUrlWithToken(address!)).toBe(address)
})

test.each([
  [0, null, true],
  [1, 'DOWNLOAD_SECURE_PROMPT_ALERT', true],
  [2, 'DOWNLOAD_SECURE_PROMPT_TRACKING', true],
  [3, 'DOWNLOAD_SECURE_PROMPT_ALERT', false],
] as const)('a download of level %d asks %s; confirmed: %s', async (level, text, isConfirmed) => {
  answerRequests({ 'GET /user/token': { token: 'secret' } })
  const openUrl = vi.spyOn(Config, 'openUrl').mockResolvedValue()
  const ask = vi.spyOn(Alert, 'showConfirm')
  // A dismissed question rejects, yet `download` has to resolve and leave `openUrl` uncalled.
  if (isConfirmed) ask.mockResolvedValue()
  else ask.mockRejectedValue(new Error('cancelBackdrop'))
  await Attachment.download(forge(pdf)!, level, pdf)
  expect(ask.mock.calls.map(([options]) => options.text)).toEqual(text ? [text] : [])
  expect(openUrl).toHaveBeenCalledTimes(isConfirmed ? 1 : 0)
})

test('what a post shows as a picture is more than what the server can reduce', () => {
  const photo = { type: 'image/jpg' }
  expect([Attachment.isImageAttachment(photo), getFileKind(photo)]).toEqual([false, 'image'])
  expect([Attachment.isAllImagesAttachment([]), Attachment.isAllImagesAttachment([picture, pdf])]).toEqual([
    false,
    false,
  ])
})

// Two playlists give undefined rather than the first one's files, and a file without a `video`
// record counts as state 1.
test('only a video with one playlist offers its resolutions', () => {
  const playlist = { files: [{ id: 1, fileUrl: 'a', resolution: { id: 480 } }] }
  const get = (streaming_playlists: object[]) =>
    Attachment.getVideoFiles({ ...video, video: { state: 0, streaming_playlists } })
  expect([get([playlist]), get([playlist, playlist]), Attachment.getVideoState(video)]).toEqual([
    playlist.files,
    undefined,
    1,
  ])
})
