import { isInAudience, type Audience } from '../records/audience'
import { defineRoutes } from '../requests'

export interface HelpdeskArticle extends Audience {
  id: number
  position: number
  homescreen_position: number
  is_homescreen: boolean
  isFirstConnectionHomescreen: boolean
  visibility: 'both' | 'web' | 'mobile'
  startsAt?: string | null
  endsAt?: string | null
  category: number | null
  contents: Record<string, { name: string; content: string; attachments: unknown[] }>
  /** Who has read it, and when. */
  helpdeskArticleRead: { user_id: number; created_at: string }[]
}

/** Readers get the languages as a list, the back office as a map. */
export const forReaders = (article: HelpdeskArticle) => ({
  ...article,
  contents: Object.entries(article.contents).map(([locale, content]) => ({ locale, ...content })),
})

/** Articles that people have to read and accept after signing in. */
export default defineRoutes(({ api, store, people, now }) => {
  const articles = store.collection<HelpdeskArticle>('helpdesk_articles')
  const connections = store.collection<{ id: number; personId: number }>('connections')

  function waitingFor(personId: number) {
    const person = people.all.get(personId)!
    const isNew = connections.filter((connection) => connection.personId === personId).length <= 1
    return articles
      .filter((article) => article.is_homescreen && article.visibility !== 'mobile')
      .filter(({ startsAt, endsAt }) => (!startsAt || startsAt <= now()) && (!endsAt || endsAt > now()))
      .filter((article) => !article.isFirstConnectionHomescreen || isNew)
      .filter((article) => !article.helpdeskArticleRead.some((reading) => reading.user_id === personId))
      .filter((article) => isInAudience(people, person, article))
      .sort((one, other) => one.homescreen_position - other.homescreen_position)
  }

  api.get('/homescreen/user', ({ user }) => waitingFor(user.id).map(forReaders))
  api.post('/homescreen/user/agree', ({ user }) => {
    for (const article of waitingFor(user.id)) {
      const reading = { user_id: user.id, created_at: now() }
      articles.update(article.id, { helpdeskArticleRead: [...article.helpdeskArticleRead, reading] })
    }
  })
})
