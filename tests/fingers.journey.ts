/*
 * Drives a phone window of 390 by 844 with synthetic touches and checks what the page makes of
 * them: a scroll, a step back, a long press or a plain tap. The tests shown get their page and
 * finger from `openByTouch`, which signs somebody in and opens a path. Many make a gesture twice,
 * once where it must do nothing and once where it must act, so that the first result can't come
 * from a finger that missed. Positions are measured in the page just before a drag, or are fixed
 * points chosen for the phone's size. What follows a gesture late is polled, or given a short
 * fixed wait where nothing may happen.
 */
import type { Locator, Page } from '@playwright/test'
import { glance } from '../src/core/page/glance'
import { expect, goWithin, phone, settle } from './fixtures'
import { openKeyboard, test } from './fingers'
import { findCoveredControls } from './screens'
import { feed } from './writes'
import { demoWorkspaces } from '../server/demo/workspaces'

/** The last letters may still move it. */
const lookForName = (page: Page) => page.waitForTimeout(2 * glance)

test('what moves sideways under a finger keeps it on the page, and so does a dialog', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('manager', '/posts')
  const address = '/tables/category/2/workspace/7?filters=created_at%3D12m'
  await expect(page.getByRole('article').first()).toBeVisible()
  // Going there within the page leaves `/posts` behind it in the history, which the last swipe
  // needs as the place it returns to.
  await goWithin(page, address)
  const table = page.getByRole('region', { name: 'Tableau' })
  await expect(table.getByRole('row').nth(5)).toBeVisible()
  const place = (await table.boundingBox())!
  const start = { x: 60, y: place.y + 150 }
  // Reads the position again and again, since the table may still be moving when the drag ends.
  const isAt = (left: number) => expect.poll(() => table.evaluate(({ scrollLeft }) => scrollLeft)).toBe(left)

  // The table can give way by only 60 px while the finger travels 250. The other 190 px must not
  // count as the way back, so the address is checked after the table has reached 0.
  await table.evaluate((element) => element.scrollTo({ left: 60 }))
  await finger.drag(start, { x: 250 })
  await isAt(0)
  await expect(page).toHaveURL(address)

  await table
    .getByRole('button', { name: /^Voir l/ })
    .first()
    .click()
  const dialog = page.getByRole('dialog')
  await expect(dialog.getByRole('article')).toBeVisible()
  // The same swipe now starts over the open dialog. Neither it nor the Escape that closes the
  // dialog may change the address.
  await finger.drag(start, { x: 250 })
  await page.keyboard.press('Escape')
  await expect(dialog).toBeHidden()
  await expect(page).toHaveURL(address)

  // There is nothing more to the left: now it is the way back.
  await finger.drag(start, { x: 250, y: 40 })
  // The slant of 40 px over 250 still counts as sideways, as hardly any thumb moves in a straight
  // line.
  await expect(page).toHaveURL(/posts/)
})

test('a finger leaves a conversation over its messages, but not while it chooses words', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/channels')
  await finger.tap(page.getByText('Équipe jardin Nantes'))
  await expect(page.locator('[data-message]').last()).toBeVisible()
  const box = page.getByRole('textbox', { name: 'Taper un message' })
  await finger.tap(box)
  await page.keyboard.type('Je viens à midi avec les plans')
  // The drag starts 10 px right of the field's left edge and 20 px below its top, so it begins
  // over the typed words.
  const { x, y } = (await box.boundingBox())!
  await finger.drag({ x: x + 10, y: y + 20 }, { x: 200 })
  await expect(box).toHaveValue('Je viens à midi avec les plans')
  await expect(page).toHaveURL(/channels.1/)

  // The counterpart at a height of 400, over the messages: here the swipe does leave. The `$`
  // matters, because the address of the open conversation contains `channels` too.
  await finger.drag({ x: 70, y: 400 }, { x: 220 })
  await expect(page).toHaveURL(/channels$/)
})

