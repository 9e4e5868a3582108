/*
 * Drives the sign-up, sign-in and password pages in a browser and judges them by what they show
 * and where they end up. Tests that start signed out fill the forms through the small helpers
 * below, and several take their links from the mailbox page, as a reader of mail would. States
 * that would take long to reach by hand are set directly on `server`: flags, people and tokens.
 * Labels are matched in French, so a changed wording fails a test even where the behaviour stays
 * the same.
 */
import type { Page } from '@playwright/test'
import { demoPassword, emailOf, expect, loseAnswer, phone, test } from './fixtures'

/**
 * Its length matters: with 12 characters it just meets the minimum of 12 that the reset test sets.
 * The test with a minimum of 20 adds 15 more, which makes 27.
 */
const password = 'Un-nouveau-1'
/**
 * `exact` makes a text match the whole name; a regular expression is matched as it stands. The
 * click waits until the button is enabled, so a form that is still being checked doesn't need a
 * wait of its own.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name, exact: true }).click()

/**
 * Stops after the press, since callers expect different outcomes: a refusal, a demand for a new
 * password, or the posts. People whose password is still the demo one need it passed as `typed`.
 */
async function signIn(page: Page, email: string, typed = password) {
  await page.getByLabel('Adresse email').fill(email)
  await page.getByLabel('Mot de passe', { exact: true }).fill(typed)
  await press(page, 'Se connecter')
}

/**
 * The second field is found by the start and the end of its label, because the words between
 * differ from form to form. The pattern doesn't match the confirmation of an e-mail address, which
 * stands in the same form at registration.
 */
async function choosePassword(page: Page, label: string, typed = password) {
  await page.getByLabel(label, { exact: true }).fill(typed)
  await page.getByLabel(/^Confirm.*mot de passe/).fill(typed)
}

/**
 * Leaves the page wherever the link leads. With several links of that name the first is taken, so
 * calling it again without a new mail follows a link that has been used, which the test of the
 * forgotten password relies on.
 */
async function followMail(page: Page, label: string) {
  await page.goto('/mailbox')
  await page.getByRole('link', { name: label }).first().click()
}

test('an employee registers, confirms the address by mail, and signs in', async ({ open }) => {
  const page = await open(null, '/login', phone)
  await page.getByRole('tab', { name: 'Créer un compte' }).click()
  await press(page, /matricule/)
  await page.getByLabel('Prénom').fill('Margaux')
  await page.getByLabel('Nom', { exact: true }).fill('Tessier')
  // A number that isn't known is refused first. What was typed before must survive that, since
  // just the number is filled in again.
  await page.getByLabel('Matricule').fill('00000')
  await page.getByRole('switch').check()
  await press(page, 'Vérifier mes informations')
  await expect(page.getByText('Nous ne vous trouvons pas')).toBeVisible()
  await page.getByLabel('Matricule').fill('48213')
  await press(page, 'Vérifier mes informations')

  const create = page.getByRole('button', { name: 'Créer mon compte' })
  // Without `exact` this would also find the confirmation field, whose label contains the same
  // words, and Playwright refuses to fill when two fields match.
  await page.getByLabel('Adresse email', { exact: true }).fill('margaux@orival.test')
  await page.getByLabel("Confirmation de l'adresse email").fill('margot@orival.test')
  await choosePassword(page, 'Mot de passe')
  await expect(create).toBeDisabled()
  await page.getByLabel("Confirmation de l'adresse email").fill('margaux@orival.test')
  await create.click()
  await expect(page.getByText('margaux@orival.test')).toBeVisible()

  // The password is right, but the address isn't confirmed yet, so the account must still be
  // closed. The same sign-in succeeds after the mailed link.
  await page.getByRole('tab', { name: 'Se connecter' }).click()
  await signIn(page, 'margaux@orival.test')
  await expect(page.getByText('Votre compte est désactivé')).toBeVisible()

  await followMail(page, 'Confirmer mon adresse')
  await expect(page.getByText('Votre adresse email est validée')).toBeVisible()
  await expect(page).toHaveURL(/\/login$/)
  await signIn(page, 'margaux@orival.test')
  await expect(page).toHaveURL(/\/posts$/)
})

