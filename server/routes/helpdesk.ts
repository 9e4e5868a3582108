/*
 * Serves the help articles to readers and lets them fetch the files that these carry.
 */
import { Helpdesk } from '../records/helpdesk'
import { defineRoutes, needs } from '../requests'

/** The help pages for readers. */
export default defineRoutes((server) => {
  const { api, files } = server
  const helpdesk = new Helpdesk(server)

  // Several articles may carry the same file. Being in the audience of one of them is enough.
  files.allow(
    ({ id }, person) =>
      person !== null &&
      helpdesk.articles
        .filter((article) => helpdesk.carries(article, id))
        .some((article) => helpdesk.isFor(person, article)),
  )

  api.get('/helpdesk/articles', ({ user }) => helpdesk.pagesFor(user).map((article) => helpdesk.forReaders(article)))
  api.get('/helpdesk/article/:id(\\d+)', needs({ id: 'read helpPage' }), ({ named }) =>
    helpdesk.forReaders(named.helpPage),
  )
})
