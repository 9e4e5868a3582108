/*
 * Plays one live survey from the first code to the closing words, with a presenter, two guests on
 * phones and later a second presenter window. All of them share one event on the server, and the
 * steps build on each other: the answer counts and percentages hold only if everything before them
 * ran in this order. Along the way the journey cuts a line, loses an answer, reloads windows and
 * removes the server's session record, and checks that everyone still sees the same state.
 */
import type { Page } from '@playwright/test'
import { expect, loseAnswer, phone, pressUnlessGone, test } from './fixtures'

const findCard = (page: Page) => page.getByRole('article').filter({ hasText: 'votez en direct' })
/**
 * Playwright refuses a click that fits several buttons, so this needs exactly one match among the
 * open dialogs. Where there may be more, the steps below use last() instead.
 */
const press = (page: Page, name: string | RegExp) => page.getByRole('dialog').getByRole('button', { name }).click()

test('a presenter and two people in the hall go through a live survey together', async ({ open, server }) => {
  const event = server.campaigns.all.find(({ is_event }) => Boolean(is_event))!
  // The durations are changed on the event itself; the update that follows passes no changes of
  // its own. Both come before anyone opens the survey.
  for (const question of event.questions!) question.duration = 600 // a busy machine needs longer than a hall
  server.campaigns.all.update(event.id)
  const address = `/campaigns/campaign/survey/${event.id}`
  const presenter = await open('manager', address)
  await findCard(presenter).getByRole('button', { name: 'Démarrer la diffusion' }).click()
  await expect(presenter.getByRole('img', { name: '2 7 1 8 2 8' })).toBeVisible()
  await press(presenter, 'Démarrer')

  const guests = [await open('employee', address, phone), await open('admin', address, phone)]
  for (const guest of guests) {
    await findCard(guest).getByRole('button', { name: 'Participer' }).click()
    const code = guest.getByPlaceholder('Code de participation')
    // A wrong code is tried first: it has to be refused with a message and leave the field usable
    // for the right one.
    await code.fill('123456')
    await press(guest, 'Participer')
    await expect(guest.getByText("Ce code n'est pas celui de l'événement.")).toBeVisible()
    await code.fill('271828')
    await press(guest, 'Participer')
    await expect(guest.getByText("Il n'y a pas de questions pour le moment")).toBeVisible()
  }
  const [first, second] = guests

  await press(presenter, 'Envoyer la question')
  for (const guest of guests) await expect(guest.getByRole('heading', { name: /^Quel rayon/ })).toBeFocused()
  // Some servers ask the next question without closing the one before. Here, the next second leads back to that.
  const heard = await first.evaluateHandle(() => {
    const texts: string[] = []
    addEventListener('focusin', ({ target }) => texts.push((target as Element).textContent!.trim()))
    return texts
  })
  const [asked, next] = event.questions!
  // Goes straight to the audience, past the presenter, so the server still holds the first
  // question as the open one. The expected list shows the detour: focus on the second title, then
  // back on the first.
  server.live.io.to(`live:${event.id}:audience`).emit('live_campaign_question', { ...next, index: 1, timer: 600 })
  await expect.poll(() => heard.jsonValue()).toEqual([next.title, asked.title])
  await expect(first.getByText('portera votre nom')).toBeVisible()
  await first.getByRole('radio', { name: 'Jardin' }).check()
  await second.getByRole('radio', { name: 'Atelier' }).check()
  // Without a line, the answer waits, and leaves by itself.
  await first.context().setOffline(true)
  await expect(first.getByText('Pas de réseau')).toHaveCount(1)
  await press(first, 'Valider')
  // While the answer waits, the choice must stay visible in the form.
  await expect(first.getByRole('radio', { name: 'Jardin' })).toBeChecked()
  await first.context().setOffline(false)
  // The second one's has arrived, though they don't know: it counts once.
  const line = await loseAnswer(second, 'POST', /\/live\//)
  await press(second, 'Valider')
  // Waits until the server has the answer before the line is mended; otherwise the next press
  // could be the first to arrive and nothing would be counted twice.
  await line.isStored()
  await line.restore()
  // The short timeout lets the loop below press again soon instead of using up its time on one
  // attempt.
  const isSent = (guest: Page) => expect(guest.getByText('Réponse envoyée !')).toBeVisible({ timeout: 1000 })
  const send = second.getByRole('dialog').getByRole('button', { name: 'Valider' })
  await expect(() => pressUnlessGone(send).then(() => isSent(second))).toPass() // the first press may be under way
  await isSent(first)
  // Two guests, two answers, although the second one may have sent theirs more than once.
  await expect(presenter.getByText('2 réponse(s)')).toBeVisible()

  // After a reload, the presenter sees the current question.
  await presenter.reload()
  await findCard(presenter).getByRole('button', { name: 'Démarrer la diffusion' }).click()
  await press(presenter, 'Démarrer')
  await expect(presenter.getByRole('timer')).toBeVisible()
  await expect(presenter.getByText('2 réponse(s)')).toBeVisible()
  // After a reload the guest has to enter the code again, but the answer given before is still
  // known.
  await second.reload()
  await findCard(second).getByRole('button', { name: 'Participer' }).click()
  await second.getByPlaceholder('Code de participation').fill('271828')
  await press(second, 'Participer')
  await expect(second.getByText('Réponse envoyée !')).toBeVisible()

  // A second screen shows the open question instead of offering to send it, and follows the first.
  const other = await open('manager', address, phone)
  await findCard(other).getByRole('button', { name: 'Démarrer la diffusion' }).click()
  await press(other, 'Démarrer')
  await expect(other.getByRole('timer')).toBeVisible()
  await expect(other.getByText('2 réponse(s)')).toBeVisible()

  await presenter.getByRole('button', { name: 'Voir les résultats' }).last().click()
  await expect(other.getByRole('timer')).toBeHidden()
  // One of the two answers was 'Atelier', so 1 / 2 gives 50%.
  await expect(presenter.getByRole('listitem').filter({ hasText: 'Atelier' })).toContainText('50%')
  await expect(second.getByText("Il n'y a pas de questions pour le moment")).toBeVisible()

  await press(presenter, 'Question suivante')
  await press(presenter, 'Envoyer la question')
  await expect(other.getByRole('heading', { name: 'Un mot pour décrire' })).toBeVisible()
  // Typed but not sent. When the results are shown, this guest must read that it didn't leave and
  // still find the words, while the count stays at 1.
  await second.getByPlaceholder('Ma réponse').fill('Une équipe qui')
  await first.getByPlaceholder('Ma réponse').fill('Soudée')
  await press(first, 'Valider')
  await expect(presenter.getByText('1 réponse(s)')).toBeVisible()
  await presenter.getByRole('button', { name: 'Voir les résultats' }).last().click()
  await expect(presenter.getByText('soudée')).toBeVisible()
  await expect(second.getByText(/réponse n'a pas été envoyée/)).toBeVisible()
  await expect(second.getByText('Une équipe qui')).toBeVisible()

  // A window that doesn't know of it asks before it deletes the answers.
  server.store.collection('live_sessions').remove(event.id)
  // Storage is cleared before the reload, so the window starts without anything it had kept about
  // the running survey.
  await other.evaluate(() => sessionStorage.clear())
  await other.reload()
  await findCard(other).getByRole('button', { name: 'Démarrer la diffusion' }).click()
  await press(other, 'Démarrer')
  await press(other, 'Envoyer la question')
  // The 2 are the answers to the first question, which this window is about to send again. It is
  // closed without agreeing, so the presenter's survey goes on below.
  await expect(other.getByText(/réponses reçues \(2\) seront effacées/)).toBeVisible()
  await other.getByRole('button', { name: 'Fermer' }).click()

  for (const title of ['Votre énergie ce matin ?', 'De quoi parlons-nous cet après-midi ?']) {
    await press(presenter, 'Question suivante')
    await expect(presenter.getByRole('heading', { name: title })).toBeVisible()
    await presenter.getByRole('button', { name: 'Voir les résultats' }).last().click()
  }
  await press(presenter, 'Fin du live')
  await expect(presenter.getByText('Merci pour votre participation')).toBeVisible()
  await expect(other.getByText('Merci pour votre participation')).toBeVisible()
  for (const guest of guests) {
    await expect(guest.getByText('Merci pour votre participation')).toBeVisible()
    await press(guest, 'Fermer')
    await expect(guest.getByRole('dialog')).toHaveCount(0)
    // Once the survey has ended and its dialog is closed, the card must not offer to take part
    // again.
    await expect(findCard(guest).getByRole('button', { name: 'Participer' })).toBeHidden()
  }
})