test('somebody from outside is told to confirm the address too, and keeps what a failed call left', async ({
  open,
  server,
}) => {
  const page = await open(null, '/login?view=registration')
  await press(page, /Je ne travaille pas/)
  await page.getByLabel('Prénom').fill('Ada')
  await page.getByLabel('Nom', { exact: true }).fill('Morel')
  await page.getByLabel('Adresse email').fill('ada@ailleurs.test')
  await choosePassword(page, 'Mot de passe')
  await page.getByRole('switch').check()
  // Makes the server answer the registration with an error. The form isn't filled again before the
  // later presses, so they succeed only if the page has kept its fields.
  await page.request.post('/test/answer', { data: { path: '/users/registration', status: 500 } })
  await press(page, 'Créer mon compte')
  await expect(page.getByText("Votre demande n'a pas abouti")).toBeVisible()
  // The page was loaded while registration was open and still shows the form, so this refusal has
  // to come from the answer to the press.
  server.settings.setFlag('IS_CLOSED_FOR_EXTERNAL', true)
  await press(page, 'Créer mon compte')
  await expect(page.getByText('Les inscriptions sont fermées.')).toBeVisible()
  server.settings.setFlag('IS_CLOSED_FOR_EXTERNAL', false)
  await press(page, 'Créer mon compte')
  await expect(page.getByText('ada@ailleurs.test')).toBeVisible()
})

test('a platform closed to outsiders offers them no account, and asks employees only for what it lacks', async ({
  open,
  server,
}) => {
  // Set before the page opens, so that the choice is already missing when the first buttons
  // appear.
  server.settings.setFlag('IS_CLOSED_FOR_EXTERNAL', true)
  const page = await open(null, '/login?view=registration')
  await expect(page.getByRole('button', { name: /matricule/ })).toBeVisible()
  await expect(page.getByRole('button', { name: /Je ne travaille pas/ })).toHaveCount(0)
  await press(page, /adresse e-mail professionnelle/)
  // The next line types into whatever has the focus, so this check is also what makes the typing
  // land in the right field.
  await expect(page.getByLabel('Adresse email')).toBeFocused()
  await page.keyboard.type('bilal.ferhat@orival.test')
  await page.getByRole('switch').check()
  await press(page, 'Vérifier mes informations')
  await expect(page.getByText('Pour finir, choisissez votre mot de passe')).toBeVisible()
})

test('a forgotten password: the mailed link signs in once and asks for a new one', async ({ open }) => {
  const page = await open(null, '/login', phone)
  await press(page, 'Mot de passe oublié ?')
  await page.getByLabel('Adresse email').fill(emailOf('employee'))
  await press(page, 'Recevoir le lien')
  await expect(page.getByText("L'email de réinitialisation est envoyé")).toBeVisible()

  await followMail(page, 'Me connecter')
  const dialog = page.getByRole('dialog', { name: 'Modifier mon mot de passe' })
  // Whoever came by the mailed link can't be asked for a password they have forgotten.
  // `toBeHidden` also passes while the dialog is absent; the filling of the new password that
  // follows proves that it is there.
  await expect(dialog.getByLabel('Mot de passe actuel')).toBeHidden()
  await choosePassword(page, 'Nouveau mot de passe')
  await press(page, 'Valider')
  await expect(dialog).toBeHidden()
  await expect(page).toHaveURL(/\/posts$/)

  // The parameter alone isn't enough to skip the current password.
  await page.goto('/posts?askChangePassword=true')
  await expect(dialog.getByLabel('Mot de passe actuel')).toBeVisible()

  // Ends the session, so that the second visit depends on the link alone. The sign-in after it
  // uses the new password, which shows that the change was stored.
  await page.context().clearCookies()
  await followMail(page, 'Me connecter')
  await expect(page.getByText("Ce lien de connexion n'est pas valide")).toBeVisible()
  await signIn(page, emailOf('employee'))
  await expect(page).toHaveURL(/\/posts$/)
})

