/*
 * Hands out notifications directly through the server object, then acts as the person who receives
 * them: where each one leads, how bells and lists in open windows follow, and how several about
 * one thing are grouped. Records are read or written on `server`, while the page is driven by
 * roles and visible French text. A notice given before the page opens is part of the list it
 * loads; one given afterwards has to reach the open page by itself. The order of `tell` and `open`
 * therefore decides what a test proves.
 */
import type { RunningServer } from '../server/app'
import { blankComment } from '../server/records/discussions'
import { emailOf, expect, goWithin, phone, settle, test, type Who } from './fixtures'

const person = (server: RunningServer, who: Who) => server.people.byName(emailOf(who))!
/**
 * Taken from the signature of `give`, so a notice written here is checked against what the server
 * accepts, with no second type to keep in step.
 */
type Notice = Parameters<RunningServer['notices']['give']>[2]
/**
 * Gives the notices one at a time, in the order of the arguments. The second argument of `give` is
 * the same for all of them, whatever the `type` inside the notice.
 */
const tell = (server: RunningServer, who: Who, ...notices: Notice[]) => {
  for (const notice of notices) server.notices.give([person(server, who).id], 'new_like', notice)
}
/**
 * The post comes from the employee's own feed, so it is one they can open. `subject` holds the
 * fields that a notice spreads in to point at it. If workspace 1 had no post in the feed, reading
 * `post.id` would throw here, before any page opens.
 */
const findPost = (server: RunningServer) => {
  const post = server.posts.feed(person(server, 'employee')).find(({ workspaceId }) => workspaceId === 1)!
  return { post, subject: { postId: post.id, workspaceId: 1, workspaceName: 'Actualités Orival', categoryId: 1 } }
}

test('each notification leads to what it speaks of, and says so when that is gone', async ({ server, open }) => {
  const { post, subject } = findPost(server)
  const [campaign] = server.campaigns.runningFor(person(server, 'employee'))
  // The first three point at id 999, which has to be absent from the demo data; the other three
  // point at things that exist.
  tell(
    server,
    'employee',
    { type: 'sponsorship', title: 'Un prospect disparu', sponsorshipClientLeadId: 999 },
    { type: 'slot_comment', title: 'Un créneau disparu', slotId: 999, week: 1, trackId: 1, year: 2027 },
    {
      type: 'surveySubmitComment',
      title: 'Une réponse disparue',
      activity: { id: 999 },
      user: { id: 1 },
      submitId: 999,
    },
    { type: campaign.type, title: 'Une campagne à voir', campaignId: campaign.id, campaignType: campaign.type },
    { type: 'channel', title: 'Une conversation à lire', channelId: 1 },
    { type: 'comment', title: 'Une actualité commentée', ...subject },
  )
  const page = await open('employee', '/notifications')
  // Strings have to match the whole address, resolved against the base address of the tests. The
  // post is matched by its end only, which leaves open the path it is shown under.
  const places: [string, string | RegExp][] = [
    ['Une actualité commentée', new RegExp(`/post/${post.id}$`)],
    ['Une conversation à lire', '/channels/1'],
    ['Une campagne à voir', `/campaigns/campaign/${campaign.type}/${campaign.id}`],
  ]
  for (const [title, address] of places) {
    await page.getByRole('button', { name: title }).press('Enter')
    await expect(page).toHaveURL(address)
    await page.goBack()
  }
  for (const title of ['Un créneau disparu', 'Une réponse disparue']) {
    await page.getByRole('button', { name: title }).click()
    await expect(page.getByRole('main').getByText("Ce contenu n'existe plus")).toBeVisible()
    await expect(page.getByRole('button', { name: 'Réessayer' })).toBeHidden() // that can't help
    await page.goBack()
  }
  const gone = page.getByRole('button', { name: 'Un prospect disparu' })
  await gone.click()
  await expect(page.getByText("Ce contenu n'existe plus")).toBeVisible()
  await page.waitForURL('/posts') // a notification of something deleted leads home
  // Loaded anew, the list has to show the entry as read, although opening it led to nothing.
  await page.goto('/notifications')
  await expect(page.getByRole('listitem').filter({ has: gone })).not.toContainText('non lue')
})

