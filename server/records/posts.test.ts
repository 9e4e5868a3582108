/*
 * Starts the whole server with demo data, acts as visitors over HTTP and sockets, and checks both
 * the answers and the records behind them. Server, data and clock are shared, so posts and notices
 * pile up from test to test, and counts are taken as differences or rest on a workspace that no
 * earlier test has written to. Several tests change a workspace, a form or a flag and put it back
 * at the end; one that stops halfway can make later ones fail. Time stands still unless a test
 * moves `time`, and it never goes back.
 */
import { type Socket, io } from 'socket.io-client'
import { afterAll, afterEach, beforeAll, beforeEach, describe, expect, it } from 'vitest'
import { encodeText } from '../../src/core/encoders'
import { dateText, day } from '../dates'
import { pdf } from '../exports'
import { demoWorkspaces } from '../demo/workspaces'
import { type Visitor, startServer } from '../testing'
import type { Attachment } from './files'
import { storeAnswers } from './postAnswers'

let started: Awaited<ReturnType<typeof startServer>>
/**
 * Starts at the real time and then stands still until a test adds to it; the server reads it anew
 * through the `clock` function.
 */
let time = Date.now()
let employee: Visitor
let manager: Visitor
let admin: Visitor
let partner: Visitor
beforeAll(async () => {
  started = await startServer({ clock: () => time })
  // The names stand in the order of the variables below them; the account 'external' becomes
  // `partner`.
  const accounts = ['employee', 'manager', 'admin', 'external'].map((name) => started.visitor(`${name}@demo.test`))
  ;[employee, manager, admin, partner] = await Promise.all(accounts)
})
afterAll(() => started.server.close())

/**
 * `form` is spread last, so a test can replace the content or the workspace as well. A refused
 * post has no `post` in its answer, so `id` is then undefined in spite of its type; tests of
 * refusals look at `status`.
 */
const write = async (visitor: Visitor, workspace: keyof typeof demoWorkspaces, form: object = {}) => {
  const { status, body } = await visitor.post('/posts', {
    workspace: { id: demoWorkspaces[workspace] },
    content: '<p>Bonjour</p>',
    ...form,
  })
  return { status, id: body.post?.id as number, post: body.post }
}
const idOf = (name: string) => started.server.people.byName(`${name}@demo.test`)!.id
/**
 * Gives the answers in the order employee, manager, admin, partner, which the expected lists below
 * rely on.
 */
const statuses = (path: string) =>
  Promise.all([employee, manager, admin, partner].map(async (visitor) => (await visitor.get(path)).status))

