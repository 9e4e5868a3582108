/*
 * Mounts FilesAnswer in a detached box and checks which pictures, rows and buttons come out for a
 * given mix of files, security level and card props. Clicks go to the real buttons, while spies on
 * Attachment, SecureDocument and Carousel catch where they lead, so nothing is fetched or opened.
 * A test hands its files to draw, which builds the answer, the post and the card around them and
 * returns the means to look and press. The texts set before a test matter, because buttons are
 * found by their translated labels.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { createApp, h } from 'vue'
import { Carousel } from '@/components/files/carousel/carousel'
import { SecureDocument } from '@/components/files/secureDocument/secureDocument'
import { Config } from '@/core/config/config'
import { RoleStore } from '@/core/roles'
import { Translate } from '@/core/translations/translate'
import { Attachment } from '@/services/files/attachment/attachment'
import { provideCard, type CardProps } from '@/components/posts/post/card'
import { createPost } from '@/components/posts/post/testing'
import FilesAnswer from './FilesAnswer.vue'

/**
 * Ids follow the position from 1, so pdf is 1, image 2 and jpg 3. The download test counts on this
 * when it looks for "/attachments/1/".
 */
const [pdf, image, jpg] = ['application/pdf', 'image/png', 'image/jpg'].map((type, id) => ({
  id: id + 1,
  type,
  name: type,
}))

beforeEach(() => {
  Translate.texts = { POST_DOWNLOAD: 'télécharger', POST_VIEW: 'voir' }
  Object.assign(Config, { staticUrl: '/api/', apiUrl: '/api' })
  RoleStore.replace(['SHOW_VIEWER'])
})

function draw(attachments: object[], post: object = {}, props: Partial<CardProps> = {}, field: object = {}) {
  const answer = { order: 1, attachments, workspace_form_input: { id: 8, type: 'files', photo_grid: true, ...field } }
  const box = document.createElement('div')
  const card = { post: createPost(post), ...props }
  // The card is provided in the setup of a wrapping component, so that it stands above
  // FilesAnswer. The comma expression then hands back the render function.
  createApp({ setup: () => (provideCard(card), () => h(FilesAnswer, { answer: answer as never })) }).mount(box)
  // Matches the beginning of the label, so whatever follows the translated word doesn't matter.
  // Without such a button the click throws and the test fails.
  const press = (name: string) => box.querySelector<HTMLElement>(`[aria-label^="${name}"]`)!.click()
  return { box, post: card.post, press, has: (selector: string) => box.querySelector(selector) !== null }
}

test('several pictures fill a grid with one download; a single one, or a field without grid, shows them whole', () => {
  expect(draw([image, jpg]).has('.photo-grid + button')).toBe(true)
  expect(draw([image]).has('.photo-grid')).toBe(false)
  expect(draw([image, pdf]).box.querySelectorAll('button.picture, .file-row')).toHaveLength(2)
  expect(draw([image, jpg], {}, {}, { photo_grid: false }).has('.photo-grid')).toBe(false)
  expect(draw([image, jpg], { security_level: 3 }).has('.photo-grid + button')).toBe(false)
  expect(draw([image, jpg], {}, { inCarousel: true }).has('img')).toBe(false)
})

test('all pictures of an answer are saved together, whatever else the post carries; unsaved ones are in no archive', () => {
  const download = vi.spyOn(Attachment, 'download').mockResolvedValue()
  // The pdf hangs on the post itself, not on the answer. The expected address is made from the
  // post's id and the field's id 8, which keeps the two apart.
  const { box, post } = draw([image, jpg], { attachments: [pdf] })
  box.querySelector<HTMLElement>('.photo-grid + button')!.click()
  expect(download).toHaveBeenCalledWith(Attachment.forgeAllAttachmentsUrl(post.id, 8), 0)
  const uploads = ['a', 'b'].map((name) => ({ name, type: 'image/png', hard_name: name }))
  expect(draw(uploads, {}, { isPostPreview: true }).has('.photo-grid + button')).toBe(false)
})

test('a file that may only be looked at opens in the secure viewer, others are downloaded', async () => {
  const show = vi.spyOn(SecureDocument, 'show').mockReturnValue()
  const download = vi.spyOn(Attachment, 'download').mockResolvedValue()
  draw([pdf], { security_level: 3 }).press('voir')
  await vi.waitFor(() => expect(show).toHaveBeenCalledWith({ document: pdf }))
  expect(download).not.toHaveBeenCalled()
  draw([pdf], { security_level: 2 }).press('télécharger')
  expect(download).toHaveBeenCalledWith(expect.stringContaining('/attachments/1/'), 2, pdf, true)
})

test('only a post without any security level above 0 lets documents be read in the page', () => {
  expect(draw([pdf], { security_level: 0 }).has('[aria-label^="voir"]')).toBe(true)
  expect(draw([pdf], { security_level: 1 }).has('[aria-label^="voir"]')).toBe(false)
  expect(draw([pdf]).has('[aria-label^="voir"]')).toBe(false)
})

test('a picture opens large with its post; a preview opens nothing', async () => {
  const show = vi.spyOn(Carousel, 'show').mockReturnValue()
  const upload = { name: 'b', type: 'image/png', hard_name: 'b' }
  const preview = draw([upload], {}, { isPostPreview: true })
  expect(preview.box.querySelector<HTMLImageElement>('.picture img')!.src).toContain('download/tmp/attachments')
  preview.box.querySelector<HTMLElement>('button.picture')!.click()
  const { box, post } = draw([pdf, image, jpg], { alreadyLiked: 7 })
  // The second button of the grid is jpg. The pdf isn't counted among the images, so the index is
  // 1 and not 2.
  box.querySelectorAll<HTMLElement>('.photo-grid button')[1].click()
  // The preview was clicked earlier, so exactly one call also proves that its click opened
  // nothing.
  await vi.waitFor(() => expect(show).toHaveBeenCalledTimes(1))
  expect(Carousel).toMatchObject({ images: [image, jpg], index: 1, post })
})
