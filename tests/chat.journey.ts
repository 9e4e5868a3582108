/*
 * Drives the chat in real browser pages through Playwright while the test itself reads and changes
 * the records of the running server. A typical test creates a conversation with addChannel, opens
 * one or more pages at the returned path, acts through the small page helpers, then compares the
 * screen with what written() finds in the records. Records that are changed directly leave a page
 * to find out by itself, whereas calls such as chat.write go through the server's own logic. Tests
 * that rely on the live channel first poll server.live.isConnected, because an open screen doesn't
 * yet mean a connected one. Expectations that read a value once, such as texts() or written(),
 * need a poll or a visible result before them.
 */
import { once } from 'node:events'
import { readFile } from 'node:fs/promises'
import { resolve } from 'node:path'
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import type { Message } from '../server/records/chat'
import { moveClock } from '../scripts/moment'
import { glance } from '../src/core/page/glance'
import {
  assistEmployee,
  countKeptFiles,
  emailOf,
  expect,
  goWithin,
  holdBack,
  listen,
  phone,
  settle,
  test,
  type Who,
} from './fixtures'
import { aimAndPress, pressTwice, readWhy } from './presses'

/**
 * Throws when nobody has that address, so a wrong role ends the test here and not in a puzzling
 * expectation later.
 */
const idOf = ({ people }: RunningServer, who: Who) => people.byName(emailOf(who))!.id

/** A conversation of these people, with so many messages by the last one. */
function addChannel(server: RunningServer, people: Who[], { name = '', written = 0 } = {}) {
  // The order of people matters: the first one creates the conversation, and the last one is the
  // author of its lines. For ['employee', 'manager'] the manager has written them; with a single
  // person, the owner has.
  const { chat } = server
  const [owner, ...others] = people.map((who) => server.people.byName(emailOf(who))!)
  // A call without a name first removes every conversation that has none, including one from an
  // earlier such call. A test can therefore hold several named conversations from here, but just
  // one unnamed.
  if (!name) chat.channels.removeWhere(({ name: known }) => !known)
  const channel = chat.create(
    owner,
    others.map(({ id }) => id),
    name,
  )
  // Sixty lines share a minute: index 0 is "Ligne 1" at 10:00, index 125 is "Ligne 126" at 10:02.
  // The remainder keeps the minute valid for long conversations, so index 3600 is at 10:00 again.
  const messages = Array.from({ length: written }, (_, index) =>
    chat.messages.insert({
      channelId: channel.id,
      userId: (others.at(-1) ?? owner).id,
      content: `Ligne ${index + 1}`,
      created_at: `2026-01-01 10:${`${Math.floor(index / 60) % 60}`.padStart(2, '0')}:00`,
    }),
  )
  // Everybody starts with everything read, or with 0 where nothing is written. A test about unread
  // messages has to set readId back itself.
  for (const member of channel.members) member.readId = messages.at(-1)?.id ?? 0
  // The result is a shallow copy: a name that changes later doesn't show in it. Tests therefore
  // fetch the channel again from server.chat.channels when they check or change it.
  return { ...channel, path: `/channels/${channel.id}`, messages }
}

const box = (page: Page) => page.getByRole('textbox', { name: 'Taper un message' })
/**
 * Matches part of the text, so "Ligne 1" also finds "Ligne 10", and an answer is found by the
 * words that it quotes. Where several can match, callers add first() or last(), as Playwright
 * refuses to act on more than one element.
 */
const bubble = (page: Page, text: string) => page.locator('[data-message]').filter({ hasText: text })
/**
 * Reads what is there at this moment and doesn't wait. Use it in a poll, or after an expectation
 * that has waited for the last message.
 */
const texts = (page: Page) => page.locator('[data-message] .bubble').allTextContents()
/**
 * The exact name keeps a short label such as "Oui" from matching a longer one, and last() settles
 * which button is meant if the dialog has two of that name.
 */
const choose = (page: Page, name: string) =>
  page.getByRole('dialog').getByRole('button', { name, exact: true }).last().click()
const openMenu = (page: Page, text: string) =>
  bubble(page, text).last().getByRole('button', { name: 'Choisir une action' }).click()
/**
 * Types key by key, since fill() would set the text without the key events that a person causes.
 * It returns once Enter is pressed, not once the message has arrived; callers wait for that
 * themselves.
 */
async function write(page: Page, text: string) {
  await expect(box(page)).toBeEnabled()
  await box(page).pressSequentially(text)
  await box(page).press('Enter')
}
/** The photo stays on its way. */
async function writeWithPhoto(page: Page, text: string) {
  await expect(box(page)).toBeEnabled()
  await settle(page)
  // The function that would let the upload go on is dropped on purpose: nothing in this page
  // releases it any more, so the message stays in the outgoing list until the test removes it or
  // closes the page.
  await holdBack(page, /\/api\/attachments/)
  // The wait has to begin before the click, or the event could pass before anybody listens. The
  // path of the file below is relative to the directory in which the tests are started.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: 'Joindre des fichiers' }).click()
  await (await chooser).setFiles('server/demo/files/arbres-1.webp')
  await write(page, text)
  await expect(page.locator('.outgoing')).toContainText('arbres-1.webp')
}
/**
 * Tells what the server holds, whatever the screen shows, in the order of the records. Comparing
 * whole arrays with it finds both a lost message and one that is stored twice.
 */
const written = ({ chat }: RunningServer, id: number) =>
  chat.messages.filter(({ channelId }) => channelId === id).map(({ content }: Message) => content)

test('without a live channel, people see what was said before they write, the reply, and what they have set', async ({
  open,
  server,
}) => {
  const { id, path } = addChannel(server, ['employee', 'manager'], { written: 1 })
  // An image of the same site opens first, which leaves time to block the socket before the
  // application loads. Blocking it after a direct visit to the conversation would come too late
  // for the first connection.
  const page = await open('employee', '/favicon.svg')
  await page.route('**/socket/**', (route) => route.abort())
  await page.goto(path)
  await expect(bubble(page, 'Ligne 1')).toBeVisible()
  // Inserts into the records without going through chat.write, so nothing announces the message
  // and the page has to ask for it.
  const say = (content: string) =>
    server.chat.messages.insert({
      channelId: id,
      userId: idOf(server, 'manager'),
      content,
      created_at: '2026-02-01 10:00:00',
    })
  say('Tu es là ?')
  await write(page, 'Oui')
  await expect(bubble(page, 'Tu es là ?')).toBeVisible()
  say('À tout de suite')
  // Nothing is pushed here and nobody acts in the page, so the message comes with the page's own
  // next request. That explains the longer timeout.
  await expect(bubble(page, 'À tout de suite')).toBeVisible({ timeout: 20_000 })
  // The expected order is the one in which the server got the messages, although both of the
  // manager's carry the same created_at.
  expect(await texts(page)).toEqual(['Ligne 1', 'Tu es là ?', 'Oui', 'À tout de suite'])

  await bubble(page, 'Tu es là ?').hover()
  await bubble(page, 'Tu es là ?').getByRole('button', { name: 'Réagir à ce message' }).click()
  await expect(page.locator('emoji-picker').getByRole('combobox')).toBeFocused()
  await page.locator('emoji-picker').getByRole('menuitem').first().click()
  await expect(bubble(page, 'Tu es là ?').getByTitle('Réactions')).toBeVisible()

  await page.getByRole('button', { name: 'Mode silencieux' }).click()
  await choose(page, '8 heures')
  await page.getByRole('button', { name: 'Réactiver les notifications' }).click()
  await choose(page, 'Oui')
  await expect(page.getByRole('button', { name: 'Mode silencieux' })).toBeVisible()
})

test('a message asks for no more room in the list, or in a quotation, than others have', async ({ open, server }) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  // The styles ask for far more than a line: 200px letters, 90px of padding and a heading after
  // them. The limits below, 24 and 30 pixels, leave room for a single line of ordinary text.
  const content = '<p style="font-size: 200px; padding: 90px; line-height: 3">Bonjour</p><h1>Alerte</h1>'
  server.chat.messages.insert({
    channelId: id,
    userId: idOf(server, 'manager'),
    content,
    created_at: '2026-01-02 10:00:00',
  })
  const page = await open('employee', path)
  const preview = page
    .getByRole('button')
    .filter({ hasText: /Bonjour/ })
    .getByText('Bonjour')
  // A text that isn't there yet counts as infinitely high, so the poll goes on instead of passing
  // on a missing element.
  const getHeight = async (text: Locator) => (await text.boundingBox())?.height ?? Infinity
  await expect.poll(() => getHeight(preview)).toBeLessThan(24)
  await openMenu(page, 'Bonjour')
  await choose(page, 'Répondre à ce message')
  await expect.poll(() => getHeight(page.getByText('Bonjour').last())).toBeLessThan(30)
})

