/*
 * Runs `sanitize` on fragments of HTML and checks either the string it returns or, through `draw`,
 * the elements that a parser makes of that string. The hooks load what sets texts in order and set
 * up a platform, whose host names decide which addresses count as its own. `drawnFirst` is
 * computed while the module loads, before any hook, and is only compared later. The groups go from
 * text that must stay untouched to styles, drawings, frames, addresses and tables that are kept in
 * part or not at all.
 */
import { beforeAll, describe, expect, it } from 'vitest'
import { Config } from '@/core/config/config'
import type { PlatformConfig } from '@/core/config/records'
import { sanitize } from './sanitize'
import { keepHarmlessStyles } from './styles'
import { loadOrder } from './untangle'

/** As a page draws its first text: what cleans all styles isn't there yet. */
const drawnFirst = sanitize(`<p style="color: ;${'color: color:;'.repeat(20)}color: &#59U;">a</p>`)

// The function itself is the hook, so vitest receives what it returns and waits for a promise
// before the tests start.
beforeAll(loadOrder)
beforeAll(() => {
  // The cases below depend on these values: `intra.example` is the platform's own host, while a
  // frame from `docs.intra.example` counts as another site and keeps its origin. The double cast
  // lets so few fields pass for a whole configuration.
  Config.setCurrentPlatform({
    hostnames: ['intra.example'],
    apiUrl: 'https://intra.example/api',
    staticUrl: 'https://fichiers.example/api/',
    restrictedExternalDependencies: ['facebook'],
  } as unknown as PlatformConfig)
})

/**
 * Parses the cleaned string once more, as a page does when it shows it. Markup that changes its
 * meaning between two parsers would only be seen here, not in the string.
 */
const draw = (html: string) => {
  const page = document.createElement('div')
  page.innerHTML = sanitize(html)
  return page
}

describe('what stays as it was written', () => {
  // Equality covers the order of attributes, the quotes and the last semicolon of a style. The
  // cell with `min(302px, 80vw)` has been cleaned before: its width must not be wrapped in a
  // second `min()`.
  it.each([
    'Rendez-vous à 9 h & café offert',
    '<h2 class="ql-align-center">Titre</h2><p><strong>Gras</strong> <em>penché</em> <u>souligné</u><br></p>',
    '<ol><li data-list="bullet"><span class="ql-ui" contenteditable="false"></span>Un</li><li data-list="ordered" class="ql-indent-1">Deux</li></ol>',
    '<p><span style="color: rgb(230, 0, 0); background-color: #ffff00;">Rouge</span></p>',
    '<p style="text-align: center; margin: 0 auto;">Milieu</p>',
    '<span class="mention" data-denotation-char="@" data-id="12" data-value="Dr: Ana Lopez"><span contenteditable="false">@Ana Lopez</span></span>',
    '<a href="https://example.org/a?b=1&amp;c=2" target="_blank" rel="noopener">lien</a>',
    '<a href="mailto:rh@example.org">RH</a> <a href="tel:+33123456789">Tél.</a> <a href="/posts/12">Interne</a>',
    '<table><tbody><tr><td colspan="2" data-row="1">Cellule</td></tr></tbody></table>',
    '<table><tbody><tr><td style="width: min(302px, 80vw);">Déjà nettoyée</td></tr></tbody></table>',
    '<img src="data:image/png;base64,AAAA" alt="Un plan" loading="lazy">',
  ])('%s', (html) => expect(sanitize(html)).toBe(html))
})

it('keeps the places that links of a text lead to, under a name that nothing else has', () => {
  const stored = '<p><a href="#_Toc1">Un</a></p><h2 id="fin"><a name="_Toc1"></a>Un</h2>'
  const kept = '<p><a href="#_Toc1">Un</a></p><h2 data-anchor="fin"><a data-anchor="_Toc1"></a>Un</h2>'
  expect(sanitize(stored)).toBe(kept)
  // The second pass meets `data-anchor` without an `id` or `name` to take it from, and has to
  // leave it alone. Otherwise a text would lose its anchors when it is cleaned again.
  expect(sanitize(kept)).toBe(kept)
})

