/*
 * Turns posts and what surrounds them (readings, comments, feedback, events, members, workspaces)
 * into tables, calendar entries, PDF and JSON files. A route checks rights, picks its records,
 * shapes them into rows or lines and hands these to sendTable or sendFile. Both post downloads of
 * a workspace share one selection and one table layout, so they differ just in whose posts they
 * hold. Some rights depend on the workspace of a post, and are checked inside the handler once the
 * post is known.
 */
import type { FastifyRequest } from 'fastify'
import { decodeText } from '../../src/core/encoders'
import { readPeriod, toFrenchDay } from '../dates'
import { calendar, type Cell, pdf, sendFile, sendTable, xlsx } from '../exports'
import { toPlainText } from '../html'
import { isForAll } from '../records/discussions'
import { type Person, hasRole } from '../records/people'
import { decorative } from '../records/postForms'
import { type Answer, qualify, writeCell, writeWithLinks } from '../records/postAnswers'
import type { Post } from '../records/posts'
import { defineRoutes, download, found, needs, refuse } from '../requests'
import { isWithin, readMetricsPeriod } from '../records/usage'
import type { Workspace } from '../records/workspaces'

type Chosen = { Querystring: { start?: string; end?: string; query?: string } }

/** Posts, readers and dates as files to download. */
export default defineRoutes(({ api, posts, workspaces, people, discussions, now }) => {
  const nameOf = (id: number) => people.ref(id).full_name
  const wordsOf = (answer: Answer) => qualify(writeWithLinks(people, answer), answer.qualification)

  /** What readers see: the text, or the answers of the workspace's own form. */
  function textOf(post: Post, person: Person) {
    const answers = posts.answersFor(post, person)
    const labels = new Map(
      workspaces.form(posts.workspaceOf(post).formId)?.workspace_form_inputs.map(({ id, label }) => [id, label]),
    )
    // An answer becomes 'Lieu : Paris', for example. If its input is no longer in the form, there
    // is no label and the words stand alone.
    const lines = answers.map((answer) => [labels.get(answer.inputId), wordsOf(answer)].filter(Boolean).join(' : '))
    return lines.length ? lines.join('\n') : toPlainText(post.content)
  }

  // Builds head and rows from the same inputs in the same order. A column that is added to one
  // must be added at the same place in the other.
  function table(workspace: Workspace, person: Person, list: Post[]): Cell[][] {
    const manages = workspaces.mayManage(workspace, person)
    // Hidden inputs get a column only if the person manages the workspace. Inputs without a value
    // that fits a cell, such as files, get none.
    const inputs = (workspaces.form(workspace.formId)?.workspace_form_inputs ?? []).filter(
      ({ type, hidden }) => !decorative.has(type) && !['page', 'file', 'files'].includes(type) && (!hidden || manages),
    )
    // Posts that are older than the form, or came with a mission, have a text all the same.
    const texts = list.map((post) =>
      inputs.length && posts.answersFor(post, person).length ? '' : toPlainText(post.content),
    )
    // The column for texts is there if the form has no inputs to show, or if at least one post has
    // a text. Head and rows both ask this, which keeps them aligned.
    const hasTexts = !inputs.length || texts.some(Boolean)
    const head = [
      // By this name, the file can be sent back with corrections.
      ...['ID Actualités', 'Date', 'Auteur', 'Statut'],
      ...inputs.map(({ label }) => label),
      ...(hasTexts ? ['Texte'] : []),
    ]
    // One input can have several answers in a post. They are handed to writeCell together and
    // share a cell.
    const rows = list.map((post, index) => [
      post.id,
      post.created_at,
      nameOf(post.userId),
      workspaces.statuses.get(post.statusId)?.label,
      ...inputs.map(({ id }) =>
        writeCell(
          people,
          posts.answersFor(post, person).filter(({ inputId }) => inputId === id),
        ),
      ),
      ...(hasTexts ? [texts[index]] : []),
      posts.readingsOf(post).length,
      discussions.likesOf('post', post.id).length + posts.reactionsOf(post).length,
      discussions.countComments('post', post.id),
    ])
    // These three names belong to the last three values of a row: readings, likes with reactions,
    // and comments.
    return [[...head, 'Consultations', 'Réactions', 'Commentaires'], ...rows]
  }

  /** The posts of the requested period, filtered as in the feed. */
  function chosen({ user, query }: FastifyRequest<Chosen>, workspace: Workspace) {
    const isInPeriod = readPeriod(query)
    // Filters are joined by '///', and each is an input id and an encoded text with a comma
    // between them.
    const filters = (query.query ?? '').split('///').filter(Boolean)
    const options = filters
      .map((filter) => filter.split(','))
      .map(([id, text]) => ({ id: Number(id), text: decodeText(text) }))
    // Options for the same input are alternatives, and different inputs must all match. Decoded,
    // 7,A and 7,B and 9,C ask for A or B in input 7, and C in input 9. Without options, each post
    // matches.
    const matches = (answers: Answer[]) =>
      options.every(({ id }) => {
        const wanted = options.filter((option) => option.id === id).map(({ text }) => text)
        return answers.some(({ inputId, text }) => inputId === id && wanted.includes(text ?? ''))
      })
    return posts.feed(
      user,
      (post) =>
        post.workspaceId === workspace.id && isInPeriod(post.created_at) && matches(posts.answersFor(post, user)),
    )
  }

  api.get<Chosen>('/workspaces/:id(\\d+)/download', needs({ id: 'export workspace' }, download), (request, reply) => {
    const { user, named } = request
    const { workspace } = named
    return sendTable(reply, `${workspace.name}`, table(workspace, user, chosen(request, workspace)))
  })
  const exportingOwn = needs({ id: 'exportOwn workspace' }, download)
  api.get<Chosen>('/workspaces/:id(\\d+)/user/download', exportingOwn, (request, reply) => {
    const { user, named } = request
    const { workspace } = named
    // Narrowed after the common selection, so period and filters work as in the full download.
    const own = chosen(request, workspace).filter(({ userId }) => userId === user.id)
    return sendTable(reply, `${workspace.name}`, table(workspace, user, own))
  })
  api.get<{ Querystring: { period?: string; start?: string; end?: string; tagIds?: string } }>(
    '/all/posts/download.json',
    download,
    ({ user, query }, reply) => {
      // Empty parts are dropped before the conversion, since Number('') would give 0: '3,,5'
      // becomes 3 and 5.
      const tagIds = (query.tagIds ?? '').split(',').filter(Boolean).map(Number)
      const shared = posts.tagsFor(user).map(({ id }) => id)
      // One tag that the user doesn't have is enough to refuse the whole request, rather than
      // leaving that tag out.
      if (tagIds.some((id) => !shared.includes(id))) refuse(403)
      // Without tags the export spans all workspaces in the user's feed, so it takes one of these
      // roles.
      if (!tagIds.length && !hasRole(user, 'ROLE_ADMIN', 'ROLE_METRICS')) refuse(403)
      const { period = 'custom', start: startDate, end: endDate } = query
      const wanted = readMetricsPeriod({ period, startDate, endDate }, now())
      // One of the tags is enough: with 3 and 5 requested, a post that has just 5 is included.
      const isMeant = ({ created_at, tagIds: own }: Post) =>
        isWithin(created_at, wanted) && (!tagIds.length || tagIds.some((id) => own.includes(id)))
      const rows = posts
        .feed(user, isMeant)
        .map((post) => [
          ...[post.id, post.created_at, nameOf(post.userId), posts.workspaceOf(post).name],
          textOf(post, user),
          posts.readingsOf(post).length,
        ])
      return sendTable(reply, 'Actualités', [['N°', 'Date', 'Auteur', 'Data feed', 'Texte', 'Lectures'], ...rows])
    },
  )
  const owning = needs({ id: 'own workspace' }, download)
  api.get('/workspaces/users/download/:id(\\d+)', owning, ({ named: { workspace }, need }, reply) => {
    // Owning the workspace was checked by the route. The list of members needs this second right
    // as well.
    need('enrol workspace', workspace.id)
    // People without an enabled account are left out, as are those with none of the three rights.
    const rows = people.all
      .filter(({ enabled }) => enabled)
      .map((person) => ({ person, rule: workspaces.ruleOf(workspace, person) }))
      .filter(({ rule }) => rule.is_readable || rule.is_writable || rule.is_admin)
      .map(({ person, rule }) => [
        ...[person.last_name, person.first_name, person.email],
        ...[rule.is_readable, rule.is_writable, rule.is_admin].map((has) => (has ? 'oui' : 'non')),
      ])
    const head = ['Nom', 'Prénom', 'E-mail', 'Lecture', 'Écriture', 'Gestion']
    return sendTable(reply, `${workspace.name} - membres`, [head, ...rows])
  })
  api.get<{ Params: { format: string } }>(
    '/workspaces/download/:format(xlsx|json)',
    download,
    ({ user, params }, reply) => {
      // The list below takes in all workspaces, whoever asks, so the role has to be checked
      // before.
      if (!hasRole(user, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')) refuse(403)
      const list = workspaces.all.all().map((workspace) => workspaces.record(workspace, user))
      // JSON holds the full records, the table just five of their values.
      if (params.format === 'json') return sendFile(reply, 'data-feeds.json', JSON.stringify(list))
      const rows = list.map(({ id, name, owner, reader, writer }) => [
        id,
        String(name),
        owner?.full_name,
        reader,
        writer,
      ])
      return sendFile(
        reply,
        'data-feeds.xlsx',
        xlsx([['N°', 'Nom', 'Responsable', 'Lecteurs', 'Contributeurs'], ...rows]),
      )
    },
  )

  /** The name that a workspace gives to the PDF files of its posts. "%post_id%" and the like stand for what a post has. */
  function fillIn(pattern: string, post: Post, workspace: Workspace) {
    const { first_name, last_name } = people.ref(post.userId)
    // Relies on created_at starting with year, month and day: '2024-03-05' gives '2024', '03' and
    // '05'.
    const [year, month, day] = post.created_at.slice(0, 10).split('-')
    const values = new Map<string, unknown>([
      ['post_id', post.id],
      ['workspace_id', workspace.id],
      ['workspace_name', workspace.name],
      ['author_firstname', first_name],
      ['author_lastname', last_name],
      ['date_day', day],
      ['date_month', month],
      ['date_year', year],
    ])
    // '%date_year%-%post_id%' becomes '2024-12' for post 12 of that year. An unknown name stays as
    // it is written, signs included. As the replacement is a function, a "$" in a workspace name
    // isn't taken as a pattern.
    return pattern.replace(/%(\w+)%/g, (sign, name) => String(values.get(name) ?? sign))
  }

  const reading = needs({ id: 'read post' }, download)
  api.get('/consultations/:id(\\d+)/users', reading, ({ need, named: { post } }, reply) => {
    // Reading the post isn't enough here, because the table names the other readers.
    need('own workspace', post.workspaceId)
    const rows = posts.readingsOf(post).map(({ personId, confirmed_at }) => [nameOf(personId), confirmed_at])
    return sendTable(reply, `Consultations ${post.id}`, [['Nom', 'Lecture confirmée le'], ...rows])
  })
  api.get('/posts/:id(\\d+)/export/comments', reading, ({ need, named: { post } }, reply) => {
    need('manage workspace', post.workspaceId)
    // Comments that aren't for all are left out, even though the person manages the workspace.
    const rows = discussions
      .commentsOf('post', post.id)
      .filter(isForAll)
      .map(({ created_at, personId, content }) => [created_at, nameOf(personId), toPlainText(content)])
    return sendTable(reply, `Commentaires ${post.id}`, [['Date', 'Auteur', 'Commentaire'], ...rows])
  })
  api.get('/download/post/:id(\\d+)/feedback/stats', reading, ({ user, need, named: { post } }, reply) => {
    // Authors get the feedback on their own posts without managing the workspace.
    if (post.userId !== user.id) need('manage workspace', post.workspaceId)
    // Readings without any feedback are left out. A rating of 0 counts as none.
    const rows = posts
      .readingsOf(post)
      .filter((reading) => reading.feedback_confirmed || reading.feedback_rating)
      .map((reading) => [nameOf(reading.personId), reading.feedback_confirmed ? 'oui' : 'non', reading.feedback_rating])
    // The post itself words its two questions, so they serve as column heads.
    return sendTable(reply, `Retours ${post.id}`, [
      ['Nom', post.feedback_action_text, post.feedback_reaction_text],
      ...rows,
    ])
  })

  api.get('/posts/:id(\\d+)/event', reading, ({ named: { post } }, reply) => {
    const { title, dateStart, dateEnd, organizer, comment } = found(post.event)
    const text = [organizer, toPlainText(comment)].filter(Boolean).join('\n')
    // The id is derived from the post, so exporting it again gives an entry with the same id.
    const entry = { id: `post-${post.id}@quorvel`, title, text, start: dateStart, end: dateEnd }
    return sendFile(reply, `${title}.ics`, calendar(entry))
  })
  api.get('/posts/:id(\\d+)/pdf', reading, async ({ user, named: { post } }, reply) => {
    const workspace = posts.workspaceOf(post)
    if (!workspace.posts_pdf) refuse(403)
    // The record has the types and finished labels, while wordsOf needs the stored answers. The
    // two are joined by the answer's id, so both must cover the same answers for this user.
    const { workspace_form_input_values: answers } = posts.record(post, user)
    const given = answers.filter(({ workspace_form_input: { type } }) => !decorative.has(type))
    const written = given.map((answer) => {
      const stored = posts.answersFor(post, user).find(({ id }) => id === answer.id)!
      return [answer.workspace_form_input.label_render, wordsOf(stored)].filter(Boolean).join(' : ')
    })
    const { created_at: date } = post
    // Characters 11 to 15 are hours and minutes: '2024-03-05 14:30:00' gives '14:30'. The empty
    // text at the end makes a blank line before the content.
    const head = [workspace.name, `${nameOf(post.userId)}, le ${toFrenchDay(date)} à ${date.slice(11, 16)}`, '']
    // Falls back for an empty pattern too: post 12 is then called 'Publication 12'.
    const name = fillIn(String(workspace.custom_pdf_export_filename || 'Publication %post_id%'), post, workspace)
    return sendFile(reply, `${name}.pdf`, await pdf([...head, ...toPlainText(post.content).split('\n'), ...written]))
  })
})