test('two people write, answer, react and delete, and see what the other one does', async ({ open, server }) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  const [employee, manager] = [await open('employee', path), await open('manager', path, phone)]
  await expect(box(manager)).toBeEnabled()
  // The live channel connects a moment after the screen has opened.
  for (const who of ['employee', 'manager'] as const)
    await expect.poll(() => server.live.isConnected(idOf(server, who))).toBe(true)
  await box(employee).pressSequentially('Bonjour')
  await expect(manager.getByRole('img', { name: "est en train d'écrire" })).toBeVisible()
  // This is how Safari tells of the key that ends a word in Chinese.
  await box(employee).dispatchEvent('keydown', { key: 'Enter', keyCode: 229 })
  // Key code 229 means that an input method is handling the key. The box must keep "Bonjour"
  // without a line break, and the message must leave with the real Enter below.
  await expect(box(employee)).toHaveValue('Bonjour')
  await box(employee).press('Enter')
  await expect(bubble(manager, 'Bonjour')).toBeVisible()
  // The sign of typing has to go with the arrival of the message, without waiting for a pause in
  // the writing.
  await expect(manager.getByRole('img', { name: "est en train d'écrire" })).toHaveCount(0)
  // Whoever has the conversation open may have read it already.
  await expect(bubble(employee, 'Bonjour').getByRole('img', { name: /^(Envoyé|Lu)$/ })).toBeVisible()

  await openMenu(manager, 'Bonjour')
  await choose(manager, 'Répondre à ce message')
  await expect(box(manager)).toBeFocused()
  await write(manager, 'Salut')
  await expect(bubble(employee, 'Salut')).toContainText('Nicolas vous a répondu')
  // By now two bubbles contain "Bonjour", the message and the answer that quotes it. The first is
  // the original, whose mark must have changed to read.
  await expect(bubble(employee, 'Bonjour').first().getByRole('img', { name: 'Lu' })).toBeVisible()

  // A colleague reads along right before the mouse comes to the message, which has been there for a moment.
  await employee.waitForTimeout(glance)
  server.chat.markRead(server.chat.channels.get(id)!, server.people.byName(emailOf('manager'))!)
  await aimAndPress(bubble(employee, 'Salut').getByRole('button', { name: 'Réagir à ce message' }), 50)
  await employee.locator('emoji-picker').getByRole('menuitem').first().click()
  await expect(box(employee)).toBeFocused()
  await bubble(manager, 'Salut').getByTitle('Réactions').click()
  await expect(manager.getByRole('dialog')).toContainText('Camille Roussel')
  await manager.keyboard.press('Escape')
  await expect(manager.getByRole('dialog')).toHaveCount(0)

  // Opens the menu by keyboard, which makes the next check meaningful: deleting takes away the
  // message's buttons, and the focus has to land on the row that remains instead of getting lost.
  await bubble(manager, 'Salut').last().getByRole('button', { name: 'Choisir une action' }).press('Enter')
  await choose(manager, 'Supprimer ce message')
  await expect(manager.getByRole('listitem').filter({ hasText: 'Vous avez supprimé ce message' })).toBeFocused()
  await expect(employee.getByText('Ce message a été supprimé')).toBeVisible()
  // Deleting hides a message from both people but leaves its content in the records, so "Salut" is
  // still expected here.
  expect(written(server, id)).toEqual(['Bonjour', 'Salut'])

  const photo = employee.getByRole('complementary').last().getByRole('img', { name: 'serre' })
  const chooser = employee.waitForEvent('filechooser')
  await employee.getByRole('button', { name: 'Joindre des fichiers' }).click()
  const buffer = await readFile('server/demo/files/arbres-1.webp')
  // Both files have the same bytes, so name and type alone make the difference between the one
  // that is taken and the one that is refused.
  const files = [
    { name: 'serre.jpg', mimeType: 'image/jpeg', buffer },
    { name: 'serre.exe', mimeType: '', buffer },
  ]
  await (await chooser).setFiles(files)
  await expect(box(employee)).toBeFocused()
  const refused = employee.getByRole('button', { name: 'Retirer serre.exe' })
  // A ratio of 1 asks for the whole button in view, as the refused file can't be taken out if its
  // button is cut off. Afterwards the photo leaves alone, without any words.
  await expect(refused).toBeInViewport({ ratio: 1 })
  await refused.click()
  await employee.getByRole('button', { name: 'Envoyer', exact: true }).click()
  await expect(photo).toBeVisible()
  await employee.locator('[data-message]').last().getByRole('button', { name: 'Choisir une action' }).click()
  await choose(employee, 'Supprimer ce message')
  // Deleting the message has to empty the details panel, too, and not just the stream.
  await expect(photo).toHaveCount(0)
})

test('an action that is pressed while its menu still rises counts', async ({ open, server }) => {
  const { path } = addChannel(server, ['employee', 'manager'], { written: 1 })
  const page = await open('employee', path, phone)
  await expect(box(page)).toBeEnabled()
  await page.addStyleTag({ content: '.sheet { animation-duration: 12s !important }' })
  // Playwright would wait until it stands still.
  await page.getByRole('button', { name: /^Choisir une action/ }).focus()
  await page.keyboard.press('Enter')
  const action = page.getByRole('dialog').getByRole('button', { name: 'Répondre à ce message' })
  // The place is measured once, while the sheet is moving, and stays fixed from then on. Asking
  // for it again later would follow the button and hide the very problem under test.
  const { x, y, width, height } = (await action.boundingBox())!
  const place = [x + width / 2, y + height / 2] as const
  // Runs in the browser. The topmost element at that point may be an icon or a text inside the
  // button, hence contains() and not a comparison.
  const isShown = (button: Element, [left, top]: typeof place) => button.contains(document.elementFromPoint(left, top))
  await expect.poll(() => action.evaluate(isShown, place)).toBe(true)
  await page.mouse.move(...place)
  await page.mouse.down()
  // The press lasts 1.5 of the 12 seconds of the animation, so the sheet goes through an eighth of
  // its time between down and up. The release may then meet another element, and the action still
  // has to count.
  await page.waitForTimeout(1500)
  await page.mouse.up()
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await expect(box(page)).toBeFocused()
})

test('files dropped among the messages go with the next one, and beside them never take the page’s place', async ({
  open,
  server,
}) => {
  const { path, id } = addChannel(server, ['employee', 'manager'], { written: 3 })
  const page = await open('employee', path)
  await expect(box(page)).toBeEnabled()
  await settle(page)
  // The drag goes through the browser's own protocol, because a file dragged from outside is
  // handled by the browser before the page. This needs a Chromium browser.
  const browser = await page.context().newCDPSession(page)
  async function drop(place: Locator) {
    const { x, y, width, height } = (await place.boundingBox())!
    const at = { x: x + width / 2, y: y + height / 2 }
    const data = { items: [], files: [resolve('public/images/icon-192.png')], dragOperationsMask: 1 }
    // The order is that of a real drag. A page gets the drop only if it has accepted the dragover
    // before, so sending "drop" alone would prove nothing.
    for (const type of ['dragEnter', 'dragOver', 'drop'] as const)
      await browser.send('Input.dispatchDragEvent', { type, ...at, data })
  }
  const joined = page.getByRole('img', { name: 'icon-192.png' })
  // A drop beside the messages has to do nothing at all. The count of 1 after the second drop
  // shows that this first one neither joined the file nor replaced the page by it.
  await drop(page.getByRole('navigation').first())
  await drop(bubble(page, 'Ligne 2'))
  await expect(joined).toHaveCount(1)
  await drop(box(page))
  await expect(joined).toHaveCount(2)
  await write(page, 'Les photos')
  await expect.poll(() => written(server, id).at(-1)).toBe('Les photos')
  // A browser can also open a dropped file in a tab of its own, so the number of pages is checked
  // besides the page itself.
  expect(page.context().pages()).toHaveLength(1)
})

