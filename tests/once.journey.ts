/*
 * Delays, cuts or refuses requests under an open page, then counts on the server how often each
 * write was really stored. A test fills in a form, takes hold of the line (held back, answer lost,
 * aborted or offline), presses send, and lets the line go again. The hold has to be in place
 * before the press, and where an answer is lost, `isStored` is awaited before `restore`, so that
 * the loss falls after the storing. Between tries the page keeps its memory in localStorage, which
 * several tests read to know when it has noted or cleared a write. The tables `kinds` and `forms`
 * are turned into one test per entry.
 */
import type { Page } from '@playwright/test'
import { demoWorkspaces } from '../server/demo/workspaces'
import { Sponsorship } from '../server/records/sponsorship'
import { expect, holdBack, loseAnswer, settle, test } from './fixtures'
import { leaveOutSecure } from './phone'
import { button, countIn, feed, inDialog, kinds, pathOf, send, words, type Kind } from './writes'

// The server has done what somebody asked for, but its answer never came: they press again.

const composer = (page: Page) => page.getByRole('dialog', { name: /votre actualité|Publier une/ })
/**
 * Found by the `.invitation` inside it, so the wording of the button doesn't matter here.
 */
const startWriting = (page: Page) => page.locator('button', { has: page.locator('.invitation') }).click()
const write = (page: Page, text: string) => composer(page).getByRole('textbox', { name: 'Exprimez-vous !' }).fill(text)
const publish = (page: Page) => composer(page).getByRole('button', { name: 'Publier', exact: true }).click()
/** The page keeps what it sends until it has found out that it has arrived. */
const findOut = (page: Page) =>
  expect.poll(() => page.evaluate((text) => JSON.stringify(localStorage).includes(text), words)).toBe(false)

test('a post that is slow to arrive is there once: taken up again, it waits, and changed words replace it', async ({
  open,
  server,
}) => {
  const page = await open('employee', feed('garden'))
  const findPosts = (words: string) => server.posts.all.filter(({ content }) => content?.includes(words) ?? false)
  const takeUp = async () => {
    await startWriting(page)
    await page.getByRole('button', { name: 'La modifier' }).click()
  }

  // Each round sends 'Les crocus sortent', then `second` from the draft taken up again. Equal
  // words raise no question and leave one post; 'Remplacer' leaves one, with the new words;
  // 'Envoyer en plus' leaves both, hence 2. Every `second` begins with the first words, so a
  // search for those finds old and new posts alike.
  for (const [second, button, count] of [
    ['Les crocus sortent', null, 1],
    ['Les crocus sortent enfin', 'Remplacer', 1],
    ['Les crocus sortent partout', 'Envoyer en plus', 2],
  ] as const) {
    await startWriting(page)
    await write(page, 'Les crocus sortent')
    // The pattern fits the address with or without a query, but not a longer path such as
    // /api/posts/5. It is set after the writing and before the press, so that the first sending is
    // what gets held.
    const letArrive = await holdBack(page, /\/api\/posts(\?|$)/)
    await publish(page)
    await composer(page).getByRole('button', { name: 'Fermer' }).click()
    await takeUp()
    await write(page, second)
    await publish(page)
    // Let go only after the second press: until now the page could not know what had become of the
    // first post, and the second has to wait for that.
    letArrive()
    if (button) await page.getByRole('button', { name: button }).click()
    await expect(composer(page)).toBeHidden()
    expect(findPosts('Les crocus sortent')).toHaveLength(count)
    // A count of 1 above could also be the old post left unchanged; this one makes sure that the
    // words sent last are there.
    expect(findPosts(second)).toHaveLength(1)
    // The next round starts with none of these posts, or its counts would be too high.
    for (const { id } of findPosts('Les crocus sortent')) server.posts.all.remove(id)
  }
})

