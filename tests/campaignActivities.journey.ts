import { expect, test } from './fixtures'

test('a manager hires one candidate and refuses another, with words for both sides', async ({ open, server }) => {
  const { campaigns, mails } = server
  const [{ id: _id, ...first }] = campaigns.submits.filter(({ kind }) => kind === 'application')
  const application = { ...first.application!, first_name: 'Ulysse', email: 'ulysse@exemple.test' }
  const second = campaigns.submits.insert({ ...first, application })
  const page = await open('manager', `/dashboard/activities/home?campaignType=recruiting`)
  const press = (name: string) => page.getByRole('button', { name, exact: true }).click()

  await page.getByRole('button', { name: /Candidature de Gwenaël/ }).click()
  await press('Candidat embauché')
  await expect(page.getByLabel('Message pour le coopteur')).toHaveValue(/Gwenaël Tanguy nous rejoint/)
  await press('Envoyer')
  await expect(page.getByText('Cette candidature a été traitée')).toBeVisible()
  await expect(page.getByText(/Gwenaël Tanguy nous rejoint/)).toBeVisible()

  await page.getByRole('button', { name: /Candidature de Ulysse/ }).click()
  await press('Candidat refusé')
  await press('Oui')
  await page.getByLabel('Message pour le candidat').fill('Merci, et bonne chance.')
  await press('Envoyer')
  await expect(page.getByText('Cette candidature a été traitée')).toBeVisible()
  expect(campaigns.submits.get(second.id)!.status).toBe(2)
  expect(mails.all.filter(({ to }) => to === application.email).map(({ text }) => text)).toEqual([
    'Merci, et bonne chance.',
  ])
})