test("mailed links never lead silently into a colleague's account that is open on the same computer", async ({
  open,
  server,
}) => {
  const { people, sessions } = server
  const manager = people.byName(emailOf('manager'))!
  const employee = people.byName(emailOf('employee'))!
  const colleague = await open('employee')
  // A second page of the same browser context shares its cookies, so the colleague's account is
  // already open when the links are followed.
  const page = await colleague.context().newPage()
  const question = page.getByRole('heading', { name: 'Le compte de Camille Roussel est ouvert ici' })
  const dialog = page.getByRole('dialog', { name: 'Modifier mon mot de passe' })
  // Asks the server whose session the cookies carry, because the page could show one account while
  // another is signed in. It polls, as a change of account may still be under way.
  const isIn = async (email: string) =>
    expect.poll(async () => (await (await page.request.get('/api/user/information')).json()).email).toBe(email)

  // A confirmation counts whoever is signed in.
  const fresh = people.add({
    email: 'margaux@orival.test',
    first_name: 'Margaux',
    last_name: 'Tessier',
    enabled: false,
  })
  await page.goto(`/login?validation_token=${sessions.createToken('validation', fresh)}`)
  await expect(question).toBeVisible()
  await expect(page.getByText('Votre adresse email est validée')).toBeVisible()
  // The confirmation has been carried out while the question about the open account is still
  // unanswered.
  expect(fresh.enabled).toBe(true)
  await press(page, "C'est mon compte")
  await expect(page).toHaveURL(/\/posts$/)
  await isIn(employee.email)

  // The account has to change only after the press, yet the token must be out of the address while
  // the question still stands.
  await page.goto(`/magic?user_token=${sessions.createToken('connection', manager)}`)
  await expect(question).toBeVisible()
  await expect(page).not.toHaveURL(/token/)
  await press(page, 'Changer de compte')
  await expect(dialog).toBeVisible()
  await isIn(manager.email)

  // By now the manager is signed in, so the question names that account. Keeping to one's own
  // account leads to the form here, and the new password is then used to sign in as the employee.
  await page.goto(`/reset/${sessions.createToken('reset', employee)}`)
  await expect(page.getByRole('heading', { name: 'Le compte de Nicolas Ferrand est ouvert ici' })).toBeVisible()
  await press(page, "C'est mon compte")
  await choosePassword(page, 'Nouveau mot de passe')
  await press(page, 'Modifier mon mot de passe')
  await signIn(page, employee.email)
  await expect(page).toHaveURL(/\/posts$/)
  await isIn(employee.email)
})

test("a reset link sets a new password once, by the platform's own rules", async ({ open, server }) => {
  server.settings.setFlag('MANAGE_PASSWORD_RULES_FROM_ADMIN', true)
  server.settings.setText('PASSWORD_MIN_LENGTH', 12)
  const person = server.people.byName(emailOf('employee'))!
  const address = `/reset/${server.sessions.createToken('reset', person)}`
  const page = await open(null, address)
  await expect(page.getByText('Au moins 12 caractères')).toBeVisible()
  // 10 characters against a minimum of 12. The refusal must not use up the link, since the next
  // attempt on the same page succeeds.
  await choosePassword(page, 'Nouveau mot de passe', 'trop-court')
  await press(page, 'Modifier mon mot de passe')
  await expect(page.getByText("Ce mot de passe n'est pas assez solide")).toBeVisible()
  await choosePassword(page, 'Nouveau mot de passe')
  await press(page, 'Modifier mon mot de passe')
  await expect(page).toHaveURL(/\/login$/)

  // The form opens again with a used link; the refusal comes when it is sent.
  await page.goto(address)
  await choosePassword(page, 'Nouveau mot de passe', demoPassword)
  await press(page, 'Modifier mon mot de passe')
  await expect(page.getByText('Demandez un nouveau lien')).toBeVisible()
})