test('a post that arrives while its draft is taken up again is there once', async ({ open, server }) => {
  const page = await open('employee', feed('garden'))
  const findPosts = () => server.posts.all.filter(({ content }) => content?.includes('Les crocus sortent') ?? false)
  const takeUp = () => page.getByRole('button', { name: 'La modifier' }).click()
  // Leaves a post under way and the composer open again, and returns the function that lets the
  // post arrive. That function resolves only when the post is on the server, the page's note of
  // unanswered writes is back to '{}', and the route is gone, so that the next press meets an
  // ordinary line.
  const startAgain = async () => {
    await startWriting(page)
    await write(page, 'Les crocus sortent')
    const letArrive = await holdBack(page, /\/api\/posts(\?|$)/)
    await publish(page)
    await composer(page).getByRole('button', { name: 'Fermer' }).click()
    await startWriting(page)
    return async () => {
      letArrive()
      await expect.poll(() => findPosts().length).toBe(1)
      await page.waitForFunction(() => localStorage.getItem('quorvel.unanswered') === '{}')
      await page.unroute(/\/api\/posts(\?|$)/)
    }
  }

  // First order: the draft is taken up, and the post arrives while it is open. Pressing again with
  // unchanged words must add nothing.
  const arriveLate = await startAgain()
  await takeUp()
  await arriveLate()
  await publish(page)
  await expect(composer(page)).toBeHidden()
  expect(findPosts()).toHaveLength(1)

  for (const { id } of findPosts()) server.posts.all.remove(id)
  // Second order: the post arrives while the draft is merely offered. Taking it up then has to
  // show an empty field, for nothing is left to send.
  const arriveEarly = await startAgain()
  // Waits until the composer has said that the post is still under way. Without this the post
  // could arrive first, and a different case would be tested.
  await page.getByText("Votre actualité n'est pas encore partie").waitFor()
  await arriveEarly()
  await takeUp()
  await expect(page.getByText('Votre premier envoi est bien arrivé')).toBeVisible()
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
  expect(findPosts()).toHaveLength(1)
})

test('a post that has arrived is no draft after a reload, and the same words are another post', async ({
  open,
  server,
}) => {
  const page = await open('employee', feed('garden'))
  const findPosts = () => server.posts.all.filter(({ content }) => content?.includes('Premier semis') ?? false)
  // Leaving a page with unsent words may raise a question, which would be in the way of `goto`;
  // each one is accepted.
  page.on('dialog', (dialog) => dialog.accept())
  await startWriting(page)
  await settle(page) // the editor itself writes the text in its own way, once it has come
  await write(page, 'Premier semis')
  const line = await loseAnswer(page, 'POST', /\/posts$/)
  await publish(page)
  // The page may be left only once the post is stored; otherwise there would be no arrival to find
  // out about on return.
  await line.isStored()
  await page.goto('about:blank') // it is closed before anybody knows
  await line.restore()
  await page.goto(feed('garden'))
  await startWriting(page)
  await expect(page.getByText('Votre premier envoi est bien arrivé')).toBeVisible()
  await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('')
  // With the first post removed, the last count speaks of the second alone. If equal words were
  // taken for the same post, it would be 0.
  for (const { id } of findPosts()) server.posts.all.remove(id)
  await write(page, 'Premier semis')
  await publish(page)
  await expect(composer(page)).toBeHidden()
  expect(findPosts()).toHaveLength(1)
})

