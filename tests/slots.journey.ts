/*
 * Follows slots from booking to refusal, acceptance, handover, move and deletion, and then the
 * ways to find them by person, status and week. Where two people take part, each has a page of
 * their own on the same server, and what one does has to appear on the other's, at times without a
 * reload. The first two tests run at the width of a phone and of a desktop. Expected values come
 * from the server's own records where possible, so tracks and tokens needn't be written down here.
 */
import type { Page } from '@playwright/test'
import { desktop, expect, phone, test } from './fixtures'
import { pressTwice } from './presses'

/**
 * Takes the first match, as a name may fit several buttons, also as a mere part of their names.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('button', { name }).first().click()
const cardOf = (page: Page, text: string) => page.getByRole('article').filter({ hasText: text }).first()
/**
 * Reads the address at this moment without waiting. Where the address is still to change, the
 * tests have to poll it.
 */
const isOpen = (page: Page) => page.url().includes('/slots/slot/')

for (const viewport of [phone, desktop]) {
  // The width is part of the titles because Playwright refuses two tests of the same title in one
  // file.
  const width = `at ${viewport.width} px`

  test(`a booking is refused with a reason, and the next one accepted, ${width}`, async ({ open, server }) => {
    // On a track with automatic booking there would be nothing to refuse or accept.
    const track = server.slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!
    const page = await open('employee', `/slots?track=${track.id}`, viewport)
    // Books the first free slot of the list that is open, so the page has to show the track's list
    // before each call.
    async function book(title: string) {
      await cardOf(page, 'Disponible').getByRole('button', { name: 'Réserver le créneau' }).click()
      const dialog = page.getByRole('dialog')
      await dialog.getByLabel('Titre').fill(title)
      // The button lies inside the card, and pressing it must open the form without opening the
      // slot as well.
      expect(isOpen(page)).toBe(false)
      await dialog.getByRole('button', { name: 'Sauvegarder' }).click()
      await expect(page.getByText('Votre demande a bien été prise en compte')).toBeVisible()
      await page.getByText('Fermer', { exact: true }).click()
      await expect(page.getByRole('button', { name: 'Libérer le créneau' })).toBeVisible()
    }
    await book('Les abeilles du toit')

    // The employee's page stays open beside this one, and the test goes back and forth between the
    // two.
    const manager = await open('manager', '/slots', viewport)
    await press(manager, 'Vue administrateur')
    await cardOf(manager, 'Les abeilles du toit').getByRole('button', { name: 'Refuser' }).click()
    await manager.getByLabel('Raisons du refus').fill('Nous en avons parlé en juin')
    expect(isOpen(manager)).toBe(false)
    // The dialog has to say which booking is being refused, also to a screen reader.
    await expect(manager.getByRole('dialog')).toHaveAccessibleDescription(/Les abeilles du toit/)
    await manager.getByRole('dialog').getByRole('button', { name: 'Refuser' }).click()
    await expect(manager.getByText('Nous en avons parlé en juin')).toBeVisible()
    // The page stays as it was.
    await manager
      .locator('.details')
      .getByRole('button', { name: /^(Retour|Fermer)/ })
      .click()
    await expect(manager.getByRole('button', { name: 'Vue administrateur', pressed: true })).toBeVisible()

    await page.reload()
    await expect(page.getByText('Nous en avons parlé en juin')).toBeVisible()
    // Back to the track's list, where `book` looks for its next free card.
    await page.goto(`/slots?track=${track.id}`)
    await book('Le miel de Nantes')

    // It shows by itself.
    await cardOf(manager, 'Le miel de Nantes').getByRole('button', { name: 'Accepter' }).click()
    // Accepting asks for confirmation first. The slot opens after that, which is why the same
    // question is asked once now and polled below.
    expect(isOpen(manager)).toBe(false)
    await press(manager, 'Valider')
    await expect.poll(() => isOpen(manager)).toBe(true)
    // The employee's page hasn't been reloaded since the booking, so the acceptance must have
    // reached it by itself.
    await expect(page.getByRole('button', { name: "Rédiger l'actualité" })).toBeVisible()
  })

  test(`a token gives a slot to a colleague, who moves it, ${width}`, async ({ open, server }) => {
    const slot = server.slots.all.find(({ title }) => title === 'Rempoter sans stress')!
    const page = await open('employee', '/slots', viewport)
    // The slot's own track goes to the end, so that the loop below visits the others first and
    // stops where the slot is.
    const tracks = server.slots.tracks.all().sort(({ id }) => (id === slot.trackId ? 1 : -1))
    for (const { name } of tracks) {
      // The first track is chosen from the list that the page opens with. For each later one, the
      // page has to return to that list.
      if (name !== tracks[0].name) await press(page, 'Changer de planification')
      await page.locator('.list').getByRole('button', { name }).click()
    }
    // Clicks at a fixed point near the card's upper left corner, so that it doesn't depend on what
    // lies in the middle.
    await cardOf(page, slot.title!).click({ position: { x: 90, y: 60 } })
    await expect(page.getByRole('button', { name: slot.token! })).toBeVisible()

    const manager = await open('manager', `/slots?track=${slot.trackId}`, viewport)
    // On a phone the actions are behind a menu, on a desktop they are in sight.
    if (viewport === phone) await press(manager, 'Choisir une action')
    await press(manager, 'Utiliser un jeton')
    await manager.getByRole('dialog').getByRole('textbox').fill(slot.token!)
    await press(manager, 'Valider')
    await expect(manager.getByRole('button', { name: 'Modifier la description' })).toBeVisible()

    await press(manager, 'Déplacer le créneau')
    await manager
      .getByRole('dialog')
      .getByRole('button', { name: /^Créneau du/ })
      .last()
      .click()
    await manager.getByRole('dialog').getByRole('button', { name: 'Valider' }).click()
    // The move has to free the old slot. A slot that was deleted would give undefined, which
    // doesn't pass for null.
    await expect.poll(() => server.slots.all.get(slot.id)?.personId).toBe(null)
    await expect(manager.getByRole('button', { name: 'Modifier la description' })).toBeVisible()
    // The manager is now at the new slot. The word boundary keeps an old id of 1 from matching an
    // address that ends in 12.
    await expect(manager).not.toHaveURL(new RegExp(`/slots/slot/${slot.id}\\b`))
  })
}