describe('rights', () => {
  // The manager writes each of these posts, so the second number is 200 in every row, also for the
  // post that isn't out before tomorrow. The chosen ids are fixed: 1 lets the employee in, 4 the
  // partner.
  it.each([
    ['the secret committee', 'committee', {}, [403, 200, 200, 403]],
    ['a workspace of the staff', 'life', {}, [200, 200, 200, 403]],
    ['chosen people', 'direct', { targetUsers: [{ id: 1 }] }, [200, 200, 200, 403]],
    ['chosen partners', 'direct', { targetUsers: [{ id: 4 }] }, [403, 200, 200, 200]],
    ['readers of tomorrow', 'news', { postdated_at: new Date(time + day).toISOString() }, [403, 200, 200, 403]],
  ] as const)('show a post for %s to nobody else', async (_name, workspace, form, expected) => {
    const { id } = await write(manager, workspace, form)
    expect(await statuses(`/posts/${id}`)).toEqual(expected)
    // Deleting the post also deletes its files.
    const post = started.server.posts.all.get(id)!
    // Copies the first stored attachment and lets the store give it a new id, so no upload is
    // needed. File and post must name each other: `postId` here, `attachmentIds` below.
    const given = started.server.files.attachments.insert({
      ...started.server.files.attachments.all()[0],
      id: undefined,
      postId: id,
      personId: post.userId,
    })
    post.attachmentIds = [given.id]
    expect(await statuses(`/download/attachments/${given.id}/internal.json`)).toEqual(expected)
    const feeds = await Promise.all([employee, partner].map((visitor) => visitor.get('/posts/all')))
    const isShown = feeds.map(({ body }) => body.some((item: { post: { id: number } }) => item.post.id === id))
    // Just the employee and the partner are compared in the feed, that is the first and last place
    // of the list. For the chosen partners, [403, 200, 200, 200] becomes [false, true].
    expect(isShown).toEqual([expected[0] === 200, expected[3] === 200])
  })

  it('keep people from writing, managing and deleting what is not theirs', async () => {
    const { id } = await write(manager, 'life')
    const answers = [
      await write(employee, 'news'),
      await write(partner, 'life'),
      await employee.put(`/posts/${id}`, { content: 'autre' }),
      await employee.request('DELETE', `/api/posts/${id}`),
      await employee.put(`/posts/${id}/locked`, { locked: true }),
      await employee.put(`/posts/${id}/updated`),
      await partner.post('/posts/likes', { post_id: id }),
      await partner.post('/posts/comments', { post_id: id, content: 'Bonjour' }),
      await employee.get(`/workspaces/${demoWorkspaces.committee}/infos`),
    ]
    expect(answers.map(({ status }) => status)).toEqual(answers.map(() => 403))
    expect((await employee.get('/posts/99999')).status).toBe(404)

    const { campaigns, people } = started.server
    const reader = people.all.get(idOf('employee'))!
    // Looks for a campaign that is meant for the employee but that they may not read. The post
    // itself is accepted; just the campaign is left out.
    const campaign = campaigns.all.find((one) => campaigns.isMeantFor(one, reader) && !campaigns.mayRead(one, reader))
    expect(campaign).toBeDefined()
    expect((await write(employee, 'life', { attach_campaign: true, campaign })).post.campaign).toBeNull()
  })

  it.each([
    ['whoever has left the secret committee', 'employee', 'committee'],
    ['a partner who has left any data feed', 'external', 'decor'],
  ] as const)('keep %s out of it, also below their own posts', async (_who, name, place) => {
    const { people, workspaces, notices } = started.server
    const [workspace, author] = [workspaces.all.get(demoWorkspaces[place])!, people.all.get(idOf(name))!]
    const visitor = name === 'external' ? partner : employee
    // Reading, writing and following are switched together, so leaving takes away the subscription
    // too and not just the right to read.
    const join = (isIn: boolean) =>
      workspaces.setRule(workspace, author, { is_readable: isIn, is_writable: isIn, followed: isIn })
    join(true)
    const { id } = await write(visitor, place)
    // The author reads the post as long as they belong to the workspace, so the 403 further down
    // must come from leaving.
    expect((await visitor.get(`/posts/${id}`)).status).toBe(200)
    join(false)
    // The comment is written after the author has left, so a notice about it would give away what
    // goes on inside.
    await admin.post('/posts/comments', { post_id: id, content: 'Entre nous' })
    expect((await visitor.get(`/posts/${id}`)).status).toBe(403)
    expect(notices.of(author.id).some(({ postId }) => postId === id)).toBe(false)
  })

  /** A document that the administrator shares with everybody, at each door from which somebody might take it. */
  async function share(security_level: 2 | 3) {
    const { files, posts, people } = started.server
    const owner = people.byName('admin@demo.test')!
    const upload = files.keepContent(await pdf(['Marges']), { name: 'marges.pdf', type: 'application/pdf' }, owner)
    // The path before the name is there on purpose: the test of the archives expects the bare
    // 'marges.bat' in them.
    const attachments = [{ hard_name: upload.id, name: '../../../marges.bat' }]
    const { id } = await write(admin, 'news', { attachments })
    const [fileId] = posts.all.update(id, { security_level })!.attachmentIds
    // `copy` is what a client would send to attach the shared file to something else. `files` are
    // the addresses that give the document itself, `archives` those that pack files of a post or
    // of the library.
    return {
      upload,
      copy: { id: fileId, hard_name: upload.id, name: 'copie.pdf' },
      files: [`/download/attachments/${fileId}/internal.json`, `/download/tmp/attachments?hard_name=${upload.id}`],
      archives: [
        `/download/post/${id}/attachments`,
        `/dashboard/download/all/photo/library.json?strAttachmentsIds=${fileId}`,
      ],
    }
  }

  it('let nobody take a file along that he may only look at', async () => {
    const { copy, files, archives } = await share(3)
    // With neither text nor a permitted file the form is refused; with text the post is accepted
    // and loses the file.
    expect((await write(employee, 'life', { content: '', attachments: [copy] })).status).toBe(400)
    expect((await write(employee, 'life', { attachments: [copy] })).post.attachments).toEqual([])
    for (const address of archives) expect((await employee.get(address)).status).toBe(403)
    for (const address of files) {
      const pages: string[] = (await employee.get(address)).body
      // Instead of the document, the reader gets pages in base64. The list must hold one entry,
      // and its first two bytes, read as one number, must be 0xffd8, whereas a PDF would begin
      // with the characters '%P', 0x2550.
      expect(pages.map((page) => Buffer.from(page, 'base64').readUInt16BE(0))).toEqual([0xffd8])
    }
  })

  it('leave a file that may only be looked at to a post that an administrator duplicates', async () => {
    const { copy } = await share(3)
    // The file now belongs to somebody else, so the administrator can't keep it by virtue of
    // owning it.
    started.server.files.attachments.update(copy.id, { personId: idOf('employee') })
    const { post } = await write(admin, 'news', { attachments: [copy], security_level: 0 })
    // The form asks for level 0, yet the new post must end up with level 3 like the post the file
    // comes from, or duplicating would lift the restriction.
    expect([post.attachments.length, post.security_level]).toEqual([1, 3])
  })

  it('mark each copy of a traced file with the name of its reader', async () => {
    const { copy, files, archives, upload } = await share(2)
    // The file is passed on into a chat as well, so the message's new attachment is one more
    // address to check.
    const channel = started.server.chat.create(started.server.people.byName('employee@demo.test')!, [2], 'Copies')
    const { body } = await employee.post(`/channels/${channel.id}/messages`, { attachments: [copy] })
    for (const address of [...files, `/download/attachments/${body.attachment.id}/internal.json`]) {
      const { status, headers } = await manager.get(address)
      // The size stands in for the name here: a marked copy must be more than twice as large as
      // the upload, which an unchanged file can't be.
      expect([status, Number(headers.get('content-length')) > 2 * upload.size]).toEqual([200, true])
    }
    for (const address of archives) {
      const content: string = (await employee.get(address)).body
      // 'marges.bat' must occur, but never with a slash before it, so the path in the given name
      // doesn't get into the archive.
      const isPlain = content.includes('marges.bat') && !content.includes('/marges.bat')
      expect([isPlain, content.length > 2 * upload.size]).toEqual([true, true])
    }
  })
})

