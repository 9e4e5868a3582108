/*
 * Opens forms on a phone-sized page, leaves one thing out of each, and checks that pressing the
 * greyed button leads to it. The entries of the table hold what differs between forms, and the
 * loop at the end makes one test of each entry. A test opens the page, runs `fill`, and makes sure
 * that the button is disabled and that the message isn't there yet. Then it presses Enter and
 * expects the focus on the missing thing and the message in view. That order shows that the
 * message comes from the press.
 */
import type { Locator, Page } from '@playwright/test'
import type { RunningServer } from '../server/app'
import { demoWorkspaces } from '../server/demo/workspaces'
import { expect, phone, test, type Who } from './fixtures'

/**
 * `name` ends the test's title and has to differ between entries, since Playwright refuses two
 * tests with the same title in a file.
 */
interface Form {
  name: string
  who: Who | null
  /**
   * A function where the address depends on the running server's data, or where a setting has to
   * change before the page opens.
   */
  path: string | ((server: RunningServer) => string)
  /** Opens the form and fills in all but one thing. */
  fill: (page: Page) => Promise<unknown>
  /**
   * Matched exactly, so that 'Valider' doesn't also find "Valider l'étape".
   */
  button: string
  missing: (page: Page) => Locator
  words: string
}

const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const answer = async (page: Page, title: string, label: string) => {
  const card = page.getByRole('article').filter({ hasText: title })
  await card.getByRole('button', { name: label }).click()
}
/**
 * The two values differ in their last character alone, so both fields are filled and just the
 * comparison fails. Without `exact`, 'Mot de passe' would also match the label of the
 * confirmation, which contains the same words.
 */
async function choosePasswords(page: Page, label: string) {
  await page.getByLabel(label, { exact: true }).fill('Un-nouveau-1')
  await page.getByLabel(/^Confirm.*mot de passe/).fill('Un-nouveau-2')
}
const secondPassword = (page: Page) => page.getByLabel(/^Confirm.*mot de passe/)
const firstChoice = (page: Page) => page.getByRole('dialog').getByRole('radio').first()

