/*
 * Checks that a press counts for what the person had seen, even when lists shift, answers are slow
 * or dialogs come late. Most tests note where a control stands, cause a change through the server
 * or a colleague's session, and then compare positions or look at what a press has done. Timing is
 * forced rather than hoped for: helpers press inside the page at the moment of a change, delay
 * answers, or replace the page's clock. Positions are taken before the change, so the order of
 * these steps is part of each proof.
 */
import type { Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import { test } from './fingers'
import { expect, settle } from './fixtures'
import { aimAndPress } from './presses'

// Whoever knows their screen presses fast, and each press is for what they have seen.

/** Comments that wait for a moderator. */
function addComments({ discussions, posts, workspaces, people }: RunningServer, count: number) {
  // An existing comment on a post that the manager may moderate serves as the pattern, so that the
  // copies show up in the manager's queue. It is looked up before the waiting ones are removed, as
  // it may be one of them.
  const manager = people.byName('manager@demo.test')!
  const known = discussions.comments.find(
    ({ kind, subjectId }) =>
      kind === 'post' && workspaces.mayManage(posts.workspaceOf(posts.all.get(subjectId)!), manager),
  )!
  // Leaves the new remarks as the only ones that wait, which lets the tests compare the whole
  // queue with a fixed list.
  discussions.comments.removeWhere((comment) => comment.waiting_for_review)
  for (let index = 1; index <= count; index++)
    discussions.comments.insert({ ...known, id: undefined, content: `Remarque ${index}.`, waiting_for_review: true })
}

/** Presses there at the moment in which another control has come, however busy this machine is. Returns what that is about. */
const pressOnceMoved = (page: Page, place: { clientX: number; clientY: number }) =>
  page.evaluate((place) => {
    // Looks up from the topmost element at that point, as a press may land on an icon inside the
    // button. It gives null where there is no button.
    const find = () => document.elementFromPoint(place.clientX, place.clientY)!.closest('button')
    const before = find()
    return new Promise<string>((resolve) => {
      const observer = new MutationObserver(look)
      let isOver = false
      function look() {
        const now = find()
        // Goes on waiting while the place is empty or still holds the first button. `isOver` keeps
        // the observer and the frame loop from pressing twice.
        if (isOver || !now || now === before) return
        isOver = true
        observer.disconnect()
        // The events of a mouse press in their usual order, sent from inside the page: a press
        // sent by the test would arrive some time after the move.
        for (const type of ['pointerdown', 'mousedown', 'pointerup', 'mouseup', 'click'])
          now.dispatchEvent(new PointerEvent(type, { ...place, bubbles: true, cancelable: true, detail: 1 }))
        // The text of the entry that was hit, so that the caller can make sure that the move took
        // place as planned.
        resolve(now.closest('li, [data-message]')!.textContent)
      }
      observer.observe(document.body, { childList: true, subtree: true })
      // It may also move without a new element, as by a style that comes late.
      function lookOn() {
        look()
        // Looks once a frame until the press is done, then ends by itself.
        if (!isOver) requestAnimationFrame(lookOn)
      }
      lookOn()
    })
  }, place)

/** Slow answers, as on an ordinary line. */
function slowDown(page: Page) {
  let count = 0
  return page.route(/\/api\/.*comments/, async (route) => {
    // Waits 50, 250, 450, 650 and 850 ms in turn, then 50 again, so the sixth answer can overtake
    // the fifth.
    await new Promise((resolve) => setTimeout(resolve, 50 + (count++ % 5) * 200))
    await route.continue()
  })
}
const findWaiting = ({ discussions }: RunningServer) =>
  discussions.comments.filter((each) => each.waiting_for_review).map(({ content }) => content)

test('a moderator goes through twenty comments, one every 400 ms', async ({ open, server }) => {
  addComments(server, 20)
  const page = await open('manager', '/posts/review?tab=comments')
  const comment = (index: number) => page.getByRole('listitem').filter({ hasText: `Remarque ${index}.` })
  await expect(comment(1)).toBeVisible()
  await slowDown(page)
  // The presses don't wait for their answers. At this pace several requests are open at once, and
  // the list changes while the next button is being aimed at.
  for (let index = 1; index <= 20; index++) {
    const button = comment(index).getByRole('button', { name: 'Publier' })
    await button.scrollIntoViewIfNeeded()
    await aimAndPress(button, 340)
  }
  // An empty queue means that no press was lost or spent on a comment already decided. The last
  // answers are still on their way, hence the poll.
  await expect.poll(() => findWaiting(server)).toEqual([])
})

test('a comment that is decided stays in its place, greyed, until the hand has left the page', async ({
  open,
  server,
}) => {
  addComments(server, 5)
  const page = await open('manager', '/posts/review?tab=comments')
  const comment = (index: number) => page.getByRole('listitem').filter({ hasText: `Remarque ${index}.` })
  const next = comment(2).getByRole('button', { name: 'Publier' })
  await expect(next).toBeVisible()
  const before = (await next.boundingBox())!
  await comment(1).getByRole('button', { name: 'Publier' }).click()
  // Waits for the decision to reach the server; an unchanged position would prove nothing before
  // that.
  await expect.poll(() => findWaiting(server)).toHaveLength(4)
  await page.mouse.move(before.x + 9, before.y + 9)
  expect(await next.boundingBox()).toEqual(before)
  // Out of the list, which may now close the gap, so the second comment moves up.
  await page.mouse.move(5, 5)
  await expect.poll(async () => (await next.boundingBox())!.y).toBeLessThan(before.y)
})

test('what a colleague has decided stays there too, without its buttons, and a program that presses goes on to the next', async ({
  open,
  server,
}) => {
  addComments(server, 4)
  const page = await open('manager', '/posts/review?tab=comments')
  const comment = (index: number) => page.getByRole('listitem').filter({ hasText: `Remarque ${index}.` })
  const publish = (index: number) => comment(index).getByRole('button', { name: 'Publier' })
  // The mouse rests on the third comment while the first one, above it, is decided elsewhere.
  await publish(3).hover()
  const before = (await publish(3).boundingBox())!
  const colleague = await open('admin', '/posts')
  const [{ id }] = server.discussions.comments.filter(({ content }) => content === 'Remarque 1.')
  await colleague.request.put(`/api/comments/${id}/publish`)
  // Shows that the news has reached this page, so the comparison of positions comes after the
  // change and not before it.
  await expect(publish(1)).toHaveCount(0)
  expect(await publish(3).boundingBox()).toEqual(before)
  // It helps somebody whose mouse rests there.
  await publish(2).evaluate((button: HTMLElement) => (button.focus(), button.click()))
  await expect(publish(3)).toBeFocused()
  // The first went by the colleague and the second by the press from the program; moving the focus
  // on must not decide the third.
  expect(findWaiting(server)).toEqual(['Remarque 3.', 'Remarque 4.'])
})

test('a comment that moves another one under the mouse takes no press that was meant for that', async ({
  open,
  server,
}) => {
  const { posts, people, workspaces } = server
  const { id: workspaceId, categoryId } = workspaces.all.get(demoWorkspaces.news)!
  const userId = people.byName('manager@demo.test')!.id
  const { id } = posts.add({ workspaceId, userId, content: '<p>Marché</p>' })
  const colleague = await open('manager', '/posts')
  const say = (content: string) => colleague.request.post('/api/posts/comments', { data: { post_id: id, content } })
  // One after the other, as their order decides which button moves under the mouse.
  for (const content of ['Un', 'Deux', 'Trois', 'Quatre']) await say(content)
  const page = await open('employee', `/posts/category/${categoryId}/workspace/${workspaceId}/post/${id}`)
  await settle(page)
  const like = (text: string) =>
    page.getByRole('listitem').filter({ hasText: text }).getByRole('button', { name: "J'aime", exact: true })
  const { x, y } = (await like('Deux').boundingBox())!
  const place = { clientX: x + 9, clientY: y + 9 }
  // Not awaited yet: it has to note the button of "Deux" before the fifth comment shifts the list
  // and brings "Trois" to that place.
  const hit = pressOnceMoved(page, place)
  await say('Cinq')
  expect(await hit).toContain('Trois')
  await settle(page)
  await expect(like('Trois')).toHaveAttribute('aria-pressed', 'false')
  // After a short while the moved button is something the person can have seen, so a press at the
  // very same point now counts.
  await page.waitForTimeout(400)
  await page.mouse.click(place.clientX, place.clientY)
  await expect(like('Trois')).toHaveAttribute('aria-pressed', 'true')
})

test('a reaction that comes beside a message takes no press from the button that it moves', async ({
  open,
  server,
}) => {
  const { chat, people } = server
  const [own, other] = ['employee', 'manager'].map((who) => people.byName(`${who}@demo.test`)!)
  const channel = chat.create(own, [other.id], 'Quai')
  const { id } = chat.write(channel, other, { content: 'On commence ?' }) as { id: number }
  const page = await open('employee', `/channels/${channel.id}`)
  const colleague = await open('manager', '/posts')
  // The reaction has to arrive over the live connection while the page is open; sent earlier, it
  // might just be part of the first load.
  await expect.poll(() => server.live.isConnected(own.id)).toBe(true)
  await page.getByText('On commence ?').last().hover()
  const { x, y } = (await page
    .getByRole('log')
    .getByRole('button', { name: /^Choisir une action/ })
    .boundingBox())!
  const hit = pressOnceMoved(page, { clientX: x + 9, clientY: y + 9 })
  await colleague.request.post('/api/message/reaction', { data: { message_id: id, emoji: '👍' } })
  expect(await hit).toContain('👍')
  // Leaves time for a dialog to open, since its absence right after the press would say little.
  await page.waitForTimeout(400)
  await expect(page.getByRole('dialog')).toHaveCount(0)
})

test('by finger, what is decided stays until somebody goes on elsewhere, and what lies below a deleted post is in sight', async ({
  openByTouch,
  server,
}) => {
  addComments(server, 3)
  const { page, finger } = await openByTouch('manager', '/posts/review?tab=comments')
  const publish = page.getByRole('button', { name: 'Publier' })
  await expect(publish).toHaveCount(3)
  const before = (await publish.nth(1).boundingBox())!
  await finger.tap(publish.first())
  await expect(publish).toHaveCount(2)
  // The locator is evaluated anew: the decided comment has lost its button, so `first()` is now
  // the one that was second, and it must stand where it stood.
  expect(await publish.first().boundingBox()).toEqual(before)
  await finger.tap({ x: 195, y: 20 })
  await expect.poll(async () => (await publish.first().boundingBox())!.y).toBeLessThan(before.y)

  const { page: feed, finger: other } = await openByTouch('admin', '/posts/category/2/workspace/6')
  const posts = feed.getByRole('article')
  await other.tap(posts.first().getByRole('button', { name: 'Choisir une action' }).first())
  // The same button name appears in two dialogs in turn, the options and then the question, so the
  // heading text tells them apart. The trial click waits until the button holds still and can be
  // hit, without pressing it.
  for (const title of ['Options', 'Supprimer cette actualité']) {
    const remove = feed
      .getByRole('dialog')
      .filter({ hasText: title })
      .getByRole('button', { name: "Supprimer l'actualité" })
    await remove.click({ trial: true }) // it has slid in
    await other.tap(remove)
  }
  await expect(feed.getByText('Votre actualité a été supprimée')).toBeVisible()
  await expect(posts.first()).toBeInViewport()
})

test('the wheel turns the page right after a press that has brought something new', async ({ open }) => {
  // The low window makes the form taller than the space for it, so that there is something to
  // scroll.
  const page = await open('employee', '/campaigns/survey/running', { width: 1280, height: 420 })
  const answer = page.getByRole('button', { name: 'Répondre' }).first()
  await answer.scrollIntoViewIfNeeded()
  // However slow this machine is, the form comes at once.
  await page.evaluate(() => {
    // The clock stands still from here on, so by the page's own measure no time passes between the
    // press and the form.
    const now = performance.now()
    performance.now = () => now
  })
  await aimAndPress(answer, 0)
  const form = page.getByRole('dialog')
  await expect(form).toBeVisible()
  // Adds up the scroll positions of the form and everything in it, so the test doesn't depend on
  // which element scrolls.
  const top = () =>
    form.evaluate((element) =>
      [element, ...element.querySelectorAll('*')].reduce((sum, { scrollTop }) => sum + scrollTop, 0),
    )
  await page.mouse.wheel(0, 200)
  await expect.poll(top).toBeGreaterThan(0)
})

test('keys count at once on what was there before: after a dialog, and where a program has led the focus', async ({
  open,
}) => {
  const page = await open('admin', '/admin/achievements')
  const add = page.getByRole('button', { name: /Ajouter une catégorie/ })
  const dialog = page.getByRole('dialog')
  for (const name of [/Ajouter une catégorie/, /^Ajouter un badge/]) {
    // Programs that read the page to somebody keep their own keys: the page sees the focus come, and Enter.
    await page.getByRole('button', { name }).first().focus()
    // Follows the focus at once, with no Tab key before it, as when a program has set the focus.
    await page.keyboard.press('Enter')
    await expect(dialog).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(dialog).toHaveCount(0)
  }
  await add.focus()
  await page.keyboard.press('Enter')
  await expect(dialog).toBeVisible()
  await page.keyboard.press('Escape')
  await expect(dialog).toHaveCount(0)
  // Slow hands hold the blank until it repeats.
  for (let count = 0; count < 4; count++) await page.keyboard.down('Space')
  // A button reacts to the blank when it is released, so the repeated presses must open nothing
  // yet.
  await expect(dialog).toHaveCount(0)
  await page.keyboard.up('Space')
  await expect(dialog).toBeVisible()
})

test('an administrator deletes a data feed, and drags the next one down at once', async ({ open, server }) => {
  const page = await open('admin', '/admin/tree?cId=2')
  const rows = page.locator('.workspaces li').filter({ hasText: '(ID:' })
  await expect(rows).toHaveCount(5)
  await settle(page) // the handles drag once their library has come
  // Reads the order from the server's data, so a drag that moved just the rows on the page would
  // not pass.
  const getOrder = () =>
    server.workspaces.all
      .filter(({ categoryId }) => categoryId === 2)
      .sort((one, other) => one.position - other.position)
      .map(({ id }) => id)
  // Skips the one about to be deleted. From 1, 2, 3, 4, 5 the first goes, then 2 is dragged below
  // 3, which leaves 3, 2, 4, 5.
  const [, first, second, ...others] = getOrder()
  await rows.first().getByRole('button', { name: 'Supprimer' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Oui' }).click()
  await expect(rows).toHaveCount(4)
  const handles = rows.getByRole('button', { name: /^Déplacer/ })
  const target = (await handles.nth(1).boundingBox())!
  await handles.first().hover()
  await page.mouse.down()
  // Moves in eight small steps, as a drag is followed by its movements, and ends below the second
  // handle so that the rows change places.
  await page.mouse.move(target.x + 8, target.y + 30, { steps: 8 })
  await page.mouse.up()
  await expect.poll(getOrder).toEqual([second, first, ...others])
})

test('what is ticked in a filter is what one has aimed at, and stays when the next press is for a status', async ({
  open,
}) => {
  const page = await open('employee', `/posts/category/2/workspace/${demoWorkspaces.works}`)
  await page.getByRole('button', { name: 'Filtrer les incidents' }).click()
  await page.getByRole('combobox', { name: 'Filtrer par Nature' }).click()
  const options = page.getByRole('option')
  await expect(options.nth(3)).toBeVisible()
  // The four places are measured once, before the first click. If ticking an option reordered or
  // moved the list, a later click would land on another option or untick one.
  for (const { x, y } of await options.evaluateAll((all) =>
    all.slice(0, 4).map((each) => each.getBoundingClientRect()),
  ))
    await page.mouse.click(x + 9, y + 9, { delay: 80 })
  await expect(page.getByRole('option', { selected: true })).toHaveCount(4)
  // Nor does it follow the hand that leaves it.
  const list = page.getByRole('listbox')
  const before = await list.boundingBox()
  await page.mouse.move(5, 5)
  // Two frames give the page the chance to lay itself out again after the mouse has left;
  // comparing sooner could miss a move.
  await page.evaluate(() => new Promise((resolve) => requestAnimationFrame(() => requestAnimationFrame(resolve))))
  expect(await list.boundingBox()).toEqual(before)
  await page.getByRole('link', { name: 'En cours' }).first().click()
  // Exactly four answers after the status, so the press on the link has dropped none of the ticks.
  await expect(page).toHaveURL(/status=4(&query=[^&]+){4}$/)
})

test('the filters beside the tiles stand still while somebody further down chooses one', async ({ open }) => {
  const page = await open('employee', '/tile/category/2/workspace/6', { width: 1366, height: 650 })
  const order = page.getByRole('radio', { name: 'Plus likées' })
  await expect(order).toBeVisible()
  await page.mouse.move(400, 300)
  await page.mouse.wheel(0, 480)
  // The wheel doesn't wait for the scrolling to end, so the position is read once the page is at
  // rest.
  await settle(page)
  const { y } = (await order.boundingBox())!
  await page.getByText('Plus likées').click()
  await expect(page).toHaveURL(/order=/)
  await settle(page)
  // A precision of -1 allows less than 5 pixels of difference: from 300 to 304 passes, to 306
  // doesn't.
  expect((await order.boundingBox())!.y).toBeCloseTo(y, -1)
})

/** What a press would hit at the moment in which a dialog comes: its main button, and what closes it from beside. */
const countHits = (page: Page) =>
  page.evaluate(
    () =>
      new Promise((resolve) =>
        new MutationObserver((_, observer) => {
          // Dialogs without a main button are passed over, and the watch goes on until one has it.
          const button = document.querySelector('[role=dialog] .is-primary')
          if (!button) return
          observer.disconnect()
          const { x, y } = button.getBoundingClientRect()
          // One point on the main button and one near the corner of the window, where a press
          // would close the dialog. The result is therefore 0, 1 or 2.
          const places = [document.elementFromPoint(x + 9, y + 9)!, document.elementFromPoint(9, 9)!]
          resolve(places.filter((place) => place.closest('button, [data-backdrop]')).length)
        }).observe(document.body, { childList: true, subtree: true }),
      ),
  )

test('a question that comes late is neither answered nor closed by a press that was meant for the page', async ({
  open,
}) => {
  const page = await open('admin', '/admin/users')
  await page.route(/\/api\/users\/\d+/, async (route) => {
    // Holds back the changes but not the reads, so the next question comes 900 ms after the press,
    // when the person has turned to the page again.
    if (route.request().method() !== 'GET') await new Promise((resolve) => setTimeout(resolve, 900))
    await route.fallback()
  })
  const dialog = page.getByRole('dialog')
  await page
    .getByRole('button', { name: /^Désactiver l'utilisateur/ })
    .nth(1)
    .click()
  await dialog.getByRole('button', { name: 'Désactiver' }).click()
  await expect(dialog).toHaveCount(0)
  // The watch starts once the first dialog is gone and before the late one is there. With 0, a
  // press would neither answer the question nor close it. The click after it waits until the
  // button can be hit.
  expect(await countHits(page)).toBe(0)
  await dialog.getByRole('button', { name: 'Rendre anonyme' }).click()
  await expect(dialog).toHaveCount(0)
})

test('a dialog that comes late takes no press that was meant for the page, and one that comes at once takes each', async ({
  open,
}) => {
  const page = await open('admin', '/admin/achievements')
  const add = page.getByRole('button', { name: /Ajouter une catégorie/ })
  const dialog = page.getByRole('dialog')
  await settle(page)
  // With a step of 0 the clock stands still and the dialog counts as immediate: both points can be
  // hit. With 1000 each reading of the clock is a second later, so the dialog counts as late and
  // neither can.
  for (const [step, count] of [
    [0, 2],
    [1000, 0],
  ]) {
    // However busy this machine is, it comes at once, or late.
    await page.evaluate((by) => {
      let now = performance.now()
      performance.now = () => (now += by)
    }, step)
    // The watch has to run before the click, as a dialog that comes at once would otherwise be
    // missed.
    const hits = countHits(page)
    await add.dispatchEvent('click')
    expect(await hits).toBe(count)
    await page.keyboard.press('Escape')
    await expect(dialog).toHaveCount(0)
  }
})

test('the menu of the back office stays where it was when somebody presses in it', async ({ open }) => {
  const page = await open('admin', '/admin/users')
  const next = page.getByRole('link', { name: 'Gestion des formulaires' })
  const { y } = (await next.boundingBox())!
  await page.getByRole('link', { name: 'Catégories et flux' }).click()
  await expect(page.getByRole('heading', { name: 'Catégories et flux' })).toBeVisible()
  // Compared to the pixel, because even a small shift means that the menu was scrolled or built
  // anew.
  expect((await next.boundingBox())!.y).toBe(y)
})
