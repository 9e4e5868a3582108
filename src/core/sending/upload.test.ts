/*
 * Checks `upload` from the caller's side. A test starts an upload, takes the request it made from
 * `FakeRequest.last`, and plays the server by calling `answer` or `onloadend`. What the caller
 * gets is then compared with what `Http` passed to `told` and with its count of pending requests.
 * The tests share `told`, so it is cleared before each of them.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { Http } from '@/core/http'
import { Connection } from './connection'
import { upload } from './upload'
import { User } from '@/core/user/user'

/** Stands in for the browser's request: the test decides its answer. */
class FakeRequest {
  /**
   * The newest request. `upload` makes it before it returns, so a test can read this right after
   * the call, without waiting.
   */
  static last: FakeRequest
  headers: Record<string, string> = {}
  upload = { onprogress: (_event: object) => {} }
  responseText = ''
  status = 0
  statusText = ''
  onloadend = () => {}
  address = ''

  constructor() {
    FakeRequest.last = this
  }
  open(_method: string, address: string) {
    this.address = address
  }
  setRequestHeader(name: string, value: string) {
    this.headers[name] = value
  }
  send() {}
  /**
   * As in a browser, an abort ends in `onloadend` too, here with `status` still 0.
   */
  abort() {
    this.onloadend()
  }
  /**
   * Judged by the first character: text that begins with "<" is a page, everything else counts as
   * JSON.
   */
  getResponseHeader() {
    return this.responseText.startsWith('<') ? 'text/html' : 'application/json'
  }
  answer(status: number, response: unknown) {
    const responseText = typeof response === 'string' ? response : JSON.stringify(response)
    Object.assign(this, { status, responseText })
    this.onloadend()
  }
}

const told = vi.fn()

beforeEach(() => {
  setUpPlatform()
  vi.stubGlobal('XMLHttpRequest', FakeRequest)
  Http.handleFailures(told)
  told.mockClear()
})

test('an upload goes out in the name of the person assisted, tells its progress and ends with the answer', async () => {
  User.switch = 'tom'
  const progress: number[] = []
  const answer = upload('/attachments', new FormData(), { onProgress: (percent) => progress.push(percent) })
  // Set back before the headers are compared: they must have been taken when the upload began.
  User.switch = null
  const { last } = FakeRequest
  expect([last.address.split('?')[0], last.headers]).toEqual([
    `${Config.apiUrl}/attachments`,
    { 'X-Switch-User': 'tom' },
  ])
  last.upload.onprogress({ loaded: 1, total: 4 })
  last.answer(200, { hard_name: 'a' })
  expect(await answer).toEqual({ hard_name: 'a' })
  expect([progress, Http.pendingCount]).toEqual([[25], 0])
})

test('a refused session is told as for every other call; an upload that was stopped is not', async () => {
  const refused = upload('/attachments', new FormData())
  FakeRequest.last.answer(401, null)
  await expect(refused).rejects.toMatchObject({ status: 401, data: null })
  expect(told).toHaveBeenCalledOnce()

  const lost = upload('/attachments', new FormData())
  FakeRequest.last.answer(200, '<!doctype html><title>Maintenance</title>')
  await expect(lost).rejects.toMatchObject({ status: 502 })

  const declined = upload('/attachments', new FormData())
  FakeRequest.last.answer(200, { error: 'TOO_LARGE' })
  await expect(declined).rejects.toMatchObject({ status: 400, data: { error: 'TOO_LARGE' } })

  const large = upload('/attachments', new FormData())
  FakeRequest.last.answer(413, '<html><title>413 Request Entity Too Large</title>')
  await expect(large).rejects.toMatchObject({ status: 413, data: { error: 'REFUSED_FILE_SIZE' } })

  const control = new AbortController()
  const stopped = upload('/attachments', new FormData(), { signal: control.signal })
  control.abort()
  await expect(stopped).rejects.toMatchObject({ status: 0 })
  // Four were told: 401, 502, 400 and 413. The stopped one adds none, and yet it no longer counts
  // as pending.
  expect([told.mock.calls.length, Http.pendingCount]).toEqual([4, 0])
})

test('a file whose line was cut goes out again, also to a server without ids: it does no harm twice', async () => {
  const check = vi.spyOn(Connection, 'check').mockResolvedValue(true)
  const answer = upload('/attachments', new FormData())
  const first = FakeRequest.last
  // Ends with `status` 0, as when the line is cut. With `check` answering true, a second request
  // then takes the place of `last`.
  first.onloadend()
  await vi.waitFor(() => expect(FakeRequest.last).not.toBe(first))
  FakeRequest.last.answer(200, { hard_name: 'a' })
  expect(await answer).toEqual({ hard_name: 'a' })
  check.mockRestore()
})