test('a slot is made by hand, given to somebody, and deleted', async ({ open, server }) => {
  const track = server.slots.tracks.find(({ isAutoBooking }) => !isAutoBooking)!
  const page = await open('manager', `/slots?track=${track.id}`)
  const dialog = page.getByRole('dialog', { name: /un créneau$/ })
  /** Chooses a day in the second week of the calendar, in which all days belong to the month. */
  async function pick(label: string, day: number) {
    await dialog.getByRole('combobox', { name: label }).click()
    const calendar = page.getByRole('dialog', { name: label })
    // The start is taken from the next month. The other two dates come from the month at which
    // their calendars open.
    if (label.includes('début')) await calendar.getByRole('button', { name: 'Suivant' }).click()
    // Cells count from 0 with seven to a week, so day 0 is cell 7, the first of the second row,
    // and day 1 is cell 8.
    await calendar
      .getByRole('gridcell')
      .nth(7 + day)
      .click()
    await page.keyboard.press('Escape')
  }
  await press(page, 'Créer un créneau')
  // Sends the empty form by keyboard. Besides the message, focus has to move to the first field
  // that is missing.
  await dialog.getByRole('button', { name: 'Sauvegarder' }).press('Enter')
  await expect(page.getByText('Les champs track et les 3 dates sont obligatoires')).toBeVisible()
  await expect(dialog.getByLabel('Track du créneau')).toBeFocused()
  await dialog.getByLabel('Track du créneau').selectOption(track.name)
  await pick('Date de début du créneau', 0)
  await pick('Date de fin du créneau', 1)
  await pick("Date limite de rédaction de l'actualité", 1)
  await dialog.getByRole('button', { name: 'Sauvegarder' }).click()

  await press(page, 'Assigner un utilisateur au créneau')
  await dialog.getByLabel('Titre').fill('Les coulisses du marché')
  await dialog.getByLabel('Description').fill('À six heures, avec les maraîchers')
  await dialog.getByRole('combobox', { name: 'Utilisateur du créneau' }).fill('louise')
  await page.getByRole('option', { name: 'Louise Renaud' }).click()
  await dialog.getByRole('button', { name: 'Assigner le créneau' }).click()
  // A slot given by a manager goes straight on to waiting for its post, with no acceptance in
  // between.
  await expect(cardOf(page, 'Les coulisses du marché')).toContainText("En attente de l'actualité")

  await press(page, 'Supprimer le créneau')
  await press(page, 'Valider')
  await expect(page.getByText('Les coulisses du marché')).toHaveCount(0)
})

test('whoever looks for a colleague finds their slots of all tracks', async ({ open }) => {
  const page = await open('manager', '/slots')
  await page.locator('.filters').getByRole('combobox').first().fill('chloé')
  await page.getByRole('option', { name: 'Chloé Barbier' }).click()
  await expect(cardOf(page, 'Trois couleurs, pas une de plus')).toBeVisible()
  await page
    .locator('.filters')
    .getByRole('button', { name: /^Retirer/ })
    .click()
  // Without the person there is neither a track nor a name to go by, so the page asks for a track
  // again.
  await expect(page.getByText('A quelle planification souhaitez-vous accéder ?')).toBeVisible()
})

test('a phone leads from the slots of one status back to all of the week', async ({ open, server }) => {
  const [track] = server.slots.tracks.all()
  const page = await open('employee', `/slots?track=${track.id}&status=waiting_for_post`, phone)
  // Waits until the list is there. A page that is still empty would pass the next check too.
  await expect(page.getByRole('button', { name: 'Semaine suivante' }).last()).toBeVisible()
  await expect(cardOf(page, 'Disponible')).toHaveCount(0)
  await press(page, 'Supprimer le filtre')
  await expect(cardOf(page, 'Disponible')).toBeVisible()
  await expect(page.getByRole('button', { name: 'Supprimer le filtre' })).toHaveCount(0)
})

test.describe('on a Wednesday', () => {
  // This Wednesday lies in week 10 of 2027.
  test.use({ moment: '2027-03-10T10:00' })

  test('a hand that stays leafs through the weeks, wherever in the list somebody was', async ({ open }) => {
    const page = await open('manager', '/slots?track=1', phone)
    // Starts from the far end of the list, where the way to the button and the change of content
    // could shift the page most.
    await page.getByRole('article').last().scrollIntoViewIfNeeded()
    await pressTwice(page.getByRole('button', { name: 'Semaine suivante' }).first(), 800)
    // Two presses lead from week 10 to week 12. A press that missed the button would leave the
    // page at 11.
    await expect(page).toHaveURL(/week=12/)
  })
})
