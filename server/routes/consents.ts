/*
 * Lets candidates accept or decline by a link that holds their key. The first page only asks and
 * shows a button; the second, under /confirmed, checks again and carries out the answer. Both end
 * on the same notice when there is nothing left to decide.
 */
import type { FastifyReply } from 'fastify'
import { minute } from '../dates'
import { html, sendPage } from '../html'
import { Consents } from '../records/consents'
import { defineRoutes } from '../requests'

/**
 * One text for unknown keys, unknown answers and requests already settled, so the page does not
 * tell which it was.
 */
const sendAnswered = (reply: FastifyReply) =>
  sendPage(
    reply,
    'Votre candidature',
    html`<p>Cette demande a déjà reçu une réponse, ou vos données ont été effacées.</p>`,
  )

/** What candidates open from their e-mail. Programs that look into mails follow links: only a button decides. */
export default defineRoutes((server) => {
  const consents = new Consents(server)
  let checkedAt = 0
  server.api.addHook('onRequest', async () => {
    // Requests drive the clearing, at most once a minute. As checkedAt starts at 0, the first
    // request triggers it.
    if (server.clock() - checkedAt < minute) return
    checkedAt = server.clock()
    consents.forgetDue()
  })

  const answers = {
    accept: { label: 'accept_label', ask: 'Nous pourrons vous contacter.', done: 'Merci, nous vous contacterons.' },
    decline: { label: 'decline_label', ask: 'Vos données seront effacées.', done: 'Vos données ont été effacées.' },
  } as const
  // A plain lookup would also find inherited names such as toString; hasOwn lets through only the
  // two answers.
  const known = (name: string) => (Object.hasOwn(answers, name) ? answers[name as keyof typeof answers] : null)

  type Asked = { Params: { key: string; name: string } }
  server.pages.get<Asked>('/consent/:key/:name', ({ params: { key, name } }, reply) => {
    const answer = known(name)
    const submit = consents.find(key)
    const campaign = server.campaigns.all.get(submit?.campaignId)
    // The campaign type may bring its own button text; if that is missing or empty, the button
    // says Confirmer.
    const protection = campaign && server.campaigns.protectionOf(campaign.type)
    if (!answer || !submit?.isAwaited || !campaign) return sendAnswered(reply)
    const form = html`<form method="get" action="/consent/${key}/${name}/confirmed">
      <p>${answer.ask}</p>
      <button>${protection?.[answer.label] || 'Confirmer'}</button>
    </form>`
    return sendPage(reply, campaign.title, form)
  })
  server.pages.get<Asked>('/consent/:key/:name/confirmed', ({ params: { key, name } }, reply) => {
    const submit = consents.find(key)
    const answer = known(name)
    // Checked again because the first page may have been left open or the button pressed twice.
    if (!answer || !submit?.isAwaited) return sendAnswered(reply)
    // Only accept and decline get past known, so the other case is surely decline.
    if (name === 'accept') consents.accept(submit)
    else consents.forget(submit)
    return sendPage(reply, 'Votre candidature', html`<p>${answer.done}</p>`)
  })
})