test('what a cut line or a refusal stops is in the box again, and nothing is stored twice', async ({
  open,
  server,
}) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  const page = await open('employee', path)
  const address = { method: 'POST', path: `/channels/${id}/messages` }
  // Makes the server refuse one such request. The same message goes through further down without
  // anything being reset.
  await page.request.post('/test/answer', { data: { ...address, status: 500 } })
  await write(page, 'Refusé')
  await expect(page.getByText(/c'est peut-être déjà fait/)).toBeVisible()
  await box(page).press('End')
  // Returned words are put before what the box holds, with a line break between: "Refusé" and an
  // empty box give "Refusé\n". The break isn't part of what is sent later, as the records then
  // hold "Refusé".
  await expect(box(page)).toHaveValue('Refusé\n')

  // A reload keeps it.
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  await expect(box(page)).toHaveValue('Refusé\n')
  await expect(box(page)).toBeEnabled()
  await box(page).press('Enter')
  await expect(bubble(page, 'Refusé')).toBeVisible()

  // Only the answer is lost: the server has stored the message.
  await page.route(`**/api/channels/${id}/messages`, async (route) => {
    // Requests that read messages must pass, since the page finds out through them that its
    // message has been stored after all.
    if (route.request().method() !== 'POST') return route.continue()
    await route.fetch()
    await route.abort()
  })
  await write(page, 'Une fois')
  // The page saw a failure, yet must neither send the words again nor put them back. One bubble
  // and an empty box together exclude both.
  await expect(bubble(page, 'Une fois')).toHaveCount(1)
  await expect(box(page)).toHaveValue('')
  await page.unroute(`**/api/channels/${id}/messages`)

  // Meanwhile, others write more messages.
  for (const socket of server.live.io.sockets.sockets.values()) socket.conn.close()
  const manager = server.people.byName(emailOf('manager'))!
  // With the connections just closed, these three can't count on being pushed. The page has to
  // fetch them when it is back, in order and without repeating the two it already shows.
  for (const content of ['Un', 'Deux', 'Trois']) server.chat.write(server.chat.channels.get(id)!, manager, { content })
  await expect.poll(() => texts(page)).toEqual(['Refusé', 'Une fois', 'Un', 'Deux', 'Trois'])
  expect(written(server, id)).toEqual(['Refusé', 'Une fois', 'Un', 'Deux', 'Trois'])

  // Whoever is taken out learns it at once, and can copy what was typed, also when no other conversation is left.
  await box(page).fill('Encore là ?')
  // Leaves the employee no other conversation to be led to, which is the hardest case for showing
  // the notice and the typed words.
  server.chat.channels.removeWhere((other) => other.id !== id)
  server.chat.removeMember(server.chat.channels.get(id)!, server.people.byName(emailOf('employee'))!.id)
  await expect(page.getByText("Cette discussion n'existe plus")).toBeVisible()
  await expect(page.getByRole('complementary').first().getByRole('button', { name: 'Nicolas Ferrand' })).toHaveCount(0)
  await expect(page.getByLabel('Ce que vous aviez écrit')).toHaveValue('Encore là ?')
})

test('what a closed window has left is in the box again, in its order and without what had arrived', async ({
  open,
  server,
}) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  const page = await open('employee', path)
  await page.route('**/messages', async (route) => {
    // Uses fallback and not continue, so that a handler registered earlier for the same address
    // still gets its turn.
    if (route.request().method() !== 'POST') return route.fallback()
    await route.fetch() // it arrives, and its answer doesn't
  })
  for (const text of ['Un', 'Deux', 'Trois']) await write(page, text)
  // The first message never gets its answer, and the next two wait behind it: messages leave one
  // at a time. That is why the server knows "Un" alone.
  await expect.poll(() => written(server, id)).toEqual(['Un'])
  // A page with unsent words may ask before it is left. Accepting lets the reload go on.
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  await expect(bubble(page, 'Un')).toHaveCount(1)
  // "Un" is recognised among the stored messages and left out. The other two come back in the
  // order of writing, each followed by a line break.
  await expect(box(page)).toHaveValue('Deux\nTrois\n')
})

test('a photo on its way can be stopped: its words are in the box again, and the next message leaves', async ({
  open,
  server,
}) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  const page = await open('employee', path, phone)
  await writeWithPhoto(page, 'La vitrine')
  // Waits behind the photo, as messages keep their order. Taking the photo out has to let it go
  // without another press.
  await write(page, 'À demain')
  await expect(page.getByRole('progressbar', { name: 'arbres-1.webp' })).toBeVisible()
  await box(page).pressSequentially('Et')
  await page.getByRole('button', { name: 'Retirer arbres-1.webp' }).click()
  await expect(bubble(page, 'À demain')).toBeVisible()
  page.on('dialog', (dialog) => dialog.accept())
  await page.reload()
  // The words of the stopped message come before those typed since: "La vitrine", a line break,
  // then "Et". The reload shows that this state is kept and not merely displayed.
  await expect(box(page)).toHaveValue('La vitrine\nEt')
  expect(written(server, id)).toEqual(['À demain'])
})

test.describe('where the server knows ids of writes', () => {
  // Applies to the tests of this block alone; elsewhere the fixture's own setting holds.
  test.use({ habit: 'ids' })

  test('a message outlives its window: the other one of that conversation sends it, once', async ({ open, server }) => {
    const { path, id } = addChannel(server, ['employee', 'manager'])
    const first = await open('employee', path)
    const context = first.context()
    first.on('dialog', (dialog) => dialog.accept())
    for (const isReloaded of [false, true]) {
      // The second window comes from the same browser context, because windows share their storage
      // only within one. Another call of open() isn't used for that reason.
      const second = await context.newPage()
      await second.goto(path)
      await expect(box(second)).toBeEnabled()
      await settle(first)
      await context.setOffline(true)
      // Each round has its own text, so the counts below can't be satisfied by the message of the
      // round before. In the first round the remaining window is simply online again, in the
      // second it also loads anew.
      const text = `Depuis le tunnel ${isReloaded}`
      await write(second, text)
      await expect(second.locator('.outgoing')).toHaveCount(1)
      await second.close()
      // The window that stays has to show the message of the closed one while there is still no
      // line, so nothing looks lost in between.
      await expect(first.locator('.outgoing')).toHaveCount(1)
      await context.setOffline(false)
      if (isReloaded) await first.reload()
      await expect(bubble(first, text)).toHaveCount(1)
      // Checked in the records and not just on the screen, where a message sent twice might be
      // shown once.
      expect(written(server, id).filter((content) => content === text)).toHaveLength(1)
    }
    await expect(box(first)).toHaveValue('')
  })
})

for (const habit of ['ids', null] as const)
  test.describe(habit ? 'where a photo leaves from the next page' : 'where the next page leads back to a photo', () => {
    test.use({ habit })

    test('it waits outside the box, and is lost neither with the page nor without its words', async ({
      open,
      server,
    }) => {
      const { path, id } = addChannel(server, ['employee', 'manager'])
      const page = await open('employee', path, phone)
      await writeWithPhoto(page, 'La vitrine')
      await expect(box(page)).toHaveValue('')
      await box(page).fill('À demain')
      // The draft has to be in the browser's storage before the window closes, or "À demain" would
      // be lost for a reason that isn't under test.
      await page.waitForFunction(() => localStorage.getItem('quorvel.channel.drafts')?.includes('demain'))

      // The new window is still blank while the old one closes. The application starts in it
      // afterwards, so it meets a message whose window is already gone.
      const next = await page.context().newPage()
      await page.close()
      await next.goto('/blog')
      // Without ids nothing is sent by itself: a notice leads back to the conversation, where the
      // words of the photo stand before the draft and a person has to press send.
      if (!habit) {
        await next.getByRole('dialog', { name: 'Pas encore parti' }).getByRole('listitem').getByRole('button').click()
        await expect(box(next)).toHaveValue('La vitrine\nÀ demain')
        await next.getByRole('button', { name: 'Envoyer', exact: true }).click()
      }
      const getStored = () => server.chat.messages.filter(({ channelId }) => channelId === id)
      // With ids the photo leaves alone and "À demain" stays a draft. Otherwise one press sends
      // both, as two messages, the photo still with its own words. toMatchObject also compares the
      // length of the arrays, so an extra message fails.
      const sent = [{ content: 'La vitrine', attachmentId: expect.any(Number) }]
      await expect.poll(getStored).toMatchObject(habit ? sent : [...sent, { content: 'À demain' }])
    })

    test('an open window takes it over once its own is closed, not while that loads again', async ({
      open,
      server,
    }) => {
      const { path, id } = addChannel(server, ['employee', 'manager'])
      const page = await open('employee', path)
      page.on('dialog', (dialog) => dialog.accept())
      await writeWithPhoto(page, 'La vitrine')
      const other = await page.context().newPage()
      await other.goto('/blog')
      await settle(other)
      if (habit) {
        // While its own window loads again, the message has no owner for a moment. The other open
        // window must not take it then, which the progress bar in the reloaded page shows.
        await page.reload()
        await expect(page.getByRole('progressbar', { name: 'arbres-1.webp' })).toBeVisible()
      }
      await expect.poll(() => countKeptFiles(page)).toBe(1) // people need longer to leave
      await page.close()
      // Stands for the person coming back to the remaining window after closing the other one.
      await other.evaluate(() => void dispatchEvent(new Event('focus')))
      if (habit) await expect.poll(() => written(server, id)).toEqual(['La vitrine'])
      else await expect(other.getByRole('dialog', { name: 'Pas encore parti' })).toContainText('Nicolas Ferrand')
    })
  })