test('a finger looks through what a search has found above the keyboard, and closes it from further away', async ({
  openByTouch,
}) => {
  const { page, finger } = await openByTouch('employee', '/channels')
  // `finger` keeps its own devtools session to itself, so the change of the window's size needs
  // another one.
  const devtools = await page.context().newCDPSession(page)
  const search = page.getByRole('dialog', { name: 'Rechercher' })
  await page.getByText('Équipe jardin Nantes').waitFor()
  await page.keyboard.press('Control+f')
  await page.keyboard.type('ferr')
  await expect(search).toContainText('Nicolas Ferrand')
  const size = { width: phone.width, screenWidth: phone.width, screenHeight: phone.height }
  // Android makes the page smaller.
  await devtools.send('Emulation.setDeviceMetricsOverride', {
    ...size,
    height: 500,
    deviceScaleFactor: 1,
    mobile: true,
  })
  // Both ends of this drag, at 400 and 200, lie in the 500 px that are left above the keyboard.
  await finger.drag({ x: 200, y: 400 }, { y: -200 })
  // The search is visible already, so the check below would pass at once. The wait gives a late
  // closing time to show.
  await page.waitForTimeout(300)
  await expect(search).toBeVisible()
  // Starts 50 px lower and goes 300 px up, to 150. This one has to close the search.
  await finger.drag({ x: 200, y: 450 }, { y: -300 })
  await expect(search).toBeHidden()
})

test('a finger moves a zoomed page, and nothing else', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/channels')
  await finger.tap(page.getByText('Équipe jardin Nantes'))
  await expect(page.locator('[data-message]').last()).toBeVisible()
  const devtools = await page.context().newCDPSession(page)
  // Sets the scale that a pinch would give. 1 is the page as it was opened.
  const zoom = (pageScaleFactor: number) => devtools.send('Emulation.setPageScaleFactor', { pageScaleFactor })
  const start = { x: 40, y: 400 }
  await zoom(1.5)
  await finger.drag(start, { x: 300 })
  // The address matches before the drag as well, so a step back that comes late would go unnoticed
  // without this wait.
  await page.waitForTimeout(300)
  await expect(page).toHaveURL(/channels.1/)
  // The very same drag at normal size leaves the conversation. This shows that only the zoom held
  // it back before.
  await zoom(1)
  await finger.drag(start, { x: 300 })
  await expect(page).toHaveURL(/channels$/)
})

test('a finger scrolls the tree of the back office by its handles, and moves an entry once it has rested there', async ({
  openByTouch,
  server: { workspaces },
}) => {
  const { page, finger } = await openByTouch('admin', '/admin/tree')
  // Reads the positions from the server's own data and not from the screen, so a move counts only
  // once it has been stored.
  const order = () => workspaces.categories.all().map(({ position }) => position)
  const before = order()
  const handle = page.getByRole('button', { name: 'Déplacer Nos magasins' })
  // The names are anchored at their start: the handle is called "Déplacer Nos magasins" and would
  // match /Nos magasins/ too.
  for (const name of [/^Savoir-faire/, /^Nos magasins/, /^Vie de/]) await finger.tap(page.getByRole('button', { name }))
  await settle(page) // the handles drag once their library has come
  const { y } = (await handle.boundingBox())!
  // Without a rest, the touch on the handle has to scroll. Half of its 100 px is enough to tell
  // that it did, and only then is the order compared: before that, it would be unchanged in any
  // case.
  await finger.drag(handle, { y: -100 })
  await expect.poll(async () => (await handle.boundingBox())!.y).toBeLessThan(y - 50)
  expect(order()).toEqual(before)
  // With a rest of 500 ms before it moves, the same handle takes its entry along, and the server's
  // order changes.
  await finger.drag(handle, { y: -300 }, 500)
  await expect.poll(order).not.toEqual(before)
})

test('whoever has just typed moves an entry of a form, and the page stays under their finger', async ({
  openByTouch,
}) => {
  const { page, finger } = await openByTouch('admin', '/admin/forms/edit/1')
  const handles = page.getByRole('button', { name: /^Déplacer/ })
  const name = page.getByRole('textbox', { name: 'Nom du formulaire' })
  // Leaves the focus in the field. That is the point of this test: a page may scroll back to a
  // focused field when something else is touched.
  await finger.tap(name)
  await settle(page)
  // Scrolls the field out of sight while it keeps the focus. Should the page jump to it during the
  // drag, the last check finds it in view.
  await page.getByRole('main').evaluate((area) => area.scrollTo(0, 250))
  await expect(name).not.toBeInViewport()
  await finger.drag(handles.first(), { y: 70 }, 500)
  // Handles stand in the order of their entries, so a new name on the second one tells that the
  // entry has moved down by one place.
  await expect(handles.nth(1)).toHaveAccessibleName(/^Déplacer Titre de la vitrine/)
  await expect(name).not.toBeInViewport()
})

