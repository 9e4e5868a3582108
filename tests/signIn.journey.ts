/*
 * Plays the ways in and out of the app: by password, by token, with an outdated session, and after
 * a session is lost. Most tests open a page with nobody signed in, fill the form through the
 * shared helpers and check where the app leads and what the browser's storages or the server still
 * give away. Several first change the conditions, by holding, failing or altering requests,
 * removing cookies or moving the clock. Such a change has to be in place before the request that
 * should meet it, so the order of route, reload and submit matters.
 */
import type { Page, Route } from '@playwright/test'
import { demoPassword, desktop, emailOf, expect, phone, settle, test } from './fixtures'

/**
 * Fills the form without sending it, so that a test can choose between Enter, a click and a double
 * click. The defaults are the employee's valid details.
 */
async function fillIn(page: Page, password = demoPassword, email = emailOf('employee')) {
  await page.getByLabel('Adresse email').fill(email)
  await page.getByLabel('Mot de passe').fill(password)
}
const submit = (page: Page) => page.getByRole('button', { name: 'Se connecter' }).click()
const signInForm = (page: Page) => page.getByRole('tab', { name: 'Se connecter', selected: true })

/**
 * The word stands first in the menu and then in the dialog that confirms it. Waiting for the form
 * at the end lets a caller navigate at once without cutting the sign-out short.
 */
async function signOut(page: Page) {
  await page.getByRole('button', { name: 'Ouvrir mon menu' }).click()
  await page.getByText('Déconnexion').click()
  await page.getByRole('dialog').getByRole('button', { name: 'Déconnexion' }).click()
  await expect(signInForm(page)).toBeVisible()
}

test('a colleague signs in, comes back after a reload, and signs out', async ({ open }) => {
  const page = await open(null, '/posts', phone)
  await expect(page).toHaveURL(/\/login$/)
  const button = page.getByRole('button', { name: 'Se connecter' })
  await expect(button).toBeDisabled()
  await fillIn(page)
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/\/posts$/)

  await page.reload()
  await expect(page).toHaveURL(/\/posts$/)
  await page.goto('/login')
  await expect(page).toHaveURL(/\/posts$/)

  await signOut(page)
  // Loads the app afresh, which shows that nothing left in the browser signs the person in again.
  await page.goto('/posts')
  await expect(signInForm(page)).toBeVisible()
})

test('the next person at the same computer finds nothing of the one before', async ({ open, server }) => {
  const [employee, external] = (['employee', 'external'] as const).map((who) => server.people.byName(emailOf(who))!)
  // Takes a picture from the chat that the employee may read. The next check makes sure that the
  // external person may not, or the refusal near the end would prove nothing.
  const picture = server.chat.messages
    .all()
    .map(({ attachmentId }) => server.files.attachments.get(attachmentId))
    .find((file) => file?.type.startsWith('image/') && server.files.mayRead(file, employee))!
  expect(server.files.mayRead(picture, external)).toBe(false)
  const address = `/api/download/attachments/${picture.id}/internal.json`

  const page = await open(null, '/identity?state=mobile')
  // Listening starts before the click, since a quick response could otherwise pass unnoticed.
  const exchange = page.waitForResponse(/login\/sso\/token/)
  await page.getByLabel(employee.full_name).check()
  await page.getByRole('button', { name: 'Continuer' }).click()
  const { token } = await (await exchange).json()
  await expect(page).toHaveURL(/\/posts$/)
  // A second tab of the same context shares cookies and local storage with the first, but has its
  // own session storage.
  const other = await page.context().newPage()
  await other.goto(address)
  await expect(other.getByRole('img')).toBeVisible()
  // Leaves the picture, so that going back after the sign-out has to ask for it again instead of
  // showing what the tab still had.
  await other.goto('/mailbox')
  await signOut(page)
  await expect(page).toHaveTitle('Quorvel')
  await other.goBack()
  await expect(other.getByText('Not signed in')).toBeVisible()
  // The token from the first sign-in must not open a new session after the sign-out.
  await page.goto(`/magic?user_token=${token}`)
  await expect(signInForm(page)).toBeVisible()

  // Not remembered, and after a reload all the same: each keeps the person's widgets in another place.
  await fillIn(page, demoPassword, external.email)
  await page.getByRole('switch', { name: 'Souviens-toi de moi' }).uncheck()
  await submit(page)
  // Answers for local storage first and session storage second: [false, true] means that just the
  // session storage holds the widgets.
  const findWidgets = () =>
    page.evaluate(() => [localStorage, sessionStorage].map((storage) => 'quorvel.homepage' in storage))
  await expect.poll(findWidgets).toEqual([false, true])
  await page.reload()
  await expect.poll(findWidgets).toEqual([true, true])
  await other.goto(address)
  await expect(other.getByText('Access denied')).toBeVisible()
  await signOut(page)
  // One look is enough here, because `signOut` has already waited for the form. By then both
  // storages must have been emptied.
  expect(await findWidgets()).toEqual([false, false])
})