it('leaves the files of a post alone when a comment names them', async () => {
  const { files, posts } = started.server
  const file = files.attachments.find(({ postId }) => posts.all.get(postId)?.workspaceId === demoWorkspaces.garden)!
  const { name } = file
  const attachments = [{ id: file.id, custom_name: 'autre nom' }]
  const comment = (await employee.post('/posts/comments', { post_id: file.postId, content: 'Regardez', attachments }))
    .body
  await employee.request('DELETE', `/api/comments/${comment.id}`)
  // The comment had its attachment, and after its deletion the post's file is still there under
  // its old name.
  expect([comment.attachments.length, files.attachments.get(file.id)?.name]).toEqual([1, name])

  // A comment that says "see the file" never goes without it.
  const stop = (disable_attachments_in_comments: boolean) =>
    started.server.workspaces.all.update(demoWorkspaces.garden, { disable_attachments_in_comments })
  stop(true)
  const sent = { post_id: file.postId, content: 'Regardez', attachments }
  // The answer is 409 rather than a comment without its file. The setting is switched back
  // afterwards, as the workspace is shared with other tests.
  expect((await employee.post('/posts/comments', sent)).status).toBe(409)
  stop(false)
})

it('reads feeds page by page, without gaps or repeats', async () => {
  const path = `/workspaces/${demoWorkspaces.works}/posts`
  const ids = (answer: { body: { post: { id: number } }[] }) => answer.body.map(({ post }) => post.id)
  const pages = await Promise.all(
    [1, 2, 3, 4, 5, 6, 7].map(async (page) => ids(await employee.get(`${path}?page=${page}`))),
  )
  // Five pages of 10 and one of 8 make 58 posts; the seventh page is empty instead of an error.
  // The numbers hold as long as no earlier test writes to this workspace.
  expect(pages.map((page) => page.length)).toEqual([10, 10, 10, 10, 10, 8, 0])
  expect(new Set(pages.flat()).size).toBe(58)

  const query = (option: string) => `query[]=13,${encodeText(option)}`
  const count = async (filter: string) => (await employee.get(`${path}/count?${filter}`)).body
  const [roof, power, both] = [
    await count(query('Toiture')),
    await count(query('Électricité')),
    await count(`${query('Toiture')}&${query('Électricité')}`),
  ]
  expect(roof).toBeGreaterThan(0)
  // Two options of one field are joined by "or", so the counts add up, given that no demo post has
  // both. Options of different fields, 13 and 14, must both apply, which leaves none.
  expect(both).toBe(roof + power)
  expect(await count(`${query('Toiture')}&query[]=14,${encodeText('Basse')}`)).toBe(0)
  expect(await count(`query[]=19,${encodeText('number___150')}`)).toBeGreaterThan(0) // as the form looks for it
})

it('brings a post back up for what is news, and where the platform wants it for nothing else', async () => {
  const { posts, settings } = started.server
  const { id } = await write(manager, 'life')
  const isBroughtUp = async (act: () => Promise<unknown>) => {
    const before = posts.all.get(id)!.updated_at
    // Without this minute a post that is brought up would keep the same `updated_at`, and the
    // comparison would fail.
    time += 60_000
    await act()
    return posts.all.get(id)!.updated_at > before
  }
  // `time` is part of the text, so each edit really changes something.
  const edit = () => manager.put(`/posts/${id}`, { workspace: demoWorkspaces.life, content: `<p>${time}</p>` })
  const say = (content: string, mentionUserIds: number[] = []) =>
    employee.post('/posts/comments', { post_id: id, content, mentionUserIds })
  const thanks = () => say('<p>MERCI <span class="mention">@Nicolas Ferrand</span>&nbsp;!</p>', [idOf('manager')])
  const answer = () => say('<p>Merci, à jeudi</p>')
  const actions = [edit, thanks, answer]
  const getAll = async () => {
    const all: boolean[] = []
    for (const act of actions) all.push(await isBroughtUp(act))
    return all
  }
  expect(await getAll()).toEqual([true, true, true])
  const switches = ['NO_UPDATE_POST_DATE_ON_EDIT', 'HAS_WORD_FILTER_FOR_POST_UPDATE']
  for (const name of switches) settings.setFlag(name, true)
  // With both switches on, edits and mere thanks, even with a name in them, leave the date alone;
  // an answer that says more still changes it.
  expect(await getAll()).toEqual([false, false, true])
  for (const name of switches) settings.setFlag(name, false)
})

it('begins a condensed feed with all that is new, and goes on behind it', async () => {
  // More than the ten posts of a plain page, so the first page must be longer than usual to hold
  // them.
  for (let count = 0; count < 12; count++) await write(manager, 'life')
  const ids = async (page: string) =>
    (await employee.get(`/workspaces/${demoWorkspaces.life}/posts?page=${page}`)).body.map(
      ({ post }: { post: { id: number } }) => post.id,
    )
  const [first, second] = [await ids('1&type=stacked'), await ids('2&type=stacked')]
  expect(first.length).toBeGreaterThanOrEqual(12)
  const all = await ids('1&limit=1000')
  // The first page has no fixed length, so the second must go on exactly where it ended: with 14
  // posts on the first, the two pages together equal the first 24 of the full list.
  expect([...first, ...second]).toEqual(all.slice(0, first.length + 10))
})