for (const habit of ['local', null] as const)
  test.describe(habit ? 'where the server tells who comes and goes' : 'where the server tells nothing of it', () => {
    test.use({ habit })

    test('an open conversation shows who reads along, and when nobody does any more', async ({ open, server }) => {
      const { path, id } = addChannel(server, ['manager', 'employee'], { written: 1 })
      // The manager comes first here and so is the owner, while the employee has written the line.
      const [page, manager] = [await open('employee', path), await open('manager', path)]
      const title = page.getByRole('heading', { level: 2 })
      // Picks the first and the last side panel by method name: the list of conversations and the
      // details. The cast is for the type checker alone, as both methods take and return the same.
      const [list, details] = ['first', 'last'].map((place) => page.getByRole('complementary')[place as 'first']())
      await expect(title).toHaveText('Nicolas Ferrand')
      await expect.poll(() => server.live.isConnected(idOf(server, 'employee'))).toBe(true)

      await manager.getByRole('button', { name: 'Ajouter un participant' }).first().click()
      const dialog = manager.getByRole('dialog')
      await expect(dialog).toContainText('liront aussi tout ce qui a été écrit ici')
      await dialog.getByRole('combobox').fill('Sophie')
      await dialog.getByRole('option', { name: 'Sophie Delmas' }).click()
      await dialog.getByRole('textbox', { name: 'Nom du fil de discussion' }).fill('Entre nous')
      await choose(manager, 'Valider')
      await expect.poll(() => server.chat.channels.get(id)!.name).toBe('Entre nous')
      // Sophie Delmas is the person behind "admin". Where the server announces nothing, her typing
      // in the conversation is what makes the employee's page notice the change.
      if (!habit) await (await open('admin', path)).getByRole('textbox', { name: 'Taper un message' }).fill('Bonjour')
      await expect(title).toHaveText('Entre nous')
      await expect(details).toContainText('Sophie Delmas')
      await expect(list.getByRole('button', { name: /Entre nous/ })).toBeVisible()

      await box(page).fill('Encore là ?')
      // Disabling everybody else leaves the employee alone without removing any member. Where the
      // server doesn't tell, the page learns it with the reload below.
      for (const who of ['manager', 'admin'] as const) server.people.all.update(idOf(server, who), { enabled: false })
      page.on('dialog', (asked) => asked.accept())
      if (!habit) await page.reload()
      await expect(page.getByText('Vous êtes seul dans cette discussion')).toBeVisible()
      await box(page).press('Enter')
      // Enter must neither send nor clear the words, nor add a line break to them. They stay to be
      // copied.
      await expect(box(page)).toHaveValue('Encore là ?')
      await expect(page.getByRole('button', { name: 'Envoyer', exact: true })).toBeDisabled()
      expect(written(server, id)).toEqual(['Ligne 1'])
    })

    test('words written in a group wait until their writer knows who has come meanwhile', async ({
      open,
      server,
      clock,
    }) => {
      const { path, id } = addChannel(server, ['manager', 'employee', 'external'], { name: 'Marché', written: 1 })
      const [page, manager] = [await open('employee', path), await open('manager', path)]
      await expect.poll(() => server.live.isConnected(idOf(server, 'employee'))).toBe(true)
      await expect(box(page)).toBeEnabled()
      // With announcements, the words are typed before the newcomer arrives. Without them, typing
      // has to wait until below, because the first letter is itself what makes the page ask.
      if (habit) await box(page).pressSequentially('Entre nous')

      await manager.getByRole('button', { name: 'Ajouter un participant' }).first().click()
      const dialog = manager.getByRole('dialog')
      await dialog.getByRole('combobox').fill('Sophie')
      await dialog.getByRole('option', { name: 'Sophie Delmas' }).click()
      await choose(manager, 'Valider')
      // The name is written with a space that doesn't break, so an ordinary one wouldn't be found.
      const has = (window: Page, words: string) =>
        expect(window.getByRole('log').getByText(`Sophie\u00a0Delmas ${words}`)).toBeVisible()
      await has(manager, 'lit maintenant cette discussion')
      // Elsewhere, the first letter asks. The connection stays up, as it hears from the server on the way.
      if (!habit) {
        await clock.forward(35_000)
        for (const { conn } of server.live.io.sockets.sockets.values()) {
          // The brackets reach a method that the types declare private. The heartbeat event comes
          // with the client's reply, so the clock moves on once the connection has proved alive;
          // listening after sending is early enough, as the reply has to cross the network.
          conn['sendPacket']('ping')
          await once(conn, 'heartbeat')
        }
        await clock.forward(35_000)
        await box(page).pressSequentially('Entre nous')
      }
      await has(page, 'lit maintenant cette discussion')

      // Two presses in quick succession must not count as insisting: the first is held because
      // somebody has come, and the second falls before the reason could be read. The records stay
      // at "Ligne 1" until readWhy has passed.
      await pressTwice(box(page), 200, 'Enter')
      await expect(page.getByText("Votre message n'est pas parti")).toBeVisible()
      await has(page, 'lit maintenant cette discussion')
      await expect(box(page)).toHaveValue('Entre nous\n')
      expect(written(server, id)).toEqual(['Ligne 1'])
      await readWhy(page)
      await box(page).press('Enter')
      await expect(bubble(page, 'Entre nous')).toBeVisible()
      await write(manager, 'Bienvenue') // nobody new: it leaves at once
      await expect(bubble(page, 'Bienvenue')).toBeVisible()

      // The line keeps its place, and who has gone since the last visit shows with the next one.
      await page.goto('/favicon.svg')
      server.chat.removeMember(server.chat.channels.get(id)!, idOf(server, 'admin'))
      await page.goto(path)
      await has(page, 'ne lit plus cette discussion')
      // The s flag lets the dots cross line breaks, so one expression checks the order of the
      // whole log, notices and messages alike.
      await expect(page.getByRole('log')).toContainText(/Ligne 1.*lit maintenant.*Entre nous.*Bienvenue.*ne lit plus/s)
    })
  })

test('what was pressed without a line reaches nobody who has come meanwhile, until its writer has read it again', async ({
  open,
  server,
}) => {
  const { path, id } = addChannel(server, ['manager', 'employee'])
  const page = await open('employee', path)
  await expect(box(page)).toBeEnabled()
  await settle(page)
  // The first round is the control: nobody joins, and the waiting message leaves as soon as the
  // line is back. The second does the same with a newcomer and must hold the message.
  for (const isJoined of [false, true]) {
    await page.context().setOffline(true)
    await write(page, `Entre nous ${isJoined}`)
    await expect(page.locator('.outgoing')).toHaveCount(1)
    // Copies an existing member under another id straight into the record. No method of the chat
    // is called for it, so the page gets no announcement of this member.
    if (isJoined)
      server.chat.channels
        .get(id)!
        .members.push({ ...server.chat.channels.get(id)!.members[0], id: idOf(server, 'admin') })
    await page.context().setOffline(false)
    // The first message has to be stored before the second round cuts the line again, or it could
    // get caught in that round as well.
    if (!isJoined) await expect.poll(() => written(server, id)).toEqual(['Entre nous false'])
  }
  await expect(page.getByText("Votre message n'est pas parti")).toBeVisible()
  await expect(box(page)).toHaveValue('Entre nous true\n')
  await expect(page.getByRole('complementary').last()).toContainText('Sophie Delmas')
  expect(written(server, id)).toHaveLength(1)
  await readWhy(page)
  await box(page).press('Enter')
  await expect.poll(() => written(server, id)).toHaveLength(2)
})