test('whoever is named in a comment comes to it, also if others have written since, and not to the top of the post', async ({
  server,
  open,
}) => {
  const { post, subject } = findPost(server)
  // Sixty paragraphs make the post far taller than a phone screen, so landing at its top and
  // landing at a comment can't be confused.
  server.posts.all.update(post.id, { content: '<p>Une ligne après l’autre</p>'.repeat(60) })
  const about = { kind: 'post', subjectId: post.id, personId: person(server, 'manager').id } as const
  // The spreads go from general to particular: blank values first, then the post and the author,
  // then the dates, so that later ones win.
  function write(content: string, created_at = server.now()) {
    const dates = { created_at, updated_at: created_at }
    server.discussions.comments.insert({ ...blankComment, ...about, ...dates, content, attachmentIds: [], reports: [] })
  }
  const meant = 'Qu’en dites-vous ?'
  // The thirty paragraphs of the first comment push the meant one further down; it is in view only
  // if the page has scrolled to it.
  for (const content of ['<p>Une remarque</p>'.repeat(30), meant]) write(content)
  tell(server, 'employee', { type: 'comment_mention', title: 'Vous a mentionné', ...subject })
  // Dates in 2099 place these four after the meant comment, and the seconds 1 to 4 keep them
  // apart, so the newest comment is not the one to land on.
  for (const second of [1, 2, 3, 4]) write('Bien vu', `2099-01-01 10:00:0${second}`)
  const page = await open('employee', '/notifications', phone)
  const notice = page.getByRole('button', { name: 'Vous a mentionné' })
  const highlighted = page.locator('.is-highlighted').getByText(meant)
  await notice.press('Enter')
  await expect(highlighted).toBeInViewport()
  await expect(page.getByRole('list', { name: 'Commentaires' })).toBeFocused()
  await page.getByRole('main').hover()
  await page.mouse.wheel(0, -5000)
  // Unfolding the post changes the height above the comments. A page still holding on to the
  // comment would jump back to it now.
  await page.getByRole('button', { name: 'Lire la suite' }).click()
  await expect(page.getByText(meant)).not.toBeInViewport() // nobody is led there twice

  await page.goBack()
  await notice.press('Enter')
  await expect(highlighted).toBeInViewport()
  await goWithin(page, '/posts') // whose first posts have comments as well
  await settle(page)
  // `#content` is what scrolls, and this reads it once without retrying, so the page has to be
  // settled first.
  expect(await page.locator('#content').evaluate(({ scrollTop }) => scrollTop)).toBe(0)
})

test('two windows of one person agree on what is new and what is read', async ({ server, open }) => {
  const here = await open('employee', '/posts')
  // A second page in the same context shares cookies and storage, which makes it the same
  // signed-in person.
  const there = await here.context().newPage()
  await there.goto('/posts')
  const bell = (page: typeof here) => page.getByRole('button', { name: /Notifications/ })
  await expect(bell(there)).toBeVisible()
  tell(server, 'employee', { type: 'information', title: 'Du nouveau', post_suggest_id: 1 })
  await expect(bell(here)).toContainText(/\d/)
  await expect(bell(there)).toContainText(/\d/)

  // Opening the list here takes the number off the other bell; being read is a separate state,
  // checked after the next button.
  await bell(here).click()
  await expect(bell(there)).not.toContainText(/\d/)
  await bell(there).click()
  await here.getByRole('button', { name: 'Tout marquer comme lu' }).click()
  await expect(there.getByRole('listitem').filter({ hasText: 'Du nouveau' }).last()).not.toContainText('non lue')

  for (const page of [here, there]) await page.goto('/favicon.svg') // an open list would count them as seen
  tell(
    server,
    'employee',
    ...Array.from({ length: 12 }, (_, index) => ({ type: 'information', title: `Mot ${index}` })),
  )
  await here.goto('/posts')
  const count = bell(here).locator('.badge')
  await expect(count).toHaveText('12')
  // Content height minus box height is 0 only if both digits of "12" fit without wrapping out of
  // the badge.
  expect(await count.evaluate(({ scrollHeight, clientHeight }) => scrollHeight - clientHeight)).toBe(0)
})

test('notifications about one thing stand together, and open one by one', async ({ server, open }) => {
  server.settings.setFlag('NEW_NOTIFICATIONS_FORMAT', true)
  const { subject } = findPost(server)
  const waiting = server.posts.all.find((post) => post.waiting_for_review)!
  // Three notices share one `subject`, and the last names a post that waits for review. Hence one
  // important post and one waiting are announced, and the second like is reached through 'Voir
  // plus'.
  tell(
    server,
    'employee',
    { type: 'post', title: 'À lire absolument', important: true, ...subject },
    { type: 'like', title: 'Un premier j’aime', ...subject },
    { type: 'like', title: 'Un deuxième j’aime', ...subject },
    { type: 'post', title: 'Une actualité à valider', postReviewId: waiting.id },
  )
  const page = await open('employee', '/notifications', phone)
  await expect(page.getByText('1 actualité(s) en attente de modération')).toBeVisible()
  await expect(page.getByText('1 actualité(s) importante(s)')).toBeVisible()
  await page.getByRole('button', { name: 'Voir plus' }).click()
  await expect(page.getByRole('button', { name: 'Un deuxième j’aime' })).toBeVisible()
  await page.getByRole('main').getByRole('button', { name: 'Retour' }).click()

  // Which label shows depends on the state of the alerts. `or` takes whichever is there, and the
  // click would fail if both were.
  await page
    .getByRole('button', { name: 'Désactiver les alertes' })
    .or(page.getByRole('button', { name: 'Activer les alertes' }))
    .click()
  const show = page.getByRole('button', { name: "Voir l'actualité" })
  // Focused before the next notice arrives: a list that rebuilt its entries would drop the focus.
  await show.focus()
  tell(server, 'employee', { type: 'information', title: 'Du nouveau', post_suggest_id: 1 })
  await expect(page.getByRole('button', { name: 'Du nouveau' })).toBeVisible()
  await expect(show).toBeFocused()
  await show.click()
  await expect(page.getByRole('dialog').getByRole('article')).toBeVisible()
})
