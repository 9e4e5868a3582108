/*
 * Follows readers through the blog: colleagues who like, comment, filter and search, and visitors
 * who get what is public. The tests open pages with `open`, giving a role, or null for somebody
 * who isn't signed in. Several of them reach into `server.blog` to look up an article, rewrite it
 * or remove it behind the page's back, then check what the page makes of it. Within a test the
 * steps depend on their order, since likes, comments and filters carry over.
 */
import { demoPassword, emailOf, expect, phone, test } from './fixtures'

test('people read an article, like it, comment it and go on to the next', async ({ open, server, clock }) => {
  const page = await open('employee', '/blog')
  const author = await open('manager', '/blog')
  for (const reader of [page, author]) {
    await reader.getByRole('link', { name: 'Trois couleurs, pas une de plus' }).click()
    await expect(reader.getByRole('heading', { level: 1 })).toHaveText('Trois couleurs, pas une de plus')
  }
  await expect(page).toHaveURL(/\/blog\/\d+\/trois-couleurs-pas-une-de-plus$/)
  // The columns stand side by side.
  const columns = await page.locator('.col-2').evaluateAll((all) => all.map((each) => each.getBoundingClientRect().top))
  expect(columns).toHaveLength(3)
  // A set keeps equal values once: tops of 300, 300 and 300 leave one entry, while a stacked
  // column would add another.
  expect(new Set(columns).size).toBe(1)
  // On paper, the page goes on after the first sheet.
  const isCut = () => page.evaluate(() => document.documentElement.scrollHeight <= innerHeight)
  // On screen the document is no taller than the window, because an element inside it scrolls.
  // Printed like that, the article would end with the first sheet.
  expect(await isCut()).toBe(true)
  await page.emulateMedia({ media: 'print' })
  await expect.poll(isCut).toBe(false)
  await page.emulateMedia({ media: null })

  const likes = author.getByText(/^\d+ likes$/)
  // The count is read on the author's page while the like is given on the other one, so the change
  // has to travel live. "12 likes" gives 12, and "13 likes" is expected next.
  const count = parseInt((await likes.textContent())!)
  await page.getByRole('button', { name: "J'aime", exact: true }).first().click()
  await expect(page.getByRole('button', { name: "Je n'aime plus" })).toBeVisible()
  await expect(likes).toHaveText(`${count + 1} likes`)

  await page.getByRole('button', { name: 'Écrire un commentaire' }).click()
  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toBeFocused()
  await page.keyboard.type('Le mur d’abord, promis.')
  await page.getByRole('button', { name: 'Envoyer' }).click()
  // Exactly one on both sides: the sender mustn't see the comment twice, and the author gets it
  // without a reload.
  for (const reader of [page, author])
    await expect(reader.locator('.comment-list').getByText('Le mur d’abord, promis.')).toHaveCount(1)
  // Filters by words that the correction leaves alone, so the locator still finds the comment
  // afterwards.
  const own = page.getByRole('listitem').filter({ hasText: 'Le mur d’abord' })
  await own.getByRole('button', { name: 'Choisir une action' }).click()
  await page.getByRole('dialog').getByRole('button', { name: 'Modifier le commentaire' }).click()
  await expect(page.getByRole('textbox', { name: 'Écrire un commentaire' })).toBeFocused()
  await page.keyboard.type(' Demain.')
  await clock.forward(1000) // a correction within the same second doesn't show as one
  await page.keyboard.press('Control+Enter')
  // The `s` flag lets the dot match line breaks between the text and its mark.
  await expect(own).toContainText(/promis. Demain.*modifié/s)

  await author.goto('/notifications')
  await author.getByText('Camille Roussel a commenté votre article').click()
  await expect(author.getByRole('heading', { level: 1 })).toHaveText('Trois couleurs, pas une de plus')

  const next = page.getByRole('complementary').getByRole('heading', { level: 3 }).first()
  // Read before the click, because afterwards the same locator would find the suggestion beside
  // the next article.
  const title = (await next.textContent())!
  await next.getByRole('link').click()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText(title)
  await page.goBack()
  // The wait is set up before the click, lest a quick answer be missed. It is finished before the
  // article is removed below, so that the two don't race.
  const isTakenBack = page.waitForResponse((answer) => answer.request().method() === 'DELETE')
  await page.getByRole('button', { name: "Je n'aime plus" }).click()
  const like = page.getByRole('button', { name: "J'aime", exact: true }).first()
  await expect(like).toBeVisible()
  await isTakenBack

  // Takes the id from the address, 12 from `/blog/12/title`, and removes the article on the server
  // while the page still shows it. The like then meets an article that is gone, and the reader is
  // told so and led back to the list.
  server.blog.articles.remove(Number(/blog\/(\d+)/.exec(page.url())![1]))
  await like.click()
  await expect(page.getByText("N'existe plus.")).toBeVisible()
  await expect(page).toHaveURL(/\/blog$/)
})