test('a message is the first request while the live channel is up, and waits for a server that is away', async ({
  open,
  server,
}) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  const page = await open('employee', path)
  await expect.poll(() => server.live.isConnected(idOf(server, 'employee'))).toBe(true)
  await settle(page)
  const asked: string[] = []
  // Collects from here on, after settle(), so that late requests of the opening page aren't taken
  // for ones that come before the message.
  page.on('request', (request) => request.url().includes('/api/') && asked.push(request.method()))
  for (const text of ['Un', 'Deux']) {
    await write(page, text)
    await expect(bubble(page, text)).toBeVisible()
  }
  // With a live channel the page already knows the conversation is up to date, so it must not
  // spend a request on asking before it sends.
  expect(asked[0]).toBe('POST')
  expect(asked.filter((method) => method === 'POST')).toHaveLength(2)

  let refusals = 0
  // The pattern ends with the id and so leaves the address of the messages alone. The count goes
  // up with each request: 0 and 1 are refused, 2 passes, and "Trois" must outlast the two
  // refusals.
  await page.route(`**/api/channels/${id}`, (route) =>
    refusals++ < 2 ? route.fulfill({ status: 502, body: 'Bad Gateway' }) : route.fallback(),
  )
  await page.route('**/socket/**', (route) => route.abort())
  for (const { conn } of server.live.io.sockets.sockets.values()) conn.close()
  await write(page, 'Trois')
  await expect(bubble(page, 'Trois')).toBeVisible()
  await expect(box(page)).toHaveValue('')
  expect(written(server, id)).toEqual(['Un', 'Deux', 'Trois'])
})

test('what was said during a restart shows, also where the live channel is back before the platform', async ({
  open,
  server,
}) => {
  const { id, path, messages } = addChannel(server, ['employee', 'manager'], { written: 1 })
  // Drops the id from the copy, so the message inserted below gets one of its own.
  const [{ id: _, ...message }] = messages
  const page = await open('employee', path)
  await expect.poll(() => server.live.isConnected(idOf(server, 'employee'))).toBe(true)
  await expect(bubble(page, 'Ligne 1')).toBeVisible()
  await settle(page)
  await page.route('**/api/**', (route) => route.fulfill({ status: 502, body: 'Bad Gateway' }))
  // A promise in spite of its name. It is created before the connections close, or the refused
  // request could be over before anybody waits for it.
  const isRefused = page.waitForResponse((answer) => answer.url().includes(`/channels/${id}/messages`))
  for (const { conn } of server.live.io.sockets.sockets.values()) conn.close()
  server.chat.messages.insert({ ...message, content: 'Avant midi ?' })
  // Makes sure that the page has asked and failed once. The message must then come from a further
  // attempt, as the insert announced nothing.
  await isRefused
  await page.unroute('**/api/**')
  await expect(bubble(page, 'Avant midi ?')).toBeVisible()
})

test('what is typed after Ctrl+F is searched for, never posted, on a slow line too', async ({ open, server }) => {
  const { path, id } = addChannel(server, ['employee', 'manager'])
  const page = await open('employee')
  // Holds back the script of the search, so everything typed below falls into the time when its
  // dialog can't be there yet.
  const release = await holdBack(page, /\/search-[^/]*\.js/)
  await page.goto(path)
  await expect(box(page)).toBeEnabled()
  await box(page).click()
  await page.keyboard.press('Control+f')
  await page.keyboard.type('agenda')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Tab')
  release()
  const field = page.getByRole('dialog', { name: 'Rechercher' }).getByRole('combobox')
  // The letters are kept and handed to the field when it appears. Enter and Tab leave no trace in
  // it, and the next "s" lands at the end, which shows that field and caret are ready.
  await expect(field).toHaveValue('agenda')
  await page.keyboard.type('s')
  await expect(field).toHaveValue('agendas')
  await page.keyboard.press('Escape')
  await expect(box(page)).toBeFocused()
  await expect(box(page)).toHaveText('')
  expect(written(server, id)).toEqual([])
})