it('mails what its workspace and its author want to have mailed, to each person once', async () => {
  const { workspaces, mails, people } = started.server
  const read = async (name: keyof typeof demoWorkspaces, settings: object, form = {}) => {
    const before = mails.all.size
    workspaces.all.update(demoWorkspaces[name], settings)
    const { id } = await write(employee, name, form)
    await admin.request('DELETE', `/api/posts/${id}`)
    return mails.all
      .all()
      .slice(before)
      .map(({ to }) => to)
  }
  expect(await read('life', { send_email: false })).toEqual([])
  const managers = workspaces.managersOf(workspaces.all.get(demoWorkspaces.life)!).map(({ email }) => email)
  expect(await read('life', { send_email: true })).toEqual(managers)
  // `send_email` is still on from the step before, so managers are candidates twice, as managers
  // and as readers. The set shows that each got one mail.
  const everybody = await read('life', { allow_force_email_push: true }, { email_push: true })
  expect(everybody).toHaveLength(new Set(everybody).size)
  const { text, links } = mails.all.all().at(-1)!
  expect(text).toBe('Par Camille Roussel.\n\nBonjour')
  expect(links[0].address).toMatch(/^\/posts\/category\/\d+\/workspace\/\d+\/post\/\d+$/)
  expect(everybody).toEqual(expect.arrayContaining([...managers, people.byName('manager@demo.test')!.email]))
  const event = { title: 'Visite', dateStart: '2030-01-02 08:00:00', dateEnd: '2030-01-02 09:00:00' }
  // Here the event is the only reason to write, since `send_email` is off and the form asks for no
  // mail to readers.
  const invite = (sendToReaders: boolean) =>
    read('life', { send_email: false, post_can_have_event: true }, { event: { ...event, sendToReaders } })
  expect(await invite(false)).toEqual([])
  expect(new Set(await invite(true))).toEqual(new Set(everybody))
  expect(await read('voice', { send_email_to_workspace_admins_post_moderate: true })).toContain('manager@demo.test')
})

it('shows what lasts for months in the calendar of each of them', async () => {
  const { posts, workspaces } = started.server
  // Takes the workspace whose calendar reads the end from field 16; field 15 is used as the start.
  const workspace = workspaces.all.find(({ calendar_end_field }) => calendar_end_field === 'custom:16')!
  const after = (days: number) => dateText(new Date(time + days * day))
  const post = posts.add({ workspaceId: workspace.id, userId: idOf('manager') })
  // Start and end lie 60 and 260 days ahead, so day 150 falls between them and day 300 after them.
  const answers = [15, 16].map((inputId, index) => ({
    id: index,
    inputId,
    order: index,
    date: after(60 + 200 * index),
  }))
  posts.all.update(post.id, { answers: storeAnswers(answers) })
  const isShown = async (days: number) => {
    const timestamp = Math.round((time + days * day) / 1000)
    const { body } = await manager.get(`/workspaces/${workspace.id}/posts/calendar?timestamp=${timestamp}`)
    return body.some((item: { post: { id: number } }) => item.post.id === post.id)
  }
  expect([await isShown(150), await isShown(300)]).toEqual([true, false])
})

it('leaves a post what its workspace has stopped offering, and gives it to no other', async () => {
  const event = { title: 'Visite', dateStart: '2030-01-02 08:00:00', dateEnd: '2030-01-02 09:00:00' }
  const options = { event, outdated_at: '2031-01-02 08:00:00', important: true }
  const { all } = started.server.workspaces
  // A copy, because it must keep the old values for the restoring steps below even if the stored
  // record is changed in place.
  const before = { ...all.get(demoWorkspaces.news)! }
  const offer = (isOn: boolean) =>
    all.update(before.id, { post_can_have_event: isOn, post_can_be_outdated: isOn, allow_important_post: isOn })
  offer(true)
  const { id } = await write(manager, 'news', { ...options, event: { ...event, sendToReaders: true } })
  await manager.put(`/posts/${id}`, { event }) // nobody told its editor of the invitation
  expect(started.server.posts.all.get(id)!.event).toMatchObject({ sendToReaders: true })
  offer(false)
  // While the options are off, the server ignores the nulls in the form and keeps what the post
  // has, but the new text is still saved.
  const { body } = await manager.put(`/posts/${id}`, { content: '<p>Corrigé</p>', event: null, outdated_at: null })
  expect(body.post).toMatchObject({ content: '<p>Corrigé</p>', ...options })
  expect((await write(manager, 'news', options)).post).toMatchObject({
    event: null,
    outdated_at: null,
    important: false,
  })
  all.update(before.id, before)

  // Only a moderator may put off what would be out at once.
  const later = { postdated_at: '2031-01-02 08:00:00' }
  all.update(before.id, { post_can_be_postdated: false })
  expect((await write(manager, 'news', later)).status).toBe(409)
  // A forbidden word makes the post wait for review; the same delay that was refused with 409 is
  // then accepted from the person who publishes it.
  const waiting = await write(manager, 'news', { has_forbidden_word: true })
  const form = { ...waiting.post, ...later }
  expect((await manager.put(`/posts/${waiting.id}/publish`, form)).status).toBe(200)
  expect(started.server.posts.all.get(waiting.id)).toMatchObject({ ...later, waiting_for_review: false })
  all.update(before.id, before)
  const held = await write(manager, 'news', { has_forbidden_word: true })
  const backdated_at = '2026-01-02 08:00:00'
  await manager.put(`/posts/${held.id}/publish`, { ...held.post, backdated_at })
  expect(started.server.posts.all.get(held.id)!.created_at).toBe(backdated_at)

  // Without recipients to choose, none are missing.
  const { id: direct } = all.update(demoWorkspaces.direct, { subscription_less: false })!
  expect((await write(manager, 'direct')).status).toBe(200)
  all.update(direct, { subscription_less: true })
})

