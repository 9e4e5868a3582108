/*
 * Tries the dialog for adding documents by itself, with uploads that are partly disturbed on their
 * way. Files go in through the browser's file chooser; in the first test a route decides their
 * fate by the name found in the request. The result is read from the status text outside the
 * dialog, from the list inside it or from the server's own records.
 */
import { resolve } from 'node:path'
import type { FileChooser, Page } from '@playwright/test'
import type { Upload } from '../server/records/files'
import { expect, phone } from './fixtures'
import { test } from './gallery'

// The dialog alone, opened in the gallery.
const address = '/gallery.html#components/files/joinDocument/JoinDocument'
/**
 * The name is also the content, so it is sure to turn up in the body of the upload, by which the
 * route below tells the files apart.
 */
const toFile = (name: string) => ({ name, mimeType: 'text/plain', buffer: Buffer.from(name) })

async function choose(page: Page, button: string, files: Parameters<FileChooser['setFiles']>[0]) {
  // Has to start before the click, or the chooser could open unnoticed.
  const chooser = page.waitForEvent('filechooser')
  await page.getByRole('button', { name: button, exact: true }).click()
  await (await chooser).setFiles(files)
}

test('adds several files at once: one is refused, one sent again, one renamed and one cancelled', async ({ open }) => {
  const page = await open('employee', address)
  // One upload never finishes, and one fails at first.
  let isBroken = true
  await page.route('**/api/attachments*', (route) => {
    const body = route.request().postDataBuffer()?.toString() ?? ''
    // Returning without an answer leaves this upload pending until it is cancelled in the dialog.
    if (body.includes('lent.txt')) return
    if (body.includes('film.txt')) return route.fulfill({ status: 413, body: 'Request Entity Too Large' })
    return isBroken && body.includes('plan.txt') ? route.abort() : route.continue()
  })
  await choose(page, 'Plusieurs fichiers', ['notes.txt', 'setup.exe', 'plan.txt', 'film.txt', 'lent.txt'].map(toFile))

  const dialog = page.getByRole('dialog', { name: 'Quels documents voulez-vous ajouter ?' })
  const entry = (name: string) => dialog.getByRole('listitem').filter({ hasText: name })
  const confirm = dialog.getByRole('button', { name: 'Valider' })
  await expect(entry('setup.exe')).toContainText("Ce type de fichier n'est pas accepté")
  await expect(entry('film.txt')).toContainText('Fichier trop volumineux')
  // A file that is too large would be refused again, so it is offered no second try, unlike
  // plan.txt, whose connection broke.
  await expect(entry('film.txt').getByRole('button', { name: 'Réessayer' })).toHaveCount(0)
  await expect(entry('lent.txt').getByRole('progressbar')).toBeVisible()

  const retry = entry('plan.txt').getByRole('button', { name: 'Réessayer' })
  await expect(retry).toBeVisible() // it has failed by now
  // Has to come after the first failure; set earlier, plan.txt would get through at once and leave
  // nothing to retry.
  isBroken = false
  await retry.click()
  await dialog.getByRole('button', { name: 'Renommer le document : notes.txt' }).click()
  await page.keyboard.press('ControlOrMeta+a')
  await page.keyboard.type('Compte rendu')
  await page.keyboard.press('Escape') // ends the renaming but keeps the dialog open
  await confirm.click() // counts while a file is on its way
  await expect(confirm).toHaveAttribute('aria-busy', 'true')
  // Confirming waits for lent.txt, which never ends; cancelling it lets the dialog finish with the
  // two files that remain.
  await dialog.getByRole('button', { name: 'Annuler : lent.txt' }).click()
  // Just the stem was typed; the ending .txt is kept.
  await expect(page.getByRole('region').getByRole('status')).toHaveText('Compte rendu.txt, plan.txt')
  await expect(dialog).toHaveCount(0)
})

test('files a video on a phone, with a picture of its own', async ({ open, server }) => {
  const page = await open('employee', address, phone)
  await choose(page, 'Dans un dossier', [])
  const dialog = page.getByRole('dialog')
  await choose(page, 'Parcourir', resolve('server/demo/files/gestes.mp4'))
  await dialog.getByRole('button', { name: 'Affiches' }).click()
  await dialog.getByRole('button', { name: 'Valider' }).click()
  await expect(page.getByRole('region').getByRole('status')).toHaveText('gestes.mp4, Affiches')
  const uploads = server.store.collection<Upload>('uploads')
  // The picture is stored as a file of its own, though the status names just the video and its
  // folder.
  expect(uploads.filter(({ name }) => name.endsWith('-poster.jpeg'))).toHaveLength(1)
})

test('asks before it throws files away', async ({ open }) => {
  const page = await open('employee', address)
  await choose(page, 'Plusieurs fichiers', [toFile('notes.txt')])
  const dialog = page.getByRole('dialog', { name: 'Quels documents voulez-vous ajouter ?' })
  const question = page.getByRole('dialog', { name: 'Les fichiers ajoutés seront perdus' })
  await expect(dialog.getByRole('listitem')).toHaveText('notes.txt')
  await page.keyboard.press('Escape')
  // Annuler goes back to the files, whereas Fermer in the same question gives them up.
  await question.getByRole('button', { name: 'Annuler' }).click()
  await expect(dialog.getByRole('listitem')).toHaveText('notes.txt')
  await dialog.getByRole('button', { name: 'Fermer' }).click()
  await question.getByRole('button', { name: 'Fermer' }).click()
  await expect(dialog).toHaveCount(0)
})
