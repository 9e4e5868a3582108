/*
 * Finds the homescreen articles that a person still has to accept, and records the acceptance.
 * Both routes use waitingFor, so agreeing applies to the list as it is at that moment, not as the
 * client last fetched it.
 */
import { isWritten } from '../../src/services/knowledge/helpdesk/records'
import { Helpdesk, type HelpdeskArticle } from '../records/helpdesk'
import { defineRoutes, refuse } from '../requests'
import type { Connection } from '../session'

/** Articles that people must read and accept after signing in. */
export default defineRoutes((server) => {
  const { api, store, people, now } = server
  const helpdesk = new Helpdesk(server)
  const connections = store.collection<Connection>('connections')

  function waitingFor(personId: number) {
    const person = people.all.get(personId)!
    const visits = connections.filter((connection) => connection.personId === personId)
    const firstVisit = visits[0]?.at ?? now()
    // Relies on connections being in order of time, as the first entry gives the first visit and
    // the last one the current device. After a mobile visit 'web' is left out, so 'mobile' and
    // 'both' remain. Without any visit, the person counts as being on the web.
    const elsewhere = visits.at(-1)?.is_mobile ? 'web' : 'mobile'
    // Whoever came for the first time when the screen was there already is asked until it is accepted.
    const isFirst = ({ created_at, startsAt }: HelpdeskArticle) =>
      firstVisit >= (created_at ?? '') && firstVisit >= (startsAt ?? '')
    // An article shows from startsAt on, but no longer at endsAt itself. A missing date sets no
    // limit on its side.
    return helpdesk.articles
      .filter((article) => article.is_homescreen && article.visibility !== elsewhere)
      .filter(({ startsAt, endsAt }) => (!startsAt || startsAt <= now()) && (!endsAt || endsAt > now()))
      .filter((article) => !article.isFirstConnectionHomescreen || isFirst(article))
      .filter((article) => !article.helpdeskArticleRead.some((reading) => reading.user_id === personId))
      .filter((article) => helpdesk.isFor(person, article) && Object.values(article.contents).some(isWritten))
      .sort((one, other) => one.homescreen_position - other.homescreen_position)
  }

  api.get('/homescreen/user', ({ user }) => waitingFor(user.id).map((article) => helpdesk.forReaders(article)))
  api.post('/homescreen/user/agree', ({ user }) => {
    if (user.isAssisted) refuse(403)
    for (const article of waitingFor(user.id)) {
      const reading = { user_id: user.id, created_at: now() }
      helpdesk.articles.update(article.id, { helpdeskArticleRead: [...article.helpdeskArticleRead, reading] })
    }
  })
})