test('a group is made, renamed, muted and left', async ({ open, server }) => {
  const page = await open('employee', '/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const dialog = page.getByRole('dialog')
  // The field has the focus at once, and after a choice its list doesn't cover the buttons.
  await expect(dialog.getByRole('combobox')).toBeFocused()
  for (const name of ['Nicolas Ferrand', 'Chloé Barbier']) {
    // Six letters, such as "Nicola", are enough to get an offer. Typing goes to whatever has the
    // focus, so the second name also proves that the focus came back after the first choice.
    await page.keyboard.type(name.slice(0, 6))
    await dialog.getByRole('option', { name }).click()
    await expect(dialog.getByRole('listbox')).toHaveCount(0)
  }
  await expect(dialog.getByRole('button', { name: 'Valider' })).toBeDisabled()
  // Nobody is left out without a word, because of a slip in their name.
  await page.keyboard.type('Perine Alard')
  await dialog.getByRole('textbox', { name: 'Nom du fil de discussion' }).fill('Marché de Noël')
  await dialog.getByRole('button', { name: 'Valider' }).click()
  const people = dialog.getByRole('combobox')
  // The leftover name matches nobody, so nothing is created, and the focus returns to the field
  // with an explanation.
  await expect(people).toBeFocused()
  await expect(people).toHaveAccessibleDescription(/Choisissez dans la liste/)
  // The first Backspace removes no letter: the full name is in the field again to be corrected.
  // Escape then drops the text but leaves the dialog open.
  await people.press('Backspace')
  await expect(people).toHaveValue('Perine Alard')
  await people.press('Escape')
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(page.getByRole('heading', { name: 'Marché de Noël', level: 2 })).toBeVisible()

  await page.getByRole('button', { name: 'Renommer la discussion' }).click()
  await page.getByPlaceholder('Nouveau nom').fill('Grand marché')
  await choose(page, 'Sauvegarder')
  const row = page
    .getByRole('complementary')
    .first()
    .getByRole('button', { name: /Grand marché/ })
  await expect(row).toBeVisible()
  await page.getByRole('button', { name: 'Mode silencieux' }).click()
  await choose(page, '8 heures')
  await expect(row.getByRole('img', { name: 'En sourdine' })).toBeVisible()
  await page.getByRole('button', { name: 'Quitter la discussion' }).click()
  // Whoever goes on to another conversation before the server has answered stays there.
  const release = await holdBack(page, /\/channels\/\d+\/user(\?|$)/)
  // The answer to leaving is held while the employee opens another conversation. When it arrives,
  // it may remove the row but must not lead away from Chloé's log.
  await choose(page, 'Quitter')
  await page
    .getByRole('complementary')
    .first()
    .getByRole('button', { name: /Chloé Barbier/ })
    .click()
  await expect(page.getByRole('log', { name: 'Chloé Barbier' })).toBeVisible()
  release()
  await expect(row).toHaveCount(0)
  await expect(page.getByRole('log', { name: 'Chloé Barbier' })).toBeVisible()
  const { members } = server.chat.channels.find(({ name }) => name === 'Grand marché')!
  expect(members.map(({ id }) => id)).not.toContain(idOf(server, 'employee'))
})

test('whoever leaves a group while it is being created reads how that ends, and finds it again if it fails', async ({
  open,
  server,
}) => {
  const page = await open('employee', '/channels')
  const dialog = page.getByRole('dialog')
  const name = dialog.getByRole('textbox', { name: 'Nom du fil de discussion' })
  const begin = () => page.getByRole('button', { name: 'Créer une discussion' }).click()
  // The first Escape meets a running request and shows that it is being saved; the second closes
  // the dialog for good. The answer is released after that, so its outcome can reach the person
  // through a toast alone.
  async function leave() {
    const release = await holdBack(page, /\/api\/channels(\?|$)/)
    await dialog.getByRole('button', { name: 'Valider' }).click()
    await page.keyboard.press('Escape')
    await expect(page.getByText('Enregistrement…')).toBeVisible()
    await page.keyboard.press('Escape')
    await expect(dialog).toHaveCount(0)
    await expect(page.locator('.toasts')).toContainText('L’enregistrement continue')
    release()
  }
  const count = () => server.chat.channels.filter((channel) => channel.name === 'Marché').length

  await begin()
  for (const person of ['Nicolas Ferrand', 'Chloé Barbier']) {
    await dialog.getByRole('combobox').fill(person.slice(0, 6))
    await dialog.getByRole('option', { name: person }).click()
  }
  await name.fill('Marché')
  await page.request.post('/test/answer', { data: { method: 'POST', path: '/channels', status: 500 } })
  await leave()
  await expect(page.locator('.toasts')).toContainText('Votre saisie vous attend')
  expect(count()).toBe(0)

  await begin()
  // After the failure the form is filled as before. The people are kept, too, since the second
  // attempt succeeds without choosing them again.
  await expect(name).toHaveValue('Marché')
  await leave()
  await expect(page.locator('.toasts')).toContainText('C’est bien enregistré')
  expect(count()).toBe(1)
  await begin()
  await expect(dialog.getByRole('combobox')).toBeVisible()
  // An empty form has no field for a name yet. Its absence shows that nothing of the group just
  // saved was carried over.
  await expect(name).toHaveCount(0)
})

test('of two targets of a forward, only the one that refused is tried again', async ({ open, server }) => {
  const source = addChannel(server, ['employee', 'manager', 'admin'], { name: 'Source', written: 1 })
  const targets = ['Alpha', 'Bêta'].map((name) => addChannel(server, ['employee', 'manager'], { name }))
  const page = await open('employee', source.path)
  // Refuses one message to "Bêta", so the first press sends to one target and fails for the other.
  await page.request.post('/test/answer', {
    data: { method: 'POST', path: `/channels/${targets[1].id}/messages`, status: 403 },
  })
  await bubble(page, 'Ligne 1').hover()
  await openMenu(page, 'Ligne 1')
  await choose(page, 'Transférer ce message')
  const dialog = page.getByRole('dialog')
  // Nicolas takes part in the newer ones, too.
  await dialog.getByRole('combobox').fill('Nicolas')
  await expect(dialog.getByRole('option').first()).toHaveText('Nicolas Ferrand')
  await dialog.getByRole('textbox', { name: 'Taper un message' }).fill('Pour info')
  // A name doesn't stand for the conversations in which somebody has it, and a whole one doesn't even offer them.
  await dialog.getByRole('combobox').fill('Renaud Louise')
  await expect(dialog.getByRole('option')).toHaveText(['Louise Renaud'])
  await dialog.getByRole('combobox').fill('Roussel')
  await expect(dialog.getByRole('option').first()).toHaveText('Équipe jardin Nantes')
  // Enter takes none of the offered conversations. The typed words themselves become a button,
  // which is pressed to go on.
  await dialog.getByRole('combobox').press('Enter')
  await dialog.getByRole('button', { name: 'Roussel', exact: true }).click()
  // Half a name stands for nobody, also for whoever sends at once.
  await dialog.getByRole('combobox').fill('Alph')
  await dialog.getByRole('button', { name: 'Envoyer' }).click()
  await dialog.getByRole('button', { name: 'Alph', exact: true }).click()
  for (const name of ['Alpha', 'Bêta']) {
    await dialog.getByRole('combobox').fill(name)
    await dialog.getByRole('option', { name }).click()
  }
  await dialog.getByRole('button', { name: 'Envoyer' }).click()
  await expect(page.getByText("Vous n'y avez plus accès")).toBeVisible()
  await expect(dialog.getByText('Alpha')).toHaveCount(0)
  await dialog.getByRole('button', { name: 'Envoyer' }).click()
  await expect(dialog).toHaveCount(0)
  // Each target has the message exactly once: "Alpha" didn't get a second one with the repeated
  // press.
  expect(targets.map(({ id }) => written(server, id))).toEqual([['Pour info'], ['Pour info']])
})

test('two people of one name are told apart, and neither is left out', async ({ open, server }) => {
  const { people, chat } = server
  const buyer = people.add({ email: 'marc2@orival.test', first_name: 'Marc', last_name: 'Ollivier', job: 'Acheteur' })
  const source = addChannel(server, ['employee', 'manager', 'admin'], { name: 'Source', written: 1 })
  // Brings the gardener of that name into the list beforehand. The buyer gets there through the
  // forward below, and then both have to be told apart.
  addChannel(server, ['employee', 'external'])
  const page = await open('employee', source.path)
  const [dialog, list] = [page.getByRole('dialog'), page.getByRole('complementary').first()]
  const both = [/^Marc Ollivier \(Paysagiste\)$/, /^Marc Ollivier \(Acheteur\)$/]

  await bubble(page, 'Ligne 1').hover()
  await openMenu(page, 'Ligne 1')
  await choose(page, 'Transférer ce message')
  await dialog.getByRole('combobox').fill('Marc Oll')
  // An array compares number and order as well, and the anchored expressions demand the job behind
  // each name.
  await expect(dialog.getByRole('option')).toHaveText(both)
  await dialog.getByRole('option', { name: 'Acheteur' }).click()
  await expect(dialog.getByText('Marc Ollivier (Acheteur)')).toBeVisible()
  await dialog.getByRole('button', { name: 'Envoyer' }).click()
  await expect(dialog).toHaveCount(0)
  // The buyer was added in this test and has no other conversation, so the one found here was
  // created by the forward.
  const isWithBuyer = ({ members }: { members: { id: number }[] }) => members.some(({ id }) => id === buyer.id)
  expect(written(server, chat.channels.find(isWithBuyer)!.id)).toHaveLength(1)
  for (const name of both) await expect(list.locator('.name', { hasText: name })).toBeVisible()

  await page.keyboard.press('Control+f')
  await dialog.getByRole('combobox').fill('marc oll')
  for (const name of both) await expect(dialog.getByRole('link', { name }).first()).toBeVisible()
})

test('a long conversation opens at its end and keeps its place while older messages come in', async ({
  open,
  server,
}) => {
  const { path, messages, id } = addChannel(server, ['employee', 'manager'], { name: 'Longue', written: 5000 })
  const page = await open('employee', path, phone)
  const stream = page.getByRole('log')
  await expect(bubble(page, 'Ligne 5000')).toBeInViewport()
  const said = await listen(page)
  await stream.hover()
  for (let count = 0; count < 12; count++) {
    // The stream needs more than 300 pixels above it, or the wheel would stop at the top and the
    // message move less than expected. Waiting here also gives older messages time to come in.
    await expect.poll(() => stream.evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(300)
    // Notes the first message that begins more than 300 pixels down the window, with its place. It
    // is looked up by id afterwards, as rows added above change its position among the others.
    const [before] = await page
      .locator('[data-message]')
      .evaluateAll((rows) =>
        rows
          .map((row) => ({ id: (row as HTMLElement).dataset.message!, top: row.getBoundingClientRect().top }))
          .filter(({ top }) => top > 300),
      )
    await page.mouse.wheel(0, -300)
    const moved = async () => {
      const after = await page.locator(`[data-message="${before.id}"]`).boundingBox()
      // Turning the wheel up by 300 moves the content down by 300. A message from 320 that is then
      // at 625 gives 5, within the limit of 60. One that has no box counts as 0.
      return after ? Math.abs(after.y - before.top - 300) : 0
    }
    await expect.poll(moved).toBeLessThan(60)
  }
  const place = () => stream.evaluate(({ scrollTop }) => Math.round(scrollTop))
  await page.waitForTimeout(300)
  const before = await place()
  server.chat.write(server.chat.channels.get(id)!, server.people.byName(emailOf('manager'))!, { content: 'Nouveau' })
  await expect(page.getByRole('button', { name: '1 message non lu' })).toBeVisible()
  expect(Math.abs((await place()) - before)).toBeLessThan(5)
  await page.getByRole('button', { name: '1 message non lu' }).click()
  await expect(bubble(page, 'Nouveau')).toBeInViewport()
  // Just the new message may be announced, not the many older ones that were added while
  // scrolling.
  expect(await said.jsonValue()).toEqual(['Nicolas Ferrand : Nouveau'])

  await page.mouse.wheel(0, -200)
  await expect(bubble(page, 'Nouveau')).not.toBeInViewport()
  await page.waitForTimeout(300)
  // Close to the end, but not at it. A message that arrives now must not pull the reader down, so
  // the place has to be exactly the same afterwards.
  const nearEnd = await place()
  await write(await open('manager', path), 'Suite')
  await expect(page.getByRole('button', { name: '1 message non lu' })).toBeVisible()
  await page.waitForTimeout(100) // longer than until those at the end are led along
  expect(await place()).toBe(nearEnd)
  await page.getByRole('button', { name: '1 message non lu' }).click()
  await expect(bubble(page, 'Suite')).toBeInViewport()

  // The keyboard covers half of the screen, but the last messages are visible.
  await box(page).focus()
  await page.setViewportSize({ width: 390, height: 420 })
  await expect(bubble(page, 'Suite')).toBeInViewport({ ratio: 0.9 })
  await expect(box(page)).toBeInViewport({ ratio: 1 })
  // Three lines make the box grow, which takes room from the stream. The last message has to stay
  // in view after that and after each further key.
  await box(page).fill('Un\nDeux\nTrois')
  await box(page).press('!')
  await box(page).press('?')
  await expect(bubble(page, 'Suite')).toBeInViewport({ ratio: 0.9 })
  expect(messages).toHaveLength(5000)
})

test('each conversation shows its own messages, box and details, however fast or slowly one goes from one to the next', async ({
  open,
  server,
}) => {
  const long = addChannel(server, ['employee', 'manager'], { name: 'Quai nord', written: 300 })
  const short = addChannel(server, ['employee', 'manager', 'admin'], { name: 'Cantine' })
  const admin = server.people.byName(emailOf('admin'))!
  const say = (content: string) => server.chat.write(server.chat.channels.get(short.id)!, admin, { content })
  say('Le menu est affiché.')
  const page = await open('employee', long.path)
  const list = page.getByRole('complementary').first()
  const goTo = (name: string) => list.getByRole('button', { name: new RegExp(name) }).click()
  // Together with isShort, this checks end of stream, content and heading at once, so a mix of two
  // conversations can't pass. The word "menu" occurs in the other one alone.
  const isLong = async () => {
    await expect(bubble(page, 'Ligne 300')).toBeInViewport()
    await expect(page.getByRole('log', { name: 'Quai nord' })).not.toContainText('menu')
    await expect(page.getByRole('heading', { level: 2, name: 'Quai nord' })).toBeVisible()
  }
  const isShort = async (...said: string[]) => {
    await expect(bubble(page, said.at(-1)!)).toBeInViewport()
    expect(await texts(page)).toEqual(said)
    await expect(page.getByRole('heading', { level: 2, name: 'Cantine' })).toBeVisible()
  }
  await isLong()
  await box(page).fill('Pour le quai')
  await page.getByRole('log').hover()
  // Scrolls far up with short pauses, so older messages may still be on their way when the next
  // line leaves the conversation.
  for (let count = 0; count < 8; count++) {
    await page.mouse.wheel(0, -600)
    await page.waitForTimeout(60)
  }

  await goTo('Cantine')
  await isShort('Le menu est affiché.')
  await expect(box(page)).toHaveValue('')
  say('Avec une tarte.')
  await isShort('Le menu est affiché.', 'Avec une tarte.')
  await write(page, 'Merci !')
  await isShort('Le menu est affiché.', 'Avec une tarte.', 'Merci !')
  await page.goBack()
  await isLong()
  await expect(box(page)).toHaveValue('Pour le quai')

  // Nobody waits between these presses, so answers can come in after their conversation has been
  // left. The last one pressed has to win.
  for (const name of ['Cantine', 'Quai nord', 'Cantine']) await goTo(name)
  await isShort('Le menu est affiché.', 'Avec une tarte.', 'Merci !')
  await goTo('Quai nord')
  await goTo('Cantine')
  await expect(page).toHaveURL(short.path)
  await isShort('Le menu est affiché.', 'Avec une tarte.', 'Merci !')
  await page.getByRole('button', { name: 'Ajouter un participant' }).first().click()
  await page.getByRole('dialog').getByRole('combobox').fill('Chloé')
  await page.getByRole('option', { name: 'Chloé Barbier' }).click()
  // Holds back the full answer about the conversation. The new member must show in the details
  // before it arrives.
  const tellMembers = await holdBack(page, new RegExp(`/api/channels/${short.id}$`))
  await choose(page, 'Valider')
  await expect(page.getByRole('complementary').last()).toContainText('Chloé Barbier')
  tellMembers()

  // The person goes back while a word is still being composed.
  await box(page).focus()
  const keyboard = await page.context().newCDPSession(page)
  // Text under composition isn't committed to the box yet. The caret stands at 6, behind the six
  // characters of "Du sel", and the draft has to include them when the page goes back.
  await keyboard.send('Input.imeSetComposition', { text: 'Du sel', selectionStart: 6, selectionEnd: 6 })
  await page.goBack()
  await isLong()
  await expect(box(page)).toHaveValue('Pour le quai')
  await page.goForward()
  await expect(box(page)).toHaveValue('Du sel')

  await page.route(`**/api/channels/${long.id}/messages*`, async (route) => {
    // With this delay the conversation stays empty long enough to see that nothing of the previous
    // one remains. Going back at once then checks that the late answer isn't shown in the wrong
    // place.
    await new Promise((resolve) => setTimeout(resolve, 1500))
    await route.continue()
  })
  await goTo('Quai nord')
  await expect(page.locator('[data-message]')).toHaveCount(0)
  await expect(page.getByRole('heading', { level: 2, name: 'Cantine' })).toHaveCount(0)
  await goTo('Cantine')
  await isShort('Le menu est affiché.', 'Avec une tarte.', 'Merci !')
  await goTo('Quai nord')
  await isLong()
  await box(page).press('Enter')
  await expect(bubble(page, 'Pour le quai')).toBeInViewport()
  // The draft written for the other conversation must not have been sent here after all the
  // changes.
  expect(written(server, short.id)).toHaveLength(3)
})

test('whoever presses a conversation writes in it, while it loads, too', async ({ open, server }) => {
  const here = addChannel(server, ['employee', 'manager'], { name: 'Quai nord', written: 3 })
  const next = addChannel(server, ['employee', 'manager'], { name: 'Cantine', written: 3 })
  const page = await open('employee', here.path)
  const row = (name: string) =>
    page
      .getByRole('complementary')
      .first()
      .getByRole('button', { name: new RegExp(name) })
  await expect(bubble(page, 'Ligne 3')).toBeVisible()
  await settle(page)

  await row('Quai nord').click()
  await expect(box(page)).toBeFocused()
  await page.keyboard.type('Bonjour le quai')

  // Holds every request about a single conversation, so the box has to take the focus and the
  // right draft before anything has loaded.
  const answer = await holdBack(page, /\/api\/channels\/\d+/)
  await row('Cantine').press('Enter')
  await expect(box(page)).toBeFocused()
  await expect(box(page)).toHaveValue('')
  await page.keyboard.type('Bonjour la cantine')
  await row('Quai nord').click()
  await expect(box(page)).toHaveValue('Bonjour le quai')
  await row('Cantine').click()
  await expect(box(page)).toHaveValue('Bonjour la cantine')
  await box(page).press('Enter')
  answer()
  await expect(bubble(page, 'Bonjour la cantine')).toBeVisible()
  // The message was sent while its conversation was still loading, and must reach the one that was
  // pressed, not the one loaded before.
  expect(written(server, next.id).at(-1)).toBe('Bonjour la cantine')
  expect(written(server, here.id)).toHaveLength(3)
})

const setFocus = (page: Page, isHere: boolean) =>
  page.evaluate((here) => {
    // Both are needed, as the page can ask for its focus or listen for the change. The replacement
    // lasts until the document is left.
    document.hasFocus = () => here
    dispatchEvent(new Event(here ? 'focus' : 'blur'))
  }, isHere)

test('messages are read once they have been on the screen of the window in use', async ({ open, server }) => {
  const { path, id } = addChannel(server, ['employee', 'manager'], { name: 'Lecture' })
  const page = await open('employee', path)
  await expect(box(page)).toBeEnabled()
  // Looks the member up on each call, so a poll sees the current value.
  const readId = () =>
    server.chat.channels.get(id)!.members.find((member) => member.id === idOf(server, 'employee'))!.readId
  await setFocus(page, false)
  const manager = server.people.byName(emailOf('manager'))!
  await expect.poll(() => server.live.isConnected(idOf(server, 'employee'))).toBe(true)
  const message = server.chat.write(server.chat.channels.get(id)!, manager, { content: 'Coucou' }) as Message
  const row = page
    .getByRole('complementary')
    .first()
    .getByRole('button', { name: /Lecture/ })
  await expect(row).toContainText('1 message non lu')
  expect(readId()).toBeLessThan(message.id)
  await setFocus(page, true)
  await expect.poll(readId, { timeout: 10_000 }).toBe(message.id)
  await expect(row).not.toContainText('1 message non lu')

  const last = server.chat.write(server.chat.channels.get(id)!, manager, { content: 'Et à demain' }) as Message
  await expect(bubble(page, 'Et à demain')).toBeInViewport()
  await page.goto('about:blank')
  // The page is left right after the message came into view. What was read has to reach the server
  // all the same, without the page being there to send it later.
  await expect.poll(readId, { timeout: 3000 }).toBe(last.id)
})

test('the line above what is unread stays until something comes unseen, also where the clock is ahead', async ({
  open,
  server,
  clock,
}) => {
  const { path, id } = addChannel(server, ['employee', 'manager'], { name: 'Relecture', written: 2 })
  const channel = server.chat.channels.get(id)!
  const self = channel.members.find((member) => member.id === idOf(server, 'employee'))!
  // Takes back what addChannel has marked as read, so both lines are unread when the page opens.
  Object.assign(self, { readId: 0, updated_at: '2026-01-01 09:00:00' })
  const say = async (content: string) => {
    await clock.forward(2000) // a message has no more than its second
    return server.chat.write(channel, server.people.byName(emailOf('manager'))!, { content }) as Message
  }
  const page = await open('employee', path)
  const line = page.getByRole('log').getByText(/messages? non lus?$/)
  await expect(line).toHaveText('2 messages non lus')
  await expect.poll(() => self.readId).toBeGreaterThan(0)
  await settle(page) // it asks what it has missed: that nobody has seen come

  // The function is sent to the page as source text, so it can't use anything from outside itself.
  // It moves the clock of the browser alone.
  await page.evaluate(moveClock, 5 * 60_000)
  const { id: newest } = await say('Vous êtes là ?')
  await expect(bubble(page, 'Vous êtes là ?')).toBeVisible()
  await expect.poll(() => self.readId, { timeout: 10_000 }).toBe(newest)
  // The newest message is read by now, and the line still stands: it marks where reading began,
  // not what is unread at present.
  await expect(line).toHaveText('2 messages non lus')
  await setFocus(page, false)
  await say('À plus tard')
  await expect(line).toHaveText('1 message non lu')

  // Nobody reads along without a line.
  await setFocus(page, true)
  await page.context().setOffline(true)
  for (const { conn } of server.live.io.sockets.sockets.values()) conn.close()
  await say('Toujours là ?')
  await page.context().setOffline(false)
  // Counts "À plus tard", which came while the window wasn't in use, and "Toujours là ?", which
  // came without a line although the window had the focus.
  await expect(line).toHaveText('2 messages non lus')
})

test('on a phone the top bar searches the conversations', async ({ open, server }) => {
  addChannel(server, ['employee', 'manager'], { name: 'Alpha' })
  addChannel(server, ['employee', 'admin'], { name: 'Bêta' })
  const page = await open('employee', '/channels', phone)
  const search = page.getByRole('banner').getByRole('textbox')
  // "Alpha" is found by the name of its member Nicolas Ferrand, since its own name doesn't contain
  // the word.
  await search.fill('ferrand')
  await expect(page.getByRole('button', { name: /Alpha/ })).toBeVisible()
  await expect(page.getByRole('button', { name: /Bêta/ })).toHaveCount(0)
  await page.getByRole('button', { name: /Alpha/ }).click()
  await expect(search).toHaveCount(0)
  // Whoever comes back finds their search, and can end it.
  await page.getByRole('button', { name: 'Retour' }).click()
  await expect(search).toHaveValue('ferrand')
  await expect(page.getByRole('button', { name: /Alpha/ })).toBeVisible()
  await search.fill('')
  for (const name of [/Bêta/, /Covoiturage/]) await expect(page.getByRole('button', { name })).toBeVisible()
})

test('among a thousand conversations, one finds the place and the row that one has left', async ({ open, server }) => {
  for (let number = 1; number <= 1000; number++)
    addChannel(server, ['employee', 'manager'], { name: `Équipe ${number}` })
  const page = await open('employee', '/channels', phone)
  const row = page.getByRole('button', { name: /^Équipe 500 / })
  const rows = page.locator('.channel-list .scrollable')
  await expect(rows.getByRole('listitem').first()).toBeVisible()
  // With rows 72 pixels high, 500 of them take 36,000 pixels. Stopping at 35,800 brings the middle
  // of the thousand into view, some way below the top edge.
  await rows.evaluate((list) => (list.scrollTop = 72 * 500 - 200))
  const top = await row.evaluate((element) => element.getBoundingClientRect().top)
  // Of the thousand rows, just those around the view may exist in the page. Coming back therefore
  // means restoring the scroll position before the row can be there to take the focus.
  expect(await rows.getByRole('listitem').count()).toBeLessThan(60)
  await row.press('Enter')
  await expect(box(page)).toBeFocused()
  await page.goBack()
  await expect(row).toBeFocused()
  expect(await row.evaluate((element) => element.getBoundingClientRect().top)).toBeCloseTo(top, 0)
  // The keyboard goes on from there, also where it isn't in view any more.
  await rows.evaluate((list) => (list.scrollTop = 0))
  await expect(row).toBeFocused()
})

test('the quote of an answer leads to the message that it quotes', async ({ open, server }) => {
  const { path, id, messages } = addChannel(server, ['employee', 'manager'], { name: 'Longue', written: 45 })
  const manager = server.people.byName(emailOf('manager'))!
  // The list starts at 0, so this is "Ligne 25", far enough from both ends that it isn't in place
  // by chance.
  const answer = { id: messages[24].id }
  server.chat.write(server.chat.channels.get(id)!, manager, { content: 'Voilà', answer: answer.id })
  addChannel(server, ['employee', 'manager'], { name: 'Quai nord', written: 40 })
  const page = await open('employee', path)
  const goToQuote = () => bubble(page, 'Voilà').getByTitle('Aller au message original').click()
  await goToQuote()
  const getPlace = async () => {
    const [stream, message] = [page.getByRole('log'), page.locator(`[data-message="${answer.id}"]`)]
    // Gives the distance from the top of the stream to the message. Without a box it is NaN, which
    // fails each comparison, so the poll goes on until the message is there.
    return ((await message.boundingBox())?.y ?? NaN) - (await stream.boundingBox())!.y
  }
  await expect.poll(getPlace).toBeLessThan(100)
  await page.waitForTimeout(1500) // and stays there
  expect(await getPlace()).toBeGreaterThan(0)
  expect(await getPlace()).toBeLessThan(100)

  // A conversation opened after this one shows its last message, even if it is opened while the other still loads.
  for (const pause of [0, 300, 800]) {
    // The jump to the quote at the end of each round is still at a different stage when the next
    // begins, after 0, 300 or 800 milliseconds. It must not move the conversation opened after it.
    for (const [name, last] of Object.entries({ 'Quai nord': 'Ligne 40', Longue: 'Voilà' })) {
      await page.getByRole('complementary').first().getByRole('button', { name }).click()
      await expect(page.getByRole('log', { name })).toBeVisible()
      await page.waitForTimeout(500) // and stays there
      await expect(bubble(page, last)).toBeInViewport()
    }
    await goToQuote()
    await page.waitForTimeout(pause)
  }
})

test('whoever assists a colleague finds none of their conversations', async ({ open }) => {
  const name = 'Équipe jardin Nantes'
  const own = await open('employee', '/posts')
  const page = await open('admin', '/admin/users')
  await assistEmployee(page)
  await expect(page.getByText('Vous êtes connecté en tant que')).toBeVisible()
  await goWithin(page, '/channels/1')
  await expect(page).toHaveURL('/posts')
  // The employee's own window is the control: the same search has to find the conversation there,
  // or its absence in the assisting window would mean nothing.
  for (const [window, isThere] of [
    [own, true],
    [page, false],
  ] as const) {
    await window.keyboard.press('Control+f')
    const found = window.getByRole('dialog', { name: 'Rechercher' })
    await found.getByRole('combobox').fill('jardin')
    // Waits for a result that both windows get. Before any results are in, a count of 0 would pass
    // at once.
    await expect(found.getByText('Jardin et plantes').first()).toBeVisible()
    await expect(found.getByText(name)).toHaveCount(isThere ? 1 : 0)
  }
})

test('what can be done with a conversation waits only a moment for its files', async ({ open }) => {
  const page = await open('employee', '/posts')
  const release = await holdBack(page, /\/channels\/1\/images/)
  await goWithin(page, '/channels/1')
  // The request for the images is still held here, so the button has to appear without them. Their
  // heading follows after the release.
  await expect(page.getByRole('button', { name: 'Quitter la discussion' })).toBeVisible()
  release()
  await expect(page.getByRole('heading', { name: 'Photos partagées' })).toBeVisible()
})
