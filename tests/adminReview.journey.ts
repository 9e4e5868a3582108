/*
 * Takes an administrator through the queue of posts and then the queue of comments, with the
 * expected numbers read from the server's data. A comment sent as an employee gives the second
 * queue a known text. `leaveLists` goes before the counts of articles, because a decided entry may
 * keep its place while the pointer rests on the list.
 */
import { expect, test } from './fixtures'
import { leaveLists } from './presses'

test('administrators empty the queues of posts and comments that nobody else reviews', async ({ open, server }) => {
  const employee = await open('employee')
  const data = {
    blog_article_id: server.blog.published(null, {})[0].id,
    content: '<p>Zut</p>',
    has_forbidden_word: true,
  }
  await employee.request.post('/api/blog-article/comments', { data })
  const page = await open('admin', '/admin/review')
  await expect(page.getByRole('article').first()).toBeVisible()
  const { posts } = server
  const ids = posts.all.filter((post) => post.waiting_for_review && !posts.isGone(post)).map(({ id }) => id)
  await expect(page.getByRole('article')).toHaveCount(ids.length)
  await page.getByRole('article').first().getByRole('button', { name: 'Refuser' }).click()
  await page.getByRole('button', { name: 'Supprimer', exact: true }).click()
  await page.getByRole('dialog').getByRole('button', { name: "Supprimer l'actualité" }).click()
  await leaveLists(page)
  await expect(page.getByRole('article')).toHaveCount(ids.length - 1)
  await page.getByRole('article').first().getByRole('button', { name: 'Refuser' }).click()
  await page.getByRole('button', { name: 'Demander des modifications' }).click()
  await page.getByRole('dialog').getByRole('textbox').fill('Ajoutez une photo.')
  await page.getByRole('button', { name: 'Envoyer' }).click()
  await leaveLists(page)
  await expect(page.getByRole('article')).toHaveCount(ids.length - 2)

  await page.getByRole('link', { name: 'Commentaires' }).click()
  // A card counts only while it has its button, so a decided one drops out even if it is still
  // shown.
  const comment = page.locator('.card', { has: page.getByRole('button', { name: 'Publier' }) })
  const count = server.discussions.comments.filter((each) => each.waiting_for_review).length
  await expect(comment).toHaveCount(count)
  await expect(comment.filter({ hasText: 'Zut' })).toBeVisible()
  // With three comments it waits for 3, 2 and 1 in turn. Without that wait, `first()` could still
  // be the one just pressed.
  for (let left = count; left > 0; left--) {
    await expect(comment).toHaveCount(left)
    await comment.first().getByRole('button', { name: 'Publier' }).click()
  }
  await leaveLists(page)
  await expect(page.getByText('Aucun contenu à modérer')).toBeVisible()
})
