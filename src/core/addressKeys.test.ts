/*
 * Checks that the `token` of a file's address is cut out of texts, and that this happens to
 * whatever leaves through `Http.post` or `serializeParams`. Each test starts from the same
 * platform, whose hostnames decide which addresses count as its own.
 */
import { beforeEach, expect, test } from 'vitest'
import { withoutKeys } from './addressKeys'
import { Config } from './config/config'
import { setUpPlatform } from './config/setup'
import { Http, serializeParams } from './http'
import { answerRequests } from './testing'

const file = 'https://orival.example/api/download/attachments/5/internal.json'

beforeEach(() => {
  setUpPlatform()
  Config.overrideCurrentPlatform({
    apiUrl: 'https://orival.example/api',
    staticUrl: 'https://fichiers.example/',
    hostnames: ['orival.example'],
  })
})

// A row with one text must come out unchanged, since `clean` falls back to `text`. Such rows hold
// a sign-in link, whose path has no "/api/", other sites, one of them with "/api/" only in its
// query, and a bare "token=abc" in prose. The static server's address loses its key without
// "/api/" in the path.
test.each([
  [`Voir ${file}?isFull=false&token=a.b-c_d.`, `Voir ${file}?isFull=false.`],
  [`<a href="${file}?token=abc&amp;isFull=false">${file}?token=abc</a>`, `<a href="${file}?isFull=false">${file}</a>`],
  [`(${file}?a=1&token=abc&b=2), ${file}?token=x#page=2`, `(${file}?a=1&b=2), ${file}#page=2`],
  [`${file}?token=abc&token=def ${file}?token=abc&amp;token=def&amp;a=1`, `${file} ${file}?a=1`],
  ['/api/blog/article/3/pdf?token=abc', '/api/blog/article/3/pdf'],
  [
    'https://fichiers.example/export/metrics/level?level=3&token=abc',
    'https://fichiers.example/export/metrics/level?level=3',
  ],
  ['https://www.orival.example/api/download/a?token=abc', 'https://www.orival.example/api/download/a'],
  ['https://orival.example/magic?user_token=abc&token=def'],
  ['https://ailleurs.example/api/download/a?token=abc'],
  ['https://ailleurs.example/?next=/api/&token=abc'],
  ['Dans le code, on écrit token=abc, ou a/b?token=abc'],
])('"%s" leaves without the keys to its writer’s files', (text, clean = text) => expect(withoutKeys(text)).toBe(clean))

test('no key to files leaves the client, and what signs somebody in does', async () => {
  const requests = answerRequests({ 'POST /comments': {} })
  const link = `${file}?token=abc`
  await Http.post(
    '/comments',
    { content: link, token: 'abc', links: [{ url: link }] },
    { doubles: false, isPlain: true },
  )
  // Only addresses lose their key, at any depth of the body: the field `token` has the bare value
  // "abc" and stays.
  expect(JSON.parse(requests[0].body as string)).toEqual({ content: file, token: 'abc', links: [{ url: file }] })
  // The template turns the parameters into a string, which encodes the address just as a query
  // does.
  expect(serializeParams({ url: `${file}?token=abc`, token: 'abc' })).toBe(
    `${new URLSearchParams({ url: file, token: 'abc' })}`,
  )
})
