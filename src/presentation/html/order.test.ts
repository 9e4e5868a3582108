/*
 * Holds `order` to three results: text already in order comes back identical, other text gets the
 * missing ends and escaped signs that the pairs spell out, and markup that would burden a parser
 * stays bounded without losing words. The first two groups compare strings alone. The third goes
 * through `measure`, which parses the ordered text and reports on the tree.
 */
import { describe, expect, it } from 'vitest'
import { order } from './order'

const repeat = (html: string, count = 3000) => html.repeat(count)
const cell = '<td style="color: red"><p><span lang="fr">a</span></p></td>'

// The strings are compared before `expect` sees them, so a failure reports a plain false instead
// of printing texts of many thousand characters.
it.each([
  ['an article', repeat('<p>Un <b>mot</b> et <a href="/?a=1&amp;b=2">un lien</a><br></p>')],
  ['a table within boxes', `${repeat('<div>', 20)}<table>${repeat(`<tr>${cell}${cell}</tr>`)}</table>`],
  ['ends in the wrong order', repeat('<p><b><i>a</b></i></p>')],
  ['addresses without quotes', repeat('<p><a href=https://example.org/a?id=1>a</a></p>', 75)],
  ['cells of an old spreadsheet', '<table x:str><tr><td x:num>1</td><td nowrap x:str>a</td></tr></table>'],
  ['films', repeat('<video controls autoplay playsinline src="/a.mp4"></video>', 250)],
  ['drawings', repeat('<section><svg viewBox="0 0 9 9"><g><path d="M0 0"/></g></svg> a</section>')],
  ['a formula', '<math><semantics><mi>x</mi><annotation encoding="x-tex">x</annotation></semantics></math>'],
  ['an icon', '<svg><desc>a</desc><defs><style>.a{}</style><clipPath id="a"><rect/></clipPath></defs><g/></svg>'],
  [
    'a drawing as its program saves it',
    '<svg><metadata><rdf:RDF/></metadata><a href="/b"><path d="M0 0"/></a><g/></svg>',
  ],
  ['a formula in brackets', '<math><mfenced><mi>x</mi></mfenced><mi>y</mi></math>'],
  ['elements that only another program knows', '<my-note><p><at id="0">Ana</at></p></my-note>'],
  ['signs', repeat('a < b, <3 <- ')],
])('leaves %s as it is', (_name, html) => expect(order(html) === html).toBe(true))

// In the table, the second `<td>` looks for its holder, finds the `tr`, and ends all that is open
// within it: `</b></font></td>` comes before the new cell.
it.each([
  ['<p>a<p>b<ul><li>c<li>d</ul>', '<p>a</p><p>b</p><ul><li>c</li><li>d</li></ul>'],
  [
    '<table border><tr><td><font size=2><b>a<td>b</table>',
    '<table border><tr><td><font size=2><b>a</b></font></td><td>b</td></tr></table>',
  ],
  ['<p><font color=red>a</p>b', '<p><font color=red>a</font></p>b'],
  ['<a name=x>a<a href=/>b</a>', '<a name=x>a</a><a href=/>b</a>'],
  ['<!-- a --><p>b</p><![if c]>d <!-- e <i>f</i>', '<p>b</p>d &lt;!-- e <i>f</i>'],
  ['<!DOCTYPE html>\n<style>td {}</style>\r\n<p>a</p> <!-- b -->\nc', '<p>a</p> \nc'],
  ['<iframe src="/a">b <title>c', '<iframe src="/a"></iframe>b <title></title>c'],
  [
    'a <b et c> d, a<b && c>d, </3, Ana <ana@example.org>, <p class="',
    'a &lt;b et c> d, a&lt;b && c>d, &lt;/3, Ana &lt;ana@example.org>, &lt;p class="',
  ],
])('%s', (html, ordered) => expect(order(html)).toBe(ordered))

/** What the parser of a browser makes of it. */
function measure(html: string) {
  const template = document.createElement('template')
  template.innerHTML = order(html)
  const elements = [...template.content.querySelectorAll('*')]
  // `parentElement` is null below the template's fragment, so an outermost element has depth 1.
  const getDepth = (element: Element | null): number => (element ? 1 + getDepth(element.parentElement) : 0)
  return { count: elements.length, depth: Math.max(...elements.map(getDepth)), text: template.content.textContent }
}

/**
 * Each size differs because the HTML parser reopens at most three equal marks; different ones
 * would all come back in each paragraph.
 */
const sizes = Array.from({ length: 300 }, (_, size) => `<font size="${size}">`).join('')

describe('what would hold up a browser', () => {
  it.each([
    ['marks that nobody has ended', `<p>${sizes}${repeat('<p>§', 500)}`],
    ['marks around cells', `<table>${sizes}${repeat('<tr>§<td>§', 300)}</table>`],
    ['ends that turn over all boxes', `<b>${repeat('<center><hr>§', 300)}${repeat('</b>', 200)}`],
    ['boxes within boxes', repeat('<div class="btn">§', 480)],
    ['boxes in a drawing', repeat('<svg><title><b></title><style><div>§</style>', 300)],
    ['boxes behind a wrong end', repeat('<li><ul>§</li>', 300)],
    ['boxes behind the end of a script', `${repeat('<script><!--<script></script>', 200)}${repeat('<div>§', 300)}`],
  ])('%s: keeps the words', (_name, html) => {
    const { count, depth, text } = measure(html)
    expect(count).toBeLessThan(3 * html.split('<').length)
    // Blocks lose their box from depth 150 on; the rest leaves room for marks within the innermost
    // one.
    expect(depth).toBeLessThan(200)
    // Splitting gives one part more than there are signs, so equal lengths mean that no § got
    // lost.
    expect(text.split('§')).toHaveLength(html.split('§').length)
  })
})