test('a finger finds the reactions beside a message, and looks through them without closing them', async ({
  openByTouch,
}) => {
  const { page, finger } = await openByTouch('employee', '/channels/1')
  await settle(page) // until then, messages may still come to their places
  await finger.tap(page.getByRole('button', { name: /^Choisir une action/ }).last())
  await page.getByRole('button', { name: 'Réagir à ce message' }).tap() // once the menu has come to its place
  const emoji = page.locator('emoji-picker').getByRole('menuitem').first()
  const getTop = async () => (await emoji.boundingBox())!.y
  await emoji.waitFor()
  const top = await getTop()
  // Once up and twice down: the second pull down starts with the list at its top already, where
  // nothing is left to scroll and the panel might take the gesture for its own.
  for (const y of [-290, 290, 290]) {
    // The start depends on the direction, so that the finger stays over the panel: from 520 up to
    // 230, or from 330 down to 620.
    await finger.drag({ x: 200, y: y < 0 ? 520 : 330 }, { y })
    // A precision of -2 allows a difference of less than 50 px. After the drag up, the emoji is
    // expected 290 px above `top`, and after both others at `top` again.
    await expect.poll(getTop).toBeCloseTo(y < 0 ? top + y : top, -2)
  }
  await finger.tap(emoji)
  await expect(page.locator('[data-message]').last()).toContainText('😀')
})

test('a finger that holds a message presses nothing as it leaves', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/channels/1')
  // Some phones take the end of a long touch for a click, unless the page says no.
  await page.evaluate(() =>
    addEventListener('touchend', ({ defaultPrevented, changedTouches: [{ clientX, clientY }] }) => {
      const target = document.elementFromPoint(clientX, clientY) as HTMLElement
      // The click comes in a task of its own after the touch has ended, and hits whatever lies
      // under the finger. A page that calls `preventDefault` on `touchend` is spared it.
      if (!defaultPrevented) setTimeout(() => target.click())
    }),
  )
  const message = page.locator('[data-message] .bubble').last()
  await settle(page)
  const menu = page.getByRole('dialog')
  // The finger stays down when `hold` returns. The menu is checked meanwhile, and the finger
  // leaves only with `lift`.
  const lift = await finger.hold(message)
  await expect(menu.getByRole('button', { name: 'Copier' })).toBeVisible()
  await page.waitForTimeout(300) // the menu has come to its place, below the finger
  await lift()
  await page.context().grantPermissions(['clipboard-read', 'clipboard-write'])
  // Works only if the menu is still open, so it also shows that lifting the finger has neither
  // closed it nor pressed an entry.
  await finger.tap(menu.getByRole('button', { name: 'Copier' }))
  await expect(menu).toBeHidden()
  // The clipboard holds the text of the message that was held, so the menu belonged to the right
  // one.
  expect(await page.evaluate(() => navigator.clipboard.readText())).toBe(await message.innerText())
})

