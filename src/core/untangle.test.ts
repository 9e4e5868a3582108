/*
 * Checks both outcomes of untangle(): ordinary HTML comes back unchanged, however long, and HTML
 * that would hold up a browser comes back without tags.
 */
import { expect, it } from 'vitest'
import { untangle } from './untangle'

const repeat = (html: string, count = 3000) => html.repeat(count)
const cell = '<td style="color: red"><p><span lang="fr">a</span></p></td>'

it.each([
  ['an article', repeat('<p>Un <b>mot</b> et <a href="/?a=1&amp;b=2">un lien</a><br></p>')],
  ['a table within boxes', `${repeat('<div>', 20)}<table>${repeat(`<tr>${cell}${cell}</tr>`)}</table>`],
  ['a list without its ends', `<ul>${repeat('<li>a')}</ul>`],
  ['ends in the wrong order', repeat('<p><b><i>a</b></i></p>')],
  ['signs', repeat('a < b, <3 <- ')],
])('leaves %s as it is', (_name, html) => expect(untangle(html) === html).toBe(true))

// Each sample uses up the allowance of 20,000 in its own way. Open marks cost more with each tag,
// so the 206th <font> ends it; a film costs 91 with its end tag, so the 220th does; each </b>
// within 1000 boxes costs about 2000.
it.each([
  ['marks that nobody has ended', repeat('<font size="1">a', 500) + repeat('<p>a</p>')],
  ['ends that the browser does not see', repeat('<b title="</b>">', 500) + repeat('<p>a</p>')],
  ['boxes within boxes', repeat('<div>', 10_000)],
  ['ends that turn over all boxes', `<b>${repeat('<center><hr>', 1000)}${repeat('</b>', 200)}`],
  ['hundreds of films', repeat('<video src="/a.mp4"></video>')],
])('leaves the words alone of %s', (_name, html) => expect(untangle(html).includes('<')).toBe(false))

it('drops comments, but not what somebody has typed after the beginning of one', () =>
  expect(untangle('<!-- a --><p>b</p><![if c]>d <!-- e <i>f</i>')).toBe('<p>b</p>d &lt;!-- e <i>f</i>'))