test('articles are found by category, by kind and by their words', async ({ open }) => {
  const page = await open('employee', '/blog', phone)
  const cards = page.getByRole('article')
  const categories = page.getByRole('button', { name: 'Toutes les catégories' })
  await categories.click()
  // Going back folds the menu and stays on the blog, so the same button can be pressed again.
  await page.goBack()
  await expect(categories).toHaveAttribute('aria-expanded', 'false')
  await categories.click()
  await page.getByRole('link', { name: 'Décoration' }).first().click()
  await expect(page.getByRole('button', { name: 'Décoration' })).toBeVisible()
  await page.getByRole('button', { name: 'Tous les articles' }).click()
  await page.getByRole('link', { name: /^Galeries/ }).click()
  // The second filter has to join the first one in the address, not replace it.
  await expect(page).toHaveURL(/type=gallery&category=\d+$/)
  await expect(cards).toHaveCount(1)

  // Searches within the category.
  await page.getByRole('button', { name: 'Rechercher' }).click()
  await page.getByRole('searchbox').fill('cactus')
  await page.keyboard.press('Enter')
  await expect(page).toHaveURL(/query=cactus/)
  // Given an array, this checks the whole list: one heading, and no further card.
  await expect(cards.getByRole('heading')).toHaveText(['Les vitrines dont on se souviendra'])
  await page.getByRole('searchbox').fill('introuvable')
  await page.keyboard.press('Enter')
  await page.getByRole('button', { name: "Revenir à l'accueil" }).click()
  await expect(cards.first()).toContainText('Un potager sur trois mètres carrés')

  // A category that is gone limits nothing: the menu shows all of them.
  await page.goto('/blog?category=999')
  await page.getByRole('button', { name: 'Rechercher' }).click()
  await page.getByRole('searchbox').fill('cactus')
  await page.keyboard.press('Enter')
  await expect(cards.first()).toBeVisible()
})

test('a table of contents leads to its chapters, and never out of the article', async ({ open, server }) => {
  const { articles } = server.blog
  const article = articles.find(({ contents }) => contents[0].title.startsWith('Trois couleurs'))!
  // Sixty paragraphs push the following heading out of view, so that reaching it takes a real
  // scroll.
  const chapters = ['Horaires', 'Café', 'Fin'].map((name) => `<h2 id="${name}">${name}</h2>${'<p>…</p>'.repeat(60)}`)
  // Three kinds of targets: a named anchor within a heading, an id whose accent is percent-encoded
  // in the link (`Caf%C3%A9` for `Café`), and one that doesn't exist. The `replace` turns the id
  // of the first chapter into that anchor.
  const content = `<p><a href="#_Toc1">1.</a> <a href="#Caf%C3%A9">2.</a> <a href="#nowhere">3.</a></p>
    ${chapters.join('').replace('id="Horaires">', '><a name="_Toc1"></a>')}`
  articles.update(article.id, { contents: [{ ...article.contents[0], content }] })

  const page = await open('employee', `/blog/${article.id}/a`)
  await page.getByRole('link', { name: '2.' }).click()
  await expect(page.getByRole('heading', { name: 'Café' })).toBeInViewport({ ratio: 1 })
  await page.keyboard.press('Control+Home')
  await page.getByRole('link', { name: '3.' }).click()
  // Works only if the dead link before it has left the reader on the article.
  await page.getByRole('link', { name: '1.' }).click()
  await expect(page.getByRole('heading', { name: 'Horaires' })).toBeInViewport({ ratio: 1 })
  // With the link out of view, the page must have scrolled; the heading alone might have been
  // visible from the start.
  await expect(page.getByRole('link', { name: '1.' })).not.toBeInViewport()
  await expect(page).toHaveURL(/\/blog\/\d+/)
})