test('five wrong passwords lock the sign-in for half an hour, whatever the browser keeps', async ({ open, clock }) => {
  const page = await open(null, '/login')
  await fillIn(page, 'wrong')
  await page.getByRole('switch', { name: 'Souviens-toi de moi' }).uncheck()
  // The fields stay filled, so each round sends the same wrong password. Waiting for its own
  // number, from 4 down to 0, keeps a round from clicking before the previous answer is there.
  for (const left of [4, 3, 2, 1, 0]) {
    await submit(page)
    await expect(page.getByText(`${left} essai(s) restant(s)`)).toBeVisible()
  }
  // The toast goes, but the field still describes the mistake until somebody types.
  await expect(page.locator('.toasts')).toHaveText('')
  const password = page.getByLabel('Mot de passe')
  await expect(password).toHaveAccessibleDescription(/incorrect/)
  await password.fill('other')
  await expect(password).toHaveAccessibleDescription('')
  // The reload discards what the page had in memory, and the right password is still refused.
  await page.reload()
  await fillIn(page)
  await submit(page)
  await expect(page.getByText('Réessayez dans 30 minute(s)')).toBeVisible()

  // 31 minutes are 1,860,000 ms, just past the lock of 30. The form still holds the right password
  // from before.
  await clock.forward(31 * 60_000)
  await submit(page)
  await expect(page).toHaveURL(/\/posts$/)
  expect(await page.evaluate(() => localStorage.getItem('quorvel.connectionAttempts'))).toBeNull()
})

test('without cookies, the right password is not called wrong', async ({ open }) => {
  const page = await open(null, '/login')
  // The real server accepts the password, but the browser gets the answer without its cookie.
  // `route.fetch` stores cookies in the context by itself, so these have to be cleared as well.
  await page.route('**/api/login_check*', async (route) => {
    const response = await route.fetch()
    await page.context().clearCookies()
    const { 'set-cookie': _refused, ...headers } = response.headers()
    await route.fulfill({ response, headers })
  })
  await fillIn(page)
  await submit(page)
  await expect(page.getByText('Autorisez les cookies')).toBeVisible()
  await expect(page.getByText('essai(s) restant(s)')).toHaveCount(0)
})

test('the button says that the sign-in is under way, also while its code comes; a second press sends nothing', async ({
  open,
}) => {
  const page = await open(null, '/login')
  let requests = 0
  await page.route('**/api/login_check*', async (route) => {
    requests++
    // The delay leaves time for a second press to send another request, if the button let it.
    await new Promise((resolve) => setTimeout(resolve, 300))
    await route.continue()
  })
  let letGo = () => {}
  // Hands the promise's resolver to the test, which thereby decides when the script may arrive.
  const held = new Promise<void>((resolve) => (letGo = resolve))
  const code = page.waitForRequest('**/assets/entrance-*.js')
  await page.route('**/assets/entrance-*.js', async (route) => {
    await held
    await route.continue()
  })
  // The script may have been loaded by the first visit. The reload requests it again, now through
  // the route that holds it, and the next line waits until that has happened.
  await page.reload()
  await code
  await fillIn(page)
  const button = page.getByRole('button', { name: 'Se connecter' })
  // Both clicks fall in the time when the script is still held, so the page has to remember one
  // sign-in and not two.
  await button.dblclick()
  await expect(button).toHaveAttribute('aria-busy', 'true')
  letGo()
  await expect(page).toHaveURL(/\/posts$/)
  expect(requests).toBe(1)
})