const forms: Form[] = [
  {
    name: 'a sign-in that the browser has filled in, without the terms of use',
    who: null,
    // Runs while the arguments of `open` are evaluated, so the flag is set before the login page
    // loads.
    path({ settings }) {
      settings.setFlag('ASK_TERMS_ON_LOGIN', true)
      return '/login'
    },
    // Browsers tell pages of their own filling by its style alone.
    fill: (page) =>
      page.getByLabel('Mot de passe').evaluate((field) => {
        // No value is set here: the event alone stands for the browser's filling. It bubbles, so a
        // listener on an ancestor hears it too.
        const animationName = 'filled-by-browser'
        field.dispatchEvent(new AnimationEvent('animationstart', { animationName, bubbles: true }))
      }),
    button: 'Se connecter',
    missing: (page) => page.getByRole('switch', { name: /^J'accepte/ }),
    words: 'Votre accord est nécessaire pour continuer.',
  },
  {
    name: 'a registration with two different passwords',
    who: null,
    path: '/login?view=registration',
    async fill(page) {
      await press(page, /Je ne travaille pas/)
      await page.getByLabel('Prénom').fill('Margaux')
      await page.getByLabel('Nom', { exact: true }).fill('Tessier')
      await page.getByLabel('Adresse email').fill('margaux@exemple.test')
      await choosePasswords(page, 'Mot de passe')
      await page.getByRole('switch').check()
    },
    button: 'Créer mon compte',
    missing: secondPassword,
    words: 'Les deux mots de passe sont différents.',
  },
  {
    name: 'a new password that differs from its confirmation',
    who: 'employee',
    path: '/posts?askChangePassword=true',
    fill: (page) => choosePasswords(page, 'Nouveau mot de passe'),
    button: 'Valider',
    missing: secondPassword,
    words: 'Les deux mots de passe sont différents.',
  },
  {
    name: 'a survey without a choice',
    who: 'employee',
    path: '/campaigns/survey/running',
    fill: (page) => answer(page, 'salle de pause', 'Répondre'),
    button: 'Envoyer mes réponses',
    missing: firstChoice,
    words: 'Faites votre choix.',
  },
  {
    name: 'a step of a mission without its photo',
    who: 'employee',
    // The id is looked up by title at run time. Without a mission of that title the `!` hides an
    // undefined, and reading `id` throws.
    path: ({ missions }) =>
      `/open-mission?missionid=${missions.all.find(({ title }) => title === 'Vitrine de saison')!.id}`,
    fill: (page) => press(page, /^(Commencer|Démarrer|Reprendre|Réaliser).*mission/),
    button: "Valider l'étape",
    missing: (page) => page.getByRole('button', { name: 'Ajouter une pièce-jointe' }),
    words: 'Ajoutez un fichier.',
  },
  {
    name: 'an article without a text',
    who: 'admin',
    path: '/blog/admin',
    async fill(page) {
      await press(page, 'Nouvel article')
      await page.getByRole('dialog').getByLabel('Catégorie').selectOption({ index: 1 })
      await page.getByLabel('Nom (FR)').fill('Le thé au jardin')
    },
    button: 'Sauvegarder',
    missing: (page) => page.getByRole('textbox', { name: 'Contenu (FR)' }),
    words: 'Ce champ est à remplir.',
  },
  {
    name: 'a candidate whom one knows from nowhere',
    who: 'employee',
    path: '/campaigns/recruiting/running',
    async fill(page) {
      await answer(page, 'Chef de rayon', 'Proposer une candidature')
      const form = page.getByRole('dialog')
      await form.getByLabel('Prénom').fill('Lise')
      // As a loose match, 'Nom' also finds 'Prénom', which is number 0, so the surname is number
      // 1.
      await form.getByLabel('Nom', { exact: false }).nth(1).fill('Roy')
      await form.getByLabel('Adresse email').fill('lise.roy@exemple.test')
      await form.getByLabel('Téléphone').fill('+33 6 12 34 56 78')
      await form.getByLabel(/J'ai obtenu le consentement/).check()
      await press(page, 'Étape suivante')
      // The buttons of both steps have the same name. Waiting for a radio makes sure that the
      // second step is there before the test looks at its button.
      await expect(firstChoice(page)).toBeVisible()
    },
    button: 'Étape suivante',
    missing: firstChoice,
    words: 'Faites votre choix.',
  },
  {
    name: 'an empty post',
    who: 'employee',
    path: `/posts/category/3/workspace/${demoWorkspaces.garden}`,
    fill: (page) => page.locator('button', { has: page.locator('.invitation') }).click(),
    button: 'Publier',
    missing: (page) => page.getByRole('textbox', { name: 'Exprimez-vous !' }),
    words: 'Écrivez un texte ou ajoutez un fichier.',
  },
  {
    name: 'a conversation with nobody',
    who: 'employee',
    path: '/channels',
    fill: (page) => press(page, 'Créer une discussion'),
    button: 'Valider',
    missing: (page) => page.getByRole('dialog').getByRole('combobox'),
    words: 'Faites votre choix.',
  },
]

for (const { name, who, path, fill, button, missing, words } of forms)
  test(`a grey button leads to what is missing: ${name}`, async ({ open, server }) => {
    const page = await open(who, typeof path === 'string' ? path : path(server), phone)
    await fill(page)
    const grey = page.getByRole('button', { name: button, exact: true })
    await expect(grey).toBeDisabled()
    await expect(page.getByText(words)).toHaveCount(0)
    // `press` focuses the button before it sends the key. A natively disabled button takes no
    // focus, so this works with one that is greyed by `aria-disabled`.
    await grey.press('Enter')
    await expect(missing(page)).toBeFocused()
    await expect(page.getByText(words).first()).toBeInViewport()
  })
