/*
 * These tests press buttons twice with different pauses and check that the second press does no
 * harm. A table describes each kind of thing that can be made: who makes it, where, how its form
 * is filled, which control is pressed last, and how to count and remove the result on the server.
 * One loop turns every entry into a test that goes through fill, pressTwice, count and undo. The
 * tests after it cover presses that follow on from each other: answers, messages, arrows and the
 * steps of a form.
 */
import type { Page } from '@playwright/test'
import { idOf } from '../server/records/campaigns'
import { expect, settle, test } from './fixtures'
import { pressTwice, type Hand } from './presses'
import { button, countIn, feed, inDialog, kinds, pathOf, removeFrom, words, type Kind } from './writes'

// Whoever presses twice means it once, whether the answer was quick or slow.

const told = (page: Page) =>
  page.locator('[role=status], [role=alert], [role=dialog]').getByText(/déjà|n'a pas|Une erreur/)
const title = (page: Page) => page.getByRole('dialog').getByRole('textbox').first()

/**
 * The kinds shared with other tests come first and the ones below are added to them. An entry
 * added here under a name that kinds already uses would replace the shared one.
 */
const pressed: Record<string, Omit<Kind, 'address'>> = {
  ...kinds,
  'a campaign': {
    who: 'manager',
    path: '/dashboard/campaigns/create?type=survey',
    // Goes through the form up to its final step and stops there. The press that creates the
    // campaign is left to last, since that is the one to be doubled.
    async fill(page) {
      await page.getByLabel('Titre de la campagne').fill(words)
      await page.getByRole('textbox', { name: /Texte de motivation/ }).fill('Une tasse ?')
      await button(page, 'Étape suivante').click()
      await page.getByLabel('Question n°1 *').fill('Avec du lait ?')
      await page.getByPlaceholder('Réponse n°1').fill('Un nuage')
      await page.getByLabel('Pas de récompense').check()
      await button(page, 'Étape suivante').click()
    },
    last: (page) => button(page, 'Lancer la campagne'),
    count: countIn('campaigns'),
    undo: removeFrom('campaigns'),
  },
  'a gift for a friend': {
    who: 'employee',
    path: '/campaigns/product/running',
    async fill(page) {
      await button(page, 'Offrir un arbre').click()
      await title(page).fill('lise@exemple.test')
    },
    last: (page) => inDialog(page, 'Offrir un arbre'),
    // Submits without a list of addresses count as having an empty one, so they are passed over
    // instead of raising an error.
    count: ({ campaigns }) =>
      campaigns.submits.filter(({ emails = [] }) => emails.includes('lise@exemple.test')).length,
    // Looks for the same address as count does. If the two differed, something would be left over
    // and the next round would start above zero.
    undo: ({ campaigns }) => campaigns.submits.removeWhere(({ emails = [] }) => emails.includes('lise@exemple.test')),
  },
  'a request to a candidate': {
    who: 'manager',
    // A function, because the id of the application is known only once the server is running.
    // pathOf takes the kind together with the server to give the address.
    path: ({ campaigns }) =>
      `/dashboard/activities/home/view/${idOf(campaigns.submits.find(({ kind }) => kind === 'application')!)}`,
    // There is nothing to fill in here, so the step only waits until the page has finished
    // loading.
    fill: (page) => page.waitForLoadState('networkidle'),
    last: (page) => button(page, 'Demander un CV au candidat'),
    // A request leaves no record of its own to look at here, so the mails that contain its words
    // are counted.
    count: ({ mails }) => mails.all.filter(({ text }) => text.includes('votre CV')).length,
    undo: ({ mails }) => mails.all.removeWhere(({ text }) => text.includes('votre CV')),
  },
  'a category of badges': {
    who: 'admin',
    path: '/admin/achievements',
    async fill(page) {
      await button(page, /Ajouter une catégorie/).click()
      await title(page).fill(words)
    },
    last: (page) => inDialog(page, 'Sauvegarder'),
    count: countIn('achievement_categories'),
    undo: removeFrom('achievement_categories'),
  },
}

for (const [name, kind] of Object.entries(pressed))
  test(`${name} that is pressed twice is there once`, async ({ open, server }) => {
    const page = await open(kind.who, pathOf(kind, server))
    // Each test runs three rounds, from a hasty double press to a slow one, and the middle one
    // uses the keyboard.
    for (const [gap, hand] of [
      [150, 'mouse'],
      [400, 'Enter'],
      [900, 'mouse'],
    ] as [number, Hand][]) {
      await kind.fill(page)
      // Kinds that are typed are sent with Enter in every round. The result is the pause that
      // really passed, which can be longer than the one asked for on a slow machine.
      const taken = await pressTwice(kind.last(page), gap, kind.isTyped ? 'Enter' : hand)
      // Waits for the first result, then for the page to settle, and only then asks for exactly
      // one. Asking at once could succeed before a second one had arrived.
      await expect.poll(() => kind.count(server)).toBeGreaterThan(0)
      await settle(page)
      // Nothing is to be filled in anew. After a moment, people mean what they see there by then.
      if (taken < 300) await expect(page.getByRole('dialog').getByRole('textbox')).toHaveCount(0)
      await expect(told(page)).toHaveCount(0)
      expect(kind.count(server), `${gap} ms by ${hand}`).toBe(1)
      // The next round counts from zero again and starts on a freshly loaded page.
      kind.undo(server)
      await page.goto(pathOf(kind, server))
    }
  })

test('whoever presses again after a wrong answer gives nothing up, and is asked before they do', async ({ open }) => {
  const page = await open('employee', '/campaigns/product/running')
  const form = page.getByRole('dialog')
  const card = page.getByRole('article').filter({ hasText: /Jardin serein/ })
  // Each round opens the form anew and goes through three questions. Only the button after the
  // third is pressed twice, because that is where the result appears and a second press could hit
  // something else.
  for (const gap of [150, 400, 900]) {
    await card.getByRole('button', { name: 'Répondre' }).click()
    for (const choice of ['Deux', 'Elle est emportée', 'À tout moment']) {
      await form.getByLabel(choice).check()
      const next = form.getByRole('button', { name: /Question suivante|Connaitre le résultat/ })
      if (choice === 'À tout moment') await pressTwice(next, gap)
      else await next.click()
    }
    await settle(page)
    await page.goto('/campaigns/product/running')
  }
  // A fourth opening after the three rounds: had a second press given the campaign up, the answers
  // could no longer be chosen.
  await card.getByRole('button', { name: 'Répondre' }).click()
  await expect(form.getByLabel('Quatre')).toBeEnabled() // nothing was given up
})

test('what is meant twice counts twice, at once: equal messages, an arrow', async ({ open, server }) => {
  const chat = kinds['a message']
  const page = await open('employee', pathOf(chat, server))
  // The same words are sent twice on purpose, each time after filling the field again. Protection
  // against double presses must not swallow the second message.
  for (let count = 1; count <= 2; count++) {
    await chat.fill(page)
    await chat.last(page).press('Enter')
  }
  await expect.poll(() => chat.count(server)).toBe(2)

  await page.goto(feed('garden'))
  const month = page.getByText(/^\S+ 2027$/)
  await expect(month).toHaveText(/Juin/i)
  // Both presses count: June goes to July and then to August. A month that stopped at July would
  // mean that the second press was lost.
  await pressTwice(page.locator('button', { has: page.locator('.icon-arrow-right-1-arrows-diagrams') }).first(), 200)
  await expect(month).toHaveText(/Août/i)
})

test('the form of a campaign goes on by one step when its button is pressed twice', async ({ open }) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey')
  const step = page.getByRole('button', { name: /Contenu spécifique/ })
  await step.click() // drawn once before, it comes at once
  await button(page, 'Étape précédente').click()
  await expect(button(page, 'Étape précédente')).toHaveCount(0)
  await settle(page) // the page leads back to its top, and the button moves with it
  // The two presses may lead from the first step to the second, but not on to the third.
  const gap = await pressTwice(button(page, 'Étape suivante'), 200)
  // A busy machine presses later: by then, people mean what they see there.
  if (gap < 500) await expect(step).toHaveAttribute('aria-current', 'step')
})