test.describe('at the start', () => {
  test('a session that has run out is renewed once, or ends at the sign-in page', async ({ open, server }) => {
    const page = await open(null, '/login', desktop)
    // Signs in without the form, just to get a refresh token. Requests of the page share its
    // cookies, so the session cookie is overwritten below.
    const answer = await page.request.post('/api/login_check', {
      data: { _username: emailOf('employee'), _password: demoPassword },
    })
    const { refresh_token } = await answer.json()
    const cookie = { name: 'quorvel_session', value: 'outdated', url: server.url }
    await page.context().addCookies([cookie])
    // The token is stored as JSON, that is, with quotation marks around it.
    await page.evaluate((token) => localStorage.setItem('quorvel.refreshToken', JSON.stringify(token)), refresh_token)
    await page.goto('/posts')
    await expect(page.getByRole('article').first()).toBeVisible()

    // The same outdated cookie once more: this time no renewal follows.
    await page.context().addCookies([cookie])
    await page.reload()
    await expect(signInForm(page)).toBeVisible()
  })

  for (const status of [500, null])
    test(`after ${status ?? 'no answer'} the page starts again by itself, or at once`, async ({ open }) => {
      const page = await open('employee')
      await expect(page).toHaveURL(/\/posts$/)
      // A status is sent as an empty answer, while null breaks the connection off.
      const answer = (route: Route) => (status ? route.fulfill({ status }) : route.abort())
      const history = '**/api/users/login/history*'
      await page.route(history, answer)
      await page.reload()
      const failure = page.getByText('Erreur de chargement')
      await expect(failure).toBeVisible()
      // The button has to load the whole page anew, and the `load` event proves it. The failure
      // shows again because the route is still in place.
      const again = page.waitForEvent('load')
      await page.getByRole('button', { name: 'Rafraîchir la page' }).click()
      await again
      await expect(failure).toBeVisible()
      // Nobody presses anything from here on, so the page must have tried again by itself.
      await page.unroute(history)
      await expect(failure).toBeHidden()
      await expect(page.getByRole('article').first()).toBeVisible()
    })
})

test('a lost session leads back to where one was, and nobody else there', async ({ open }) => {
  const page = await open(null, '/login')
  await fillIn(page)
  await submit(page)
  await page.getByRole('button', { name: 'Notifications' }).waitFor()
  await page.goto('/stacked')
  await expect(page.getByRole('article').first()).toBeVisible()
  await settle(page)
  // Just the cookies go. What the client keeps in its storages stays, so it still believes that
  // somebody is signed in.
  const end = () => page.context().clearCookies()
  await end()
  await page.getByRole('button', { name: 'Notifications' }).click()
  await expect(page.getByText('Vous avez été déconnecté')).toBeVisible()
  await fillIn(page)
  await submit(page)
  await expect(page).toHaveURL(/\/stacked$/)

  // The client notices the end of the session when it opens an address, here of a screen whose code isn't loaded yet.
  await end()
  // The search is for "serre & pots". Its %26 must survive the detour, since a bare & would cut
  // the query in two.
  await page.goto('/search/posts?q=serre%20%26%20pots')
  await fillIn(page)
  await submit(page)
  await expect(page).toHaveURL(/\/search\/posts\?q=serre%20%26%20pots$/)

  await end()
  await page.reload()
  // Somebody else signs in where the employee's session ended, and gets the posts instead of the
  // employee's search.
  await fillIn(page, demoPassword, emailOf('manager'))
  await submit(page)
  await expect(page).toHaveURL(/\/posts$/)
})
