/*
 * Runs the shared HomeScreen against mocked requests: `get` hands out the articles and `post`
 * stands for accepting them. Before each test the service is emptied, with German as the reader's
 * language and French as the configured one. Later tests that count the posts call mockReset
 * first, so that calls from earlier tests don't add to the number.
 */
import { beforeEach, describe, expect, it, vi } from 'vitest'
import { Config } from '@/core/config/config'
import { Http } from '@/core/http'
import { HomeScreen } from './homeScreen'

const article = (id: number, ...locales: string[]) => ({
  id,
  contents: locales.map((locale) => ({ locale, name: `${locale}${id}`, content: `<p>${locale}${id}</p>` })),
})

describe('HomeScreen', () => {
  beforeEach(() => {
    HomeScreen.reset()
    HomeScreen.setUserLang('de')
    Config.language = 'fr'
  })

  it('shows the articles in turn, in the best language there is, and accepts them once', async () => {
    // German wins in article 1 although French stands first. Article 2 has no German, so French
    // beats English; article 3 has neither, so its only version shows.
    const articles = [article(1, 'fr', 'de'), article(2, 'en', 'fr'), article(3, 'en')]
    vi.spyOn(Http, 'get').mockResolvedValue(articles)
    // Only the first post fails, so the last screen can be pressed twice with different outcomes.
    const post = vi.spyOn(Http, 'post').mockRejectedValueOnce({ status: 500 })
    post.mockResolvedValue({})
    await HomeScreen.getCurrentHomeScreenArticles()

    const titles = [HomeScreen.getCurrentArticleTitle()]
    for (let step = 0; step < 2; step++) {
      await HomeScreen.nextScreen()
      titles.push(HomeScreen.getCurrentArticleTitle())
    }
    expect(titles).toEqual(['de1 (1/3)', 'fr2 (2/3)', 'en3 (3/3)'])
    expect(HomeScreen.getCurrentArticleContent()).toBe('<p>en3</p>')
    expect(post).not.toHaveBeenCalled()

    // The failure leaves nextScreen before its reset, which is why the articles are still there
    // for the second press.
    await expect(HomeScreen.nextScreen()).rejects.toEqual({ status: 500 })
    expect(HomeScreen.hasArticles()).toBe(true)
    await HomeScreen.nextScreen()
    expect(HomeScreen.hasArticles()).toBe(false)
  })

  it('shows what was published while somebody read before it accepts all', async () => {
    const get = vi.spyOn(Http, 'get').mockResolvedValue([article(1, 'de')])
    const post = vi.spyOn(Http, 'post').mockReset().mockResolvedValue({})
    await HomeScreen.getCurrentHomeScreenArticles()
    // The newer article stands first in the answer but is added behind the known one, so the
    // reader goes from 1/1 to 2/2 and doesn't see article 1 again.
    get.mockResolvedValue([article(2, 'de'), article(1, 'de')])
    await HomeScreen.nextScreen()
    expect([HomeScreen.getCurrentArticleTitle(), post.mock.calls.length]).toEqual(['de2 (2/2)', 0])
    await HomeScreen.nextScreen()
    expect([HomeScreen.hasArticles(), post.mock.calls.length]).toEqual([false, 1])
  })

  it('begins with the first for whoever signs in after a session that ended while it looked for newer ones', async () => {
    const post = vi.spyOn(Http, 'post').mockReset().mockResolvedValue({})
    vi.spyOn(Http, 'get').mockResolvedValue([article(1, 'de')])
    await HomeScreen.getCurrentHomeScreenArticles()
    // Not awaited: the press stands on the last screen and is still loading when reset() empties
    // the list. It then compares index 0 with -1, takes this for no last screen and raises the
    // index to 1 without posting. The next load puts it back to 0.
    const press = HomeScreen.nextScreen()
    HomeScreen.reset()
    await press
    await HomeScreen.getCurrentHomeScreenArticles()
    expect([HomeScreen.getCurrentArticleTitle(), post.mock.calls.length]).toEqual(['de1', 0])
  })

  it('reads past versions that nobody has written, and leaves out screens that have no other', async () => {
    const empty = (locale: string) => ({ locale, name: '', content: '<p><br></p>' })
    // Both preferred languages are present but blank, so English shows although it comes last.
    const written = { ...article(1, 'en'), contents: [empty('de'), empty('fr'), ...article(1, 'en').contents] }
    vi.spyOn(Http, 'get').mockResolvedValue([{ id: 2, contents: [empty('de')] }, written])
    await HomeScreen.getCurrentHomeScreenArticles()
    expect([HomeScreen.getCurrentArticleTitle(), HomeScreen.getCurrentArticleContent()]).toEqual(['en1', '<p>en1</p>'])
    vi.spyOn(Http, 'get').mockResolvedValue([{ id: 2, contents: [empty('de')] }])
    expect(await HomeScreen.getCurrentHomeScreenArticles()).toBeNull()
  })

  it('names a single article without its position', async () => {
    vi.spyOn(Http, 'get').mockResolvedValue([article(1, 'de')])
    await HomeScreen.getCurrentHomeScreenArticles()
    expect(HomeScreen.getCurrentArticleTitle()).toBe('de1')
  })
})