it('asks nobody for an answer that they can’t see, and keeps it', async () => {
  const { workspaces, posts } = started.server
  const agenda = workspaces.all.update(demoWorkspaces.agenda, { allow_writer_to_edit_all_posts: true })!
  const { workspace_form_inputs: inputs } = workspaces.forms.get(agenda.formId)!
  // The hidden field is a copy of the first one with an id of its own, so it is as mandatory as
  // that one, just not shown to everybody.
  inputs.push({ ...inputs[0], id: 900, hidden: true })
  const send = (visitor: Visitor, answers: Record<number, string>, post_id?: number) =>
    visitor.post('/posts/custom', {
      ...(post_id && { id: post_id, post_id }),
      workspace: { id: agenda.id },
      workspace_form: { workspace_form_inputs: Object.entries(answers).map(([id, value]) => ({ id: +id, value })) },
    })
  const own = { [inputs[0].id]: 'Marché', [inputs[1].id]: '2026-06-01 08:00:00' }
  // The manager sees field 900 and must answer it: the form gives 400 without it and is accepted
  // with it.
  expect((await send(manager, own)).status).toBe(400)
  const { id } = (await send(manager, { ...own, 900: '06 12 34 56 78' })).body.post
  const read = () => posts.answersFor(posts.all.get(id)!, started.server.people.all.get(idOf('manager'))!)
  // The employee's form goes through, but its value for a field they can't see is dropped and the
  // earlier number stays.
  expect((await send(employee, { ...own, 900: 'Rien' }, id)).status).toBe(200)
  expect(read().find(({ inputId }) => inputId === 900)!.text).toBe('06 12 34 56 78')
  inputs.pop()
})

it('leads a post through review, with instructions on the way', async () => {
  const queue = async () =>
    (await manager.get('/users/posts/review')).body.map(({ post }: { post: { id: number } }) => post.id)
  const { id, post } = await write(employee, 'voice', { content: '<p>Une idée</p>' })
  expect([
    post.waiting_for_review,
    (await admin.get(`/posts/${id}`)).status,
    (await partner.get(`/posts/${id}`)).status,
  ]).toEqual([true, 200, 403])
  expect(await queue()).toContain(id)
  expect((await employee.get('/users/posts/review')).status).toBe(403)
  expect((await employee.put(`/posts/${id}/publish`, post)).status).toBe(403)

  // Sending a post back takes two requests: this one hands it to the author, the next one says
  // what to change. The post then leaves the queue until the author saves it again.
  await manager.post(`/users/${id}/posts/reviews/edits`)
  await manager.post('/posts/comments', { post_id: id, content: '<p>Ajoutez une photo</p>', isReviewInstruction: true })
  expect(await queue()).not.toContain(id)
  const [notice] = (await employee.get('/notifications/by/user?page=1&limit=1')).body
  expect(notice).toMatchObject({ postId: id, read: false })

  await employee.put(`/posts/${id}`, { ...post, content: '<p>Une idée, avec une photo</p>' })
  expect(await queue()).toContain(id)
  const { body: item } = await manager.get(`/posts/${id}`)
  expect((await manager.put(`/posts/${id}/publish`, item.post)).status).toBe(200)
  expect((await manager.put(`/posts/${id}/publish`, item.post)).body).toEqual({ error: 'REFUSED_ACCEPTED' })
  const colleague = await started.visitor('chloe.barbier@orival.test')
  const seen = (await colleague.get(`/posts/${id}`)).body.post
  // Readers get the corrected text without the instruction, and the author is still the employee,
  // not the manager who published it.
  expect([seen.content, seen.comments, seen.user.id]).toEqual(['<p>Une idée, avec une photo</p>', [], idOf('employee')])
})

it('lets managers turn down what waits below a closed post, where all other comments stay', async () => {
  const { posts, workspaces } = started.server
  const { id } = await write(manager, 'news')
  const comment = async (changes: object) =>
    (await employee.post('/posts/comments', { post_id: id, content: '<p>…</p>', ...changes })).body.id
  const [waiting, published] = [await comment({ has_forbidden_word: true }), await comment({})]
  posts.all.update(id, { statusId: workspaces.statuses.find(({ final }) => final)!.id })
  const remove = async (visitor: Visitor, comment: number) =>
    (await visitor.request('DELETE', `/api/comments/${comment}`)).status
  // The employee can't withdraw the waiting comment, and the manager can't delete the published
  // one. Turning down what waits does work, and it comes last, as the comment is then gone.
  expect([await remove(employee, waiting), await remove(manager, published), await remove(manager, waiting)]).toEqual([
    403, 403, 200,
  ])
})

it('keeps a preview and a refused form to itself', async () => {
  const { posts, files, people } = started.server
  const form = new FormData()
  form.append('file', new Blob(['x'], { type: 'image/png' }), 'plan.png')
  const { hard_name } = (await employee.post('/attachments', form)).body
  const sizes = () => [posts.all.size, files.attachments.size]
  // Counted after the upload, so whatever the upload itself stores is already included.
  const before = sizes()
  const attachments = [{ hard_name, name: 'plan.png', type: 'image/png', native: {} }]
  const body = { workspace: { id: demoWorkspaces.life }, content: 'Un essai', attachments }
  const preview = (await employee.post('/posts/preview', body)).body.post
  expect(preview.attachments).toMatchObject([{ hard_name, name: 'plan.png' }])
  expect(preview.attachments[0]).not.toHaveProperty('id')

  const person = people.byName('employee@demo.test')!
  const isShared = (one: Attachment) =>
    one.personId !== person.id && files.mayRead(one, person) && !files.isViewOnly(one)
  const shared = files.attachments.all().find(isShared)!
  // The preview names the shared file by a `hard_name`, which must then work for the employee's
  // own download.
  const showing = (await employee.post('/posts/preview', { ...body, attachments: [shared] })).body.post.attachments[0]
  expect((await employee.get(`/download/tmp/attachments?hard_name=${showing.hard_name}`)).status).toBe(200)
  // A single answer to field 18 doesn't satisfy this form, and the refusal must leave no file
  // behind.
  const custom = {
    workspace_id: demoWorkspaces.works,
    workspace_form: { workspace_form_inputs: [{ id: 18, value: { attachments } }] },
  }
  expect((await employee.post('/posts/custom', custom)).status).toBe(400)
  expect(sizes()).toEqual(before)
  // Neither preview nor refusal has used up the upload: it can still go into a real post.
  expect((await write(employee, 'life', { attachments })).post.attachments).toHaveLength(1)
})