describe('what could act', () => {
  // A form offers its fields under their names, so with inputs called `attributes` and `nodeName`,
  // reading `form.attributes` gives an input instead of the list. Other cases hide an address
  // behind entities, tabs or control characters, which the parser of HTML or of addresses removes.
  it.each([
    '<img src=x onerror=alert(1)>',
    '<a href="javascript:alert(1)">a</a>',
    '<a href=" JaVa\tScript&colon;alert(1)">a</a>',
    '<a href="&#x6A&#x61&#x76&#x61&#x73&#x63&#x72&#x69&#x70&#x74&#x3A;alert(1)">a</a>',
    '<a href="\u0001javascript:alert(1)">a</a>',
    '<a href="data:text/html,<script>alert(1)</script>">a</a>',
    '<a href="data:image/svg+xml,<svg onload=alert(1)>">a</a>',
    '<a href="vbscript:msgbox(1)">a</a>',
    '<svg><a xlink:href="javascript:alert(1)"><text>a</text></a></svg>',
    '<scr<script>ipt>alert(1)</scr</script>ipt>',
    '<img src="x` `<script>alert(1)</script>"` `>',
    '<p title="</p><img src=x onerror=alert(1)>">a',
    '<math><mtext><table><mglyph><style><!--</style><img title="--&gt;&lt;img src=1 onerror=alert(1)&gt;">',
    '<noscript><p title="</noscript><img src=x onerror=alert(1)>"></noscript>',
    '<form><math><mtext></form><form><mglyph><svg><mtext><style><path id="</style><img onerror=alert(1) src>">',
    '<iframe src="https://www.youtube.com/embed/a"><img src=x onerror=alert(1)></iframe>',
    '<iframe srcdoc="<script>alert(1)</script>"></iframe>',
    '<form action="https://evil.example"><input name=password><button>ok</button></form>',
    '<form onclick=alert(1)><input name=attributes><input name=removeAttributeNode><input name=nodeName></form>',
    '<div data-v-1234 id="app" class="el-overlay modal">a</div>',
  ])('%s', (html) => {
    const page = draw(html)
    expect(page.querySelector('script, svg, math, style, form, input, button, [srcdoc], [id], [class]')).toBeNull()
    for (const element of page.querySelectorAll('*')) {
      expect(element.getAttributeNames().filter((name) => name.startsWith('on') || name.startsWith('data-v'))).toEqual(
        [],
      )
      // No link of these cases has an address worth keeping, so the attribute must be gone, not
      // merely emptied.
      expect(element.getAttribute('href')).toBeNull()
    }
    // What the parser has built and written out again must already be in its final form. A
    // difference would mean that one pass leaves something for the next.
    expect(sanitize(page.innerHTML)).toBe(page.innerHTML)
  })
})

