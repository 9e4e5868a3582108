/*
 * Renders a mailbox page and a small sign-on portal. The portal offers the demo accounts and
 * carries the caller's `state` along in a hidden field; its form leads to the confirmation, which
 * turns the chosen address into a token and redirects to `/redirect`.
 */
import { demoAccounts } from '../demo/people'
import { html, sendPage } from '../html'
import { defineRoutes } from '../requests'

/** Pages that people open directly: the mailbox, and the identity provider for single sign-on. */
export default defineRoutes(({ pages, people, sessions, mails }) => {
  pages.get('/mailbox', (_request, reply) => {
    const list = mails.all
      .all()
      .reverse()
      .map(
        (mail) =>
          html`<article>
            <h2>${mail.subject}</h2>
            <small>À ${mail.to}, le ${mail.sent_at}</small>
            <p>${mail.text}</p>
            ${mail.links.map(({ label, address }) => html`<a href="${address}">${label}</a>`)}
          </article>`,
      )
    return sendPage(reply, 'Boîte aux lettres', list.length ? html`${list}` : html`<p>Aucun message.</p>`)
  })

  pages.get<{ Querystring: { state?: string } }>('/identity', (request, reply) => {
    // Accounts that `people` does not find are left out. The first of the remaining ones is
    // preselected, since its position 0 is falsy.
    const choices = demoAccounts.flatMap(({ email }) => people.byName(email) ?? [])
    const form = html`<form method="get" action="/identity/confirm">
      <p>Qui êtes-vous ?</p>
      <input type="hidden" name="state" value="${request.query.state}" />
      ${choices.map(
        ({ email, full_name }, position) =>
          html`<label
            ><input type="radio" name="email" value="${email}" ${position ? '' : 'checked'} /> ${full_name}</label
          >`,
      )}
      <button>Continuer</button>
    </form>`
    return sendPage(reply, 'Portail d’identité Orival', form)
  })

  // The answer is only sent to this server's own pages, and in the fragment, which appears in no log.
  pages.get<{ Querystring: { state?: string; email?: string } }>('/identity/confirm', ({ query }, reply) => {
    const person = people.byName(query.email ?? '')
    // Encoding keeps a `&` or `#` inside the state from cutting the address short.
    const state = encodeURIComponent(query.state ?? '')
    // An unknown address gets no fragment, yet the redirect still happens, with the state alone.
    const answer = person ? `#access_token=${sessions.createToken('identity', person)}` : ''
    return reply.redirect(`/redirect?state=${state}${answer}`)
  })
})