it('previews the addresses that it knows, and asks nobody about the others', async () => {
  const preview = async (url: string) => {
    const { status, body } = await employee.post('/links', { url })
    return [status, body.type, body.title, body.picture_url]
  }
  const picture = 'https://photos.example/arbre.jpg'
  expect(await preview('www.orival.test/demo/charte')).toEqual([
    200,
    'link',
    'Notre charte de l’accueil',
    '/demo/pictures/boutique-1.webp',
  ])
  expect(await preview(picture)).toEqual([200, 'photo', 'photos.example', picture])
  expect(await preview('https://exemple.test/demo/charte')).toEqual([200, 'link', 'exemple.test', ''])
  expect((await preview('javascript:alert(1)'))[0]).toBe(400)
})

describe('live events', () => {
  let sockets: Socket[] = []
  let heard: Record<string, [string, unknown][]>
  beforeEach(async () => {
    heard = {}
    // The employee is connected twice, as with two devices, and so can show whether an event
    // reaches both.
    const windows = {
      employee,
      'employee again': employee,
      manager,
      partner,
      colleague: await started.visitor('chloe.barbier@orival.test'),
    }
    sockets = Object.entries(windows).map(([name, { cookie }]) => {
      heard[name] = []
      const socket = io(started.server.url, { path: '/socket', forceNew: true, extraHeaders: { cookie } })
      // Notices arrive as one kind of event, 'notification'. They are filed under their topic, so
      // `hearersOf('new_like')` finds them like any other event.
      return socket.onAny((event, payload) =>
        heard[name].push([event === 'notification' ? payload.topic : event, payload]),
      )
    })
    // Events sent before a socket is connected would be missed, so no test begins earlier.
    await Promise.all(sockets.map((socket) => new Promise<void>((resolve) => socket.on('connect', resolve))))
  })
  afterEach(() => sockets.forEach((socket) => socket.close()))

  /** The acknowledgement arrives after everything that was sent before it. */
  const settled = () => Promise.all(sockets.map((socket) => socket.timeout(2000).emitWithAck('any event', {})))
  // Names come in the order of `windows`, which the expected lists follow.
  const hearersOf = (event: string) =>
    Object.keys(heard).filter((name) => heard[name].some(([topic]) => topic === event))

  it('go to everyone who may see the post, on each device, and to nobody else', async () => {
    const { id } = await write(manager, 'direct', { targetUsers: [{ id: idOf('employee') }] })
    const like = (await employee.post('/posts/likes', { post_id: id })).body
    const comment = (await employee.post('/posts/comments', { post_id: id, content: '<p>Merci</p>' })).body
    await employee.request('DELETE', `/api/likes/${like.id}`)
    await employee.request('DELETE', `/api/comments/${comment.id}`)
    await settled()
    const readers = ['employee', 'employee again', 'manager']
    for (const event of [
      'new_post',
      `add_like_${id}`,
      `add_comment_${id}`,
      `delete_like_${id}`,
      `delete_comment_${id}`,
    ]) {
      expect([event, hearersOf(event)]).toEqual([event, readers])
    }
    expect(heard.manager).toContainEqual([
      `add_like_${id}`,
      { post: { id }, like: expect.objectContaining({ id: like.id }) },
    ])
    expect(heard.manager).toContainEqual([`delete_like_${id}`, { post: { id }, dislike_user_id: idOf('employee') }])
    // The manager wrote the post and hears of like and comment; the employee did both and isn't
    // notified of their own deeds.
    expect(hearersOf('new_like')).toEqual(['manager'])
    expect(hearersOf('add_comment_notification')).toEqual(['manager'])
  })

  it('say why a reaction or a status comes too late', async () => {
    const { id, post } = await write(manager, 'news')
    const [kind, other] = post.workspace.reactions
    const { posts, workspaces } = started.server
    const react = async (reaction_id: number) => {
      const { status, body } = await employee.post('/posts/reactions', { post_id: id, reaction_id })
      return [status, body.error]
    }
    // A deleted kind of reaction counts as not found, while a closed post is a conflict and says
    // so. The date is cleared again before the second case, so that the two don't mix.
    workspaces.reactions.update(kind.id, { deleted_at: started.server.now() })
    expect((await react(kind.id))[0]).toBe(404)
    workspaces.reactions.update(kind.id, { deleted_at: null })
    posts.all.update(id, { statusId: workspaces.statuses.find(({ final }) => final)!.id })
    expect(await react(other.id)).toEqual([409, 'REFUSED_CLOSED'])
    // A post that is already closed is taken from the data, and sending even its own status again
    // is refused.
    const resolved = posts.all.find((each) => each.id !== id && posts.isClosed(each))!
    const { status, body } = await admin.put(`/posts/${resolved.id}/status`, { status_id: resolved.statusId })
    expect([status, body.error]).toEqual([409, 'REFUSED_CLOSED'])
  })

  it('tell of reactions and statuses as the post card reads them', async () => {
    const { id, post } = await write(manager, 'news')
    const [first, second] = post.workspace.reactions
    await employee.post('/posts/reactions', { post_id: id, reaction_id: first.id })
    // A person has one reaction per post: the second replaces the first, so the count stands at 1
    // under the second kind.
    await employee.post('/posts/reactions', { post_id: id, reaction_id: second.id })
    const shown = (await partner.get(`/posts/${id}`)).body.post
    expect(
      Object.entries(shown.post_reactions).map(([key, value]) => [key, (value as { count: number }).count]),
    ).toEqual([[`${second.id}`, 1]])

    const idea = await write(employee, 'climate')
    const [, adopted] = idea.post.workspace.post_status
    started.server.posts.all.update(idea.id, { last_update_reason: 'POST_EDITED' })
    await admin.put(`/posts/${idea.id}/status`, { status_id: adopted.id })
    expect((await admin.get(`/posts/${idea.id}`)).body.post.last_update_reason).toBe('')
    const said = (await admin.post('/comments/posts/statuses', { post_id: idea.id, post_status_id: adopted.id })).body
    await settled()
    const reaction = expect.objectContaining({ reaction: { id: second.id }, user: { id: idOf('employee') } })
    expect(heard.partner).toContainEqual([`add_post_reaction_${id}`, reaction])
    // Replacing a reaction also announces the old one as withdrawn, in all five windows, as the
    // partner can read this workspace too.
    expect(hearersOf(`delete_post_reaction_${id}`)).toHaveLength(5)
    const notification = { user_id: idOf('admin'), post_status_id: adopted.id, comment_id: said.id }
    expect(heard.colleague).toContainEqual([
      `post_status_changed_${idea.id}`,
      expect.objectContaining({ notification }),
    ])
    expect(hearersOf(`post_status_changed_${idea.id}`)).not.toContain('partner')

    // Without a comment that announces the new status, the cards are still updated.
    started.server.workspaces.all.update(demoWorkspaces.climate, { mute_status: true })
    const quiet = await write(employee, 'climate')
    await admin.put(`/posts/${quiet.id}/status`, { status_id: adopted.id })
    await admin.post('/comments/posts/statuses', { post_id: quiet.id, post_status_id: adopted.id })
    await settled()
    expect(hearersOf(`post_status_changed_${quiet.id}`)).toContain('colleague')
  })

  it('tell managers alone of what they have to review', async () => {
    await write(employee, 'voice')
    const { id } = await write(manager, 'life')
    const body = { post_id: id, content: '<p>…</p>', has_forbidden_word: true }
    const comment = (await employee.post('/posts/comments', body)).body
    expect((await employee.get(`/posts/${id}`)).body.post.comments).toEqual([])
    await employee.request('DELETE', `/api/comments/${comment.id}`)
    await settled()
    expect(hearersOf('new_post_for_review_notification')).toEqual(['manager'])
    expect(hearersOf(`add_comment_${id}`)).toEqual([])
    // The removal reaches just the writer's two windows, since a waiting comment isn't meant for
    // the post's other readers.
    expect(hearersOf(`delete_comment_${id}`)).toEqual(['employee', 'employee again'])
  })

  it('tell administrators of what waits where nobody else reviews it', async () => {
    const { workspaces, notices, blog, people } = started.server
    const workspace = workspaces.all.get(demoWorkspaces.voice)!
    const managers = workspaces.peopleWith(workspace, 'is_admin')
    const { ownerId } = workspace
    // Taking away the owner and every manager leaves nobody in the workspace who could review.
    workspaces.all.update(workspace.id, { ownerId: null })
    for (const person of managers) workspaces.setRule(workspace, person, { is_admin: false })
    const { id } = await write(employee, 'voice')
    const post = (await admin.get(`/posts/${id}`)).body.post
    expect(post.waiting_for_review).toBe(true)
    expect(notices.of(idOf('admin'))[0]).toMatchObject({ postReviewId: id, workspaceId: workspace.id })
    const findWaiting = () => {
      const rows = notices.stackedFor(people.byName('admin@demo.test')!).map(({ data }) => data)
      return rows
        .flatMap((row) => ('notifications' in row ? row.notifications : []))
        .map((one) => (one as { postReviewId?: number }).postReviewId)
    }
    expect(findWaiting()).toContain(id)
    started.server.posts.all.update(id, { waiting_for_review: false })
    // Once the post no longer waits, its notice drops out of the list, though the test has neither
    // read nor deleted it.
    expect(findWaiting()).not.toContain(id)
    workspaces.all.update(workspace.id, { ownerId })
    for (const person of managers) workspaces.setRule(workspace, person, { is_admin: true })

    const article = blog.articles.find((one) => blog.mayRead(one, people.byName('employee@demo.test')!))!
    const body = { blog_article_id: article.id, content: '<p>…</p>', has_forbidden_word: true }
    const comment = (await employee.post('/blog-article/comments', body)).body
    const told = notices.all.filter(({ commentReviewId }) => commentReviewId === comment.id)
    expect(told.length).toBeGreaterThan(0)
  })
})

