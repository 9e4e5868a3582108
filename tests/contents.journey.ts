/*
 * Puts the spellings from `contents` into the server's records and checks that the pages treat
 * them as equal to what people type, yet show and save them unchanged. The records are all changed
 * before the page opens, so it loads them as they are.
 */
import { contents } from './contents'
import { emailOf, expect, test } from './fixtures'

test('names are found, marked, chosen from a mail and saved as they are written', async ({ open, server }) => {
  const { people, workspaces, files, posts } = server
  const colleague = people.byName(emailOf('manager'))!
  const author = people.byName(emailOf('employee'))!
  // Only the first entry is used here: its title is typed in capitals with a straight apostrophe.
  const [{ written: title, typed }] = contents
  workspaces.all.update(1, { name: title })
  people.all.update(colleague.id, { first_name: 'Jo', last_name: 'N’Diaye', full_name: 'Jo N’Diaye' })
  const name = `${contents[1].written}.pdf`
  const file = files.attachments.find(({ type }) => type === 'application/pdf')!
  const { id } = files.attach(files.uploads.get(file.hard_name)!, {
    name,
    custom_name: name,
    personId: author.id,
    created_at: server.now(),
  })
  const post = posts.add({ workspaceId: 1, userId: author.id, content: '<p>À lire</p>', attachmentIds: [id] })
  // The post needs the file's id and the file the post's, so the second link is set afterwards.
  files.attachments.update(id, { postId: post.id })

  const page = await open('employee', '/posts')
  const card = page.getByRole('article').filter({ hasText: 'À lire' })
  const saved = page.waitForEvent('download')
  await card.getByRole('button', { name: `télécharger : ${name}` }).click()
  expect((await saved).suggestedFilename()).toBe(name)

  await page.keyboard.press('Control+f')
  const search = page.getByRole('dialog', { name: 'Rechercher' })
  await search.getByRole('combobox').fill(typed)
  // The mark must cover the whole title in its written form, not in the typed one.
  await expect(search.locator('mark').first()).toHaveText(title)

  await page.goto('/channels')
  await page.getByRole('button', { name: 'Créer une discussion' }).click()
  const members = page.getByRole('dialog').getByRole('combobox')
  await members.focus()
  // The name has a comma inside its quotes, so the text can't simply be split at commas.
  await members.evaluate((field, text) => {
    const clipboardData = new DataTransfer()
    clipboardData.setData('text/plain', text)
    field.dispatchEvent(new ClipboardEvent('paste', { clipboardData, bubbles: true, cancelable: true }))
  }, `"N'Diaye, Jo" <${colleague.email}>; Personne <personne@exemple.test>`)
  await expect(page.getByRole('dialog')).toContainText('Jo N’Diaye')
  await expect(page.getByRole('dialog').getByRole('button', { name: 'Personne' })).toBeVisible()
})
