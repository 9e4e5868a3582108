/*
 * Browser journeys for writing, correcting, scheduling and moderating posts in the dialog of the
 * composer. Most open a feed, press the invitation, fill in the text or a form and press
 * 'Publier', then look at the page, at the drafts in the browser's storage or at the server's
 * records. Many change the server's settings, readers or forms between the first letter and the
 * press, to see that nothing goes out under rules the writer didn't know. Requests are therefore
 * held, watched or broken before the step that causes them, and a draft gets time to be saved
 * before its page is reloaded or closed.
 */
import type { Locator, Page } from '@playwright/test'
import dayjs from 'dayjs'
import { demoWorkspaces } from '../server/demo/workspaces'
import { blankComment } from '../server/records/discussions'
import {
  closeReminder,
  demoPassword,
  emailOf,
  expect,
  goWithin,
  holdBack,
  loseAnswer,
  phone,
  pressUnlessGone,
  settle,
  test,
} from './fixtures'
import { openKeyboard } from './fingers'
import { leaveLists } from './presses'

/**
 * The category isn't looked up, so it has to be the one in which the demo data keep that
 * workspace, such as 3 for 'garden' and 1 for 'news'.
 */
const feed = (category: number, name: keyof typeof demoWorkspaces) =>
  `/posts/category/${category}/workspace/${demoWorkspaces[name]}`
/**
 * Matches the dialog when it writes as well as when it corrects. The small v matters: notices such
 * as 'Votre actualité est programmée' begin with a capital and must not be taken for the composer.
 * The dot stands for either kind of apostrophe.
 */
const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une|Modifier l.actualité/ })
const startWriting = (page: Page) => page.locator('button', { has: page.locator('.invitation') }).click()
/**
 * This is the button for something new or for a moderator's approval. A correction ends with a
 * button named 'Modifier l'actualité' instead, which journeys look up themselves.
 */
const send = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true })
/**
 * Replaces the whole text at once, so an empty string clears it. Where the place of the cursor
 * matters, journeys type with the keyboard instead.
 */
const write = (page: Page, text: string) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill(text)
/** Writes to those who can read the data feed at that moment. */
async function beginForReaders(page: Page, text: string) {
  // Listens before the composer opens and returns only when the answer is in. Someone let in after
  // that is new to the writer; someone let in earlier would already be counted.
  const known = page.waitForResponse('**/followers')
  await startWriting(page)
  await write(page, text)
  await known
}
/**
 * The question may come as an alert or as an ordinary dialog, and either will do. The text decides
 * which one is meant.
 */
const questionAbout = (page: Page, text: string) =>
  page.getByRole('alertdialog').or(page.getByRole('dialog')).filter({ hasText: text })

test('a plain post is written from anywhere, and is neither lost nor sent twice when the line breaks', async ({
  open,
}) => {
  const page = await open('employee', '/posts', phone)
  await startWriting(page)
  await composer(page).getByRole('button', { name: 'Savoir-faire' }).click()
  await composer(page).getByRole('button', { name: 'Jardin et plantes' }).click()
  await expect(send(page)).toBeDisabled()
  await write(page, 'Les hellébores sont en fleurs.')
  await expect(composer(page).getByRole('button', { name: 'Emoji' })).toBeInViewport({ ratio: 1 })
  // A wide screen and then the phone, since the keyboard takes 400 pixels from both. The top of
  // the button must lie more than 44 pixels above the keyboard, so on the screen 768 high it has
  // to be less than 768 - 400 - 44 = 324.
  for (const screen of [{ width: 1024, height: 768 }, phone]) {
    await page.setViewportSize(screen)
    await openKeyboard(page, 400)
    await expect.poll(async () => (await send(page).boundingBox())!.y).toBeLessThan(screen.height - 400 - 44)
  }

  // The post reaches the server but the answer doesn't reach the page. The page can't know that it
  // was stored, which is the case in which sending again could make a second one.
  const line = await loseAnswer(page, 'POST', /\/posts$/)
  await send(page).click()
  await line.isStored()
  await expect(composer(page)).toContainText('Les hellébores sont en fleurs.')
  await line.restore()
  // Once the line is back, the page may have sent again by itself and closed the dialog. The press
  // is meant only for the case that the button is still there.
  await pressUnlessGone(send(page))
  await expect(composer(page)).toBeHidden()
  await expect(page).toHaveURL(new RegExp(`workspace/${demoWorkspaces.garden}`))
  // One article and no more, although the same text may have been sent twice.
  await expect(page.locator('article', { hasText: 'Les hellébores sont en fleurs' })).toHaveCount(1)
})

test('the line that one writes stays above the buttons, and a press on the words beside a box moves nothing', async ({
  open,
}) => {
  const page = await open('manager', feed(1, 'news'))
  await startWriting(page)
  const text = composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })
  await text.click()
  // Nineteen lines, each ended with Enter, so that 'Merci' stands on the twentieth. That is more
  // than the dialog shows, and it must have scrolled along while somebody typed.
  for (let line = 1; line < 20; line++) await page.keyboard.type(`${line}\n`)
  await page.keyboard.type('Merci')
  const getTop = async (part: Locator) => (await part.boundingBox())!.y
  expect(await getTop(text.getByText('Merci'))).toBeLessThan((await getTop(send(page))) - 24)

  const box = composer(page).getByLabel('Marquer comme importante')
  const words = composer(page).getByText('Marquer comme importante')
  // Puts the words at the lower edge of the scrolling part, where a browser that moves the focused
  // box into view would be most likely to shift them.
  await words.evaluate((element) => {
    element.scrollIntoView({ block: 'end' })
    element.closest('.scrollable')!.scrollTop -= 12 // just above the buttons
  })
  const { x, y: top } = (await words.boundingBox())!
  // A press at bare coordinates, since a press through the locator may scroll by itself and so
  // hide or cause the very movement that is looked for.
  await page.mouse.click(x + 40, top + 10)
  await expect(box).toBeChecked()
  // Compared exactly: even one pixel of movement means that the press has scrolled the dialog.
  expect(await getTop(words)).toBe(top)
})

test('two windows in which somebody writes keep a draft each', async ({ open }) => {
  const first = await open('employee', feed(3, 'garden'))
  // The second page belongs to the same context, so both share one storage for drafts. Two
  // contexts would keep them apart anyway and prove nothing.
  const second = await first.context().newPage()
  await second.goto(feed(3, 'garden'))
  const texts = ['Les crocus sortent.', 'Les tulipes attendent.']
  for (const [index, page] of [first, second].entries()) {
    page.on('dialog', (dialog) => dialog.accept())
    await startWriting(page)
    // The first window already has a text when the second one starts, and must not fill or be
    // offered in the other's box.
    await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
    await write(page, texts[index])
  }
  await first.waitForTimeout(600) // drafts are saved after a short pause
  for (const [index, page] of [first, second].entries()) {
    await page.reload()
    await startWriting(page)
    await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
    await expect(composer(page)).toContainText(texts[index])
    await page.keyboard.type(' Bientôt.') // goes on where the text ends
    await expect(composer(page)).toContainText(`${texts[index]} Bientôt.`)
  }
  // What a closed window has left is there for the next one.
  await second.close()
  await composer(first).getByRole('button', { name: 'Fermer' }).click()
  // Both drafts have lost their window by now, so either may be the one that is offered first. The
  // pattern accepts both.
  const third = await first.context().newPage()
  await third.goto(feed(3, 'garden'))
  await startWriting(third)
  await third.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(composer(third)).toContainText(/crocus|tulipes/)
})