test('a word counts while the keyboard of an Android phone still puts it together', async ({ openByTouch, server }) => {
  const { page, finger } = await openByTouch('employee', '/channels/1')
  const keyboard = await page.context().newCDPSession(page)
  // Puts text into the focused field as an unfinished word with the caret at its end. Each call
  // replaces the unfinished word before it, and nothing here confirms one.
  async function compose(text: string) {
    const end = text.length
    await keyboard.send('Input.imeSetComposition', { text, selectionStart: end, selectionEnd: end })
  }
  const box = page.getByRole('textbox', { name: 'Taper un message' })
  await finger.tap(box)
  await page.keyboard.type('Merci ')
  await compose('beaucoup')
  await finger.tap(page.getByRole('button', { name: 'Envoyer' }))
  // Only "Merci " was typed for good. The message is complete only if the unfinished "beaucoup"
  // was sent with it.
  await expect.poll(() => server.chat.messages.all().at(-1)!.content).toBe('Merci beaucoup')
  await expect(box).toHaveValue('')

  await page.keyboard.press('Control+f')
  await compose('ferr')
  await expect(page.getByRole('dialog', { name: 'Rechercher' })).toContainText('Nicolas Ferrand')
  await page.keyboard.press('Enter') // "Search" leaves the word unfinished
  await expect(page).toHaveURL(/query=ferr/)

  await page.goto(feed('garden'))
  await finger.tap(page.getByRole('button', { name: 'Écrire un commentaire' }).first())
  // Matches the editor only while it has the focus. The last check uses it again, so the focus
  // must be back there after the emoji has been chosen.
  const comment = page.locator('.ql-editor:focus')
  await comment.waitFor()
  await compose('Bonjour')
  await expect(comment).not.toHaveClass(/is-empty/) // its hint would lie over the word
  // An empty composition takes the unfinished word away, and the comment starts afresh with the
  // mention.
  await compose('')
  await page.keyboard.type('@')
  // The keyboard reports the whole word after each letter, not the letter alone: "N", then "Ni",
  // then "Nic".
  for (const name of ['N', 'Ni', 'Nic']) await compose(name)
  await lookForName(page)
  await finger.tap(page.getByRole('option', { name: 'Nicolas Ferrand' }))
  await compose('beaucoup')
  await finger.tap(page.getByRole('button', { name: 'Emoji' }))
  await finger.tap(page.locator('emoji-picker').getByRole('menuitem').first())
  // The unfinished "Nic" must have given way to the full name, and "beaucoup" must stand before
  // the emoji. `\W*` lets through signs around the mention that aren't letters, such as invisible
  // ones.
  await expect(comment).toHaveText(/^\W*@Nicolas Ferrand\W* beaucoup😀$/)
})

test('whoever makes an answer a message of its own writes on: the keyboard stays', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/channels/1')
  const answer = page.getByRole('button', { name: 'Répondre à ce message' })
  await settle(page)
  // Holds the bubble until its menu shows the answer button, then lifts before tapping it, since
  // two touches at once would be another gesture.
  const lift = await finger.hold(page.locator('[data-message] .bubble').last())
  await expect(answer).toBeVisible()
  await lift()
  await finger.tap(answer)
  const box = page.getByRole('textbox', { name: 'Taper un message' })
  await expect(box).toBeFocused()
  await page.keyboard.type('Je viens')
  const cancel = page.getByRole('button', { name: 'Annuler la réponse' })
  await finger.tap(cancel)
  await expect(cancel).toBeHidden()
  // Nobody taps the field again before this. The letters arrive only if cancelling the answer has
  // left the focus, and with it the keyboard, where it was.
  await page.keyboard.type(' à midi')
  await expect(box).toHaveValue('Je viens à midi')
})

test('a group of many is made above the keyboard of a phone', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/channels')
  await finger.tap(page.getByRole('button', { name: 'Créer une discussion' }))
  const dialog = page.getByRole('dialog')
  // The keyboard takes 336 px of 844, so what must stay in sight has to end above 508.
  const covered = 336
  await openKeyboard(page, covered)
  const getEnd = async (part: Locator) => {
    const { y, height } = (await part.boundingBox())!
    return y + height
  }
  const people = dialog.getByRole('combobox')
  for (const name of ['Chloé B', 'Nicolas F', 'Agathe A', 'Yann', 'Sophie D', 'Vincent G', 'David K', 'Mehdi', 'ma']) {
    await finger.tap(people)
    await page.keyboard.type(name)
    await expect(page.getByRole('option').first()).toBeVisible()
    // Eight people are chosen. The ninth search stays open, because the place of its list is what
    // gets measured below.
    if (name === 'ma') break
    await lookForName(page)
    await finger.tap(page.getByRole('option').first())
  }
  // The many names lie right above the line that is typed.
  const line = (await people.boundingBox())!.y
  // The list has to end at the typed line or at most 20 px above it: neither over the line nor
  // floating far away from it.
  const end = await getEnd(page.getByRole('listbox'))
  expect(end).toBeLessThanOrEqual(line)
  expect(end).toBeGreaterThan(line - 20)
  expect(await getEnd(dialog.getByRole('button', { name: 'Valider' }))).toBeLessThan(phone.height - covered)
})

