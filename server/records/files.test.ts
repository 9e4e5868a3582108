/*
 * Sends requests to a running server to check who may open an uploaded file, in which form it
 * leaves and what happens to damaged or dangerous ones. One server, started before the first test,
 * answers every test but the last. Rules that a test adds with `allow` or `protect` stay in force
 * for the tests after it, so each rule looks at a file name of its own. The last test starts two
 * servers of its own, one after the other, over the same data folder.
 */
import { mkdirSync, mkdtempSync, rmSync, writeFileSync } from 'node:fs'
import { tmpdir } from 'node:os'
import { join } from 'node:path'
import { createCanvas } from '@napi-rs/canvas'
import { afterAll, beforeAll, describe, expect, it } from 'vitest'
import { createServer } from '../app'
import { type Visitor, startServer } from '../testing'

const folder = mkdtempSync(join(tmpdir(), 'quorvel-test-'))
const distDir = join(folder, 'dist')
let started: Awaited<ReturnType<typeof startServer>>
beforeAll(async () => {
  mkdirSync(join(distDir, 'assets'), { recursive: true })
  writeFileSync(join(distDir, 'index.html'), '<title>Client</title>')
  writeFileSync(join(distDir, 'assets', 'main-1a2b.js'), 'start()')
  started = await startServer({ distDir })
})
// The server closes first, so that nothing is still being served from the folder when it goes.
afterAll(async () => {
  await started.server.close()
  rmSync(folder, { recursive: true })
})

/**
 * Returns the address of the new attachment rather than its id, since the tests only read it back.
 * The bytes are copied so that texts and buffers take the same way into the form.
 */
async function upload(visitor: Visitor, name: string, type: string, content: string | Buffer) {
  const form = new FormData()
  form.append('file', new Blob([new Uint8Array(Buffer.from(content))], { type }), name)
  form.append('save', 'true')
  const { body } = await visitor.post('/attachments', form)
  return `/download/attachments/${body.attachment.id}/internal.json`
}