// The second value is the whole attribute afterwards, and null means that it is gone. A bracket
// within quotes must not swallow the declarations behind it. An indent of -18.0pt gets a left
// margin of 18.0pt, so the first line doesn't leave its box. With a margin of 248pt and an indent
// of -180pt, both are capped at 40% of the width, so the indent never outgrows the margin.
it.each([
  ['position: fixed; inset: 0; color: red', 'color: red;'],
  ['POSITION:absolute;top:0', null],
  ['pos\\69tion: fixed', null],
  ['font-family: "("; position: fixed; x: ")"', 'font-family: "(";'],
  ['color: red/*; position: fixed; */', null],
  ['margin: calc(0px - 100vh)', null],
  ['background-image: url(javascript:alert(1))', null],
  ['background: url("https://example.org/a.png")', 'background: url("https://example.org/a.png");'],
  ['transform: scale(99); z-index: 9999; width: 50%', 'width: 50%;'],
  [
    'text-indent: -18.0pt; line-height: 115%; font: 14px/20px Arial',
    'text-indent: -18.0pt; line-height: 115%; font: 14px/20px Arial; margin-left: 18.0pt;',
  ],
  [
    'margin: 0 0 0 248pt; text-indent: -180pt; white-space: nowrap',
    'margin: 0 0 0 min(248pt, 40%); text-indent: max(-180pt, -40%); white-space: normal;',
  ],
  ['font-size: 300%', 'font-size: min(300%, 100vh);'],
  ['font-size: min(2em, 100vh); font-size: 14pt', 'font-size: min(2em, 100vh); font-size: 14pt;'],
  [
    'font: bold 9999vh/1 Arial; font-size: larger',
    'font: bold min(9999vh, 100vh)/1 Arial; font-size: min(1.2em, 100vh);',
  ],
  [
    'min-width: 600px; width: 80px !important; max-width: 40em !important; white-space: pre !important',
    'min-width: min(600px, 100%); width: 80px; max-width: min(40em, 100%); white-space: pre-wrap;',
  ],
])('keeps of the style %s only what stays in its place', (style, kept) => {
  const page = document.createElement('p')
  // Setting the attribute and reading `outerHTML` escapes the double quotes that some styles
  // contain; pasted into a tag as they are, they would end the attribute early.
  page.setAttribute('style', style)
  expect(draw(page.outerHTML).firstElementChild!.getAttribute('style')).toBe(kept)
})

it('takes no longer for a style than it is long', () => {
  expect(drawnFirst).toBe('<p>a</p>')
  // No clock is read here. Work that grew much faster than the 200,000 open brackets would show as
  // a test that stalls or runs out of time.
  expect(keepHarmlessStyles(`font: ${'max('.repeat(200_000)}`, document.createElement('p'))).toBe('')
})

it('shows a drawing within a text only if it is drawn at once', () => {
  const shape = '<svg xmlns="http://www.w3.org/2000/svg" width="100%"><path id="a" d="M0 0h9"/></svg>'
  // The group draws itself again through `use`. Its `#` is written as `%23`, since a bare one
  // would end the data address and begin a fragment.
  const heavy = shape.replace('</svg>', '<g id="b"><use href="%23b"/></g></svg>')
  // The address holds double quotes, hence the single ones around it. The name `src` occurs
  // nowhere else in the tag, so finding it means that the picture kept its address.
  const show = (address: string) => sanitize(`<img src='${address.replaceAll('<', '&lt;')}'>`).includes('src')
  expect([`data:image/svg+xml;utf8,${shape}`, `data:image/svg+xml;base64,${btoa(shape)}`].map(show)).toEqual([
    true,
    true,
  ])
  // The tab and the capitals don't change what a browser reads. `100%` is taken out before
  // decoding, because `decodeURIComponent` throws at a percent sign without two hex digits. The
  // last address holds the light shape, so its charset alone makes the difference.
  expect(
    [
      `data:image/svg+xml;utf8,${heavy}`,
      `da\tta:image/SVG+xml;base64,${btoa(decodeURIComponent(heavy.replace('100%', '')))}`,
      `data:image/svg+xml;charset=utf-16,${shape}`,
    ].map(show),
  ).toEqual([false, false, false])
})