// The same test runs twice, the second time with `leaveOutSecure` changing the page's
// surroundings.
for (const [where, leavesOut] of [
  ['in a browser', null],
  ['in the application for iPhones', leaveOutSecure],
] as const)
  test(`what is written ${where} while the page asks after an earlier post is kept beside its draft`, async ({
    open,
    server,
  }) => {
    const page = await open('employee')
    // An init script runs from the next navigation on, before the page's own code. It is therefore
    // added ahead of `goto`, and it applies again when the page comes back from about:blank.
    if (leavesOut) await page.addInitScript(leavesOut)
    await page.goto(feed('garden'))
    page.on('dialog', (dialog) => dialog.accept())
    await startWriting(page)
    await settle(page)
    await write(page, 'Premier semis')
    await page.route(/\/api\/posts$/, () => {}) // it never arrives
    await publish(page)
    // The page may be left only after it has put the post down in its storage; that note is what
    // makes it ask about the post later.
    await page.waitForFunction(() => localStorage.getItem('quorvel.unanswered')?.includes('semis'))
    await page.goto('about:blank')
    await page.unroute(/\/api\/posts$/)
    await page.goto(feed('garden'))
    await settle(page)

    // Holds the answer to the question whether the earlier post arrived, so that all three texts
    // below are written while this is undecided.
    const letAnswer = await holdBack(page, /\/api\/users\/posts/)
    // Opening the composer is what sends the question, so the wait for it is set up first; set up
    // afterwards, it could miss a quick request. Writing begins only once the question is out.
    async function writeMeanwhile(text: string) {
      const asked = page.waitForRequest(/\/api\/users\/posts/)
      await startWriting(page)
      await asked
      await write(page, text)
    }
    const readDrafts = () => page.evaluate(() => localStorage.getItem('quorvel.editor.drafts'))
    // Three texts meet three ends: this one is closed, the next is sent, and the last still stands
    // in the composer when the answer comes.
    await writeMeanwhile('Close entre-temps')
    await composer(page).getByRole('button', { name: 'Fermer' }).click()
    // In the stored text 'semis' has to come before 'Close': the new draft stands beside the old
    // one and does not overwrite it.
    await expect.poll(readDrafts).toMatch(/semis.*Close/)
    await writeMeanwhile('Partie entre-temps')
    // Only the question is held, not the address that takes posts, so this one is stored although
    // the other is still undecided.
    await publish(page)
    await expect(composer(page)).toBeHidden()
    expect(server.posts.all.filter(({ content }) => content?.includes('Partie entre-temps') ?? false)).toHaveLength(1)
    await writeMeanwhile('Restée entre-temps')
    await page.waitForTimeout(600) // drafts are saved after a short pause
    letAnswer()
    await page.getByRole('button', { name: 'Reprendre le brouillon' }).click()
    await expect(composer(page).getByRole('textbox', { name: 'Exprimez-vous !' })).toHaveText('Premier semis')
    // Taking up the old draft must not cost the text that was in the composer: it joins the others
    // as the third, while the one that was sent is not among them.
    await expect.poll(readDrafts).toMatch(/semis.*Close.*Restée/)
    expect(await readDrafts()).not.toContain('Partie')
  })