test('a new password whose answer was lost: whoever presses again signs in with it', async ({ open, server }) => {
  const person = server.people.byName(emailOf('employee'))!
  const page = await open(null, `/reset/${server.sessions.createToken('reset', person)}`)
  await choosePassword(page, 'Nouveau mot de passe')
  // Has to be in place before the press. `isStored` then waits until the server has taken the new
  // password, so that the second press really meets a link that is used up and not a first
  // attempt.
  const line = await loseAnswer(page, 'POST', /\/users\/reset\/password$/)
  await press(page, 'Modifier mon mot de passe')
  await line.isStored()
  await expect(page.getByText('La connexion est perdue')).toBeVisible()
  await line.restore()
  await press(page, 'Modifier mon mot de passe')
  await expect(page.getByText('Connectez-vous avec votre nouveau mot de passe')).toBeVisible()
  await signIn(page, emailOf('employee'))
  await expect(page).toHaveURL(/\/posts$/)
})

test('the company portal signs in; an answer that nobody asked for does not', async ({ open, server }) => {
  const page = await open(null, '/login')
  const person = server.people.byName(emailOf('employee'))!
  // The token itself is made for a real employee. What is wrong is `state`, which this browser
  // hasn't given out, so the sign-in must fail on that alone.
  await page.goto(`/redirect?state=forged#access_token=${server.sessions.createToken('identity', person)}`)
  await expect(page.getByText("Nous n'avons pas réussi à vous authentifier")).toBeVisible()
  await expect(page).toHaveURL(/\/login$/)

  // Waiting for the popup starts together with the navigation, because a window that opened before
  // anybody listened would be missed.
  const [portal] = await Promise.all([page.waitForEvent('popup'), page.goto('/login?openSSO=1')])
  await portal.getByRole('button', { name: 'Continuer' }).click()
  await expect(portal).toHaveURL(/\/posts$/)
})

test('a token leaves the address as soon as it is read, whatever becomes of it', async ({ open }) => {
  const page = await open(null, '/login')
  const links = {
    '/login?validation_token=secret': '/api/validate/employee',
    '/magic?user_token=secret': '/api/user/information',
    '/redirect?state=mobile#access_token=secret': '/api/login/sso/token',
  }
  for (const [link, path] of Object.entries(links)) {
    // With the call left open, neither success nor failure can clean the address: the token has to
    // be gone before any answer. The request is awaited from before the navigation, so that a
    // quick one isn't missed.
    await page.route(`**${path}**`, () => {}) // no answer ever comes
    const request = page.waitForRequest(`**${path}**`)
    await page.goto(link)
    expect((await (await request).allHeaders()).referer).not.toContain('secret')
    await expect(page).not.toHaveURL(/secret/)
  }
})

test('a password that no longer meets the rules is changed before anything else', async ({ open, server }) => {
  const page = await open(null, '/login')
  // The rules change after the first load, hence the reload: the demo password was fine until now
  // and is too short for 20 characters.
  server.settings.setFlag('MANAGE_PASSWORD_RULES_FROM_ADMIN', true)
  server.settings.setText('PASSWORD_MIN_LENGTH', 20)
  await page.reload()
  await signIn(page, emailOf('employee'), demoPassword)
  await expect(page.getByText('ne respecte plus les règles')).toBeVisible()
  // Nobody is signed in until the request is answered.
  await page.goto('/posts')
  await expect(page).toHaveURL(/\/login$/)

  await signIn(page, emailOf('employee'), demoPassword)
  await expect(page.getByText('Au moins 20 caractères')).toBeVisible()
  await page.getByLabel('Adresse email').fill(emailOf('employee'))
  await page.getByLabel('Mot de passe actuel').fill(demoPassword)
  await choosePassword(page, 'Nouveau mot de passe', `${password}-bien-plus-long`)
  await press(page, 'Valider')
  await expect(page.getByText('Votre mot de passe a bien été modifié')).toBeVisible()
  await signIn(page, emailOf('employee'), `${password}-bien-plus-long`)
  await expect(page).toHaveURL(/\/posts$/)
})
