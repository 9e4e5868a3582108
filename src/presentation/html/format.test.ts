/*
 * Sends typed texts through `formatContent` and compares the HTML, from links, mentions and emoji
 * to clipping and the limits for huge texts. Emoji names and other helpers are there only after a
 * while, so many tests repeat the call until the result fits. The platform is set again before
 * each test, but loaded names and cached results stay from one test to the next.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import { User } from '@/core/user/user'
import { clipText } from './clipText'
import { formatContent, isLongContent, isVeryLong } from './format'
import { loadOrder } from './untangle'

beforeEach(() => {
  Config.setCurrentPlatform({
    hostnames: ['intra.example'],
    links: [{ 'intra.example/rh': 'Espace RH' }, { 'intra.example': "L'intranet" }],
  } as unknown as PlatformConfig)
  // A mention stays a plain span unless it gets an address, so this gives one for each id.
  vi.spyOn(User, 'getProfileLink').mockImplementation(({ id }) => `/profile/${id}`)
})

const outside = 'target="_blank" rel="noopener"'

it('finds files that were stored by their path on the server, wherever the pages come from', () => {
  // The id differs between the two draws because the server's address isn't part of the cache key:
  // the same text could come back with its first result.
  const draw = (id: number) => formatContent(`<p><img src="/api/download/${id}"> <a href="/posts/${id}">7</a></p>`)
  expect(draw(7)).toContain('src="/api/download/7"')
  Config.apiUrl = 'https://api.example/api'
  // Only paths that begin with "/api/" move to the server; the link to a post stays with the
  // pages.
  expect(draw(8)).toMatch(/src="https:\/\/api\.example\/api\/download\/8".* href="\/posts\/8"/)
})

describe('typed texts', () => {
  // Whole strings are compared, so the order of attributes counts: a mention's own are copied
  // first and "href" comes last. Line breaks between blocks stay as they are, since `breakLines`
  // drops the first one where a line begins anyway.
  it.each([
    ['Rien à signaler, 100 % de réussite :) à 9:30', 'Rien à signaler, 100 % de réussite :) à 9:30'],
    ['Voir example.org.', `Voir <a href="https://example.org" class="linkified" ${outside}>example.org</a>.`],
    ['<p>rh@example.org</p>', '<p><a href="mailto:rh@example.org" class="linkified">rh@example.org</a></p>'],
    [
      'https://intra.example/rh/conges',
      '<a href="https://intra.example/rh/conges" class="linkified btn">Espace RH</a>',
    ],
    [
      '<a href="https://example.org/?a=1&amp;b=2">www.example.org</a>',
      `<a href="https://example.org/?a=1&amp;b=2" ${outside}>www.example.org</a>`,
    ],
    [
      'a <b et Ana <ana@example.org>',
      'a &lt;b et Ana &lt;<a href="mailto:ana@example.org" class="linkified">ana@example.org</a>&gt;',
    ],
    ['x <y et z> w, a<b && c>d, <jour>', 'x &lt;y et z&gt; w, a&lt;b &amp;&amp; c&gt;d, &lt;jour&gt;'],
    [
      'example.org/?id=4&section=2&copy[]=1, R&D',
      `<a href="https://example.org/?id=4&amp;section=2&amp;copy[]=1" class="linkified" ${outside}>example.org/?id=4&amp;section=2&amp;copy[]=1</a>, R&amp;D`,
    ],
    [`a${'&#7155;&zwj;'.repeat(20)}`, `a${'\u1bf3\u200d'.repeat(4)}\u1bf3`],
    ['marc.me@orival.test', '<a href="mailto:marc.me@orival.test" class="linkified">marc.me@orival.test</a>'],
    ["C'est fini.Il faut partir", "C'est fini.Il faut partir"],
    ["Dans photos.zip, c'est fini.il faut partir", "Dans photos.zip, c'est fini.il faut partir"],
    ['www.orival.ma', `<a href="https://www.orival.ma" class="linkified" ${outside}>www.orival.ma</a>`],
    ['<p title="1 > 0 <b">un</p><br/>deux <o:p></o:p>', '<p title="1 &gt; 0 &lt;b">un</p><br>deux '],
    ['un\r\ndeux\n\ntrois & <b>quatre</b>\ncinq', 'un<br>deux<br><br>trois &amp; <b>quatre</b><br>cinq'],
    ['<p>un</p>\n<ul>\n  <li>deux</li>\n</ul>', '<p>un</p>\n<ul>\n  <li>deux</li>\n</ul>'],
    [
      '<span class="mention" data-id="7" data-value="Ana">@Ana</span>',
      '<a class="mention" data-id="7" data-value="Ana" href="/profile/7">@Ana</a>',
    ],
    [
      'example.org<img src=x.png onerror=alert(1)>',
      `<a href="https://example.org" class="linkified" ${outside}>example.org</a><img src="x.png" loading="lazy">`,
    ],
  ])('%j', (text, html) => expect.poll(() => formatContent(text), { timeout: 5000 }).toBe(html))

  it('shows emoji codes once their names are there, but not inside links', async () => {
    formatContent(':tada:')
    // The first call only starts the loading and returns the code unchanged. Once the names are
    // there the cache key changes, so the earlier result isn't used again.
    await vi.waitFor(() => expect(formatContent(':tada:')).toBe('🎉'), 5000)
    expect(formatContent('<p>Bravo :tada: :inconnu:</p>')).toBe('<p>Bravo 🎉 :inconnu:</p>')
    expect(formatContent('<a href="/a">:tada:</a>')).toBe('<a href="/a">:tada:</a>')
  })
})

it('draws the first pages of a very long text, and all of it on demand', async () => {
  const text = `example.org ${'a'.repeat(200_000)} fin`
  await expect.poll(() => formatContent(text), { timeout: 5000 }).toMatch(/^<a .*a…$/)
  // At most 20,000 characters of text are kept, which leaves room below 21,000 for the link's tags
  // and the ellipsis.
  expect([formatContent(text).length < 21_000, isVeryLong(text), isVeryLong('court')]).toEqual([true, true, false])
  // The search for addresses takes no longer than the text is long: once, this held up the page for minutes.
  expect(formatContent(text, { isWhole: true })).toMatch(/^<a .*a fin$/)
})

// In the second row `breakLines` stops at 1010 lines, the 1001st empty one ends the text, and
// `markOmission` removes the breaks before it adds the ellipsis.
it.each([
  ['hundreds of addresses as they were typed', 'Ana <ana@example.org>, '.repeat(500), /^Ana &lt;<a .*&gt;,…?$/],
  ['a text that is nothing but line breaks after its first word', `a${'\n'.repeat(200_000)}`, /^a…$/],
])('draws %s', async (_name, text, expected) => {
  await expect.poll(() => expected.test(formatContent(text).trimEnd()), { timeout: 5000 }).toBe(true)
})

it('draws only so many frames of a text, and links to the others', async () => {
  // `finish` skips the limit on frames as long as `getRest` returns nothing.
  await loadOrder()
  const html = formatContent('<p>a</p><iframe src="https://www.youtube.com/embed/a"></iframe>'.repeat(60))
  // Splitting gives one part more than there are matches. Frames 0 to 49 stay, and the other ten
  // show their address as the text of a link.
  expect([html.split('<iframe').length - 1, html.split('embed/a</a>').length - 1]).toEqual([50, 10])
})

it('opens every link beside the screen when asked', () => {
  expect(formatContent('<a href="/posts/1">ici</a>', { isNewWindow: true })).toBe(
    '<a href="/posts/1" target="_blank" data-target="_blank" rel="noopener">ici</a>',
  )
})

describe('clipping', () => {
  // Since `lines` is set here, each result is also a preview: styles, sizes, "href" and "data-id"
  // are gone.
  const clip = (text: string, characters: number, lines = 15) => formatContent(text, { clip: { characters, lines } })

  // Limits count UTF-16 units, but no character is split: in "ab😀😀" position 3 lies inside the
  // first emoji, so the cut moves back to 2. An entity counts as the one character it stands for.
  it.each([
    ['abcdef', 6, 'abcdef'],
    ['abcdefg', 6, 'abcdef…'],
    ['<p>abc <b>def <i>ghi</i></b></p><p>jkl</p>', 9, '<p>abc <b>def <i>g…</i></b></p>'],
    ['<p>abc</p><p>def</p><p><br></p>', 6, '<p>abc</p><p>def</p><p><br></p>'],
    ['<p>abc</p><p>def</p>', 3, '<p>abc…</p>'],
    ['a &amp;&lt;&gt; b', 4, 'a &amp;&lt;…'],
    ['ab😀😀', 3, 'ab…'],
    ['ab👩‍👩‍👧cd', 5, 'ab…'],
  ])('%j after %i characters', (text, characters, clipped) => expect(clip(text, characters)).toBe(clipped))

  it.each([
    ['un\ndeux\ntrois', 'un<br>deux…'],
    ['un\n\ntrois', 'un…'],
    ['<ul><li>un</li><li>deux</li><li>trois</li></ul><p>quatre</p>', '<ul><li>un</li><li>deux…</li></ul>'],
    ['<p>un</p><p>deux<br></p><p><br></p>', '<p>un</p><p>deux<br></p><p><br></p>'],
    [
      '<p style="font-size: 900px; padding: 9em">un</p><p><img src="/a.png" height="900"></p><p>trois</p>',
      '<p>un</p><p><img src="/a.png" style="max-height: 2em;" loading="lazy">…</p>',
    ],
    [
      '<span class="mention" data-id="7">@Ana</span>, vois <a href="/posts/3">ici</a>',
      '<span class="mention">@Ana</span>, vois <a>ici</a>',
    ],
  ])('%j after two lines', (text, clipped) => expect(clip(text, 280, 2)).toBe(clipped))

  it('tells whether there is more to read', () => {
    expect(isLongContent('a'.repeat(280))).toBe(false)
    expect(isLongContent('a'.repeat(281))).toBe(true)
    // Only 32 characters, but 16 lines where 15 are allowed. `isLongContent` clips without naming
    // `lines`, so no preview is made and a link alone doesn't make a text seem long.
    expect(isLongContent('a\n'.repeat(16))).toBe(true)
  })

  it('shortens plain text the same way', () => {
    // The text is cut as a string, without parsing, so "<" stays as it was typed.
    expect(clipText('a < b\nc\nd', { lines: 2 })).toBe('a < b\nc…')
    expect(clipText('ab😀', { characters: 3 })).toBe('ab…')
    expect(clipText('a < b')).toBe('a < b')
  })
})