describe('attachments', () => {
  it('are for their owner and for those whom a resource lets in', async () => {
    const owner = await started.visitor('employee@demo.test')
    const colleague = await started.visitor('manager@demo.test')
    const address = await upload(owner, 'été.txt', 'text/plain', 'Bonjour à tous')
    expect((await owner.get(address)).body).toBe('Bonjour à tous')
    expect((await colleague.get(address)).status).toBe(403)
    expect((await (await started.visitor()).get(address)).status).toBe(401)

    const { token } = (await owner.get('/user/token')).body
    // The token stands in for a session on downloads only: the same token opens no other address.
    expect((await (await started.visitor()).get(`${address}?token=${token}`)).status).toBe(200)
    expect((await (await started.visitor()).get(`/user/information?token=${token}`)).status).toBe(401)

    // One agreeing rule is enough for `mayRead`, so the colleague who got 403 above now gets 200.
    // Files with other names keep their old answer.
    started.server.files.allow((attachment, person) => attachment.name === 'été.txt' && person?.id === 2)
    expect((await colleague.get(address)).status).toBe(200)
  })

  // The file has 10 bytes, so its last position is 9. `bytes=-2` counts from the end: 10 - 2 = 8
  // gives 8-9. `bytes=10-` starts after 9 and is refused with 416, while a header in another unit
  // is ignored and the whole file is sent.
  it.each([
    ['bytes=0-3', 206, '0123', 'bytes 0-3/10'],
    ['bytes=7-', 206, '789', 'bytes 7-9/10'],
    ['bytes=-2', 206, '89', 'bytes 8-9/10'],
    ['bytes=10-', 416, '', 'bytes */10'],
    ['lines=1-2', 200, '0123456789', null],
  ])('answer the range %s', async (range, status, body, contentRange) => {
    const visitor = await started.visitor('employee@demo.test')
    const answer = await visitor.get(await upload(visitor, 'film.mp4', 'video/mp4', '0123456789'), { range })
    expect([answer.status, answer.body, answer.headers.get('content-range')]).toEqual([status, body, contentRange])
  })

  it('stay with the browser, which asks each time whether its reader may still see them', async () => {
    const owner = await started.visitor('employee@demo.test')
    const address = await upload(owner, 'film.mp4', 'video/mp4', '0123456789')
    const { headers } = await owner.get(address)
    expect(headers.get('cache-control')).toBe('private, no-cache')
    const etag = headers.get('etag')!
    // A tag marked as weak still counts as the same, because `isKept` looks for its own tag
    // anywhere in the header. `if-range` below must match exactly; with an older tag the range is
    // dropped and the whole file comes, so a player never joins parts of two versions.
    const kept = { 'if-none-match': `W/${etag}` }
    expect(await owner.get(address, kept)).toMatchObject({ status: 304, body: '' })
    expect((await owner.get(address, { range: 'bytes=0-3', 'if-range': etag })).body).toBe('0123')
    expect((await owner.get(address, { range: 'bytes=0-3', 'if-range': '"older"' })).body).toBe('0123456789')

    // Taken before the logout and sent again by hand, so that the 401 shows that the session
    // itself has ended. The matching tag goes along too: it must not earn a 304 without a session.
    const { cookie } = owner
    expect((await owner.post('/user/logout')).headers.get('clear-site-data')).toBe('"cache"')
    expect((await owner.get(address, { ...kept, cookie })).status).toBe(401)
  })

  it('that carry their reader’s name are drawn once for each', async () => {
    const { files } = started.server
    // With level 2, a picture shown in place is drawn with the reader's name across it.
    files.protect(({ name }) => (name === 'plan.png' ? 2 : undefined))
    files.allow(({ name }, person) => name === 'plan.png' && person !== null)
    const owner = await started.visitor('employee@demo.test')
    const address = await upload(owner, 'plan.png', 'image/png', await createCanvas(40, 40).encode('png'))
    // The `sec-fetch-dest` header makes this a picture within a page. Without it the file would
    // leave as a marked download, which carries no tag to compare.
    const look = (visitor: Visitor, etag = '') =>
      visitor.get(address, { 'sec-fetch-dest': 'image', 'if-none-match': etag })
    // The tag is made of the file's id and the reader's name. The owner's tag therefore gives the
    // owner 304, but the manager gets a drawing of their own with 200.
    const etag = (await look(owner)).headers.get('etag')!
    expect((await look(owner, etag)).status).toBe(304)
    expect((await look(await started.visitor('manager@demo.test'), etag)).status).toBe(200)
  })

  it.each(['text/html', 'image/svg+xml', 'application/xhtml+xml', 'text/xml'])('never run as %s', async (type) => {
    const visitor = await started.visitor('employee@demo.test')
    const { headers } = await visitor.get(await upload(visitor, 'page.html', type, '<script>steal()</script>'))
    expect(headers.get('content-disposition')).toMatch(/^attachment/)
    expect(headers.get('content-security-policy')).toMatch(/^sandbox;/)
    expect(headers.get('x-content-type-options')).toBe('nosniff')
  })

  it('survive a picture that is cut off, and those that follow it', async () => {
    const visitor = await started.visitor('employee@demo.test')
    const canvas = createCanvas(1600, 400)
    const picture = await canvas.encode('jpeg', 90)
    // Asks twice, because the answers come about differently: the first tries to draw the smaller
    // version, the second finds it on the disk or finds the picture listed as undrawable. The
    // content type tells which file was sent, WebP for the smaller one and JPEG for the original.
    const isSmaller = async (content: Buffer) => {
      const address = await upload(visitor, 'photo.jpg', 'image/jpeg', content)
      const answers = [await visitor.get(`${address}?isFull=false`), await visitor.get(`${address}?isFull=false`)]
      return answers.map(({ status, headers }) => [status, headers.get('content-type')])
    }
    // A file cut off at this length crashes the library that draws it.
    expect(await isSmaller(picture.subarray(0, 300))).toEqual(Array(2).fill([200, 'image/jpeg']))
    // The whole picture comes after the broken one on purpose: drawing has to work again after a
    // crash.
    expect(await isSmaller(picture)).toEqual(Array(2).fill([200, 'image/webp']))
  })

  it('are no pictures when drawing them would hold up whoever sees them', async () => {
    const visitor = await started.visitor('employee@demo.test')
    const circle = '<svg xmlns="http://www.w3.org/2000/svg"><circle id="a" r="9"/></svg>'
    // The group contains a reference to itself, so drawing it would never come to an end.
    const endless = circle.replace('</svg>', '<g id="b"><use href="#b"/></g></svg>')
    const typeOf = async (drawing: string) =>
      (await visitor.get(await upload(visitor, 'logo.svg', 'image/svg+xml', drawing))).headers.get('content-type')
    expect(await typeOf(circle)).toBe('image/svg+xml')
    // The upload is accepted but loses its picture type, so browsers don't draw it. A profile
    // picture has to keep the type it was sent with, so there the same drawing is refused with
    // 400.
    expect(await typeOf(endless)).toBe('application/octet-stream')
    const form = new FormData()
    form.append('file', new Blob([endless], { type: 'image/svg+xml' }), 'moi.svg')
    expect((await visitor.post('/users/avatar', form)).status).toBe(400)
  })

  it('become a profile picture only when they are pictures', async () => {
    const visitor = await started.visitor('manager@demo.test')
    // Name and content are the same in both calls, so only the declared type can make the
    // difference.
    const send = (type: string) => {
      const form = new FormData()
      form.append('file', new Blob(['x'], { type }), 'moi.png')
      return visitor.post('/users/avatar', form)
    }
    expect((await send('application/pdf')).status).toBe(400)
    expect((await send('image/png')).status).toBe(200)
    const { image_profile } = (await visitor.get('/user/information')).body
    expect((await visitor.get(`/download/user/avatar/${image_profile}`)).headers.get('content-type')).toBe('image/png')
  })
})

it('serves the client for every address that is no file and not its own', async () => {
  const visitor = await started.visitor()
  const at = async (path: string) => {
    const { status, headers } = await visitor.request('GET', path)
    return [status, headers.get('cache-control')]
  }
  const page = [200, 'no-cache, no-store, must-revalidate']
  expect(await at('/')).toEqual(page)
  expect(await at('/posts/feed/12?a=1')).toEqual(page)
  // Browsers may keep an asset for a year without asking, whereas the page that names the assets
  // is never stored.
  expect(await at('/assets/main-1a2b.js')).toEqual([200, 'public, max-age=31536000, immutable'])
  // A missing asset must not be answered with the client's page, which the browser would then take
  // for a script.
  expect(await at('/assets/gone.js')).toEqual([404, null])
  expect(await at('/api/nothing')).toEqual([404, 'no-store'])
})

it('keeps what it was told over a restart', async () => {
  const dataDir = join(folder, 'data')
  const first = await createServer({ dataDir })
  first.settings.setFlag('HAS_BLOG', false)
  // Read before closing, to compare with what the second server loads. The first must have closed
  // completely before the second opens the same folder.
  const { size } = first.people.all
  await first.close()
  const second = await createServer({ dataDir })
  expect([second.settings.isOn('HAS_BLOG'), second.people.all.size]).toEqual([false, size])
  await second.close()
})
