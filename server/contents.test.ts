/*
 * Checks that accents, signs and markup come through whole where the server finds, names, exports
 * or imports something. The tests mostly write straight into the records of one running server and
 * then read through its routes as the admin. Changes stay for the tests that follow, such as the
 * new name of workspace 1, so each test sets the values that it looks for.
 */
import { unzipSync } from 'fflate'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { contents } from '../tests/contents'
import { csv } from './exports'
import { type Visitor, startServer } from './testing'

let started: Awaited<ReturnType<typeof startServer>>
let admin: Visitor
beforeAll(async () => {
  started = await startServer()
  admin = await started.visitor('admin@demo.test')
})
afterAll(() => started.server.close())

/** The name under which browsers save an answer: only what the norm allows may stand in it as it is. */
function readName(headers: Headers) {
  // A header in any other form gives null, and taking it apart then throws, which fails the test.
  const [, name] = /^(?:inline|attachment); filename\*=UTF-8''([\w!#$&+.^`|~%-]+)$/.exec(
    headers.get('content-disposition')!,
  )!
  return decodeURIComponent(name)
}

async function upload(name: string, content: BlobPart = 'Bonjour', type = 'text/plain') {
  const form = new FormData()
  form.append('file', new Blob([content], { type }), name)
  form.append('save', 'true')
  return (await admin.post('/attachments', form)).body
}

// `written` is what the records hold and `typed` is what somebody searches for. Each run
// overwrites the names of the run before, but adds a post and an attachment of its own.
it.each(contents)('$written is found, exported and sent by its name', async ({ written, typed }) => {
  const { posts, people, organisation, sharedDocuments, workspaces, files, blog } = started.server
  const userId = people.byName('manager@demo.test')!.id
  const { attachment } = await upload(`${written}.txt`)
  const post = posts.add({ workspaceId: 1, userId, content: `<p>${written}</p>`, attachmentIds: [attachment.id] })
  // The post already lists the attachment. This writes the other direction, from the attachment to
  // its post.
  files.attachments.update(attachment.id, { postId: post.id })
  people.all.update(userId, { full_name: `Jo ${written}`, last_name: written })
  organisation.levels.update(organisation.levels.all()[0].id, { name: written })
  sharedDocuments.resources.update(sharedDocuments.resources.all()[0].id, { label: written })
  const article = blog.articles.find(({ contents: [{ title }] }) => Boolean(title))!
  blog.articles.update(article.id, { contents: article.contents.map((each) => ({ ...each, title: written })) })

  const q = encodeURIComponent(typed)
  // The checks are soft, so one search that finds nothing doesn't hide the results of the others.
  for (const path of [
    `/search/posts?page=1&q=${q}`,
    `/search/documents?page=1&q=${q}`,
    `/meili/search?query=${q}`,
    `/meili/search/shared/documents?query=${q}`,
    `/alt/search?query=${q}`,
    `/search/users?q=${q}`,
    `/users/autocomplete?criteria=${q}`,
    `/admin/levels/stats?name=${q}`,
    `/blog/articles/search?query=${q}&exactPhrase=true`,
    `/shared/documents/search/${q}`,
  ])
    expect.soft(JSON.stringify((await admin.get(path)).body), path).toContain(written)

  // The name at the end of the address must not matter: the browser gets that of the attachment.
  const file = await admin.get(`/download/attachments/${attachment.id}/internal.json`)
  expect(readName(file.headers)).toBe(`${written}.txt`)
  workspaces.all.update(1, { name: written })
  const table = await admin.get('/workspaces/1/download?start=0&end=1')
  expect(readName(table.headers)).toBe(`${written}.xlsx`)
})

it('an archive keeps names whole, and a calendar gets words without their markup', async () => {
  const { posts, files, people } = started.server
  // The last two differ only in their capitals, and a slash would make a folder within the
  // archive.
  const names = ['Réunion du 12/05.txt', 'Achats/ventes.txt', 'achats/Ventes.txt']
  const sent = [await upload(names[0]), await upload(names[1]), await upload(names[2])]
  const { id } = posts.add({
    workspaceId: 1,
    userId: people.byName('manager@demo.test')!.id,
    attachmentIds: sent.map(({ attachment }) => attachment.id),
    event: {
      title: 'Fête d’été',
      organizer: 'Zoé',
      comment:
        '<p>R&amp;D, <b>18 h</b></p><p><a href="https://a.test/?b=1&amp;c=2">Rejoindre</a>, <a href="https://a.test/">a.test</a></p>',
      dateStart: '2027-01-04 18:00:00',
      dateEnd: '2027-01-04 20:00:00',
    },
  })
  for (const [index, { attachment }] of sent.entries())
    files.attachments.update(attachment.id, { postId: id, custom_name: names[index] })
  const archive = await fetch(`${started.server.url}/api/download/post/${id}/attachments`, {
    headers: { cookie: admin.cookie },
  })
  const entries = Object.keys(unzipSync(new Uint8Array(await archive.arrayBuffer())))
  // Slashes become underscores. `achats_Ventes.txt` would then replace `Achats_ventes.txt` on
  // systems that ignore capitals, so it gets its id in front.
  expect(entries).toEqual(['Réunion du 12_05.txt', 'Achats_ventes.txt', `${sent[2].attachment.id}-achats_Ventes.txt`])
  const { body } = await admin.get(`/posts/${id}/event`)
  // The organizer comes first, then each paragraph on a line of its own. Calendars want commas
  // escaped and line breaks written as a backslash and n. A link is followed by its address in
  // brackets, except where its text already says it, as with `a.test`.
  expect(body).toContain('DESCRIPTION:Zoé\\nR&D\\, 18 h\\nRejoindre (https://a.test/?b=1&c=2)\\, a.test\r\n')
})

/**
 * Windows-1252 has these five signs between 0x80 and 0x9f, unlike Unicode. The other letters of
 * the list, such as é, have the same number in both, so `charCodeAt` is enough for them.
 */
const inWindows = new Map(Array.from('€Œœ’–', (sign, nth) => [sign, [0x80, 0x8c, 0x9c, 0x92, 0x96][nth]]))
const encodings: [string, (text: string) => Uint8Array<ArrayBuffer>][] = [
  ['Windows', (text) => Uint8Array.from(text, (sign) => inWindows.get(sign) ?? sign.charCodeAt(0))],
  ['UTF-8', (text) => new TextEncoder().encode(text)],
  ['UTF-8 with its mark', (text) => new TextEncoder().encode(`\ufeff${text}`)],
]

it.each(encodings)('a staff list in %s brings names as they are', async (encoding, encode) => {
  const names = ['Lebœuf', 'N’Diaye', 'Œuvrard – 12 €']
  // The last column holds the encoding and a number, such as "UTF-8 0", so no run repeats the
  // entries of another.
  const lines = names.map((name, nth) => [name, 'Zoé', '', `${encoding} ${nth}`])
  // `slice(1)` takes off the first sign of the text, so that the encoding alone decides whether
  // the list starts with a mark.
  const list = csv([['Nom', 'Prénom', 'Email', 'Matricule'], ...lines]).slice(1)
  const { hard_name } = await upload('saisonniers de l’été.csv', encode(list), 'text/csv')
  const { status } = await admin.post('/imports/employees', { file: { hard_name }, onlyCreate: true })
  expect(status).toBe(200)
  // New records stand at the end, so the last three are those of this run.
  const employees = started.server.store.collection<{ id: number; last_name: string }>('employees')
  expect(
    employees
      .all()
      .slice(-3)
      .map(({ last_name }) => last_name),
  ).toEqual(names)
})
