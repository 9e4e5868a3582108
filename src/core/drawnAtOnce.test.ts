/*
 * Feeds SVG texts to `isDrawnAtOnce` in two tables: pictures that it must accept, and pictures
 * that it must refuse. Small helpers build the texts from repeated pieces. Many refused pictures
 * are one long chain of references, rewritten so that its links go through another attribute,
 * element or spelling.
 */
import { expect, test } from 'vitest'
import { isDrawnAtOnce } from './drawnAtOnce'

/**
 * `before` goes in front of the root element, where an XML declaration or a document type belongs.
 */
const draw = (content: string, before = '') =>
  `${before}<svg xmlns="http://www.w3.org/2000/svg" width="400" height="300">${content}</svg>`
const circle = '<circle cx="50" cy="50" r="40"/>'
const repeat = (count: number, write: (index: number) => string) =>
  Array.from({ length: count }, (_, i) => write(i)).join('')

// Repetition alone is no reason to refuse. In the chart, 2,000 copies weigh 2 each, for the `use`
// and its path, so about 4,000 of the permitted 10,000. In the illustration, a path weighs 4:
// itself and the 3 of its clip path, as gradients count nothing.
test.each<[string, string]>([
  ['a shape', draw(circle)],
  [
    'an illustration with a style sheet',
    draw(
      `<!-- Generator --><defs><style type="text/css"><![CDATA[.a{fill:#0a0}.b,.c{fill:url(#g);clip-path:url(#c)}]]></style>
      <linearGradient id="g"><stop/></linearGradient><clipPath id="c"><use xlink:href="#s"/></clipPath><rect id="s" class="a"/></defs>
      ${repeat(500, () => '<path class="b" d="M0 0h10v10z"/>')}`,
      `<?xml version="1.0" encoding="UTF-8"?><!DOCTYPE svg PUBLIC "-//W3C//DTD SVG 1.1//EN" "http://www.w3.org/svg11.dtd" [
        <!ENTITY ns_svg "http://www.w3.org/2000/svg">]>`,
    ),
  ],
  [
    'a chart whose letters and points stand for others',
    draw(
      `<defs><path id="D-41" d="M0 0"/><path id="m" d="M0 0"/></defs>${repeat(2000, (x) => `<use xlink:href="#${x % 2 ? 'm' : 'D-41'}" x="${x}"/>`)}`,
    ),
  ],
  [
    'a diagram with arrows, a shadow and words',
    draw(`<!-- a&#45;&gt;b --><marker id="end"><path d="M0 0L9 5"/></marker><filter id="f"><feOffset/><feGaussianBlur/></filter>
      ${repeat(50, (x) => `<path d="M${x} 0L9 9" marker-end="url(#end)"/>`)}<g filter="url(#f)" id="Group (1)" inkscape:export-filename="C:\\dessins\\a#b.png"><text>L&#39;équipe &amp; vous &lt;3</text></g>`),
  ],
])('a browser draws %s at once', (_, svg) => expect(isDrawnAtOnce(svg)).toBe(true))

/**
 * Links `a0` to `a1` and so on up to `a30`, which no part has as its id, so the chain ends there
 * with weight 0.
 */
const chain = (write: (last: string, next: string) => string) => repeat(30, (x) => write(`a${x}`, `a${x + 1}`))
/**
 * Each group draws the next one twice, so the weight roughly doubles with each link: 3 for `a29`,
 * 9 for `a28`, 21 for `a27`, and over three billion for `a0`.
 */
const twice = chain((last, next) => `<g id="${last}"><use href="#${next}"/><use href="#${next}" x="1"/></g>`) + circle

// Not every row fails by its weight. Number references such as `&#35;` are refused before parsing,
// and a million attributes exceed the 500 that the tag pattern reads, although their 6 million
// characters count only 6,000. A group that uses itself meets its own provisional `Infinity`.
test.each<[string, string]>([
  ['copies of copies', draw(twice)],
  [
    'patterns in patterns',
    draw(
      chain(
        (last, next) => `<pattern id="${last}"><path fill="url(#${next})"/><path fill="url('#${next}')"/></pattern>`,
      ),
    ),
  ],
  [
    'what a style sheet leads to',
    draw(
      `<style>${chain((last, next) => `.${last} > *, #${last}{mask:url(#${next})}`)}</style>${chain((last) => `<mask id="${last}"><g class="${last}"/><g class="${last}"/></mask>`)}`,
    ),
  ],
  [
    'copies that an animation makes',
    draw(
      chain(
        (last, next) =>
          `<g id="${last}"><use><set attributeName="href" to="#${next}"/></use><use><set attributeName="href" to="#${next}"/></use></g>`,
      ),
    ),
  ],
  ['what stands for itself', draw('<g id="a"><use href="#a"/></g>')],
  ['pictures in it', draw(`<image href="data:image/s&#10;vg+xml;base64,${btoa(draw(twice))}"/>`)],
  ['letters written as numbers', draw(twice.replaceAll('#', '&#35;'))],
  ['ids written in another way', draw(twice.replaceAll('#a', '#%61'))],
  ['ids that no program writes', draw(twice.replaceAll('#a', '#,a').replaceAll('id="', `data-a=' id="b"' id=",`))],
  [
    'what is handed on to all parts',
    draw(chain((last, next) => `<pattern id="${last}"><g fill="url(#${next})"><path/><path/></g></pattern>`)),
  ],
  [
    'what comes from around a pattern',
    draw(chain((last, next) => `<g fill="url(#${next})"><pattern id="${last}"><path/><path/></pattern></g>`)),
  ],
  [
    'links of another name',
    draw(twice.replaceAll('href', 'q:href').replace('<g', '<g xmlns:q="http://www.w3.org/1999/xlink"')),
  ],
  [
    'what parts ask for',
    draw(
      chain(
        (last, next) =>
          `<mask id="${last}"><g mask="url(#${next})"><path mask="inherit"/><path mask="inherit"/></g></mask>`,
      ),
    ),
  ],
  ['names for texts', draw('&a;', `<!DOCTYPE svg [<!ENTITY a '${twice}'>]>`)],
  ['what only seems to be hidden', draw(`<g a="-->"/>${twice}<!-- -->`, '<!DOCTYPE svg SYSTEM "><!--">')],
  ['another alphabet', draw(circle, '<?xml version="1.0" encoding="iso-2022-jp"?>')],
  ['a shape with a million members', draw(`<g${' a="b"'.repeat(1_000_000)}/>`)],
  ['very many shapes', draw(circle.repeat(20_000))],
  ['no end', draw('<!--'.repeat(500_000))],
  ['very many rules', draw(`<style>${'a{b:#a}'.repeat(300_000)}</style>${'<a/>'.repeat(9000)}`)],
])('a browser may never have drawn %s', (_, svg) => expect(isDrawnAtOnce(svg)).toBe(false))