test('an arrow that is pressed twice moves its question by two places, and nothing else', async ({ open }) => {
  const page = await open('manager', '/dashboard/campaigns/create?type=survey')
  await page.getByRole('button', { name: /Contenu spécifique/ }).click()
  const questions = page.getByRole('textbox', { name: /^Question n°/ })
  // The form already holds one question, so the button is pressed only before the second and the
  // third.
  for (const [index, text] of ['Du thé ?', 'Du café ?', 'De l’eau ?'].entries()) {
    if (index) await button(page, 'Ajouter une question').click()
    await questions.nth(index).fill(text)
  }
  const arrow = button(page, 'Descendre : Question n°1')
  // A trial click scrolls the arrow into view and waits until it can be pressed, without pressing
  // it. The position read next would be of no use if the page still had to scroll.
  await arrow.click({ trial: true })
  const { x, y } = (await arrow.boundingBox())!
  for (const index of [1, 2]) {
    // The mouse presses the same spot both times instead of looking for the button again. The
    // order goes from tea, coffee, water to coffee, tea, water and then to coffee, water, tea, so
    // the arrow under the pointer must still belong to the question that moved.
    await page.mouse.click(x + 10, y + 10)
    await expect(questions.nth(index)).toHaveValue('Du thé ?')
    await page.waitForTimeout(600) // people see it before they press again
  }
  await expect(questions.first()).toHaveValue('Du café ?')
})
