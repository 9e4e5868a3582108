/*
 * Opens attached documents in a browser and checks what the reader sees. A confidential one goes
 * through a secure dialog whose first load fails, and an ordinary one is shown in a frame, then on
 * canvases for an iPhone. Posts are looked up in the server's store by the name of a file, which
 * leads to both the page address and the attachment's path.
 */
import type { Attachment } from '../server/records/files'
import type { Post } from '../server/records/posts'
import { delayViewReports, expect, test } from './fixtures'

test('reads a confidential document page by page, after a failure, and another one in the browser', async ({
  open,
  server,
}) => {
  const attachments = server.store.collection<Attachment>('attachments')
  const findPost = (name: string) =>
    server.store
      .collection<Post>('posts')
      .filter(({ attachmentIds }) => attachmentIds.some((id) => attachments.get(id)?.name === name))
      .at(-1)!
  const addressOf = ({ id, workspaceId }: Post) => `/posts/category/1/workspace/${workspaceId}/post/${id}`

  const confidential = findPost('tarifs-fournisseurs.pdf')
  const path = `/download/attachments/${confidential.attachmentIds[0]}/internal.json`
  const page = await open('employee', addressOf(confidential))
  // Has to be set before the click, because that click starts the load that must fail.
  await page.request.post('/test/answer', { data: { path, status: 500 } })
  await page.getByRole('button', { name: 'voir : tarifs-fournisseurs.pdf' }).click()
  const secure = page.getByRole('dialog', { name: 'Document sécurisé' })
  await secure.getByRole('button', { name: 'Réessayer' }).click()

  await expect(secure.getByRole('img', { name: /^tarifs-fournisseurs.pdf, 1/ })).toBeVisible()
  await expect(secure.getByRole('button', { name: 'Précédent' })).toBeDisabled()
  await secure.getByRole('button', { name: 'Agrandir' }).click()
  await expect(secure.getByText('120%')).toBeVisible()
  await page.keyboard.press('PageDown')
  await expect(secure.getByText('2 / 3 page(s)')).toBeVisible()
  // Turning the page also puts the zoom back from 120% to 100%.
  await expect(secure.getByText('100%')).toBeVisible()

  await page.goto(addressOf(findPost('bilan.pdf')))
  await page.getByRole('button', { name: 'voir : bilan.pdf' }).click()
  const preview = page.getByRole('dialog', { name: 'Aperçu du document' })
  await expect(preview.locator('iframe')).toHaveAttribute('src', /^blob:/)

  // A frame of an iPhone shows the first page only.
  await delayViewReports(page)
  // An init script takes effect from the next load on, hence the reload.
  await page.addInitScript(() => Object.defineProperty(navigator, 'userAgent', { value: 'iPhone' }))
  await page.reload()
  await page.getByRole('button', { name: 'voir : bilan.pdf' }).click()
  const pages = preview.getByRole('region').getByRole('img')
  // Reads the four bytes of a pixel as one number, so an evenly filled canvas counts 1.
  const countColours = (canvas: HTMLCanvasElement) =>
    new Set(new Uint32Array(canvas.getContext('2d')!.getImageData(0, 0, canvas.width, canvas.height).data.buffer)).size
  for (const one of [pages.last(), pages.first()]) {
    await one.scrollIntoViewIfNeeded()
    // A canvas that can't be read at this moment counts as 0 and is tried again.
    await expect.poll(() => one.evaluate(countColours).catch(() => 0)).toBeGreaterThan(2)
  }
})
