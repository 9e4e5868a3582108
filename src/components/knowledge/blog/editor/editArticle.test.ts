/*
 * Checks that a save keeps to the article it began with when another one is opened before it ends.
 * It runs once for a new article and once for a stored one.
 */
import { expect, it, vi } from 'vitest'
import { setUpPlatform } from '@/core/config/setup'
import type { PlatformLanguage } from '@/core/settings/records'
import { User } from '@/core/user/user'
import { mustBeFresh } from '@/core/sending/writes'
import { Attachment } from '@/services/files/attachment/attachment'
import { BlogAdministration } from '@/services/knowledge/blog/administration'
import { Blog } from '@/services/knowledge/blog/blog'
import type { BlogArticle } from '@/services/knowledge/blog/records'
import { EditArticle } from './editArticle'

// Saving ends in a reload of the screen, which is replaced here; the rest of the router stays
// real.
vi.mock('@/core/router/router', async (load) => ({ ...(await load<object>()), reloadState: vi.fn() }))

/**
 * Each article has a PDF of its own, 10 for article 1 and 20 for article 2, so a mix-up would show
 * among the files to delete.
 */
const write = (id: number) =>
  ({
    id,
    type: 'article',
    category: { id: 4 },
    contents: [
      { locale: 'fr', title: `Article ${id}`, slug: 'a', content: '', attachments: [], pdfs: [{ id: 10 * id }] },
    ],
  }) as unknown as BlogArticle

it.each([undefined, 1])('goes on with its own article (%s) and files while the next is opened', async (id) => {
  setUpPlatform()
  Object.assign(User, { user: { id: 1 } })
  vi.spyOn(Blog, 'getArticle').mockImplementation(async (article) => write(article))
  let isJoined: boolean | undefined
  const save = vi.spyOn(BlogAdministration, 'saveArticle').mockImplementation(async () => {
    // Read during the sending itself, since that is when `sendFresh` has its effect.
    isJoined = mustBeFresh()
    return write(id ?? 3)
  })
  const remove = vi.spyOn(Attachment, 'delete').mockResolvedValue(null as never)
  const offered = {
    categories: [],
    organizationalUnits: [],
    availableLanguages: [{ code: 'fr' }] as PlatformLanguage[],
  }
  const open = (article?: BlogArticle) => void EditArticle.show({ article, ...offered }).catch(() => {})

  open((id && write(id)) || undefined)
  EditArticle.model!.contents.fr.title = 'Nouveau'
  EditArticle.model!.category = '4'
  const end = EditArticle.save()
  // The save isn't awaited yet: the second article takes over the dialog while the first is still
  // on its way.
  open(write(2))
  await end
  expect(save.mock.lastCall).toMatchObject([id, { contents: [{ title: 'Nouveau' }], attachmentsToDelete: [] }])
  expect(remove).not.toHaveBeenCalled()
  // Only a change to a stored article goes through `sendFresh`.
  expect(isJoined).toBe(Boolean(id))
})