test('the bottom bar leaves its room to whoever writes above the keyboard, until their press is over', async ({
  openByTouch,
}) => {
  const { page, finger } = await openByTouch('employee', feed('garden'))
  const bar = page.getByRole('navigation', { name: 'Navigation principale' })
  await finger.tap(page.getByRole('button', { name: 'Écrire un commentaire' }).first())
  await page.locator('.ql-editor:focus').waitFor()
  await expect(bar).toBeVisible()
  // Here the window itself shrinks, from 844 to 450, unlike `openKeyboard`, which only changes
  // what the page is told about its visible part.
  await page.setViewportSize({ width: phone.width, height: 450 }) // as Android does
  await expect(bar).toBeHidden()
  await page.keyboard.type('Merci bien')
  const send = page.getByRole('button', { name: 'Envoyer' })
  await send.evaluate((button) => button.scrollIntoView({ block: 'end' })) // where the bar comes back
  // The finger is down for 70 ms. If the bar came back within that time, it would lie over the
  // button and the press would be lost. The message at the end shows that it wasn't.
  await finger.tap(send)
  await expect(bar).toBeVisible()
  await expect(page.getByText('Le commentaire a bien été publié')).toBeVisible()
})

test('a finger that scrolls past the sliders of a survey leaves them as they were', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/campaigns/survey/running')
  await finger.tap(page.getByRole('button', { name: 'Répondre' }))
  const sliders = page.getByRole('dialog').getByRole('slider')
  const getValues = () => sliders.evaluateAll((all) => all.map((slider) => (slider as HTMLInputElement).value))
  // `evaluateAll` doesn't wait for anything, so all four sliders must be there before their values
  // are read.
  await expect(sliders).toHaveCount(4)
  const before = await getValues()
  for (const index of [0, 2]) {
    await sliders.nth(index).scrollIntoViewIfNeeded()
    const { x, y, width, height } = (await sliders.nth(index).boundingBox())!
    // Touches the slider at nine tenths of its width, where a plain touch could set a new value,
    // and then moves straight up.
    await finger.drag({ x: x + width * 0.9, y: y + height / 2 }, { y: -200 })
    // The slider has to move up on the screen. Otherwise equal values would prove nothing, as the
    // finger might not have scrolled at all.
    await expect(async () => expect((await sliders.nth(index).boundingBox())!.y).toBeLessThan(y)).toPass()
  }
  expect(await getValues()).toEqual(before)

  // Measured anew, since the scrolling has moved it. A sideways drag must still change a value.
  const { x, y, width, height } = (await sliders.nth(2).boundingBox())!
  await finger.drag({ x: x + 10, y: y + height / 2 }, { x: width / 2 })
  await expect.poll(getValues).not.toEqual(before)
})

test('whoever ticks a filter and scrolls on to the posts reads those that it leaves', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('employee', '/posts/category/2/workspace/6')
  await finger.tap(page.getByRole('button', { name: 'Filtrer les actualités' }))
  await finger.tap(page.getByRole('combobox', { name: 'Filtrer par Thème' }))
  await finger.tap(page.getByRole('option', { name: 'Saison' }))
  // Two drags of 450 px each, made right after the choice and without waiting for its answer, as
  // somebody in a hurry would.
  await finger.drag({ x: 200, y: 700 }, { y: -450 })
  await finger.drag({ x: 200, y: 700 }, { y: -450 })
  await expect(page).toHaveURL(/query=/)
  await expect(page.getByRole('article').first()).toContainText('Saison')
  await expect(page.getByRole('button', { name: 'Filtrer les actualités' })).not.toBeInViewport() // nobody is led back up
  await expect(page.getByRole('article').first().getByRole('link').first()).toBeInViewport() // nor past the first one
})