test('what is published in another data feed than it was begun in is no draft there', async ({ open, server }) => {
  const { workspaces, people } = server
  const rights = { is_readable: true, is_writable: true }
  // The outside person normally can't write there. The rule gives them a second place to choose,
  // so that the post can change its data feed while it is being written.
  workspaces.setRule(workspaces.all.get(demoWorkspaces.decor)!, people.byName(emailOf('external'))!, rights)
  const page = await open('external', '/posts')
  page.on('dialog', (dialog) => dialog.accept())
  const picture = composer(page).getByRole('img', { name: 'tulipes.png' })
  const choose = (name: string) => composer(page).getByRole('button', { name }).click()
  await startWriting(page)
  await choose('Jardin et plantes')
  await write(page, 'Nos pots sont arrivés.')
  // Runs inside the page, so the words are handed over as an argument; a variable of the test
  // doesn't exist there. It ends once the saved drafts contain them.
  const hasDraft = (text: string) =>
    page.waitForFunction((words) => localStorage.getItem('quorvel.editor.drafts')?.includes(words), text)
  await hasDraft('Nos pots')
  // Holds uploads, whose address ends here or goes on with a query, but not requests for a single
  // attachment further down the path.
  const letArrive = await holdBack(page, /\/api\/attachments(\?|$)/)
  await pastePicture(page)
  await expect(picture.first()).toBeVisible()
  // The upload was begun in the first place and is let go only after the second has been chosen.
  // Its end must neither leave the picture behind nor bring the old draft back.
  await choose('Retour')
  await choose('Décoration et maison')
  letArrive()
  await send(page).click()
  await expect(page.locator('article', { hasText: 'Nos pots' })).toBeVisible()
  // Leaving the composer isn't enough: the draft saved for the first place has to be cleared as
  // well, or it would be offered there although the post is out.
  expect(await page.evaluate(() => localStorage.getItem('quorvel.editor.drafts') ?? '')).not.toContain('Nos pots')

  // Its picture, which was still on its way there, joins no other text.
  await page.goto(feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'Le potager est prêt.')
  await hasDraft('Le potager')
  // Gives a late picture the time to join the draft before the reload. Checked too early, its
  // absence would mean nothing.
  await settle(page)
  await page.reload()
  await startWriting(page)
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(composer(page)).toContainText('Le potager')
  await settle(page)
  await expect(picture).toHaveCount(0)
})

test.describe('where the server tells of new settings', () => {
  test.use({ habit: 'local' })

  test('the composer says to colleagues whether people from outside can read along, also once that changes', async ({
    open,
    server: { workspaces, live, people },
  }) => {
    // The settings belong to 'Vie des équipes' while the page starts in 'news', so the note is
    // seen to follow the chosen place as well as the setting.
    const change = (settings: object) => workspaces.all.update(demoWorkspaces.life, settings)
    change({ subscription_management_read_by_user: false })
    const page = await open('manager', feed(1, 'news'))
    await startWriting(page)
    const findNote = (reader: Page) => composer(reader).getByText('Ouvert aux externes')
    const note = findNote(page)
    const text = composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })
    await expect(note).toBeVisible()
    const findTop = async () => (await text.boundingBox())?.y
    await expect.poll(findTop).toBeTruthy() // the dialog has come
    const top = await findTop()
    await composer(page).getByRole('button', { name: 'Retour' }).click()
    await composer(page).getByRole('button', { name: 'Vie des équipes' }).click()
    await expect(note).toHaveCount(0)
    // The text stays at the same height with and without the note, so nothing jumps under the
    // hands of whoever is writing.
    await expect.poll(findTop).toBe(top)
    // The new setting is told over the live connection. Changed before the manager is connected,
    // it would be missed and the note wouldn't appear.
    await expect.poll(() => live.isConnected(people.byName(emailOf('manager'))!.id)).toBe(true)
    const [partners] = people.byName(emailOf('external'))!.organizational_units
    change({ subscription_management_read_by_user: true, subscription_management_read_by_user_ous: [partners] })
    await expect(note).toBeVisible()
    expect(await findTop()).toBe(top)

    // The same feed is open to outsiders, but the note is for colleagues. The text box is awaited
    // first, since a note that is looked for before the dialog has come would be absent in any
    // case.
    const partner = await open('external', feed(3, 'garden'))
    await startWriting(partner)
    await expect(composer(partner).getByRole('textbox', { name: 'Exprimez-vous !' })).toBeVisible()
    await expect(findNote(partner)).toHaveCount(0)
  })
})