test('visitors read what is public, and are told why they get nothing else', async ({ open, server }) => {
  const find = (title: string) => server.blog.articles.find(({ contents }) => contents[0].title.includes(title))!
  // The id is enough to find the article, so the last part of the address can be anything.
  const page = await open(null, `/blog/${find('eau de pluie').id}/x`)
  await expect(page.getByRole('heading', { level: 1 })).toContainText('Récupérer l’eau de pluie')
  await expect(page).toHaveURL(/\/public\/blog\//)
  // This article doesn't link to others.
  await expect(page.getByText('Articles suggérés')).toBeHidden()
  await expect(page.getByRole('button', { name: 'Toutes les catégories' })).toBeHidden()
  const picture = page.getByRole('article').locator('img').first()
  // The natural width stays 0 for a picture that fails to load, so this shows that visitors may
  // fetch it too.
  await expect.poll(() => picture.evaluate((image: HTMLImageElement) => image.naturalWidth)).toBeGreaterThan(0)

  await page.goto(`/blog/${find('Compost').id}/x`)
  await page
    .getByRole('complementary')
    .getByRole('link', { name: /potager/ })
    .click()
  await expect(page.getByRole('heading', { level: 1 })).toHaveText('Un potager sur trois mètres carrés')
  await expect(page.getByText('Commentaires')).toBeHidden()

  // After signing in, the reader sees the same article.
  const reader = await open(null, `/blog/${find('Compost').id}/x`)
  await reader.getByRole('link', { name: 'Se connecter' }).click()
  await reader.getByLabel('Adresse email').fill(emailOf('employee'))
  await reader.getByLabel('Mot de passe', { exact: true }).fill(demoPassword)
  await reader.keyboard.press('Enter')
  await expect(reader.getByRole('button', { name: 'Écrire un commentaire' })).toBeVisible()
  await expect(reader.getByRole('heading', { level: 1 })).toContainText('Compost')

  // Whoever is signed in already does too, and the way out leads out of the blog.
  const colleague = await open('employee', `/public/blog/${find('Compost').id}/x`)
  await colleague.getByRole('link', { name: 'Se connecter' }).click()
  await colleague.getByRole('button', { name: 'Accueil' }).click()
  await expect(colleague).toHaveURL(/\/posts$/)

  await page.goto(`/blog/${find('Trois couleurs').id}/x`)
  await expect(page.getByText(/^Vous n'avez pas accès à ce contenu/)).toBeVisible()
  await expect(page).toHaveURL(/\/public\/blog$/)
  await expect(page.getByRole('article').first()).toBeVisible()
})

test('a public article can be read before the client is there, and nothing in it runs', async ({ open, server }) => {
  const article = server.blog.articles.find(({ contents }) => contents[0].title.includes('Compost'))!
  const address = '/api/download/blog-article/attachments/1'
  // Every trap here and in the frames sets `hurt` on the window, with a number of its own. One
  // look for that name at the end covers them all.
  const harm = `<p>avant<script>hurt = 1</script><img src="x" onerror="hurt = 2"><a href="javascript:hurt = 3">ici</a></p>`
  const frames = ['https://www.youtube.com/embed/x', 'https://evil.test/x']
  const videos = frames.map(
    (src) => `<iframe class="ql-video" src="${src}" srcdoc="<script>parent.hurt = 4</script>"></iframe>`,
  )
  const [content] = article.contents
  content.content = `${harm}${videos.join('')}<p><img src="${address}" onload="hurt = 5"></p>${content.content}`

  const page = await open(null, '/login')
  // Both hosts are answered here with an empty page, so the test doesn't depend on the network.
  await page.route(/youtube|evil/, (route) => route.fulfill({ body: '' }))
  let release = () => {}
  // The promise hands its resolver to `release` at once. Until that is called, the start script is
  // held back and the reader has just what the server sent.
  const isReleased = new Promise<void>((resolve) => (release = resolve))
  await page.route(/assets\/start-.*js/, async (route) => {
    await isReleased
    await route.continue()
  })
  // Waiting for the page to load could hang on the script that is being held, so the first bytes
  // of the answer are enough.
  await page.goto(`/blog/${article.id}/x`, { waitUntil: 'commit' })
  const early = page.locator('.first-frame')
  await expect(early.getByRole('heading', { level: 1 })).toHaveText(content.title)
  await early.evaluate((place) => (place.scrollTop = 400))
  await page.waitForTimeout(100) // the scroll position is stored with the next frame
  release()
  const story = page.locator('#app .story')
  await expect(story.getByRole('heading', { level: 1 })).toHaveText(content.title)
  await expect(early).toBeHidden()
  // The place set in the early frame carries over to the client's own. 400 was set, and anything
  // above 300 allows for a slightly different layout.
  expect(await page.locator('main.scrollable').evaluate(({ scrollTop }) => scrollTop)).toBeGreaterThan(300)

  // A link does nothing until it is clicked, so it gets its chance before the check.
  await story.getByText('ici', { exact: true }).click()
  // Of the two frames, one is kept.
  await expect(story.locator('.embed-responsive iframe')).toHaveCount(1)
  expect(await page.evaluate(() => 'hurt' in window)).toBe(false)
})