test('a status or a view stays under the finger that chooses it, though hardly any post shows', async ({
  openByTouch,
}) => {
  // Opens a plain picture first, so that the route below is in place before the client sends its
  // first request.
  const { page, finger } = await openByTouch('manager', '/favicon.svg')
  await page.route(/status=5/, async (route) => {
    const response = await route.fetch()
    const answer = await response.json()
    // Keeps the real answer's status and headers and only empties it: a bare list becomes `[]`,
    // and an object loses its posts but keeps its other members.
    await route.fulfill({ response, json: Array.isArray(answer) ? [] : { ...answer, posts: [] } })
  })
  for (const view of ['posts', 'tile']) {
    await page.goto(`/${view}/category/2/workspace/${demoWorkspaces.works}`)
    const post = page.getByRole('main').locator('.list article, .content li').first()
    await expect(post).toBeVisible()
    const status = page.getByRole('link', { name: 'Résolu' })
    await finger.drag({ x: 200, y: 700 }, { y: -450 })
    await status.scrollIntoViewIfNeeded()
    // Measured after the link has been scrolled into view, so the tap doesn't have to scroll any
    // more and the two places can be compared.
    const { y, height } = (await status.boundingBox())!
    await finger.tap(status)
    await expect(page).toHaveURL(/status=5/)
    await expect(post).toBeHidden()
    await settle(page)
    const now = (await status.boundingBox())!
    // The link must have kept its place and its height, although the page below it has become much
    // shorter.
    expect([now.y - y, now.height - height].map(Math.round)).toEqual([0, 0])
  }
  await page.goto(`/posts/category/2/workspace/${demoWorkspaces.works}`)
  await expect(page.getByRole('article').first()).toBeVisible()
  const view = page.getByRole('link', { name: 'Vue condensée' })
  await finger.drag({ x: 200, y: 700 }, { y: -250 })
  const { y } = (await view.boundingBox())!
  await finger.tap(view)
  await expect(page).toHaveURL(/stacked/)
  // A precision of -1 allows less than 5 px. While the view changes, the link may have no box for
  // a moment, and the poll then asks again.
  await expect.poll(async () => (await view.boundingBox())?.y).toBeCloseTo(y, -1)
})

test('on a phone, filters above many photos leave them in sight', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('manager', '/favicon.svg')
  await page.route(/dashboard\/photo\/library/, async (route) => {
    const response = await route.fetch()
    const { library, ...rest } = await response.json()
    // Repeats the photos of the real answer until there are 60. With 7 of them, number 7 would be
    // the first one again. This needs at least one photo in the demo data.
    const more = Array.from({ length: 60 }, (_, index) => {
      const photo = library[index % library.length]
      // Each copy gets its own id, from 9000 to 9059, so that the client can tell them apart.
      return { ...photo, attachment: { ...photo.attachment, id: 9000 + index } }
    })
    await route.fulfill({ response, json: { library: more, ...rest } })
  })
  await page.goto('/missions/dashboard/photo-library')
  const wall = page.locator('.wall')
  // Returns the heights at which the visible part of the wall shows no photo; an empty list means
  // that it is filled.
  const findGap = () =>
    wall.evaluate((element) => {
      const [top, end] = [Math.max(0, element.getBoundingClientRect().top), innerHeight]
      const photos = [...element.querySelectorAll('.photo')].map((photo) => photo.getBoundingClientRect())
      const isFilled = (y: number) => photos.some((photo) => photo.top - 20 <= y && photo.bottom + 20 >= y)
      // Looks at three heights. With the wall's top at or above the window's and a window of 844,
      // these are 30, 422 and 764. Up to 20 px beside a photo count as filled, which allows for
      // the space between rows.
      return [top + 30, (top + end) / 2, end - 80].filter((y) => y < end && !isFilled(y))
    })
  await expect(wall).toBeVisible()
  const top = page.getByRole('banner')
  const filters = page.getByRole('button', { name: 'Filtrer', exact: true })
  await finger.tap(filters)
  await expect(page.getByRole('region', { name: 'Filtrer par magasin' })).toBeInViewport()
  await finger.drag({ x: 200, y: 700 }, { y: -600 })
  await finger.drag({ x: 200, y: 700 }, { y: -600 })
  await expect(top).toBeHidden()
  await expect.poll(findGap).toEqual([])
  await finger.drag({ x: 200, y: 300 }, { y: 200 })
  // Far down the wall, the first tap on the button must not leave an empty screen, and the second
  // one must bring the filters into sight.
  await finger.tap(filters)
  await expect.poll(findGap).toEqual([])
  await finger.tap(filters)
  await expect(page.getByRole('region', { name: 'Filtrer par magasin' })).toBeInViewport()
})

test('what a campaign’s figure opens comes into sight', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('admin', '/dashboard/campaigns/social/running')
  await finger.tap(page.getByRole('button', { name: '24 partages' }))
  // Checks the third row and not the heading alone, so the list itself must have come into view.
  await expect(page.getByRole('region', { name: 'Partages' }).getByRole('row').nth(2)).toBeInViewport()
})