// Each kind brings its own way to fill, count and undo. `test.use` may stand only at the top of a
// file or in a describe block, so each test gets a block of its own, and the habit 'ids' applies
// to those that need it and no others.
for (const [name, kind] of Object.entries(kinds)) {
  const { who, address, method = 'POST', fill, count, undo, needsIds } = kind
  test.describe(needsIds ? 'where the server knows ids of writes' : 'everywhere', () => {
    if (needsIds) test.use({ habit: 'ids' })

    test(`${name} is there once when its answer was lost, and anew when it is done anew`, async ({ open, server }) => {
      // A path may be a function that looks ids up on the server, so it is worked out before the
      // page opens and kept for the second visit.
      const path = pathOf(kind, server)
      const page = await open(who, path)
      await fill(page)
      // Taken hold of after the filling, so that requests made while the form is filled in are not
      // the ones to lose their answer.
      const line = await loseAnswer(page, method, address)
      await send(page, kind)
      await line.isStored()
      await line.restore()
      // Nobody presses a second time here: with the line back, the page has to learn by itself
      // that the write has arrived.
      await findOut(page)
      await settle(page)
      // The right count is not enough. The person must not be left with a message about a lost
      // line, a colleague's change or a failure either.
      await expect(page.getByText(/Pas de réseau|par un collègue|plus disponible|n'a pas|Une erreur/)).toHaveCount(0)
      expect(count(server)).toBe(1)

      // Somebody takes it back: the same thing, done once more, is new.
      undo(server)
      await page.goto(path)
      await settle(page) // other servers are asked only then
      await fill(page)
      await send(page, kind)
      // After `undo` the count is 0. If the page or the server took this for the earlier write, it
      // would stay there.
      await expect.poll(() => count(server)).toBe(1)
    })
  })
}

// Every kind runs here with the usual habit, also those that need ids above: the write has not
// reached the server while the line is down, as the count of 0 shows.
for (const [name, kind] of Object.entries(kinds))
  test(`${name} that is pressed without a line is done when it is back, once`, async ({ open, server }) => {
    const { who, fill, count } = kind
    const path = pathOf(kind, server)
    const page = await open(who, path)
    await settle(page) // nobody's code is missing
    await fill(page)
    await page.context().setOffline(true)
    // The page has to have noticed that it is offline before the press, or the press could be
    // handled as an ordinary sending.
    await expect(page.getByText('Pas de réseau')).toBeVisible()
    await send(page, kind)
    await expect(page.getByText('votre envoi partira').first()).toBeVisible()
    expect(count(server)).toBe(0)
    await page.context().setOffline(false)
    // No second press: the return of the line has to be enough.
    await expect.poll(() => count(server)).toBe(1)
    await expect(page.getByText('Pas de réseau')).toHaveCount(0)
    await settle(page)
    await expect(page.getByText(/par un collègue|plus disponible|n'a pas|Une erreur|peut-être/)).toHaveCount(0)
    // The poll above stops at the first 1 it sees. A second sending would come later, so the count
    // is taken once more after the page has settled.
    expect(count(server)).toBe(1)
  })

test('a message that a closed page could not send is told by the next one, and waits in its box', async ({
  open,
  server,
}) => {
  const kind = kinds['a message']
  const first = await open('employee', pathOf(kind, server))
  const context = first.context()
  await kind.fill(first)
  await settle(first)
  await context.setOffline(true)
  await expect(first.getByText('Pas de réseau')).toBeVisible()
  await send(first, kind)
  // The stored note is all that carries the message over to the other page, so the first one is
  // closed only after it is written.
  await first.waitForFunction(() => localStorage.getItem('quorvel.pressed')?.includes('Taper un message'))
  const second = await context.newPage()
  // Closed while still offline; with the line back, this page could send the message itself, and
  // the next would have nothing to tell.
  await first.close()
  await context.setOffline(false)
  // An unrelated screen: the message is told wherever the person goes next, and the button in the
  // dialog leads back to its box.
  await second.goto('/blog')
  await second.getByRole('dialog').getByRole('button', { name: 'Taper un message' }).click()
  await expect(kind.last(second)).toHaveValue(`${words}\n`)
  // The message is put back into its box but not sent; whether it still should be is left to the
  // person.
  expect(kind.count(server)).toBe(0)
})

test.describe('where the server knows ids of writes', () => {
  test.use({ habit: 'ids' })

  test('a message outlives the page that has sent it: it stands in the conversation, once, and nothing is in the box', async ({
    open,
    server,
  }) => {
    const kind = kinds['a message']
    const { fill, count, undo, address } = kind
    const page = await open('employee', pathOf(kind, server))
    page.on('dialog', (dialog) => dialog.accept())
    const box = page.getByRole('textbox', { name: 'Taper un message' })
    // Two ways to be cut off. In the first round the message is stored and its answer lost; in the
    // second it never leaves, because the context is offline. The same checks have to hold after
    // both.
    for (const arrives of [true, false]) {
      await fill(page)
      // `line` is null in the offline round, so the `?.` calls below do nothing there. Going back
      // online changes nothing in the other round.
      const line = arrives ? await loseAnswer(page, 'POST', address) : null
      if (!line) await page.context().setOffline(true)
      await send(page, kind)
      await line?.isStored()
      await line?.restore()
      await page.context().setOffline(false)
      await page.reload()
      // Counted before and after the page has found out: the message may change from one under way
      // to a stored one in between, and must not stand there twice on either side of that.
      await expect(page.getByRole('log').getByText(words)).toHaveCount(1)
      await findOut(page)
      await expect(page.getByRole('log').getByText(words)).toHaveCount(1)
      await expect(box).toHaveValue('')
      expect(count(server)).toBe(1)
      // Takes the message back, so that the next round counts from 0 and starts with a
      // conversation without these words.
      undo(server)
    }
  })

  for (const [path, add] of [
    ['organizational-units', "Ajouter un groupe d'utilisateurs"],
    ['profile', 'Ajouter'],
    ['helpdesk/categories', 'Créer une catégorie'],
  ])
    test(`what is added to the list of ${path} stands there once`, async ({ open }) => {
      const page = await open('admin', `/admin/${path}`)
      await page.getByRole('main').getByRole('button', { name: add, exact: true }).click()
      await page.getByRole('dialog').getByRole('textbox').first().fill(words)
      // The pattern fits any address, so one line serves all three screens. It is set after the
      // dialog is filled in, just ahead of saving.
      const line = await loseAnswer(page, 'POST', /./)
      await inDialog(page, /^(Enregistrer|Sauvegarder)$/).click()
      await line.isStored()
      await line.restore()
      await expect(page.getByRole('dialog')).toHaveCount(0)
      await page.reload()
      // After the reload the list comes from the server: 0 would mean lost, 2 stored twice. Copies
      // that are in the page but not shown are left out of the count.
      await expect(page.getByRole('main').getByText(words, { exact: true }).filter({ visible: true })).toHaveCount(1)
    })
})

test('two windows each add a record while the server is slow: both are there, and nobody is asked to replace one', async ({
  open,
  server,
}) => {
  const first = await open('admin', '/admin/tips')
  const second = await first.context().newPage()
  await second.goto('/admin/tips')
  // The empty field is awaited before filling, so that the title goes into a fresh form and not
  // into one that still holds earlier words.
  const add = async (page: Page, title: string) => {
    await button(page, 'Créer une astuce').click()
    const field = page.getByRole('dialog').getByRole('textbox').first()
    await expect(field).toHaveValue('')
    await field.fill(title)
    await inDialog(page, /^(Enregistrer|Sauvegarder|Valider)/).click()
  }
  // Holds requests of the first window only. The record of the second is stored while the first is
  // still on its way.
  const letArrive = await holdBack(first, /\/api\/tips(\?|$)/)
  await add(first, `${words} ici`)
  await add(second, `${words} là`)
  await expect(second.getByText('Les changements ont bien été enregistrés.')).toBeVisible()
  await expect(second.getByRole('dialog')).toHaveCount(0)

  // The first window goes on with the next one.
  await first.keyboard.press('Escape')
  await first.keyboard.press('Escape')
  await expect(first.getByRole('dialog')).toHaveCount(0)
  await button(first, 'Créer une astuce').click()
  await expect(first.getByRole('dialog').getByRole('textbox').first()).toHaveValue('')
  // The late answer now meets a dialog that belongs to the next record. It has to be reported, and
  // its entry listed, without closing that dialog.
  letArrive()
  await expect(first.getByText('C’est bien enregistré')).toBeVisible()
  await expect(first.getByRole('dialog')).toBeVisible()
  await expect(first.getByText(`${words} ici`).filter({ visible: true }).last()).toBeVisible()
  // 2 means that neither record took the place of the other.
  expect(countIn('tips')(server)).toBe(2)
})

test('a comment whose deletion was stored is gone, although the answer was lost', async ({ open, server }) => {
  const { posts, people, discussions } = server
  const { id: userId } = people.byName('employee@demo.test')!
  // A post made for this test has no other comments, so the count at the end speaks of this
  // comment alone.
  const post = posts.add({ workspaceId: demoWorkspaces.garden, userId, content: 'Semis' })
  const page = await open('employee', `${feed('garden')}/post/${post.id}`)
  await button(page, 'Commenter').click()
  await page.getByRole('textbox', { name: 'Écrire un commentaire' }).fill(words)
  await button(page, 'Envoyer').click()
  const comment = page.getByRole('listitem').filter({ hasText: words })
  await comment.getByRole('button', { name: /action/ }).click()
  await inDialog(page, 'Supprimer').click()
  // Set only now, after the comment has been written and its deletion asked for: the confirming
  // press is what loses its answer.
  const line = await loseAnswer(page, 'DELETE', /\/comments\/\d+$/)
  await inDialog(page, 'Supprimer').click()
  await line.isStored()
  await line.restore()
  await expect(comment).toHaveCount(0)
  await expect(page.getByText("n'a pas pu")).toHaveCount(0)
  // A page that merely hid the comment would pass the checks above, so the server is asked too.
  expect(discussions.commentsOf('post', post.id)).toHaveLength(0)
})

/** They keep what is written over a reload: for good, or in this tab. */
const forms: Record<string, Omit<Kind, 'undo'> & { first: string | RegExp }> = {
  'an announcement': {
    who: 'manager',
    // The address needs the ids of the article and its category, which are looked up by title.
    path({ sharedDocuments }) {
      const { id, categoryId } = sharedDocuments.articles.find(({ title }) => title === 'Logo et couleurs')!
      return `/shared/documents/${categoryId}/article/${id}`
    },
    address: /\/push\/article\/\d+$/,
    async fill(page) {
      await button(page, 'Options').click()
      await button(page, 'Envoyer une notification push').click()
      await page.getByLabel('Contenu de la notification').fill(words)
    },
    first: 'Titre de la notification',
    last: (page) => inDialog(page, 'Envoyer'),
    // The test writes one fixed text into the `first` field, which is the title here. Notices to
    // the employee under that title are therefore the ones it has sent.
    count: ({ notices, people }) =>
      notices.of(people.byName('employee@demo.test')!.id).filter(({ title }) => title === 'lise@exemple.test').length,
  },
  'a gift for a friend': {
    who: 'employee',
    path: '/campaigns/product/running',
    address: /\/coupons\/submits$/,
    fill: (page) => button(page, 'Offrir un arbre').click(),
    first: /mail/,
    last: (page) => inDialog(page, 'Offrir un arbre'),
    // A submit may lack `emails`; the empty default lets `includes` answer false for it instead of
    // throwing.
    count: ({ campaigns }) =>
      campaigns.submits.filter(({ emails = [] }) => emails.includes('lise@exemple.test')).length,
  },
}

test.describe('where the server knows ids of writes', () => {
  test.use({ habit: 'ids' })

  for (const [name, form] of Object.entries(forms))
    test(`${name} that has arrived is no draft after a reload`, async ({ open, server }) => {
      const { who, address, fill, first, count } = form
      const page = await open(who, pathOf(form, server))
      // A locator is looked up again at each use, so this one finds the field before the reload
      // and in the newly opened dialog after it.
      const field = page.getByRole('dialog').getByLabel(first).first()
      page.on('dialog', (question) => question.accept())
      await fill(page)
      await field.fill('lise@exemple.test')
      const line = await loseAnswer(page, 'POST', address)
      await send(page, form)
      await line.isStored()
      await line.restore()
      await page.reload()
      // The form is opened again without typing anything; a draft that had been kept would show up
      // in the field.
      await fill(page)
      await expect(field).toHaveValue('')
      expect(count(server)).toBe(1)
    })
})

// Of two requests, the first has done its part, and the second fails.

const refuseNext = (page: Page, method: string, path: string) =>
  page.request.post('/test/answer', { data: { method, path, status: 500 } })

test('the date of the next call, and an account that is to be anonymous, are asked for until they have arrived', async ({
  open,
  server,
}) => {
  const { people } = server
  const { leads } = new Sponsorship(server)
  const employee = people.byName('employee@demo.test')!
  const lead = leads.find(({ ownerId, status }) => ownerId === employee.id && status === 1)!
  const page = await open('employee', `/palvoren/lead?id=${lead.id}`)
  await button(page, 'Changer le statut').click()
  await button(page, 'Prendre des nouvelles').click()
  const date = page.getByRole('dialog').getByRole('combobox')
  await date.fill('15/03/2031')
  await date.press('Tab')
  // Only the request for the date is answered with 500. The dialog has to stay open with the date
  // in it, so that pressing the same button again can finish the work.
  await refuseNext(page, 'PUT', `/sponsorship/lead/recontact/${lead.id}`)
  await inDialog(page, 'Valider').click()
  await expect(page.getByRole('dialog')).toContainText("Une erreur s'est produite")
  // The field may write the date in its own way, so just the day and the year are matched.
  await expect(date).toHaveValue(/15.+2031/)
  await inDialog(page, 'Valider').click()
  // Typed day first, stored year first: 15/03/2031 becomes 2031-03-15.
  await expect.poll(() => leads.get(lead.id)!.re_contact_at).toContain('2031-03-15')

  const person = people.all.find(({ last_name }) => last_name === 'Haddad')!
  const admin = await open('admin', `/admin/users?search=${person.last_name}`)
  await button(admin, /^Désactiver l'utilisateur/)
    .first()
    .click()
  await inDialog(admin, 'Désactiver').click()
  // Again one request is refused, and the same button is pressed a second time in the dialog that
  // stayed open.
  await refuseNext(admin, 'PUT', `/users/${person.id}/anonymize`)
  await inDialog(admin, 'Rendre anonyme').click()
  await expect(admin.getByRole('dialog')).toContainText("Une erreur s'est produite")
  await inDialog(admin, 'Rendre anonyme').click()
  await expect(admin.getByText("L'utilisateur a bien été désactivé")).toBeVisible()
  // The changed name on the server proves what the message on the screen only says.
  expect(people.all.get(person.id)!.last_name).not.toBe('Haddad')
})

/**
 * True when no follow-up write is noted any more. A missing item gives null, which becomes the
 * empty string; that and '{}' match, and any other content means something is still to be sent.
 */
const isCompleted = (page: Page) =>
  page.evaluate(() => /^({})?$/.test(localStorage.getItem('quorvel.completions.drafts') ?? ''))

test('the words to an author arrive by themselves', async ({ open, server }) => {
  const page = await open('manager', '/posts/review')
  const isSettled = () => isCompleted(page)
  await button(page, 'Refuser').first().click()
  await inDialog(page, 'Demander des modifications').click()
  await page.getByLabel("Vos consignes pour l'auteur").fill(words)
  const line = await loseAnswer(page, 'POST', /\/posts\/comments$/)
  await inDialog(page, 'Envoyer').click()
  await line.isStored()
  // The server has the words, but the page can't know it yet, so its note has to remain. This also
  // gives the poll below its meaning, which would pass at once if nothing had ever been noted.
  expect(await isSettled()).toBe(false)
  await line.restore()
  await expect.poll(isSettled).toBe(true)
  expect(countIn('comments')(server)).toBe(1)
})

test.describe('where the server can say that it has nothing', () => {
  test.use({ habit: 'ids' })

  test('the comment that tells of a status arrives by itself', async ({ open, server }) => {
    const { posts, discussions } = server
    const page = await open('manager')
    // Published and not yet closed, because the test marks it as resolved through its status
    // button.
    const post = posts.all.find(
      (one) => one.workspaceId === demoWorkspaces.works && posts.isPublished(one) && !posts.isClosed(one),
    )!
    const count = () => discussions.commentsOf('post', post.id).length
    // The post may have comments already, so the test looks for one more and not for a fixed
    // number.
    const before = count()
    await page.goto(`${feed('works')}/post/${post.id}`)
    const isTold = /\/comments\/posts\/statuses/
    // Aborted, this request never reaches the server, unlike one whose answer is lost. The pattern
    // fits the comment about the status only, so the other requests go through.
    await page.route(isTold, (route) => route.abort())
    // Set up before the presses that cause the request, or it could be missed.
    const isTried = page.waitForRequest(isTold)
    await button(page, 'Modifier le statut').first().click()
    await inDialog(page, 'Marquer comme résolu').click()
    await inDialog(page, 'Continuer sans réponse').click()
    await isTried
    expect(count()).toBe(before)
    await page.unroute(isTold)
    // Nobody presses anything after this: the reloaded page has to send the comment from what it
    // had kept, and then clear its note.
    await page.reload()
    await expect.poll(count).toBe(before + 1)
    await expect.poll(() => isCompleted(page)).toBe(true)
  })
})
