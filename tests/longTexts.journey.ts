/*
 * Stores texts that are costly to process, ask for too much room or carry a lot of styling, and
 * checks that the screens around them stay usable. The first test puts every costly text into a
 * chat, two feeds and a table, between a first and a last marker, and scrolls from one marker to
 * the other. The other two replace the content of one blog article and measure the page. Texts are
 * written directly into the server's records, before the page that shows them is loaded.
 */
import type { Locator } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { dateText, day } from '../server/dates'
import { demoWorkspaces } from '../server/demo/workspaces'
import { type Answer, storeAnswers } from '../server/records/postAnswers'
import { emailOf, expect, goWithin, test } from './fixtures'

const long = 200_000
/**
 * The length is an upper limit, since repeat drops the fraction: '<!--' fits 50,000 times into
 * 200,000, but '_is' only 66,666 times, which makes 199,998 characters.
 */
const fill = (piece: string, length = long) => piece.repeat(length / piece.length)
/** Work on each of these once grew with the square of their length, or faster: a page or the server stood still. */
const texts = {
  style: `<p style="color:${fill('a')}">suite</p>`,
  url: `<p style="background:url(${fill(' ')}">suite</p>`,
  tabs: `a${fill('\t')}b`,
  lines: `a${fill('\n')}`,
  brackets: fill('<'),
  comments: fill('<!--'),
  halfComments: fill(`<!--${fill('--a', 195)}x>`, 2 * long),
  nested: fill('<b>x'),
  marks: `<p>${Array.from({ length: 500 }, (_, size) => `<font size="${size}">`).join('')}${fill('<p>x')}`,
  turned: `<b>${fill('<center><p><hr>', 30_000)}${fill('</b>', 4000)}`,
  attributes: `<p ${Array.from({ length: long / 8 }, (_, index) => `a${index}=b`).join(' ')}>suite</p>`,
  players: fill('<video src="/a.mp4"></video>'),
  grids: '<div style="display:grid;max-width:90%">x'.repeat(40),
  flexes: '<div style="display:flex;padding:10%;min-height:50%">x'.repeat(40),
  columns: `<table><tr>${'<td colspan="1000">a</td>'.repeat(10)}${fill('<tr><td>a', 5000)}</table>`,
  accents: `a${fill('\u0301\u0316')}`,
  joiners: `a${fill(`${'\u1bf3'.repeat(9)}\u200d`, 15_000)}`,
  references: `a${fill('&#7155;', 105_000)}`,
  switches: fill('_is'),
  addresses: fill('a@'),
}

test('no text holds up the screens that show it beside others', async ({ open, server, clock }) => {
  const { posts, chat, people } = server
  const [manager, employee] = (['manager', 'employee'] as const).map((who) => people.byName(emailOf(who))!)
  const channel = chat.create(manager, [employee.id], 'Longs textes')
  // An existing news post serves as the pattern for the new ones, so they have all the fields a
  // post needs.
  const [example] = posts.all.filter(({ workspaceId }) => workspaceId === demoWorkspaces.news)
  // Counted from the server's clock: now is 0 days back, before is 7 days back.
  const [now, before] = [0, 7].map((days) => dateText(new Date(clock.now() - days * day)))
  const write = (workspace: keyof typeof demoWorkspaces, content: string, date: string, answers: Answer[] = []) =>
    posts.all.insert({
      ...example,
      id: undefined,
      workspaceId: demoWorkspaces[workspace],
      content,
      answers: storeAnswers(answers),
      created_at: date,
      updated_at: date,
    })
  // The two markers enclose the costly texts, so whoever scrolls from one to the other has passed
  // them all.
  for (const text of ['<p>La première</p>', ...Object.values(texts), '<p>La dernière</p>']) {
    // Every entry begins with this word, which gives the search a hit and the calendar a place to
    // start from.
    const content = `<p>Chaudière</p>${text}`
    chat.messages.insert({ channelId: channel.id, userId: manager.id, content, created_at: now })
    write('news', content, now)
    write('agenda', content, before, [{ id: 9052, order: 1, inputId: 52, date: now }])
    // Here the text is an answer and the post itself is empty, so the table has to show it in a
    // cell.
    write('works', '', before, [{ id: 9011, order: 1, inputId: 11, text: content }])
  }

  const page = await open('employee', `/channels/${channel.id}`)
  /** Draws all that lies between two of them. */
  const passAll = async (entries: Locator, step: number, [from, to] = ['La dernière', 'La première']) => {
    // The wheel scrolls what lies under the mouse, so the mouse has to be over the list first.
    await entries.filter({ hasText: from }).first().hover()
    // Keeps turning the wheel until the other marker shows. A page that stands still never gets
    // there, and the test runs out of time.
    await expect(async () => {
      await page.mouse.wheel(0, step)
      await expect(entries.filter({ hasText: to }).first()).toBeVisible({ timeout: 100 })
    }).toPass({ intervals: [100] })
  }
  // The chat is read upwards, from the last message to the first, hence the negative step. The
  // feed below is read downwards.
  await passAll(page.locator('[data-message]'), -3000)
  await goWithin(page, '/')
  await passAll(page.getByRole('article'), 3000)

  await goWithin(page, '/calendar')
  const events = page.locator('.view').getByRole('complementary').getByRole('listitem')
  await passAll(events, 3000, ['Chaudière', 'La dernière'])

  await goWithin(page, '/search/posts?q=chaudi%C3%A8re')
  await expect(page.getByText(/résultat\(s\) pour "chaudière"/)).toBeVisible()
  await expect(page.getByRole('article').first()).toContainText('Chaudière')

  await goWithin(page, `/tables/category/2/workspace/${demoWorkspaces.works}`)
  // The entries are a week old, so they lie within the year that is chosen here.
  await page.getByLabel('Créé le').selectOption('Depuis 1 an')
  await page.getByRole('button', { name: 'Valider ma sélection' }).click()
  await expect(page.getByRole('row').filter({ hasText: 'La dernière' })).toBeVisible()
})