test('a post that a closed page could not send is taken up from any other', async ({ open }) => {
  const page = await open('employee', feed(3, 'garden'))
  const context = page.context()
  await startWriting(page)
  await write(page, 'Les asters attendent.')
  // What the composer still loads must be there before the network goes; afterwards only the
  // sending itself should fail.
  await settle(page)
  await context.setOffline(true)
  await send(page).click()
  // The press has to be written to the browser's storage before the page closes, because that
  // record is what another page finds. Without this wait the page could be gone too soon.
  await page.waitForFunction(() => localStorage.getItem('quorvel.pressed')?.includes('Publier'))
  // Opened before the first page closes, so the context has a page throughout, and the storage is
  // shared between them.
  const next = await context.newPage()
  await page.close()
  await context.setOffline(false)
  await next.goto('/blog')
  await next.getByRole('dialog', { name: 'Pas encore parti' }).getByRole('listitem').getByRole('button').click()
  await expect(composer(next).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('Les asters attendent.')
})

test('a document that a closed page could not upload is told, and leads back into its post', async ({ open }) => {
  const page = await open('employee', feed(3, 'garden'))
  page.on('dialog', (question) => question.accept())
  // A handler that does nothing leaves the request open for good, so the upload neither succeeds
  // nor fails while the page is there.
  await page.route('**/api/attachments*', () => {}) // it never arrives
  await startWriting(page)
  await write(page, 'Les asters ont soif.')
  const chooser = page.waitForEvent('filechooser')
  await composer(page).getByRole('button', { name: 'Joindre un doc' }).click()
  await (await chooser).setFiles('public/images/icon-192.png')
  await page.getByRole('dialog', { name: 'Quels documents' }).getByRole('button', { name: 'Valider' }).click()
  await page.goto('/blog')
  // The unfinished step is listed under the name of the button that was pressed, here 'Valider',
  // and pressing it leads back to the post with its text.
  await page
    .getByRole('dialog', { name: 'Pas encore parti' })
    .getByRole('button', { name: /^Valider/ })
    .click()
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('Les asters ont soif.')
})

test('a post that waits for the line is no draft: who writes another hears of it, and may withdraw it', async ({
  open,
  server,
}) => {
  const page = await open('employee', feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'Les asters attendent & moi.')
  // Nothing may still be loading when the line is cut, or the composer could lack a part for
  // another reason than the one meant here.
  await page.waitForLoadState('networkidle')
  await page.context().setOffline(true)
  await send(page).click()
  await expect(composer(page)).toContainText('votre envoi partira dès son retour')
  const waiting = page.getByRole('dialog', { name: "Votre actualité n'est pas encore partie" })
  // The order counts. 'En écrire une autre' leaves the first post waiting, so the question comes
  // again in the second round; 'Ne pas l'envoyer' withdraws it, and after that there would be
  // nothing to ask about.
  for (const choice of ['En écrire une autre', "Ne pas l'envoyer"]) {
    await composer(page).getByRole('button', { name: 'Fermer' }).click()
    await startWriting(page)
    // The sign & must show as it was typed. The text is kept as HTML, so quoting it without
    // decoding would show the escaped form.
    await expect(waiting).toContainText('« Les asters attendent & moi. »')
    await waiting.getByRole('button', { name: choice }).click()
    await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
  }
  await page.context().setOffline(false)
  await expect(page.getByText('Pas de réseau').filter({ visible: true })).toHaveCount(0)
  // Read after the notice of the missing network has gone. A post that was still waiting would
  // have been sent with the line back, so its absence shows that it was withdrawn.
  expect(server.posts.all.filter(({ content }) => content?.includes('asters') ?? false)).toEqual([])
})

test('a post that arrives late leaves its writer with the next one', async ({ open }) => {
  const page = await open('employee', feed(3, 'garden'))
  // The function given to a new promise runs at once, so release is already the real one when the
  // route is set up. The empty function only gives the variable a value until then.
  let release = () => {}
  const line = new Promise<void>((resolve) => (release = resolve))
  // Each request to this address waits for the same promise and then goes on unchanged. One call
  // of release lets them all through.
  await page.route('**/api/posts*', async (route) => (await line, route.continue()))
  await startWriting(page)
  await write(page, 'Les crocus sortent.')
  await send(page).click()
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  await expect(composer(page)).toBeHidden()
  // Moves inside the application without loading the page anew. A reload would break off the post
  // that is still on its way.
  await goWithin(page, feed(1, 'voice'))
  await expect(page).toHaveURL(feed(1, 'voice'))
  await startWriting(page)
  await write(page, 'Un local à vélos')
  release()
  await expect(page.getByText('Votre actualité a bien été publiée')).toBeVisible()
  // The late answer belongs to the former post. It may say that it is out, but must not close the
  // dialog of the next one or lead back to the former feed.
  await expect(composer(page)).toContainText('Un local à vélos')
  await expect(page).toHaveURL(feed(1, 'voice'))
})

async function pastePicture(page: Page) {
  await settle(page) // the editor itself takes what is pasted, once it has come
  await composer(page)
    .locator('.ql-editor')
    .evaluate(async (text) => {
      // The paste is made inside the page, because a DataTransfer can't be handed over from the
      // test. Whatever picture is fetched, the file is called 'tulipes.png', the name that the
      // journeys look for.
      const clipboardData = new DataTransfer()
      const picture = await (await fetch('/images/icon-192.png')).blob()
      clipboardData.items.add(new File([picture], 'tulipes.png', { type: 'image/png' }))
      // The event has to rise through the page and be cancellable, as a real paste does, so that a
      // listener further up can take the file and stop the browser's own handling.
      text.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
    })
}

test('a pasted picture is told of, and pasted again it is joined once', async ({ open }) => {
  const page = await open('manager', feed(1, 'news'))
  // Both pastes happen while the upload is held, so the second can't profit from a finished first
  // one: the same picture has to be recognised while it is still on its way.
  const letArrive = await holdBack(page, /\/api\/attachments(\?|$)/)
  await startWriting(page)
  await write(page, 'La place du marché')
  await pastePicture(page)
  await expect(page.getByText('Téléversement en cours')).toBeVisible()
  await pastePicture(page)
  letArrive()
  await expect(page.getByText('plus bas, sous « Visuel de la vue condensée »').first()).toBeVisible()
  await expect(composer(page).getByRole('img', { name: 'tulipes.png' })).toHaveCount(1)
})

test('a pasted picture outlives a reload on its way, leaves with its post and shows in the feed', async ({ open }) => {
  const page = await open('employee', feed(3, 'garden'))
  page.on('dialog', (dialog) => dialog.accept())
  const letArrive = await holdBack(page, /\/api\/attachments(\?|$)/)
  await startWriting(page)
  await write(page, 'Premières tulipes')
  await pastePicture(page)
  const picture = composer(page).getByRole('img', { name: 'tulipes.png' }).first()
  await expect(picture).toBeVisible()
  // The file is kept, too.
  await expect.poll(() => page.evaluate(async () => (await navigator.locks.query()).held?.length)).toBe(2)
  // The upload hasn't arrived yet, so the server can't give the picture back. It has to come from
  // what the browser has kept.
  await page.reload()
  await startWriting(page)
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(picture).toBeVisible()
  // Pressed before the upload is let go: the post has to wait for its picture and not leave
  // without it.
  await send(page).click()
  letArrive()
  await expect(composer(page)).toBeHidden()
  const post = page.locator('article', { hasText: 'Premières tulipes' })
  // In the composer the picture goes by its file name, in the post by the name without the ending.
  // The exact match keeps the two apart.
  await expect(post.getByRole('img', { name: 'tulipes', exact: true })).toBeVisible()
})

test('a picture that was only added as the cover isn’t among the photos of the open post', async ({ open }) => {
  const page = await open('manager', feed(1, 'news'))
  await startWriting(page)
  await write(page, 'La nouvelle halle')
  await pastePicture(page)
  const chooser = page.waitForEvent('filechooser')
  await composer(page).getByRole('button', { name: 'Ajouter une image' }).click()
  await (await chooser).setFiles('public/images/icon-1024.png')
  await page.getByRole('button', { name: 'Valider' }).click()
  // The pressed state says that the second picture is the chosen cover. Only that makes the pasted
  // one and the cover two different things in the post.
  await expect(composer(page).getByRole('button', { name: 'icon-1024.png', pressed: true })).toBeVisible()
  await send(page).click()
  const post = page.locator('article', { hasText: 'La nouvelle halle' })
  await expect(post.getByRole('img', { name: 'tulipes', exact: true })).toBeVisible()
  await expect(post.getByRole('img', { name: 'icon-1024' })).toHaveCount(0)
})

test('readers see the picture that was pasted beside the answers of a form, with or without covers', async ({
  open,
  server,
}) => {
  // With this setting off, the picture must show all the same, so the post can't rely on a cover
  // being made from it.
  server.settings.setFlag('HAS_AUTO_MEDIA_THUMBNAIL_STACKED_VIEW', false)
  const page = await open('employee', feed(2, 'agenda'))
  await startWriting(page)
  await composer(page).getByLabel('Titre').fill('Marché aux fleurs')
  await composer(page).getByRole('textbox', { name: 'Description' }).fill('Samedi')
  await pastePicture(page)
  // The picture must have been taken in among the files before the press; the button to remove it
  // is the sign of that.
  await expect(composer(page).getByRole('button', { name: 'Retirer tulipes.png' })).toBeVisible()
  await send(page).click()
  const post = page.locator('article', { hasText: 'Marché aux fleurs' })
  await expect(post.getByRole('img', { name: 'tulipes', exact: true })).toBeVisible()
})

test('a form of two pages asks for what its answers call for', async ({ open, server }) => {
  const { forms } = server.workspaces
  // Pairs each field with the form that holds it, since the field is found by its label but the
  // change is reported with the id of its form.
  const fields = forms.all().flatMap((each) => each.workspace_form_inputs.map((field) => ({ each, field })))
  const email = fields.find(({ field }) => field.label === 'Adresse pour le suivi')!
  email.field.hidden = false
  // The field was changed in place on the stored object, so the update carries no values of its
  // own and only passes the id. Other journeys change nested settings in the same way.
  forms.update(email.each.id)
  const page = await open('manager', feed(2, 'visits'))
  await startWriting(page)
  const form = composer(page)
  // An address that isn't finished stays in sight, whatever else is missing.
  await form.getByRole('button', { name: 'Et ensuite' }).click()
  const address = form.getByLabel(email.field.label)
  await address.fill('rh@orival')
  // The button counts as disabled while answers are missing, and an ordinary press would wait for
  // it. Forced, it shows what the form does with such a press: it leads to the unfinished address.
  await send(page).click({ force: true })
  await expect(address).toBeFocused()
  await expect(address).toHaveAccessibleDescription(/pas valide/)
  // An empty address is allowed where an unfinished one isn't, so clearing the field takes away
  // this obstacle before the rest is filled in.
  await address.fill('')
  await form.getByRole('button', { name: 'La visite' }).click()
  await form.getByLabel('Sujet de la visite').fill('Visite de Noël')
  await form.getByLabel('Magasin').selectOption({ index: 1 })
  await form.getByRole('button', { name: /Ce que j’ai vu/ }).click()

  // Three letters and Enter choose 'Jardin', and Escape closes the list. The choice itself calls
  // for a further field of that name, which is compulsory from then on.
  await form.getByRole('combobox', { name: 'Rayons visités' }).fill('Jar')
  await page.keyboard.press('Enter')
  await page.keyboard.press('Escape')
  await expect(form.locator('.has-error', { hasText: 'Jardin' })).toContainText('Ce champ est obligatoire')
  await form.getByLabel('Jardin *', { exact: true }).selectOption('Conforme')
  // Zero is a full answer. If the form treated it like an empty field, the button would stay
  // disabled below.
  await form.getByLabel('Note sur 20').fill('0')
  await form.getByRole('textbox', { name: 'Observations' }).fill('Tout est prêt.')
  await form.getByLabel('Bien', { exact: true }).check()
  await expect(send(page)).toBeEnabled()
  // This answer opens a compulsory question, so a form that was ready a moment ago no longer is.
  // The button that names the missing fields then leads to it.
  await form.getByLabel('À revoir').check()
  await expect(send(page)).toBeDisabled()
  await form.getByRole('button', { name: /champs obligatoires/ }).click()
  await expect(form.locator('.has-error', { hasText: 'Que faut-il revoir' })).toBeVisible()
  await form.getByLabel('Que faut-il revoir en premier ?').fill('Les caisses')
  await send(page).click()
  // Either title fits, because the same locator is used before and after the title is corrected.
  const post = page.locator('article', { hasText: /Visite de (Noël|janvier)/ })
  await expect(post).toBeVisible()

  // Unsent changes are kept when the session ends.
  await post.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: "Modifier l'actualité" }).click()
  await form.getByLabel('Sujet de la visite').fill('Visite de janvier')
  // Ends the session behind the page's back. The next press is refused and leads to the login
  // page, where no dialog may be left lying on top.
  await page.context().clearCookies()
  await form.getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(page).toHaveURL(/login/)
  await expect(page.getByRole('dialog')).toHaveCount(0)
  await page.getByLabel('Adresse email').fill(emailOf('manager'))
  await page.getByLabel('Mot de passe').fill(demoPassword)
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/posts/)
  await page.goto(feed(2, 'visits'))
  await closeReminder(page)
  await post.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: "Modifier l'actualité" }).click()
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await form.getByRole('button', { name: /Ce que j’ai vu/ }).click()
  // The corrections have come through the refused sending and a new login, together with the
  // answers that weren't touched.
  await expect(form.getByLabel('Que faut-il revoir en premier ?')).toHaveValue('Les caisses')
  // The answer goes with its question.
  await form.getByLabel('Très bien').check()
  await form.getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(post).toContainText('Visite de janvier')
  // 'Très bien' closes the question about what to improve, so its answer must not be stored
  // either. It would otherwise stay in the record without showing in the form.
  expect(JSON.stringify(server.posts.all.all().at(-1)!.answers)).not.toContain('Les caisses')
})

