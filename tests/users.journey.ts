import { demoPassword, expect, test } from './fixtures'

test('a new account signs in with just the rights that it was given', async ({ open }) => {
  const page = await open('admin', '/admin/users')
  await page.getByRole('button', { name: 'Ajouter un utilisateur' }).click()
  const dialog = page.getByRole('dialog')
  const save = dialog.getByRole('button', { name: /Créer l'utilisateur|Enregistrer/ })
  await dialog.getByLabel('Prénom').fill('Nour')
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Bel\u200bkacem')
  await dialog.getByLabel('Adresse email').fill('nour@demo')
  await dialog.getByLabel('Mot de passe').fill(demoPassword)
  await save.click()
  await expect(dialog.getByRole('textbox', { name: /^Nom/ })).toBeFocused()
  await dialog.getByRole('textbox', { name: /^Nom/ }).fill('Belkacem')
  await dialog.getByLabel('Adresse email').fill('nour@demo.test')
  await save.click()

  // The account opens again, for its roles and rights.
  await dialog.getByRole('checkbox', { name: 'Abonné : Vitrines' }).check()
  await dialog
    .getByRole('checkbox', { name: 'ROLE_INTERNAL' })
    .or(dialog.getByLabel(/interne/i))
    .first()
    .check()
  await save.click()
  await expect(dialog).toHaveCount(0)

  const colleague = await open(null, '/login')
  await colleague.getByLabel(/email/i).fill('nour@demo.test')
  await colleague
    .getByLabel(/mot de passe/i)
    .first()
    .fill(demoPassword)
  await colleague.getByRole('button', { name: /connecter/i }).click()
  await expect(colleague).toHaveURL(/posts/)
  await colleague.goto('/admin/users')
  await expect(colleague).toHaveURL(/posts/)
})
