/*
 * Runs the client against a server that behaves oddly in a named way, and compares what the page
 * shows with what the server holds. `test.use({ habit })` picks the behaviour for a `describe`
 * block, while tests outside such blocks keep the default. Pages come from `open`, signed in as
 * the given person, and `server` gives direct access to the stored data. `comment` and `post`
 * write the same text in two places and return the box they wrote in, so that a test can see
 * whether the text stayed or the box closed. Where two windows take part, both open before either
 * one saves, so the second works from an older state.
 */
import type { Locator, Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { decodeText } from '../src/core/encoders'
import { demoPassword, emailOf, expect, phone, pressUnlessGone, settle, signIn, test } from './fixtures'
import { delay, refusal } from './habits'
import { findWideAreas } from './screens'

// `as const` keeps the names as literal types instead of widening them to `string`, so they can be
// checked against the values that the `habit` option takes.
for (const habit of ['deleted', 'gaps', 'texts', 'empty', 'newer', 'busy', 'brief', 'bare'] as const)
  test.describe(`from a server with the habit "${habit}"`, () => {
    test.use({ habit })

    test('posts, campaigns and conversations show', async ({ open }) => {
      const page = await open('employee')
      const faults: Error[] = []
      // An uncaught error in the page doesn't fail a Playwright test by itself. They are gathered
      // here and judged once the other pages have been visited too.
      page.on('pageerror', (fault) => faults.push(fault))
      // `nth` counts from 0, so this asks for at least three articles.
      await expect(page.getByRole('article').nth(2)).toBeVisible()
      // Locators look for their element when they are used, so they can be made before the page
      // they are meant for is open.
      for (const [path, entry] of [
        ['/campaigns/all/running', page.getByRole('article')],
        ['/channels', page.getByRole('button', { name: /Équipe jardin/ })],
      ] as const) {
        await page.goto(path)
        await expect(entry.first()).toBeVisible()
      }
      expect(faults).toEqual([])
    })
  })

test.describe('kinds that came after this client', () => {
  test.use({ habit: 'newer' })

  test('have a plain name and sign, and what belongs to them shows', async ({ open }) => {
    const page = await open('employee', '/campaigns/all/running')
    const campaign = page.getByRole('article', { name: 'À quoi ressemblera notre salle de pause ?' })
    await expect(campaign.locator('header')).toContainText('Campagnes')
    await expect(campaign.getByRole('button', { name: 'Commenter' })).toBeVisible()
    for (const path of [`/posts/category/2/workspace/${demoWorkspaces.windows}`, '/slots?track=1']) {
      await page.goto(path)
      // One pattern serves both addresses. It also waits for content, because the count of zero
      // below would pass at once on a page that is still empty.
      await expect(page.getByRole('main')).toContainText(/Un salon sous les étoiles|Détails/)
      // "undefined" and "[object" are what JavaScript writes when a missing value or a plain
      // object is turned into text.
      await expect(page.getByText(/hologram|undefined|\[object/i)).toHaveCount(0)
    }
  })
})

test.describe('names of a hundred letters without a blank', () => {
  test.use({ habit: 'long' })

  test('fit a phone', async ({ open }) => {
    const page = await open('employee', '/posts', phone)
    for (const [path, entry] of [
      [`/posts/category/2/workspace/${demoWorkspaces.windows}`, page.getByRole('article')],
      ['/folders/category/3/workspace/11', page.getByRole('row')],
      ['/calendar', page.getByRole('checkbox')],
      ['/tables/category/2/workspace/7', page.getByRole('heading', { level: 1 })],
    ] as const) {
      await page.goto(path)
      await expect(entry.first()).toBeVisible()
      // This measures once and doesn't retry, hence the wait for an entry before it. The path is
      // passed as the message, so a failure names its page.
      expect(await findWideAreas(page), path).toEqual([])
    }
  })
})

const garden = `/posts/category/3/workspace/${demoWorkspaces.garden}`
const text = "L'ail a levé"

/**
 * Returns the box without waiting for the server's answer: what should become of the text depends
 * on the habit, so the caller checks it.
 */
async function comment(page: Page) {
  await page.getByRole('article').first().getByRole('button', { name: 'Écrire un commentaire' }).click()
  const box = page.getByRole('textbox', { name: 'Écrire un commentaire' })
  await box.fill(text)
  await page.getByRole('button', { name: 'Envoyer' }).click()
  return box
}

/**
 * Does the same for a new post. The box and the button are sought inside the dialog, which keeps
 * them apart from the page behind it.
 */
async function post(page: Page) {
  await page.locator('button', { has: page.locator('.invitation') }).click()
  const box = page.getByRole('dialog').getByRole('textbox', { name: 'Exprimez-vous !' })
  await box.fill(text)
  await page.getByRole('dialog').getByRole('button', { name: 'Publier', exact: true }).click()
  return box
}

/**
 * Takes the writers one after the other on the same page. `see` has to finish with the comment
 * before the post is begun.
 */
async function seeEach(page: Page, see: (box: Locator) => Promise<void>) {
  for (const write of [comment, post]) await see(await write(page))
}

for (const [habit, words] of [
  ['page', /erreur|pas pu/],
  ['errors', refusal],
] as const)
  test.describe(`a write from a server with the habit "${habit}"`, () => {
    test.use({ habit })

    test('is not stored, and nobody is told otherwise', async ({ open }) => {
      const page = await open('employee', garden)
      await seeEach(page, async (box) => {
        // The message has to come first. The check below for the absence of a success message
        // would otherwise pass before any answer had arrived.
        await expect(page.getByText(words).first()).toBeVisible()
        await expect(box).toHaveText(text)
        await expect(page.getByText(/bien publié|en attente/)).toHaveCount(0)
      })
    })
  })

// With 'late' the delay comes from the server itself. For the other two the test intercepts the
// requests and swaps the answer.
for (const habit of ['late', 'escapes', 'lags'] as const)
  test.describe(`a text whose answer is lost, on a server with the habit "${habit}"`, () => {
    test.use({ habit })

    test('is there once, and nobody is told that it is not', async ({ open, server }) => {
      const page = await open('employee', garden)
      if (habit !== 'late')
        await page.route(/\/api\/posts(\/comments)?$/, async (route) => {
          // Reads go on untouched. A POST does reach the server, but the client gets a 504 with an
          // HTML body in place of the real answer, so it can't tell from that whether the text was
          // stored.
          if (route.request().method() !== 'POST') return route.fallback()
          await route.fetch()
          await route.fulfill({ status: 504, body: '<html></html>' })
        })
      // An editor may write blanks in its own way.
      const count = (name: string) =>
        server.store
          .collection<{ id: number; content?: string }>(name)
          .filter(({ content }) => /\bail\b.{1,8}a.{1,8}levé/.test(content ?? ''))
      // The live channel tells of a comment, whatever a read says.
      await expect.poll(() => server.live.io.sockets.sockets.size).toBe(1)
      for (const [write, name, button] of [
        [comment, 'comments', 'Envoyer'],
        [post, 'posts', 'Publier'],
      ] as const) {
        const box = await write(page)
        // With 'late' both writes end in doubt, with 'lags' just the post does. In the remaining
        // cases, such as a comment under 'escapes', the box has to close without a second press.
        if (habit === 'late' || (habit === 'lags' && write === post)) {
          await expect(page.getByText("c'est peut-être déjà fait").first()).toBeVisible()
          await page.waitForTimeout(delay + 1500) // whoever looks for it finds it by then
          // Where the button is still there, this sends the same text again, and the count below
          // must stay at 1.
          await pressUnlessGone(page.getByRole('button', { name: button, exact: true }).last())
        }
        await expect(box).toBeHidden()
        // The pattern in `count` allows one to eight characters between the words, so it matches a
        // plain blank as well as the six characters of `&nbsp;`. A text stored twice would give 2.
        await expect.poll(() => count(name).length).toBe(1)
      }
    })
  })

test("a store's answer keeps the photo that a colleague has added since", async ({ open, server }) => {
  const { missions, people } = server
  const mission = missions.all.find(({ title }) => title === 'Vitrine de saison')!
  const { id: levelId } = missions.levelOf(people.byName(emailOf('employee'))!)!
  // Reads the server's state anew at each call and joins the attachments of the mission's steps,
  // so it can be polled.
  const getPhotos = () => missions.stepsOf(mission, levelId).flatMap(({ attachmentIds }) => attachmentIds)
  const { length } = getPhotos()
  const address = `/open-mission?missionid=${mission.id}`
  // Both windows load the mission before either adds a photo, so the second one doesn't know of
  // the first one's photo when it saves.
  const windows = [await open('employee', address), await open('employee', address)]
  for (const page of windows) {
    await page
      .getByRole('dialog')
      .getByRole('button', { name: /la mission$/ })
      .click()
    // The wait starts before the click that causes the event and is awaited after it. Started
    // later, it could miss the chooser.
    const chooser = page.waitForEvent('filechooser')
    await page.getByRole('button', { name: 'Ajouter une pièce-jointe' }).click()
    await (await chooser).setFiles('server/demo/files/vitrine-1.webp')
  }
  for (const [index, page] of windows.entries()) {
    await page.getByRole('button', { name: "Valider l'étape" }).click()
    // With 2 photos at the start, the first window must bring 3 and the second 4. If the second
    // save replaced the first photo, the count would stay at 3.
    await expect.poll(getPhotos).toHaveLength(length + index + 1)
  }
})

test('a changed setting or language leaves those that a colleague has changed since', async ({ open, server }) => {
  const { settings } = server
  const isLanguageOn = (id: string) => settings.enabledLanguages().some(({ code }) => code === id)
  const windows = [await open('admin', '/admin/settings'), await open('admin', '/admin/settings')]
  // The values are functions, so the checks read the server's present state and not the one at the
  // start.
  const switches = {
    'Activer le chat': () => settings.isOn('HAS_CHANNELS'),
    'Activer les badges': () => settings.isOn('HAS_TROPHIES'),
    Italiano: () => isLanguageOn('it'),
    Español: () => isLanguageOn('es'),
  }
  // The windows take turns: 0 and 2, chat and Italian, go to the first window, 1 and 3, badges and
  // Spanish, to the second. So a window saves while it may still show the other's switch as on.
  for (const [index, [name, isOn]] of Object.entries(switches).entries()) {
    await windows[index % 2].getByRole('switch', { name }).setChecked(false)
    await expect.poll(isOn).toBe(false)
  }
  // The poll above saw each switch go off once. This looks at the four together, in case a later
  // save from the other window turned an earlier one on again.
  expect(Object.values(switches).map((isOn) => isOn())).toEqual([false, false, false, false])
})

test.describe('a server without time for a comment', () => {
  test.use({ habit: 'busy' })

  test('says so, and takes it at the next press', async ({ open }) => {
    const page = await open('employee', garden)
    // `page.request` shares the cookies of the page's context, so this order to the test server is
    // sent with the same session.
    await page.request.post('/test/answer', { data: { method: 'POST', path: '/posts/comments', status: 503 } })
    const box = await comment(page)
    await expect(page.locator('.toasts')).toContainText('Réessayez dans un instant')
    await expect(box).toHaveText(text)
    await page.getByRole('button', { name: 'Envoyer' }).click()
    // Exactly one entry: the refused press must not have left a second copy beside the accepted
    // one.
    await expect(page.getByRole('listitem').filter({ hasText: text })).toHaveCount(1)
    await expect(page.locator('.toasts')).toContainText('bien été publié')
  })
})

test.describe('a copy of the database that lags behind', () => {
  test.use({ habit: 'halted' })

  test('takes back no correction, neither on the page nor in the editor', async ({ open, server, clock }) => {
    const userId = server.people.byName(emailOf('employee'))!.id
    // Added on the server before the page opens, so that it is the first article there, which
    // `shown` relies on.
    const post = server.posts.add({ workspaceId: demoWorkspaces.garden, userId, content: `<p>${text}</p>` })
    const page = await open('employee', garden)
    const shown = page.getByRole('article').first()
    // The menu and the editor both have a button of this name, so the dialog has to be given:
    // first 'Options' to open the editor, then the editor itself to save.
    const correct = (dialog: string | RegExp) =>
      page.getByRole('dialog', { name: dialog }).getByRole('button', { name: "Modifier l'actualité" }).click()
    const box = page.getByRole('dialog').getByRole('textbox', { name: 'Exprimez-vous !' })
    // The second round begins with the words that the first one wrote. The editor therefore has to
    // open with the correction, even if a read has since brought the older text.
    for (const [before, now] of [
      [text, 'Les semis sortent'],
      ['Les semis sortent', 'Les semis sortent de terre'],
    ]) {
      await clock.forward(60_000)
      await shown.getByRole('button', { name: 'Choisir une action' }).click()
      await correct('Options')
      await expect(box).toHaveText(before)
      await box.fill(now)
      // Listens before the save for the next read of the workspace's posts. Once its body has
      // arrived, an outdated answer has had its chance to undo the correction, and the checks
      // below mean something.
      const reading = page.waitForResponse((response) => /workspaces\/\d+\/posts\?/.test(response.url()))
      await correct(/votre actualité/)
      await (await reading).finished()
      await expect(box).toHaveCount(0)
      await expect(shown).toContainText(now)
    }
    expect(server.posts.all.get(post.id)!.content).toContain('de terre')
  })
})

test.describe('a refusal in words of the server', () => {
  test.use({ habit: 'refusals' })

  test('stands beside the text until somebody changes it', async ({ open }) => {
    const page = await open('employee', garden)
    await seeEach(page, async (box) => {
      // The accessible description is what a screen reader tells along with the box, so the
      // refusal has to be tied to the box and not merely be somewhere on the page.
      await expect(box).toHaveAccessibleDescription(refusal)
      await box.fill('Bravo')
      await expect(box).not.toHaveAccessibleDescription(refusal)
    })
  })

  test('is told of a message, which stays in its box', async ({ open }) => {
    const page = await open('employee', '/channels/1')
    const box = page.getByRole('textbox', { name: 'Taper un message' })
    await box.fill(text)
    await box.press('Enter')
    await expect(page.locator('.toasts')).toContainText(refusal)
    // The Enter that sends the message also leaves a line break in the box, so the value is the
    // text followed by `\n`.
    await expect(box).toHaveValue(`${text}\n`)
  })
})

test('an account in which something else has changed keeps all its rights', async ({ open }) => {
  const page = await open('admin', '/admin/users?search=Mehdi%20Haddad')
  await page.getByRole('button', { name: "Modifier l'utilisateur" }).click()
  const account = page.getByRole('dialog', { name: 'Créer ou éditer un utilisateur' })
  // Waits until the rights have been loaded into the form, so that the save below starts from a
  // complete account.
  await expect(account.getByRole('checkbox', { name: /^Abonné : Jardin et plantes/ })).toBeChecked()
  await account.getByLabel('Poste').fill('Chef de rayon')
  const saving = page.waitForRequest((request) => request.method() === 'PUT')
  await account.getByRole('button', { name: 'Enregistrer' }).click()
  // Looks at what the client sends, not at what the server makes of it. The body carries the
  // account encoded in one field, which the client's own `decodeText` turns back into JSON.
  const { user } = JSON.parse(decodeText((await saving).postDataJSON().obfuscated_data))
  // Just the job title was edited, yet the rule for this workspace has to be sent along.
  // `toMatchObject` lets the rule have further properties.
  expect(user.workspace_rules[demoWorkspaces.garden]).toMatchObject({ is_readable: true, is_writable: true })
  await expect(account).toBeHidden()
})

test('what every server sends fills widgets, menus, figures and subscriptions', async ({ open }) => {
  const page = await open('admin')
  for (const [path, content] of [
    ['/admin/widgets/1', page.getByRole('article')],
    ['/admin/navbar-widgets/2', page.getByRole('article')],
    ['/metrics/levels', page.getByRole('row', { name: /Ouest/ })],
    ['/metrics/ws', page.getByRole('row', { name: /Savoir-faire/ })],
    ['/metrics/tags', page.getByRole('row', { name: /\d/ })],
    ['/me?tab=subscriptions', page.getByRole('switch', { name: /Vie des équipes/, checked: true })],
  ] as const) {
    await page.goto(path)
    await expect(content.first(), path).toBeVisible()
  }
})

test.describe('answers that browsers may keep', () => {
  test.use({ habit: 'kept' })

  test('are read anew, and by nobody else', async ({ open, server }) => {
    const page = await open('employee', garden)
    const card = page.getByRole('article').first()
    // The page has to have read the posts once, so that the browser has an answer it could keep,
    // before the server gets a new one.
    await expect(card).toBeVisible()
    const { id: userId } = server.people.byName(emailOf('employee'))!
    server.posts.add({ workspaceId: demoWorkspaces.garden, userId, content: `<p>${text}</p>` })
    await page.reload()
    await expect(card).toContainText(text)
    // Changes the person within the same browser context, where answers kept for the employee
    // could still be at hand. The manager's own name shows that '/me' was not filled from them.
    await signIn(page.context(), server, 'manager')
    await page.goto('/me')
    await expect(page.getByRole('main')).toContainText(server.people.byName(emailOf('manager'))!.full_name)
  })
})

test.describe('a sign-in that leads to a page', () => {
  test.use({ habit: 'leads' })

  test('signs in whoever has the right password, and out again', async ({ open }) => {
    const page = await open(null, '/login')
    await page.getByLabel('Adresse email').fill(emailOf('employee'))
    const password = page.getByLabel('Mot de passe')
    await password.fill(demoPassword)
    await password.press('Enter')
    await expect(page).toHaveURL(/\/posts$/)
    await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
    await page.getByText('Déconnexion').click()
    // The menu entry and the button that confirms have the same words, so the second press is
    // limited to the dialog.
    await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
    await expect(page).toHaveURL(/\/login$/)
  })
})

test.describe('a photo, or the picture of a film, that is still being checked', () => {
  test.use({ habit: 'checks' })

  test('comes by itself', async ({ open, server }) => {
    const page = await open('admin', '/favicon.svg')
    for (const kind of ['image/', 'video/']) {
      // Goes by the start of the media type, so 'video/' finds a film in whatever format the demo
      // data has it.
      const isMeant = (id: number) => server.files.attachments.get(id)?.type.startsWith(kind)
      const post = server.posts.all.find(({ attachmentIds }) => attachmentIds.some(isMeant))!
      const { categoryId } = server.workspaces.all.get(post.workspaceId)!
      await page.goto(`/posts/category/${categoryId}/workspace/${post.workspaceId}/post/${post.id}`)
      const picture = page.getByRole('article').locator('img[src*="/attachments/"]').first()
      // `naturalWidth` is 0 until an image has loaded, and also when loading failed. The test
      // doesn't reload, so the page itself has to ask again until the picture is there.
      await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)
    }
  })
})

test.describe('a document in a store elsewhere', () => {
  test.use({ habit: 'store' })

  test('shows in the page', async ({ open, server }) => {
    const isMeant = (id: number) => server.files.attachments.get(id)?.name === 'bilan.pdf'
    // Several posts may carry the document, and `at(-1)` takes the last of them.
    const post = server.posts.all.filter(({ attachmentIds }) => attachmentIds.some(isMeant)).at(-1)!
    const page = await open('employee', `/posts/category/1/workspace/${post.workspaceId}/post/${post.id}`)
    await page.getByRole('button', { name: 'voir : bilan.pdf' }).click()
    const preview = page.getByRole('dialog', { name: 'Aperçu du document' })
    // A `blob:` address is made within the page from data it already holds, so the frame doesn't
    // point at the other store.
    await expect(preview.locator('iframe')).toHaveAttribute('src', /^blob:/)
  })
})

test.describe('a gateway whose session is over', () => {
  test.use({ habit: 'gateway' })

  test('is offered to whoever can send nothing, and keeps what they have written', async ({ open, server }) => {
    const page = await open('employee', garden)
    await page.getByRole('article').first().getByRole('button', { name: 'Écrire un commentaire' }).click()
    const box = page.getByRole('textbox', { name: 'Écrire un commentaire' })
    await box.fill(text)
    await settle(page) // nothing but the comment meets the gateway
    // From here on the gateway counts as shut. The cookie comes after the text has been written,
    // so that the press on 'Envoyer' is what runs into it.
    await page.context().addCookies([{ name: 'gateway', value: 'shut', url: server.url }])
    await page.getByRole('button', { name: 'Envoyer' }).click()
    const question = page.getByRole('dialog').filter({ hasText: "réseau de l'entreprise a expiré" })
    await expect(question).toBeVisible()
    // Checked once the question is visible: the person should be told of the expired session, and
    // not also of a doubtful write or a lost connection.
    await expect(page.getByText(/peut-être|connectivité/)).toHaveCount(0)
    await expect(box).toHaveText(text)
    await question.getByRole('button', { name: 'Rafraîchir la page' }).click()
    await expect(page).toHaveURL(/\/gateway$/)
    await page.context().clearCookies({ name: 'gateway' })
    await page.goto(garden)
    // `goto` has loaded the page anew, so the text seen here has outlived both the failed write
    // and the way through the gateway.
    await expect(page.getByText(text).first()).toBeVisible()
  })
})
