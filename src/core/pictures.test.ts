/*
 * Checks which addresses and colours in a record are kept, as loading one may send a request in
 * the reader's name. The readers return a value unchanged or undefined, parseRecords applies the
 * colour rule by member name, and forgePictureUrl has to keep a name inside its folder. The hosts
 * set before each test decide what is the platform's own.
 */
import { beforeEach, expect, it } from 'vitest'
import { parseRecords } from './answerShapes'
import { Config } from './config/config'
import { setUpPlatform } from './config/setup'
import { forgePictureUrl } from './namedPictures'
import { color, picture } from './pictures'

beforeEach(() => {
  setUpPlatform()
  // As in the phone application: the pages, the server and its files have addresses of their own.
  Config.overrideCurrentPlatform({
    apiUrl: 'https://orival.example/api',
    staticUrl: 'https://fichiers.example/',
    hostnames: ['localhost', 'orival.example'],
  })
})

// isOwn compares whole hosts without the scheme: orival.example over http is own and must lead to
// a file, which the ending of a query doesn't make it. The photos host isn't own, so /12 passes
// there, but a call such as /api/user/logout doesn't.
it.each([
  ['/api/download/attachments/5/internal.json', true],
  ['https://example.org/api/serre', true],
  ['/images/logo..svg?v=2', true],
  ['https://fichiers.example/download/attachments/5', true],
  ['https://photos.orival.example/12', true],
  ['/partage/4/2?1', false],
  ['http://orival.example/partage/4/2?a.png', false],
  ['https://photos.orival.example/api/user/logout', false],
  ['/API/user/logout.png', false],
  ['/api/user/information?token=abc', false],
  ['/api/download/../user/information?token=abc', false],
  ['/api/download/%2e%2e/user/logout', false],
])('a record may show %s: %s', (address, isShown) => expect(picture.read(address)).toBe(isShown ? address : undefined))

it('takes no picture for a colour, in a record or a setting', () => {
  const colors = [
    '#30CCD6',
    'tomato',
    'RGB(0 0 0 / 50%)',
    'hsla(10, 20%, 30%, .5)',
    'color-mix(in srgb, red, rgb(0,0,0))',
  ]
  const pictures = [
    'url(/api/user/logout)',
    'red URL("/x")',
    'image-set("/x" 1x)',
    'ur\\l(/x)',
    'src(x)',
    'red;background:url(x)',
  ]
  for (const each of [...colors, ...pictures]) {
    const isColor = colors.includes(each)
    expect(color.read(each)).toBe(isColor ? each : undefined)
    const sent = { icon_color: each, workspaceColor: each, customColors: { '--navbar-color': each }, color: each }
    // A refused colour becomes empty text in a record, while color.read gives undefined.
    const known = isColor ? each : ''
    const read = { icon_color: known, workspaceColor: known, customColors: { '--navbar-color': known }, color: known }
    const others = { name: each, TEXT_COLOR: each, Color: each }
    expect(parseRecords(JSON.stringify({ ...sent, ...others }).replaceAll('/', '\\/'))).toEqual({ ...read, ...others })
  }
})

it('keeps the name of a picture in its folder', () => {
  // URL resolves dot segments, %2e%2e included, so the pathname shows where a browser would really
  // ask.
  const read = (name: string) => new URL(forgePictureUrl('workspace/icon', name), 'https://intra.example').pathname
  for (const name of ['../../../user/logout', '%2e%2e/%2e%2e/user/logout', 'a?token=1'])
    expect(read(name)).toMatch(/download\/workspace\/icon\/[^/]+$/)
  expect(read('workspace-5.svg')).toMatch(/icon\/workspace-5\.svg$/)
})