/** What asks for more room than a page has, or for somebody else's. */
const greedy = [
  '<p style="height: 9000000px">a</p>',
  '<div style="padding: 900000px 0; margin: -500px -300px -90000px">b</div>',
  `${'<div style="font-size: 300%">'.repeat(12)}c${'</div>'.repeat(12)}`,
  '<table height="900000" border="900"><tr><td>d</td></tr></table><hr size="900000">',
  '<p style="line-height: 99999; text-indent: -9999px; width: 99999px; background: red">e</p>',
]

/** Gives an article this text, and returns its address. */
function publish({ blog }: RunningServer, content: string) {
  // Every content of the article gets the same text, so it doesn't matter which of them the page
  // shows.
  const { id, contents } = blog.articles.find((article) => article.contents[0].title.includes('Trois couleurs'))!
  blog.articles.update(id, { contents: contents.map((each) => ({ ...each, content })) })
  return `/blog/${id}/couleurs`
}

test('whatever a text asks for, what stands above and below it is seen and can be pressed', async ({
  open,
  server,
}) => {
  const page = await open('employee')
  for (const text of greedy) {
    await page.goto(publish(server, text))
    // A trial click makes all the checks of a real one, including that nothing covers the element,
    // but doesn't press it. Text that spilled over the heading or the button would fail here.
    await page.getByRole('heading', { level: 1 }).click({ trial: true })
    const comment = page.getByRole('button', { name: 'Écrire un commentaire' })
    await comment.click({ trial: true })
    const height = await page.locator('.story').evaluate((story) => story.clientHeight)
    // Passing the text as a message tells which of them grew too tall.
    expect(height, text).toBeLessThan(40_000)
  }
})

test('a long article keeps all that its author has given it', async ({ open, server }) => {
  const paragraph = '<p style="margin-left:36pt;text-indent:-18pt;line-height:115%;font-family:Calibri">§</p>'
  const banner = '<div style="height:180px;background:#eee"></div>'
  const content = `${'<div style="font-family:Calibri">'.repeat(4)}<p><span style="font-size:2em">Titre</span></p>
    ${'</div>'.repeat(4)}${`${paragraph.repeat(60)}${banner}`.repeat(5)}`
  // 60 paragraphs in each of 5 rounds make the 300 that are counted below; the title stands in
  // four nested blocks.
  const page = await open('employee', publish(server, content))
  const text = page.locator('.stored-html', { hasText: 'Titre' })
  await expect(text.getByText('§')).toHaveCount(300)
  /** The different values of a property. */
  const read = (selector: string, property: string) =>
    text
      .locator(selector)
      .evaluateAll(
        (all, name) => [...new Set(all.map((each) => getComputedStyle(each).getPropertyValue(name)))],
        property,
      )
  // 2em comes out as 36px, so the text around it has 18px. The line height follows from that: 115%
  // of 18 is 20.7px.
  expect(await read('span', 'font-size')).toEqual(['36px'])
  // One value in the list means that all matched paragraphs agree. The selector takes those that
  // directly follow another paragraph, which leaves out the title.
  expect(await read('p + p', 'line-height')).toEqual(['20.7px'])
  // A point is 4/3 of a pixel, so -18pt becomes -24px.
  expect(await read('p + p', 'text-indent')).toEqual(['-24px'])
  expect(await read(':empty', 'height')).toEqual(['180px'])
  // The article is long but within bounds, so it must be shown whole, without a button to unfold
  // the rest.
  await expect(page.getByRole('button', { name: 'Lire la suite' })).toHaveCount(0)
})