test('a draft outlives a closed browser, and only its writer finds it', async ({ open, browser, server, clock }) => {
  // Set on the stored object and reported with the id alone. From now on a post in the garden
  // can't go without a folder, which matters only when the draft is finally sent.
  server.workspaces.all.get(demoWorkspaces.garden)!.post_must_be_in_folder = true
  server.workspaces.all.update(demoWorkspaces.garden)
  const page = await open('employee', feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'À propos du compost')
  // An event that is given up again stays so.
  await composer(page).getByLabel('Ajouter un événement').check()
  // A title is filled in before the box is unticked, so there is something that a careless draft
  // could bring back. The later check wants the box still unticked.
  await composer(page).getByLabel('Titre de l').fill('Atelier')
  await composer(page).getByLabel('Ajouter un événement').uncheck()
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  await expect(composer(page)).toHaveCount(0)
  // Takes the cookies and the local storage along, as a browser does on disk. It is read after the
  // composer has closed, so that the draft is in it.
  const storageState = await page.context().storageState()
  await page.context().close()

  // Made by hand from the saved state, so the base address, the language and the screen have to be
  // given here.
  const context = await browser.newContext({ baseURL: server.url, storageState, locale: 'fr-FR', viewport: phone })
  // Comes before the first page opens, because the script that moves the time runs when a page is
  // loaded. Without it this window would show the real time and not that of the journey.
  await clock.add(context)
  const later = await context.newPage()
  await later.goto(feed(3, 'garden'))
  await startWriting(later)
  const takeUp = later.getByRole('button', { name: 'Reprendre le brouillon' })
  await takeUp.waitFor()
  // Letters that are typed as the question opens don't take its place, and are kept beside it.
  await composer(later)
    .locator('.ql-editor')
    .evaluate((text) => text.append('Bonjour'))
  await later.waitForTimeout(600) // drafts are saved after a short pause
  await later.keyboard.press('Escape')
  // Both texts must be in storage, the older one first: letters that slip in while the question is
  // open must not overwrite the draft it asks about.
  await later.waitForFunction(() => /compost.*Bonjour/.test(localStorage.getItem('quorvel.editor.drafts')!))
  // Clears the stray letters, so that the next opening offers the older draft again.
  await write(later, '')
  await composer(later).getByRole('button', { name: 'Fermer' }).click()
  await startWriting(later)
  await takeUp.click()
  await expect(composer(later)).toContainText('À propos du compost')
  await expect(composer(later).getByLabel('Ajouter un événement')).not.toBeChecked()
  // Deleted text isn't offered again.
  await write(later, '')
  await composer(later).getByRole('button', { name: 'Fermer' }).click()
  await startWriting(later)
  await write(later, 'À propos du compost')
  const folders = composer(later).locator('.has-error', { hasText: 'Choisissez un dossier' })
  await folders.getByRole('treeitem', { name: 'Potager' }).click()
  await send(later).click()
  await expect(later.locator('article').first()).toContainText('À propos du compost')
  // Publishing has used up the draft. The text box is awaited before the question is looked for,
  // so that its absence isn't just a dialog that hasn't come yet.
  await startWriting(later)
  await expect(composer(later).getByRole('textbox')).toBeVisible()
  await expect(later.getByText('Reprendre votre brouillon ?')).toBeHidden()
  await context.close()
})

test('a post whose folder or place has closed meanwhile goes elsewhere', async ({ open, server }) => {
  const { workspaces } = server
  const garden = workspaces.all.get(demoWorkspaces.garden)!
  const folder = workspaces.folders.find(({ workspaceId }) => workspaceId === garden.id)!
  const page = await open('employee', `${feed(3, 'garden')}/folder/${folder.id}`)
  await startWriting(page)
  await write(page, 'Sous la serre')
  await expect(composer(page).getByLabel('Ranger dans un dossier')).toBeDisabled() // that of the page
  // The page still believes in the folder and its box can't be unticked. Only the refused press
  // tells it, and then the box must open up so that the writer can go on.
  workspaces.folders.remove(folder.id)
  await send(page).click()
  await expect(page.getByText("Ce dossier n'existe plus")).toBeVisible()
  await composer(page).getByLabel('Ranger dans un dossier').uncheck()

  // The second obstacle comes after the first is cleared: the writer may no longer write here at
  // all. The text has to move along to a place in another category.
  workspaces.setRule(garden, server.people.byName(emailOf('employee'))!, { is_writable: false })
  await send(page).click()
  const question = page.getByRole('dialog').filter({ hasText: 'publier ailleurs' })
  await question.getByRole('button', { name: 'Choisissez un data feed' }).click()
  await composer(page)
    .getByRole('button', { name: /Vie de l/ })
    .click()
  await composer(page).getByRole('button', { name: 'La parole est à vous' }).click()
  await expect(composer(page)).toContainText('Sous la serre')
})

