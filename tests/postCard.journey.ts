/*
 * These tests read posts the way a visitor would: unfolding long or outdated ones, opening
 * pictures, turning the pages of a form and pressing links and words. Posts with special traits
 * are added straight to the server's records before the page that shows them is opened. What is
 * folded away is checked both before and after the press, so that a card which shows everything
 * from the start fails.
 */
import { expect, phone, settle, test } from './fixtures'

test('reads a long post to its end and looks at its pictures', async ({ server, open }) => {
  // Needed only for its author, who also signs the post added below.
  const picture = server.posts.all.find(({ attachmentIds }) => attachmentIds.length === 2)!
  const images = server.posts.all
    .filter(({ attachmentIds }) => attachmentIds.length > 0)
    .flatMap(({ attachmentIds }) => attachmentIds)
    .filter((id) => server.files.attachments.get(id)!.type.startsWith('image'))
    .slice(0, 7)
  // Twenty equal paragraphs make the post long enough to be cut. The last line differs from them,
  // so it can be found by its own words.
  const content = `${'<p>Le marché ouvre demain.</p>'.repeat(20)}<p>À bientôt !</p>`
  server.posts.add({ workspaceId: 1, userId: picture.userId, content, attachmentIds: images })

  const page = await open('employee', '/posts', phone)
  const card = page.getByRole('article').filter({ hasText: 'Le marché ouvre demain' })
  // The date opens the post in a new window, so that the list stays as it is.
  const window = page.waitForEvent('popup')
  await card.locator('a[href*="/post/"]').click()
  await expect((await window).getByRole('article')).toHaveCount(1)
  await (await window).close()
  await expect(page).toHaveURL(/\/posts$/)

  const end = card.getByText('À bientôt !')
  await expect(end).not.toBeInViewport()
  await card.getByRole('button', { name: 'Lire la suite' }).click()
  await end.scrollIntoViewIfNeeded()
  await expect(end).toBeInViewport()

  // The grid leaves five pictures out of this number: with seven images it reads "+2".
  await expect(card.getByText(`+${images.length - 5}`)).toBeAttached()
  // Counting starts at 0, so this is the second picture, and the viewer must open on "2/7" when
  // there are seven.
  await card.locator('.photo-grid button').nth(1).click()
  await expect(page.getByRole('dialog', { name: `2/${images.length}` })).toBeVisible()
})

test('turns the pages of a form, and unfolds a post whose time is over', async ({ server, open }) => {
  // The last post of this workspace in the records, which must be a form of several pages for the
  // steps below.
  const visit = server.posts.all.filter(({ workspaceId }) => workspaceId === 8).at(-1)!
  const page = await open('manager', `/posts/category/2/workspace/8/post/${visit.id}`)
  const card = page.getByRole('article')
  const next = card.getByRole('button', { name: 'Page suivante' })
  await expect(card.getByRole('heading', { name: 'Quand et avec qui ?' })).toBeVisible()
  await next.click()
  await expect(card.getByRole('tab', { selected: true })).toHaveText('Ce que j’ai vu')
  await expect(card.getByRole('separator')).toBeVisible()
  await next.click()
  // On the last page the button stays in place but can't be pressed.
  await expect(next).toBeDisabled()

  // A moment in the past makes the post outdated as soon as it exists.
  const old = server.posts.add({
    workspaceId: 1,
    userId: visit.userId,
    content: '<p>Braderie samedi</p>',
    outdated_at: '2024-01-01 00:00:00',
  })
  await page.goto(`/posts/category/1/workspace/1/post/${old.id}`)
  await expect(card.getByText("Cette actualité n'est plus à jour")).toBeVisible()
  // The words must be missing from the page, not merely covered. The notice is awaited first, so
  // an unfinished page can't pass this check.
  await expect(card.getByText('Braderie samedi')).toHaveCount(0)
  await card.getByRole('button', { name: "Voir l'actualité" }).click()
  await expect(card.getByText('Braderie samedi')).toBeVisible()
})

test('whoever has pressed a link of a post may press its words', async ({ open }) => {
  const page = await open('employee', '/posts')
  await settle(page)
  // The first card is laid out at once, the others once they come near.
  const card = page.locator('[data-post]').nth(2)
  await card.scrollIntoViewIfNeeded()
  // Listening in the capture phase, the window hears the click before the card does. The link then
  // leads nowhere, but the card's own handlers still run, which is what the test needs.
  await page.evaluate(() => addEventListener('click', (event) => event.preventDefault(), true))
  await card.locator('.post-header a').first().click()
  await page.waitForTimeout(500) // the next press counts for what it hits
  const words = card.locator('.stored-html').first()
  // Pressed near the corner instead of the middle. The words must still be there afterwards, so
  // the press has neither opened nor replaced anything.
  await words.click({ position: { x: 5, y: 5 } })
  await expect(words).toBeVisible()
})
