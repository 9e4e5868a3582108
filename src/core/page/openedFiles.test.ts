/*
 * Opens addresses through `Config.openUrl` and notes each click on a link that comes of it.
 * `openFilesInSession` puts its own function in `Config.findFile`, which decides whether a file
 * opens and with which address; an empty list means that nothing was opened. Login, Safari and the
 * assisted person are shared state, so they are set before a test or put back after it.
 */
import { afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { Http } from '@/core/http'
import { answerRequests, refuse } from '@/core/testing'
import { t } from '@/core/translations/translate'
import { User } from '@/core/user/user'
import { openFilesInSession } from './openedFiles'

let opened: (string | null)[] = []
const follow = (event: Event) => {
  opened.push((event.target as Element).getAttribute('href'))
  event.preventDefault()
}
const path = '/download/attachments/5/internal.json'
const open = async (address = `${Config.apiUrl}${path}?isFull=true`) => {
  opened = []
  await Config.openUrl(address)
  return opened
}

beforeAll(() => {
  setUpPlatform()
  openFilesInSession()
  document.addEventListener('click', follow)
})
beforeEach(() => User.setIsLoggedIn(true))
// `findFile` adds the key for as long as the person is switched, which would change the addresses
// in the next test.
afterEach(() => User.exitSwitchUser())

test('the key goes along only where the session doesn’t, and never elsewhere', async () => {
  answerRequests({ 'GET /user/token': { token: 'secret' }, [`GET ${path}`]: {} })
  const file = `${Config.apiUrl}${path}?isFull=true`
  expect(await open()).toEqual([file])
  User.switchUser({ username: 'lea' })
  // This address has a query already, so the key follows `&`; the next one has none and gets `?`.
  expect(await open()).toEqual([`${file}&token=secret`])
  expect(await open(`${Config.apiUrl}/blog/article/3/pdf`)).toEqual([
    `${Config.apiUrl}/blog/article/3/pdf?token=secret`,
  ])
  expect(await open('https://elsewhere.test/')).toEqual(['https://elsewhere.test/'])
  expect(await open(`${location.origin}/posts`)).toEqual([`${location.origin}/posts`])
})

test('Safari saves what the server makes without another window, and shows all else in one', async () => {
  answerRequests({ 'GET /user/token': { token: 'secret' }, [`GET ${path}`]: {} })
  // The synchronous question goes nowhere, so its status stays 0. That is none of the refusals in
  // `opensInPress`, and the file counts as one that opens.
  vi.spyOn(XMLHttpRequest.prototype, 'send').mockImplementation(() => {})
  Config.isSafari = true
  openFilesInSession()
  const targets: string[] = []
  const note = ({ target }: Event) => targets.push((target as HTMLAnchorElement).target)
  document.addEventListener('click', note)
  for (const address of [
    `${Config.apiUrl}/posts/5/export/comments`,
    `${Config.apiUrl}/workspaces/3/download?start=1`,
    `${Config.apiUrl}${path}`,
    `${Config.apiUrl}/download/links/5/user/7`,
    `${Config.apiUrl}/posts/5/event`,
    `${location.origin}/posts`,
    'https://elsewhere.test/export',
  ])
    expect(await open(address)).toEqual([address])
  // The first two match `isMade`, so `findOrSave` clicks a link of its own, without a target. The
  // other five go back to `openUrl`: a stored file, `/download/links`, which `isMade` leaves out,
  // `/event`, and two that aren't the server's.
  expect(targets).toEqual(['', '', ...Array(5).fill('_blank')])
  document.removeEventListener('click', note)
  Config.isSafari = false
  openFilesInSession()
})

test('a file that is to be saved stays out of the way, where the server is the page’s own', async () => {
  answerRequests({ [`GET ${path}`]: {} })
  const saved: string[] = []
  const note = ({ target }: Event) => saved.push((target as HTMLAnchorElement).download)
  document.addEventListener('click', note)
  await Config.openUrl(`${Config.apiUrl}${path}`, '_blank', true, 'Plan de l’été.pdf')
  // For another origin `findOrSave` only returns the address, and the link that then opens has no
  // `download`.
  await Config.openUrl('https://elsewhere.test/a.pdf', '_blank', true, 'a.pdf')
  document.removeEventListener('click', note)
  expect(saved).toEqual(['Plan de l’été.pdf', ''])
})

test('a file opens in a renewed session, and one that is gone is told', async () => {
  const tell = vi.spyOn(Alert, 'showToast')
  const fail = vi.spyOn(Http, 'onFailure')
  // Four answers for three openings: the first takes the 401 and, once the session is renewed, the
  // one after it.
  const answers = [refuse(401), {}, refuse(404, { message: 'Not found' }), refuse(403)]
  answerRequests({
    [`GET ${path}`]: () => answers.shift(),
    'POST /token/refresh': {},
    'GET /user/information': { id: 7 },
  })
  expect(await open()).toHaveLength(1)
  expect(await open()).toEqual([])
  expect(tell).toHaveBeenLastCalledWith(expect.objectContaining({ text: t('UI_FILE_GONE') }))
  expect(await open()).toEqual([])
  expect(fail).toHaveBeenLastCalledWith({ status: 403, data: null })
  // A 404 that brings a page instead of the server's own message ends as a 502, and not as a file
  // that is gone.
  const page = new Response('<!doctype html><title>404</title>', { status: 404 })
  answerRequests({ [`GET ${path}`]: page, 'GET /sso_configs': page })
  expect(await open()).toEqual([])
  expect(fail).toHaveBeenLastCalledWith({ status: 502, data: null })
})