describe('frames', () => {
  // Hosts that merely begin or end like a permitted one get no frame. A doubled slash and a
  // capital letter must not make `/api/download//Links/` pass where `/api/download/links/`
  // doesn't.
  it.each([
    ['//www.youtube.com/embed/a', 'https://www.youtube.com/embed/a'],
    ['http://player.vimeo.com/video/1', 'https://player.vimeo.com/video/1'],
    ['https://docs.intra.example/plan', 'https://docs.intra.example/plan'],
    ['https://youtube.com.evil.example/embed/a', null],
    ['https://evilyoutube.com/embed/a', null],
    ['https://www.facebook.com/plugins/video.php', null],
    ['javascript:alert(1)', null],
    ['/api/download/attachments/5/internal.json?isFull=true', '/api/download/attachments/5/internal.json?isFull=true'],
    ['/api/download/links/12/user/1', null],
    ['/api/download//Links/12/user/1', null],
    ['/redirect?state=a', null],
  ])('%s', (address, shown) => {
    const frame = draw(
      `<iframe class="ql-video" src="${address}" sandbox="allow-top-navigation"></iframe>`,
    ).querySelector('iframe')
    // A frame that was removed and one without an address both count as null.
    expect(frame?.getAttribute('src') ?? null).toBe(shown)
    // The frame arrives with rights of its own; they have to be replaced, not added to.
    if (frame) expect(frame.getAttribute('sandbox')).toMatch(/^allow-scripts(?!.*top-navigation)/)
  })

  it.each([
    ['/files/page.html', false],
    ['https://intra.example/api/download/attachments/5/internal.json?isFull=true', false],
    ['https://docs.intra.example/plan', true],
  ])("keep what %s holds from acting as the reader, unless it isn't the platform's own: %s", (address, hasOrigin) => {
    const [frame] = draw(`<iframe src="${address}"></iframe>`).children
    expect(frame.getAttribute('sandbox')!.includes('same-origin')).toBe(hasOrigin)
  })
})

// `%2e%2e` is a step up for the parser of addresses, so that path becomes `/api/user/information`.
// `..%2F` stays as it is there, but a server may decode it, and `%61pi` reads as `api`. The same
// kind of path on another host is no concern of the platform and loads.
it.each([
  ['/api/user/information?token=a', false],
  ['https://intra.example/api/user/information?token=a', false],
  ['/api/download/%2e%2e/user/information?token=a', false],
  ['/api/download/..%2Fuser/information?token=a', false],
  ['/%61pi/user/information?token=a', false],
  ['/partage/4/2?1', false],
  ['/api/download/attachments/5/internal.json?isFull=false', true],
  ['https://example.org/api/photo.png', true],
])('a picture or frame from %s loads by itself: %s', (address, isLoaded) => {
  const page = draw(
    `<img src="${address}"><p style="background: url('${address}')">a</p><iframe src="${address}"></iframe>
    <video src="${address}" poster="${address}"><source src="${address}" srcset="${address}"></video>`,
  )
  // The four are the picture, the paragraph with its background, the video with both addresses,
  // and its source. The frame isn't counted, as the hosts of frames have rules of their own.
  expect(page.querySelectorAll('img[src], p[style], video[src][poster], source[src]')).toHaveLength(isLoaded ? 4 : 0)
  // The count above would also be 0 if a video had lost just its poster, so each attribute is
  // looked for by itself.
  if (!isLoaded) expect(page.querySelector('iframe, [src], [srcset], [poster], [style]')).toBeNull()
})

// Ten cells of 1000 columns and a plain one make 10,001 columns, about a million places in 100
// rows, and the table is drawn apart. With a single wide cell it is about a hundred thousand, and
// the borders stay as they were.
it.each([
  ['<td rowspan="3" colspan="2">a</td>', 500, false],
  ['<td>a</td><td colspan="1000">a</td>', 100, false],
  ['<td rowspan="60000">a</td>', 2000, true],
  [`<td>a</td>${'<td colspan="1000">a</td>'.repeat(10)}`, 100, true],
])('a table of %s in %s rows keeps its merged cells, and draws them apart: %s', (cells, count, isApart) => {
  const [table] = draw(`<table><tbody>${`<tr>${cells}</tr>`.repeat(count)}</tbody></table>`).children
  // The pattern wants a space and a letter behind `<td`, so plain cells don't count: the last case
  // expects 10 × 100 = 1000 merged ones. A cell with both attributes counts once on either side.
  expect(table.querySelectorAll('[colspan], [rowspan]')).toHaveLength((cells.match(/<td \w/g)?.length ?? 0) * count)
  expect(table.getAttribute('style')).toBe(isApart ? 'border-collapse: separate;' : null)
})