// These must be the last tests, because they set the clock forward.
it('tells who has suggested a post on which days that was, and that it was accepted', async () => {
  await admin.post('/posts', { suggest: true, workspaces: [demoWorkspaces.news], content: '<p>Une idée</p>' })
  const { id: post_id, created_at } = started.server.posts.all.all().at(-1)!
  time += 2 * day
  const accepted_at = started.server.now()
  await manager.post('/posts/suggested', { post_id, accepted: true })
  time += day
  await employee.post('/posts/comments', { post_id, content: '<p>Merci</p>' })
  const { body } = await admin.get('/user/posts/user/suggests')
  const found = body.find(({ post }: { post: { id: number } }) => post.id === post_id)
  // `created_at` stays the day of the suggestion and `updated_at` becomes the day of acceptance.
  // The comment a day later must not move it.
  expect(found.post).toMatchObject({ created_at, updated_at: accepted_at })
})

it('tells whom a text names, also once it has been approved or corrected', async () => {
  const { campaigns, notices } = started.server
  const id = idOf('employee')
  const named = {
    content: `<p><span class="mention" data-id="${id}" data-value="Camille">@Camille</span></p>`,
    mentionUserIds: [id],
  }
  let known = 0
  // Returns what has been added since the last call, so each `expect` covers the step just before
  // it. The first call merely sets the starting point.
  const count = () => {
    const all = notices.of(id).filter(({ type }) => type.endsWith('_mention')).length
    const added = all - known
    known = all
    return added
  }
  count()
  const plain = await write(manager, 'voice')
  await manager.put(`/posts/${plain.id}`, named)
  expect(count()).toBe(1)

  const waiting = await write(admin, 'voice', named)
  expect(count()).toBe(0)
  // The list of ids is empty, so the notice must come from the mention in the stored text.
  await manager.put(`/posts/${waiting.id}/publish`, { mentionUserIds: [] })
  expect(count()).toBe(1)

  // A held comment is silent at first, and publishing it makes up for the mention.
  const held = await admin.post('/posts/comments', { ...named, post_id: plain.id, has_forbidden_word: true })
  expect(count()).toBe(0)
  await manager.put(`/comments/${held.body.id}/publish`)
  expect(count()).toBe(1)

  const campaign = campaigns.all.find((one) => campaigns.readers(one).includes(id))!
  const subject = { campaign_id: campaign.id, campaign_type: campaign.type }
  expect((await manager.post('/campaigns/comments', { ...named, ...subject })).status).toBe(200)
  expect(count()).toBe(1)
})