test('on a narrow phone, each number of people opens its own list', async ({ openByTouch }) => {
  const { page, finger } = await openByTouch('manager', '/posts/category/1/workspace/1')
  await page.setViewportSize({ width: 330, height: 780 })
  const writers = page.getByRole('button', { name: /contributeurs$/ })
  await expect(writers).toBeVisible()
  expect(await findCoveredControls(page)).toEqual([])
  const readers = page.getByRole('button', { name: /abonnés$/ })
  // Equal tops mean that both buttons still share one line at 330 px, where a press could most
  // easily hit the wrong one.
  expect((await readers.boundingBox())!.y).toBe((await writers.boundingBox())!.y)
  await finger.tap(writers)
  await expect(page.getByRole('dialog', { name: /contributeurs/i })).toBeVisible()
})

test('the magnifier of a directory leads into the field for names', async ({ openByTouch }) => {
  for (const path of ['/phonebook', '/phonebook/v2']) {
    // Opens a new window for each path. The fixture leaves them all once the test is over.
    const { page, finger } = await openByTouch('employee', path)
    const bar = page.getByRole('banner')
    await finger.tap(bar.getByRole('button', { name: /^Filtre/ }))
    await expect(page.getByRole('combobox').first()).toBeFocused()
  }
})

test('a finger pushes a photo aside for the next one, and a phone held sideways shows it larger', async ({
  openByTouch,
}) => {
  const { page, finger } = await openByTouch('employee', '/posts/category/2/workspace/6')
  await finger.tap(page.locator('article .photo-grid button').first())
  const viewer = (title: string) => page.getByRole('dialog', { name: title })
  await expect(viewer('Image 1/2').getByRole('img')).toBeVisible()
  await expect(page.locator('[data-veil]')).toBeHidden() // on a busy machine, the photo comes late
  await finger.drag({ x: 300, y: 420 }, { x: -200, y: 30 })
  const photo = viewer('Image 2/2').getByRole('img')
  const getWidth = async () => (await photo.boundingBox())!.width
  // The photo fills the phone's width of 390. Polling waits until it has arrived there.
  await expect.poll(getWidth).toBe(390)

  await page.setViewportSize({ width: 844, height: 390 })
  // Held sideways, the window is only 390 high, yet the photo must be wider than the 390 it had
  // upright.
  await expect.poll(getWidth).toBeGreaterThan(500)
  await finger.drag({ x: 60, y: 200 }, { x: 400 })
  await expect(viewer('Image 1/2')).toBeVisible()
})

test('whoever turns the phone goes on reading the same post, also when a photo lay over it', async ({
  openByTouch,
}) => {
  const { page, finger } = await openByTouch('employee', '/posts/category/2/workspace/6')
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  for (let count = 0; count < 5; count++) await finger.drag({ x: 200, y: 750 }, { y: -600 })
  // Takes the post at the middle of the width and a third of the way down the content, about where
  // somebody reads. It gives `undefined` if no post lies there.
  const findRead = () =>
    page.evaluate(() => {
      const { top, height } = document.querySelector('#content')!.getBoundingClientRect()
      return document.elementFromPoint(innerWidth / 2, top + height / 3)?.closest<HTMLElement>('[data-post]')?.dataset
        .post
    })
  const turn = async (width: number, height: number) => {
    await page.setViewportSize({ width, height })
    await page.waitForTimeout(500) // they look at it
  }
  await page.waitForTimeout(500)
  const read = await findRead()
  // Without this, a point between two posts would give `undefined` each time, and the comparisons
  // would pass without telling anything.
  expect(read).toBeDefined()
  await turn(844, 390)
  expect(await findRead()).toBe(read)
  await turn(390, 844)
  expect(await findRead()).toBe(read)

  const photo = page.locator(`[data-post="${read}"] .photo-grid button`).first()
  await photo.scrollIntoViewIfNeeded()
  await page.waitForTimeout(500)
  const { y } = (await photo.boundingBox())!
  await finger.tap(photo)
  await expect(page.getByRole('dialog', { name: /^Image/ })).toBeVisible()
  // Turns there and back while the photo covers the feed, so the feed has to find its place again
  // although nobody sees it.
  await turn(844, 390)
  await turn(390, 844)
  await page.keyboard.press('Escape')
  // The photo's button may end up to 60 px away from where it was tapped, which still leaves the
  // same post before the reader.
  expect(Math.abs((await photo.boundingBox())!.y - y)).toBeLessThan(60)
})