test('a post is scheduled, changed with its options, and kept when its writer hesitates', async ({ open, clock }) => {
  const page = await open('manager', feed(1, 'news'))
  await startWriting(page)
  await write(page, 'Inventaire de janvier')
  await composer(page).getByLabel('Programmer la publication').check()
  const date = composer(page).getByRole('combobox', { name: /publication/ })
  await date.fill('un mardi')
  // Pressed by key, since the point is where the focus goes: back to the date, which can't be
  // read. Only then is the button disabled.
  await send(page).press('Enter') // leads to what can't be read
  await expect(date).toBeFocused()
  await expect(send(page)).toBeDisabled()
  // What isn't read stays in sight, and a day that is over is none of next year.
  await composer(page).getByRole('button', { name: 'Masquer les options' }).click()
  // Hiding the options would also hide the mistake, so the field stays and keeps the focus.
  await expect(date).toBeFocused()
  // Taken from the clock of the journey, which may be ahead of the real one; the page reckons with
  // the same time.
  const yesterday = dayjs(clock.now()).subtract(1, 'day')
  // On the 16th, the first try types the 15th without a year at 18h. It must be refused as past
  // and not read as the 15th of next year. The second names that very day with its year but at
  // 8:30, and is refused because only whole hours can be chosen.
  for (const [typed, words] of [
    [yesterday.format('DD/MM [18h]'), /Choisissez une date à partir du/],
    [yesterday.add(1, 'year').format('DD/MM/YYYY [8:30]'), /Choisissez une heure entière/],
  ] as const) {
    await date.fill(typed)
    await date.press('Enter')
    await expect(composer(page).getByText(words)).toBeVisible()
  }
  await date.fill('')
  await date.click()
  const calendar = page.getByRole('dialog', { name: 'Date de publication' })
  // The 15th of the next month lies ahead on whatever day the journey runs, while one of this
  // month may be over.
  await calendar.getByRole('button', { name: 'Suivant' }).click()
  await calendar.getByRole('gridcell', { name: /15/ }).first().click()
  await page.keyboard.press('Escape')
  await send(page).click()
  await page.getByRole('dialog', { name: 'Votre actualité est programmée' }).getByRole('button').click()

  await page.goto('/posts/scheduled')
  const post = page.locator('article', { hasText: 'Inventaire de janvier' })
  await post.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(composer(page).getByLabel('Programmer la publication')).toBeChecked()
  await expect(composer(page)).toContainText('Seule la date peut encore changer.')
  // The words change as well as the options. The changed text must not show on the page until it
  // is sent, which the hesitation below makes visible.
  await composer(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill('Inventaire de février')
  await composer(page).getByRole('button', { name: 'Fermer' }).click()
  await page
    .getByRole('dialog', { name: /abandonner/ })
    .getByRole('button', { name: 'Rester' })
    .click()
  await expect(post).toBeVisible() // the form edits a copy, not the post on the page
  await composer(page).getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(page.locator('article', { hasText: 'Inventaire de février' })).toBeVisible()
})

test('an event comes with its post, and as an invitation by e-mail', async ({ open, server }) => {
  const page = await open('employee', feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'Venez nombreux')
  const option = composer(page).getByLabel('Ajouter un événement')
  // Puts the box at the lower edge on purpose, so the fields that it opens appear below what can
  // be seen. The dialog itself has to bring them into view.
  await option.evaluate((element) => element.scrollIntoView({ block: 'end' }))
  await option.check()
  await expect(composer(page).getByRole('textbox', { name: 'Description' })).toBeInViewport()
  await composer(page).getByLabel('Titre de l').fill('Atelier compost')
  for (const [name, hour] of [
    ['Début', '09:00'],
    ['Fin', '11:00'],
  ]) {
    const date = composer(page).getByRole('combobox', { name })
    await date.fill(`10/07/2027 ${hour}`)
    // Enter settles the typed date, so that each is read before the next field is filled.
    await date.press('Enter')
  }
  await composer(page).getByLabel("Envoyer l'invitation").check()
  await send(page).click()
  await expect(page.locator('article', { hasText: 'Venez nombreux' })).toContainText('Atelier compost')
  // The last mail on the server is read directly, as the invitation doesn't show on the page.
  expect(server.mails.all.all().at(-1)!.subject).toBe('Invitation : Atelier compost')
})

test('the first post that waits for a moderator can be found in the feed at once', async ({ open, server }) => {
  const { id } = server.people.byName(emailOf('employee'))!
  // Without any post of their own the person has no link to them. That makes the coming post the
  // first one, and the link something that has to appear without a reload.
  server.posts.all.removeWhere(({ userId }) => userId === id)
  const page = await open('employee', '/posts')
  // The link is looked for only after the page has finished loading, or its absence would prove
  // nothing.
  await settle(page)
  const way = page.getByRole('link', { name: 'Voir mes actualités' })
  await expect(way).toHaveCount(0)
  await startWriting(page)
  await composer(page).getByRole('button', { name: 'Vie de l’entreprise' }).click()
  await composer(page).getByRole('button', { name: 'La parole est à vous' }).click()
  await write(page, 'Ma première actualité')
  await send(page).click()
  await page.getByRole('dialog', { name: 'En attente de modération' }).getByRole('button').click()
  await page.getByRole('dialog', { name: 'Récompense' }).getByRole('button', { name: 'Fermer' }).last().click()
  await way.click()
  await expect(page.getByRole('article').filter({ hasText: 'Ma première actualité' })).toBeVisible()

  // Likewise where posts are moderated only since somebody has begun to write.
  await page.goto(feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'Ma deuxième actualité')
  // The composer was opened under the old rule and promises to publish at once. The answer of the
  // server has to count, so the notice about moderation comes all the same.
  server.workspaces.all.update(demoWorkspaces.garden, { post_must_be_reviewed: true })
  await send(page).click()
  await expect(page.getByRole('dialog', { name: 'En attente de modération' })).toBeVisible()
})

test('a post that must be reviewed comes out as its moderator leaves it', async ({ open }) => {
  const page = await open('employee', feed(1, 'voice'))
  for (const text of ['Un local à vélos', 'Un jardin sur le toit']) {
    await startWriting(page)
    await write(page, text)
    await send(page).click()
    const notice = page.getByRole('dialog', { name: 'En attente de modération' })
    await expect(notice).toBeVisible()
    // Both the notice and the points follow from one post. The points wait until the notice is
    // closed, and only then is their own dialog closed as well.
    await expect(page.getByText('Vous avez gagné 20 points')).toBeHidden() // one thing at a time
    await notice.getByRole('button').click()
    await page.getByRole('dialog', { name: 'Récompense' }).getByRole('button', { name: 'Fermer' }).last().click()
  }

  const moderator = await open('manager', '/posts/review')
  // Looks only in the main part of the page, and by the words of the post, which the moderator
  // changes on the way.
  const waiting = (text: string) => moderator.getByRole('main').locator('article', { hasText: text })
  await waiting('Un local à vélos').getByRole('button', { name: "Modifier l'actualité" }).click()
  await write(moderator, 'Un abri à vélos')
  await composer(moderator).getByRole('button', { name: 'Publier' }).click()
  await expect(moderator.getByText('Votre actualité a bien été publiée')).toBeVisible()
  // The next one stays where it is, whatever readers do meanwhile.
  const published = waiting('à vélos')
  // The locator looks for 'à vélos', which the old and the new title share, so it finds the card
  // before and after the correction. Once decided, the card takes no more presses but keeps its
  // place.
  await expect(published).toHaveAttribute('inert')
  const before = await published.boundingBox()
  const post_id = await published.getAttribute('data-post')
  // Three comments from the author would make the card taller if it were drawn anew. It may change
  // its state but not its size, or the next post would slide away under the moderator's hand.
  for (const content of ['Enfin', 'Merci', 'Bravo'])
    await page.request.post('/api/posts/comments', { data: { post_id: Number(post_id), content } })
  await expect(published).not.toContainText('Refuser') // the card knows that it is out
  expect(await published.boundingBox()).toEqual(before)
  // The decided card goes away only when the moderator leaves the list, so the jump happens while
  // nobody is aiming at something in it.
  await leaveLists(moderator)
  await expect(published).toBeHidden()
  await waiting('Un jardin')
    .getByRole('button', { name: /^Publier/ })
    .click()
  await send(moderator).click()
  await leaveLists(moderator)
  await expect(waiting('Un jardin')).toBeHidden()

  await page.goto(feed(1, 'voice'))
  await expect(page.locator('article').first()).toContainText('Un jardin sur le toit')
  // The one that was published last comes first. The other shows the words of the moderator and
  // not those of its author.
  await expect(page.locator('article').nth(1)).toContainText('Un abri à vélos')
})

test.describe('on a Wednesday, while the slots of the week are open', () => {
  // The time is fixed because which slots can be filled depends on the day of the week; on the
  // real date the booked one might be over or not yet open.
  test.use({ moment: '2027-06-16T10:00' })
  test('a post for a booked slot is put aside, completed, and published by whoever moderates the track', async ({
    open,
  }) => {
    const page = await open('employee', feed(2, 'screens'))
    await startWriting(page)
    await composer(page)
      .getByRole('button', { name: /Rempoter sans stress/ })
      .click()
    await write(page, 'Un pot à peine plus grand')
    await composer(page).getByRole('button', { name: 'Enregistrer en brouillon' }).click()
    await page.getByRole('dialog', { name: 'Votre brouillon est enregistré' }).getByRole('button').click()
    // The slot opens, with its post.
    await page.getByRole('button', { name: 'Compléter le brouillon' }).click()
    // The draft was kept on the server with its slot, so it is completed in place. The additional
    // words are what the moderator is later recognised to have received.
    await write(page, 'Un pot à peine plus grand, et de l’eau')
    await send(page).click()
    await page.getByRole('dialog', { name: 'En attente de modération' }).getByRole('button').click()
    await expect(page.getByText('Publication souhaitée le').first()).toBeVisible()

    // The moderator comes by way of the notification, so this also shows that sending the post has
    // told whoever moderates the track.
    const moderator = await open('manager', '/notifications')
    await moderator.getByText('Camille Roussel a rédigé une actualité').click()
    await expect(moderator.locator('article', { hasText: 'et de l’eau' }).first()).toBeVisible()
    await moderator.getByRole('button', { name: /^Publier/ }).click()
    await send(moderator).click()
    await expect(moderator.getByText('Publiée le').first()).toBeVisible()
    await page.goto(feed(2, 'screens'))
    await expect(page.locator('article').first()).toContainText('et de l’eau')
  })
})

test('what a filter of the page can’t read holds back no post', async ({ open }) => {
  const page = await open('manager', feed(2, 'works'))
  await page.getByRole('link', { name: 'Vue tableau' }).click()
  await page.getByRole('button', { name: 'Coût estimé' }).click()
  // Typed key by key, so the filter sees each unfinished state on the way to something that isn't
  // a number. The filter belongs to the page behind the dialog and must not stop the post.
  await page.getByLabel('Min').pressSequentially('10-12')
  await startWriting(page)
  await composer(page).getByLabel('Objet').fill('Vitre fêlée')
  await composer(page).getByLabel('Magasin').selectOption('Orival Lille')
  await composer(page).getByLabel('Nature').selectOption('Matériel')
  // The chosen kind is one that an existing post already has, so the warning comes first and has
  // to be answered before anything can be sent.
  await page.getByRole('button', { name: /autre sujet/ }).click()
  await send(page).click()
  await expect(composer(page)).toBeHidden()
})

test('an answer that keys have only passed on their way brings no warning', async ({ open }) => {
  const page = await open('employee', feed(2, 'works'))
  await startWriting(page)
  await composer(page).getByLabel('Objet').fill('Radiateur froid')
  await composer(page).getByLabel('Magasin').selectOption('Orival Lille')
  const nature = composer(page).getByLabel('Nature')
  // The address at which the composer looks for posts with the same answer, for whichever
  // workspace it is.
  const alike = /\/workspaces\/\d+\/posts/
  // Holds the search for 'Plomberie', which does find a post. Its answer is therefore one that
  // would bring the warning if it were still heeded.
  const release = await holdBack(page, alike)
  await nature.selectOption('Plomberie')
  // A route that is added later is asked first, so the search for 'Toiture' gets an empty list at
  // once while the earlier search still waits.
  await page.route(alike, (route) => route.fulfill({ json: [] }))
  await nature.selectOption('Toiture')
  // Now the older answer arrives after the newer one. It belongs to a value that is no longer
  // chosen and must be dropped.
  release()
  await settle(page)
  await send(page).click()
  await expect(composer(page)).toBeHidden()
})

test('whoever reports what is known already is told so', async ({ open }) => {
  const page = await open('employee', feed(2, 'works'))
  await startWriting(page)
  await composer(page).getByLabel('Nature').selectOption('Plomberie')
  const warning = page.getByRole('dialog', { name: /ayant la même valeur/ })
  await expect(warning.getByRole('article')).toContainText('Fuite sous l’évier')
  await warning.getByRole('button', { name: /autre sujet/ }).click()
  await expect(composer(page).getByLabel('Nature')).toHaveValue('Plomberie')
  // The button to clear the date exists only while there is one, so it serves as the sign of
  // whether the start is filled.
  const clearStart = composer(page).getByRole('button', { name: 'Effacer : Début des travaux' })
  await clearStart.click()
  await composer(page).getByLabel('Nature').selectOption('Toiture')
  // This answer means that the report isn't needed: the composer closes without sending, but what
  // was written remains as a draft.
  await warning.getByRole('button', { name: /déjà été remonté/ }).click()
  await expect(composer(page)).toBeHidden()

  // Continuing with the draft restores everything, including fields that were emptied.
  await startWriting(page)
  // A new form comes with a start already filled in. Taking up the draft must empty it again, so
  // an emptied field has to be saved as such and not as one that was never touched.
  await expect(clearStart).toBeVisible()
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(composer(page).getByLabel('Nature')).toHaveValue('Toiture')
  await expect(clearStart).toBeHidden()

  // The end moves along with the start until somebody has chosen it.
  const [start, end] = ['Début', 'Fin'].map((name) =>
    composer(page).getByRole('combobox', { name: `${name} des travaux` }),
  )
  // Enter settles the typed day. A day that is only filled in wouldn't yet move the other field.
  const choose = async (field: Locator, day: string) => {
    await field.fill(day)
    await field.press('Enter')
  }
  await choose(start, '21/06/2027')
  await expect(end).toHaveValue('21/06/2027')
  await choose(end, '22/06/2027')
  // The end first followed the start to the 21st, and was then chosen as the 22nd. With the start
  // on the 24th it stays at the 22nd, although that is now too early: a chosen date isn't changed
  // silently, the form complains instead.
  await choose(start, '24/06/2027')
  await expect(end).toHaveValue('22/06/2027')
  await send(page).click({ force: true })
  await expect(end).toHaveAccessibleDescription('La fin doit venir après le début.')
})

test('a form asks for what its administrators have changed since, and gives back what has no place', async ({
  open,
  server,
}) => {
  const works = server.workspaces.all.get(demoWorkspaces.works)!
  const form = server.workspaces.forms.get(works.formId!)!
  const find = (label: string) => form.workspace_form_inputs.find((input) => input.label === label)!
  // Does the change on the stored form and then reports it with the id alone. The comma runs both
  // and gives back the result of the second.
  const change = (act: () => void) => (act(), server.workspaces.forms.update(form.id))
  // Takes the field out of the stored list itself, so the label has to be that of a field the form
  // still has.
  const remove = (label: string) =>
    change(() => form.workspace_form_inputs.splice(form.workspace_form_inputs.indexOf(find(label)), 1))
  const page = await open('employee', feed(2, 'works'))
  await expect(page.getByRole('article').first()).toBeVisible()
  // The page has loaded the old form by now. Only then do the changes below test whether the
  // composer asks again when it is opened.
  await settle(page)
  remove('Coût estimé (€)')
  change(() => (find('Nature').duplicate = false)) // another incident of its kind is no matter here
  await startWriting(page)
  const dialog = composer(page)
  await expect(dialog.getByLabel('Coût estimé (€)')).toBeHidden()

  await dialog.getByLabel('Objet').fill('Volet bloqué')
  await dialog.getByLabel('Magasin').selectOption({ index: 1 })
  await dialog.getByLabel('Nature').selectOption('Matériel')
  await dialog.getByRole('textbox', { name: 'Description' }).fill('Il ne descend plus.')
  remove('Description')
  // A copy of 'Objet' is as compulsory as the original. Its own id and a high order make it a new
  // question at the end, and not a second view of the same answer.
  change(() => form.workspace_form_inputs.push({ ...find('Objet'), id: 99, order: 99, label: 'Étage' }))
  await send(page).click()
  // An answer whose question is gone can't be sent, but the words are the writer's. They are shown
  // apart, while the fields that still exist keep theirs.
  const lost = dialog.getByRole('status').filter({ hasText: 'ne correspondent plus' })
  await expect(lost).toContainText('Il ne descend plus.')
  await expect(lost).toBeInViewport({ ratio: 1 })
  await expect(send(page)).toBeDisabled() // the new question waits for its answer
  await expect(dialog.getByLabel('Objet')).toHaveValue('Volet bloqué')

  // A closed window keeps them, too.
  await page.waitForTimeout(600) // drafts are saved after a short pause
  // The page asks before it goes while something is unsent. Accepting lets the reload happen,
  // after which the draft must also bring back the answer without a place.
  page.on('dialog', (question) => question.accept())
  await page.reload()
  await startWriting(page)
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  await expect(lost).toContainText('Il ne descend plus.')
  await dialog.getByLabel('Étage').fill('Rez-de-chaussée')
  await send(page).click()
  await expect(page.locator('article', { hasText: 'Volet bloqué' })).toContainText('Rez-de-chaussée')
})

test('an editor that arrives late leaves the cursor in the field where somebody writes by then', async ({
  open,
  server,
}) => {
  const workspaceId = demoWorkspaces.direct
  const [userId, reader] = (['manager', 'employee'] as const).map((who) => server.people.byName(emailOf(who))!.id)
  // Lets the employee correct a post that the manager has written, so that the same person can go
  // both ways, by writing and by correcting.
  server.workspaces.all.update(workspaceId, { allow_writer_to_edit_all_posts: true })
  server.posts.add({ workspaceId, userId, targetIds: [reader], content: '<p>Bravo</p>' })
  const correct = (page: Page) =>
    page.locator('article', { hasText: 'Bravo' }).getByRole('button', { name: "Modifier l'actualité" }).click()
  // The two ways into the composer: a new post and an existing one. In both the plain field comes
  // first and the editor takes over later.
  for (const begin of [startWriting, correct]) {
    // An address of the same site that shows only a picture and loads none of the application. The
    // editor's code can thus be held before the first page that asks for it.
    const page = await open('employee', '/favicon.svg')
    const release = await holdBack(page, /\/quill-[^/]*\.js/)
    await page.goto(feed(1, 'direct'))
    await begin(page)
    // Until the editor has come, a plain text field takes its place and has the focus, so the
    // first words go there.
    await expect(composer(page).locator('textarea')).toBeFocused()
    await page.keyboard.type(' Merci')
    await composer(page).getByRole('combobox').fill('Chloé')
    release()
    // The text must have come over into the editor. The list of names, which is pressed next,
    // would have closed if the editor had taken the focus along with it.
    await expect(composer(page).locator('[contenteditable=true]')).toContainText('Merci')
    await page.getByRole('option', { name: /Chloé Barbier/ }).click()
  }
})

test('what was written to some people stays with its writer when all can read it by now', async ({ open, server }) => {
  const page = await open('employee', feed(1, 'direct'))
  await startWriting(page)
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toBeFocused()
  await composer(page).getByRole('combobox').fill('Chloé')
  await page.getByRole('option', { name: /Chloé Barbier/ }).click()
  await write(page, 'Rien que pour toi')
  // The data feed turns from one for chosen people into one for its subscribers while the text is
  // still open. What was meant for one person would then be read by many.
  server.workspaces.all.update(demoWorkspaces.direct, { subscription_less: false })
  await send(page).click()
  const question = questionAbout(page, 'tous ses abonnés liront cette actualité')
  await expect(question).toBeVisible()
  // Looks through the server's records each time it is called, since what the page shows doesn't
  // tell whether the post has gone out.
  const isOut = () => server.posts.all.all().some(({ content }) => content.includes('Rien que pour toi'))
  await question.getByRole('button').first().click()
  await expect(composer(page)).toContainText('Rien que pour toi')
  // Going back must leave everything as it was: the words in the composer and nothing on the
  // server. The question has to come again at the next press.
  expect(isOut()).toBe(false)
  await send(page).click()
  await question.getByRole('button', { name: 'Confirmer' }).click()
  await expect.poll(isOut).toBe(true)
})

test('what is begun in a secret data feed asks before others read it', async ({ open, server }) => {
  const page = await open('manager', feed(5, 'committee'))
  await startWriting(page)
  await expect(composer(page)).toContainText('les administrateurs peuvent aussi lire')
  await write(page, 'Le budget de 2029')
  // The first post is the counterpart: while the data feed remains secret, a press sends at once
  // and nobody is asked.
  await send(page).click() // still secret: no question
  await expect(page.locator('article', { hasText: 'Le budget de 2029' })).toBeVisible()
  await startWriting(page)
  await write(page, 'Le budget de 2030')
  server.workspaces.all.update(demoWorkspaces.committee, { is_secret: undefined }) // left out, it is off
  const place = '**/workspaces/*/infos'
  // The page asks the server about the place before it sends. If that question fails, it can't
  // know who reads along, so the post must stay here and not go out on the chance that nothing has
  // changed.
  await page.route(place, (route) => route.fulfill({ status: 500 }))
  await send(page).click()
  await expect(page.getByText(/Une erreur est survenue/).first()).toBeVisible()
  expect(server.posts.all.find(({ content }) => content.includes('2030'))).toBeUndefined()
  await page.unroute(place)
  // With the answer available again, the page learns that the place is no longer secret and asks.
  // Only the confirmation sends.
  await send(page).click()
  await expect(page.getByText("Ce data feed n'est plus secret").first()).toBeVisible()
  await page.getByRole('button', { name: 'Confirmer' }).click()
  await expect(page.locator('article', { hasText: 'Le budget de 2030' })).toBeVisible()
})

test('what is begun for those who read a data feed asks before others who have come read it', async ({
  open,
  server: { workspaces, people, posts },
}) => {
  // Made open first, so that the journey isn't about secrecy but about the number of readers
  // alone.
  const committee = workspaces.all.update(demoWorkspaces.committee, { is_secret: false })!
  const letIn = (name: string) => workspaces.setRule(committee, people.byName(name)!, { is_readable: true })
  const isOut = () => posts.all.all().some(({ content }) => content.includes('Le budget de 2031'))
  const page = await open('manager', feed(5, 'committee'))
  await beginForReaders(page, 'Le budget de 2031')
  // Comes after beginForReaders has the list of readers, so the page can compare: one more person
  // than when the first words were written.
  letIn('chloe.barbier@orival.test')
  await send(page).click()
  const question = questionAbout(page, "D'autres personnes peuvent lire ce data feed")
  await question.getByRole('button').first().click()
  await expect(composer(page)).toContainText('Le budget de 2031')
  expect(isOut()).toBe(false)
  await send(page).click()
  await question.getByRole('button', { name: 'Confirmer' }).click()
  await expect.poll(isOut).toBe(true)
})

test('a post that waits for the line asks before those read it who have come meanwhile', async ({
  open,
  server: { workspaces, people, posts },
}) => {
  const committee = workspaces.all.update(demoWorkspaces.committee, { is_secret: false })!
  const isOut = () => posts.all.all().some(({ content }) => content.includes('Le budget de 2032'))
  const page = await open('manager', feed(5, 'committee'))
  await beginForReaders(page, 'Le budget de 2032')
  // The composer and the list of readers have to be complete before the line is cut, as the
  // comparison later relies on them.
  await settle(page)
  await page.context().setOffline(true)
  await expect(page.getByText('Pas de réseau')).toBeVisible()
  await send(page).click()
  await expect(page.getByText('votre envoi partira').first()).toBeVisible()
  // Let in while the page is offline, so it can't hear of it. It has to find out for itself before
  // the waiting post leaves.
  workspaces.setRule(committee, people.byName('chloe.barbier@orival.test')!, { is_readable: true })
  // Delays the answer about the place by two and a half seconds. A post that is sent without
  // waiting for it would be out before the question appears.
  await page.route('**/workspaces/*/infos', async (route) => {
    await page.waitForTimeout(2500) // a line that has just come back is slow
    await route.fallback()
  })
  await page.context().setOffline(false)
  const question = questionAbout(page, "D'autres personnes peuvent lire ce data feed")
  await expect(question).toBeVisible()
  expect(isOut()).toBe(false)
  await question.getByRole('button', { name: 'Confirmer' }).click()
  await expect.poll(isOut).toBe(true)
})

test('a correction asks before others read it where a colleague has moved the post meanwhile', async ({
  open,
  server: { people, posts },
}) => {
  const userId = people.byName(emailOf('manager'))!.id
  // The post starts among the few of 'committee', the readers for whom the correction is written.
  const { id } = posts.add({ workspaceId: demoWorkspaces.committee, userId, content: '<p>Marché</p>' })
  const page = await open('manager', `${feed(5, 'committee')}/post/${id}`)
  // Starts listening before the menu is opened, since the list of readers may be asked for as soon
  // as the composer comes.
  const known = page.waitForResponse('**/followers')
  await page.locator('article').getByRole('button', { name: 'Choisir une action' }).first().click()
  await page.getByRole('dialog', { name: 'Options' }).getByRole('button', { name: "Modifier l'actualité" }).click()
  await write(page, 'Marché secret')
  await known
  // The move is made on the server after the page knows the old readers. The correction would
  // otherwise show its new words to those of another data feed without a warning.
  posts.all.update(id, { workspaceId: demoWorkspaces.life })
  await composer(page).getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(page.getByText('se trouve maintenant dans « Vie des équipes »').first()).toBeVisible()
  expect(posts.all.get(id)!.content).not.toContain('secret')
  await page.getByRole('button', { name: 'Confirmer' }).click()
  await expect.poll(() => posts.all.get(id)!.content).toContain('secret')
})

test('a corrected post for chosen people stays open to its author, and tells who reads along', async ({
  open,
  server,
}) => {
  const { posts, people, discussions } = server
  const [userId, manager] = (['employee', 'manager'] as const).map((who) => people.byName(emailOf(who))!.id)
  const chloe = people.byName('chloe.barbier@orival.test')!.id
  // The form in which the editor stores a mention: the id says who is meant, the rest is what one
  // sees. The note in the composer depends on that person not being among the readers.
  const mention = `<span class="mention" data-index="0" data-denotation-char="@" data-id="${chloe}" data-value="Chloé Barbier">@Chloé Barbier</span>`
  const workspaceId = demoWorkspaces.direct
  server.workspaces.all.update(workspaceId, { allow_writer_to_edit_all_posts: true })
  const post = posts.add({ workspaceId, userId, targetIds: [manager], content: `<p>Bravo ${mention}</p>` })
  // A comment that the manager wrote when few could read it. Adding a reader opens it to them as
  // well, which is what the question before the sending is about.
  const about = { kind: 'post', subjectId: post.id, personId: manager, content: '<p>Entre nous</p>' }
  const dates = { created_at: server.now(), updated_at: server.now() }
  discussions.comments.insert({ ...blankComment, ...about, ...dates, attachmentIds: [], reports: [] })
  const path = `${feed(1, 'direct')}/post/${post.id}`
  const [page, author] = [await open('admin', path), await open('employee', path)]
  await expect(author.locator('article')).toContainText('Entre nous')

  await page.locator('article').getByRole('button', { name: "Modifier l'actualité" }).click()
  const note = composer(page).getByText('Vous mentionnez Chloé Barbier')
  await expect(note).toBeVisible()
  await composer(page).getByRole('combobox').fill('Chloé')
  await page.getByRole('option', { name: /Chloé Barbier/ }).click()
  // Being mentioned doesn't make somebody a reader. The note goes once the person is also chosen
  // as one, because then they will see that they are mentioned.
  await expect(note).toHaveCount(0)
  await composer(page).getByRole('button', { name: "Modifier l'actualité" }).click()
  await expect(page.getByText('liront aussi les commentaires déjà écrits')).toBeVisible()
  expect(post.targetIds).toEqual([manager])
  await page.getByRole('button', { name: 'Confirmer' }).click()
  // One reader before and three now: the one who was there, the one who was added and the author,
  // whom the correction by somebody else must not shut out. Both lists are sorted because their
  // order doesn't matter.
  await expect.poll(() => [...posts.all.get(post.id)!.targetIds].sort()).toEqual([userId, manager, chloe].sort())
  await author.reload()
  await expect(author.locator('article')).toContainText('Entre nous')
})

test('a post keeps its writer when its data feed no longer takes the dates that they chose', async ({
  open,
  server,
}) => {
  const page = await open('manager', feed(1, 'news'))
  // Switches off one of the two options for dates. The name in brackets becomes the key, so only
  // that setting is touched.
  const stop = (name: 'post_can_be_postdated' | 'post_can_be_planned_deleted') =>
    server.workspaces.all.update(demoWorkspaces.news, { [name]: false })
  const lost = composer(page).getByRole('status').filter({ hasText: 'ne correspondent plus' })
  const isOut = () => server.posts.all.all().some(({ content }) => content.includes('Une nouvelle directrice'))
  // Ticking the option brings up its field. The Tab at the end leaves it, so that the typed date
  // is taken over before the next step.
  async function choose(option: string, label: RegExp) {
    await composer(page).getByLabel(option).check()
    await composer(page).getByRole('combobox', { name: label }).fill('15/03/2031 09:00')
    await page.keyboard.press('Tab')
  }
  await startWriting(page)
  await write(page, 'Une nouvelle directrice à Nantes')
  await choose('Programmer la publication', /publication/)
  await page.waitForTimeout(600) // drafts are saved after a short pause
  stop('post_can_be_postdated')
  page.on('dialog', (question) => question.accept())
  await page.reload()
  await startWriting(page)
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  // The place no longer has a field for this date, so the draft gives it back as readable text.
  // The s flag lets the pattern run over a line break between the name and the date.
  await expect(lost).toContainText(/Date de publication.*15\/03\/31 à 09:00/s)

  await choose('Programmer la suppression', /suppression/)
  stop('post_can_be_planned_deleted')
  // The composer still offers the option when this is pressed. The press finds out that it is
  // gone, shows the date that was lost and sends nothing; only the second press, made knowingly,
  // publishes without it.
  await send(page).click()
  await expect(lost).toContainText('Date de suppression')
  expect(isOut()).toBe(false)
  await send(page).click()
  await expect.poll(isOut).toBe(true)
})

test('a draft is all there in a form that its data feed has got since', async ({ open, server }) => {
  const page = await open('employee', feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'Les tulipes sortent.')
  await page.waitForTimeout(600) // drafts are saved after a short pause
  // Borrows the form of another workspace, which has a field called 'Description' but no plain
  // text box like the one in which the draft was written.
  const { formId } = server.workspaces.all.get(demoWorkspaces.works)!
  server.workspaces.all.update(demoWorkspaces.garden, { formId })
  page.on('dialog', (question) => question.accept())
  await page.reload()
  await startWriting(page)
  await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
  // The text of a plain post has to find its way into a field of the new form, or the draft would
  // seem to have vanished.
  await expect(composer(page).getByRole('textbox', { name: 'Description' })).toContainText('Les tulipes sortent.')
})

test('a post that needs a folder since it was begun is kept until it has one', async ({ open, server }) => {
  const { workspaces } = server
  const page = await open('employee', feed(3, 'garden'))
  await startWriting(page)
  await write(page, 'Les crocus sortent.')
  // Shows that the composer knows the old rule: the box can still be ticked or left alone. Without
  // this wait it might only load after the change and have nothing to discover.
  await expect(composer(page).getByLabel('Ranger dans un dossier')).toBeEnabled()
  Object.assign(workspaces.all.get(demoWorkspaces.garden)!, { post_must_be_in_folder: true })
  workspaces.all.update(demoWorkspaces.garden)
  await send(page).click()
  // A box that can't be changed any more means that a folder is now compulsory. The refused post
  // stays with its words until one is chosen.
  await expect(composer(page).getByLabel('Ranger dans un dossier')).toBeDisabled()
  await expect(composer(page)).toContainText('Les crocus sortent.')
  await composer(page).getByRole('treeitem', { name: 'Plantes d’intérieur' }).click()
  await send(page).click()
  await expect(page.locator('article', { hasText: 'Les crocus sortent' })).toBeVisible()
})

test('a moderator reads that a post needs a folder by now, and chooses one', async ({ open, server }) => {
  const { workspaces } = server
  const page = await open('manager', '/posts/review')
  // Gives the data feed a folder beforehand, so that there is one to choose when the rule begins
  // to ask for it.
  workspaces.folders.insert({ workspaceId: demoWorkspaces.voice, parentId: null, name: 'Idées', description: '' })
  const post = page.getByRole('main').locator('article', { hasText: 'grainothèque' })
  await post.getByRole('button', { name: /^Publier/ }).click()
  // The moderator's composer is ready under the old rule. Only a change after this moment is one
  // that the press has to discover.
  await expect(send(page)).toBeEnabled()
  workspaces.all.update(demoWorkspaces.voice, { post_must_be_in_folder: true })
  await send(page).click()
  await expect(page.getByText('demande autre chose depuis peu')).toBeVisible()
  await composer(page).getByRole('treeitem', { name: 'Idées' }).click()
  await send(page).click()
  await leaveLists(page)
  await expect(post).toBeHidden()
})