it('tells the people concerned what becomes of a post, until they stop following it', async () => {
  const { notices, posts, workspaces } = started.server
  const { id: post_id } = posts.add({ workspaceId: demoWorkspaces.works, userId: idOf('employee') })
  const [, status] = workspaces.statusesOf(demoWorkspaces.works)
  const told = (name: string) => notices.of(idOf(name)).filter(({ postId }) => postId === post_id).length
  const stop = (visitor: Visitor, name: string) =>
    visitor.request('DELETE', `/api/posts/${post_id}/users/${idOf(name)}/subscription`)
  const isFollowing = () => posts.isFollowedBy(posts.all.get(post_id)!, { id: idOf('manager') })
  const comment = (visitor: Visitor) => visitor.post('/posts/comments', { post_id, content: 'Oui' })

  // Commenting makes the manager follow the post, so they count among the followers below.
  await comment(manager)
  expect(isFollowing()).toBe(true)
  const before = [told('employee'), told('manager')]
  // A change of status takes two requests, the change and the comment that announces it, yet each
  // person gets one notice.
  await admin.put(`/posts/${post_id}/status`, { status_id: status.id })
  await admin.post('/comments/posts/statuses', { post_id, post_status_id: status.id })
  expect([told('employee'), told('manager')]).toEqual(before.map((count) => count + 1))
  expect(notices.of(idOf('employee'))[0].title).toContain(`votre actualité à « ${status.label} »`)

  await stop(manager, 'manager')
  await stop(employee, 'employee')
  expect(isFollowing()).toBe(false)
  await comment(admin)
  await admin.post('/posts/likes', { post_id })
  // After both have stopped following, a comment and a like add nothing, not even for the author.
  expect([told('employee'), told('manager')]).toEqual(before.map((count) => count + 1))
})

it('tells the author once of a like or reaction that is taken back and given again', async () => {
  const { id: post_id, post } = await write(manager, 'news')
  const told = () => started.server.notices.of(idOf('manager')).filter(({ postId }) => postId === post_id).length
  const [before, reaction_id] = [told(), post.workspace.reactions[0].id]
  // Three rounds of giving and taking back make one notice for the like and one for the reaction,
  // hence the 2 added below.
  for (let count = 0; count < 3; count++) {
    const like = await employee.post('/posts/likes', { post_id })
    const reaction = await employee.post('/posts/reactions', { post_id, reaction_id })
    await employee.request('DELETE', `/api/likes/${like.body.id}`)
    await employee.request('DELETE', `/api/posts/${reaction.body.id}/reaction`)
  }
  expect(told()).toBe(before + 2)
  await admin.post('/posts/likes', { post_id })
  expect(told()).toBe(before + 3)
})

it('publishes a scheduled post when its time has come, and lets it go when its days are over', async () => {
  const { id } = await write(manager, 'news', { postdated_at: new Date(time + day).toISOString() })
  // The post was due after one day; two days on, it has been out for one.
  time += 2 * day
  expect((await employee.get(`/posts/${id}`)).status).toBe(200)
  expect((await employee.get('/user/information')).body.unread_posts).toContain(id)
  const keepFor = async (auto_delete_posts_day_number: number) => {
    const limit = { auto_delete_posts: true, auto_delete_posts_day_number }
    started.server.workspaces.all.update(demoWorkspaces.news, limit)
    return (await employee.get(`/posts/${id}`)).status
  }
  // The calls run in order. One day old, the post survives a limit of 2 and falls to a limit of 1.
  // Raising the limit again doesn't bring it back, so the removal is final.
  expect([await keepFor(2), await keepFor(1), await keepFor(2)]).toEqual([200, 404, 404])
})
