/*
 * Checks for each kind of writing that exactly the expected accounts can find it, and for many
 * kinds that exactly the expected ones hear of it. An entry of `places` writes some marked words
 * and returns the addresses at which they might show. The one test at the end asks those and the
 * general addresses as every account and searches the answers for the words, then searches the
 * events that each socket has gathered. All places share the server, the connections and what
 * earlier places wrote, so the words differ from place to place.
 */
import { type Socket, io } from 'socket.io-client'
import { afterAll, beforeAll, expect, it } from 'vitest'
import { shops } from './demo/organisation'
import { demoWorkspaces } from './demo/workspaces'
import { Sponsorship } from './records/sponsorship'
import { type Visitor, startServer } from './testing'

// Who reads what somebody has written, and who is told of it, at whatever door they ask.

const accounts = {
  author: 'employee@demo.test',
  friend: 'chloe.barbier@orival.test',
  colleague: 'hugo.salaun@orival.test',
  manager: 'manager@demo.test',
  admin: 'admin@demo.test',
  partner: 'external@demo.test',
  /** An administrator who assists the author. */
  assistant: 'admin@demo.test',
}
type Who = keyof typeof accounts
const everybody = Object.keys(accounts) as Who[]

let started: Awaited<ReturnType<typeof startServer>>
const people = {} as Record<Who, { visitor: Visitor; socket: Socket; events: string[] }>
const idOf = (who: Who) => started.server.people.byName(accounts[who])!.id
const toUsers = (...some: Who[]) => some.map((who) => ({ id: idOf(who) }))

beforeAll(async () => {
  started = await startServer()
  for (const who of everybody) {
    const visitor = await started.visitor(accounts[who])
    const query = { userId: who === 'assistant' ? idOf('author') : '' }
    const socket = io(started.server.url, {
      path: '/socket',
      forceNew: true,
      query,
      extraHeaders: { cookie: visitor.cookie },
    })
    const events: string[] = []
    socket.onAny((...event) => events.push(JSON.stringify(event)))
    await new Promise<void>((resolve) => socket.on('connect', resolve))
    people[who] = { visitor, socket, events }
  }
})
afterAll(() => {
  for (const { socket } of Object.values(people)) socket.close()
  return started.server.close()
})

/**
 * HTTP requests ask for assistance by this header, sockets by the `userId` in their query. `write`
 * doesn't send it, so the assistant would write as the administrator himself.
 */
const headersOf = (who: Who): Record<string, string> =>
  who === 'assistant' ? { 'x-switch-user': accounts.author } : {}
const ask = (who: Who, address: string) => people[who].visitor.get(address, headersOf(who))
/** Exports are packed: their cells are what people read. */
const read = async (who: Who, door: string) =>
  door.endsWith('/download') ? people[who].visitor.getTable(door, headersOf(who)) : (await ask(who, door)).body
async function write(who: Who, address: string, body: object, method = 'POST') {
  const answer = await people[who].visitor.request(method, `/api${address}`, body)
  // The body is compared with itself, so that a failure shows what the server answered along with
  // the address.
  expect([address, answer.status, answer.body]).toEqual([address, 200, answer.body])
  return answer.body
}

interface Written {
  /** Where else it could be read than in what everybody opens. */
  doors: string[]
  /** What events and notifications about it hold. */
  mark?: string
}
/**
 * `readers` must be complete: anybody else who finds the words fails the test. Without `told` no
 * events are examined, whereas an empty list demands that nobody hears of it.
 */
interface Place {
  write: (words: string) => Promise<Written>
  readers: Who[]
  told?: Who[]
}

/**
 * Addresses at which each account is asked for every place. The three searches get the words
 * appended as their query.
 */
const general = (words: string) => [
  '/user/information',
  '/notifications/by/user',
  '/notifications/stacked/by/user',
  '/posts/all',
  `/users/posts/${idOf('author')}`,
  ...['/alt/search?query=', '/meili/search?query=', '/search/posts?q='].map((address) => address + words),
  '/channels',
  '/admin/comments/review',
  '/admin/posts/review',
  '/users/posts/review',
  '/users/comments/review',
]

async function writePost(workspace: keyof typeof demoWorkspaces, content: string, more: object = {}) {
  const workspace_id = demoWorkspaces[workspace]
  const { post } = await write('author', '/posts', { workspace: { id: workspace_id }, content, ...more })
  const doors = [
    `/posts/${post.id}`,
    `/posts/${post.id}/export/comments`,
    `/workspaces/${workspace_id}/posts`,
    `/workspaces/${workspace_id}/download`,
    `/posts/table/${workspace_id}`,
  ]
  // The mark is the source of a regular expression. For post 12 it finds "post_id":12 and, as case
  // is ignored, "postId":12; the word boundary keeps it from finding post 120.
  return { id: post.id as number, post, doors, mark: `"post_?id":${post.id}\\b` }
}
const staff: Who[] = ['author', 'friend', 'colleague', 'manager', 'admin', 'assistant']

const places: Record<string, Place> = {
  'a post': { write: (words) => writePost('life', words), readers: staff, told: staff },
  'a post to one person': {
    // The manager and the administrator may read it but are not told. The assistant is, because
    // his page has joined the author's room.
    write: (words) => writePost('direct', words, { targetUsers: [{ id: idOf('friend') }] }),
    readers: ['author', 'friend', 'manager', 'admin', 'assistant'],
    told: ['author', 'friend', 'assistant'],
  },
  'a post to one person that an administrator has corrected': {
    // The first version lacks the words, so whoever finds them has read the correction. The whole
    // post is sent back with only its content changed, and a correction by somebody else must not
    // widen the circle of readers.
    async write(words) {
      const written = await writePost('direct', 'Une idée', { targetUsers: [{ id: idOf('friend') }] })
      await write('admin', `/posts/${written.id}`, { ...written.post, content: words }, 'PUT')
      return written
    },
    readers: ['author', 'friend', 'manager', 'admin', 'assistant'],
  },
  'a post under review': {
    write: (words) => writePost('voice', words),
    readers: ['author', 'manager', 'admin', 'assistant'],
  },
  'a comment': {
    async write(content) {
      const { id, doors } = await writePost('life', 'Une idée')
      const comment = await write('friend', '/posts/comments', { post_id: id, content })
      // The closing quote ends the number, so that comments on post 12 are not confused with those
      // on post 120.
      return { doors: [`/comments/${comment.id}`, ...doors], mark: `add_comment_${id}"` }
    },
    readers: staff,
    told: staff,
  },
  'a comment below a post that was for a partner, in the feed to which it has moved': {
    async write(content) {
      const { id } = await writePost('direct', 'Une idée', { targetUsers: toUsers('partner') })
      const { direct, life } = demoWorkspaces
      // The move takes the post out of the feed where it was addressed to the partner. From then
      // on the new feed decides who reads, so he is not among the readers.
      await write('admin', `/posts/move/from/${direct}/to/${life}`, { inputMapping: {}, selectedIds: [id] }, 'PUT')
      const comment = await write('friend', '/posts/comments', { post_id: id, content })
      return { doors: [`/comments/${comment.id}`, `/posts/${id}`], mark: `add_comment_${id}"` }
    },
    readers: staff,
    told: staff,
  },
  'a comment that is held back': {
    // `has_forbidden_word` holds the comment back: besides its writer only the administrator finds
    // it, not even the author of the post. Nobody is told of it.
    async write(content) {
      const { id, doors } = await writePost('life', 'Une idée')
      const comment = await write('friend', '/posts/comments', { post_id: id, content, has_forbidden_word: true })
      return { doors: [`/comments/${comment.id}`, ...doors], mark: `add_comment_${id}"` }
    },
    readers: ['friend', 'admin'],
    told: [],
  },
  'an instruction that arrives when the post is out': {
    async write(content) {
      const { id, post, doors } = await writePost('voice', 'Une idée')
      // The post is published first, so that the whole staff can open it and the instruction has
      // to be hidden on its own.
      await write('manager', `/posts/${id}/publish`, post, 'PUT')
      const comment = await write('manager', '/posts/comments', { post_id: id, content, isReviewInstruction: true })
      return { doors: [`/comments/${comment.id}`, ...doors], mark: `add_comment_${id}"` }
    },
    readers: ['author', 'manager', 'admin', 'assistant'],
    told: ['author', 'manager', 'admin', 'assistant'],
  },
  'what was written in a group before somebody came, and others went': {
    async write(content) {
      const [{ id }, friend] = [
        await write('author', '/channels', { name: 'Marché', users: toUsers('friend', 'partner') }),
        idOf('friend'),
      ]
      await write('author', `/channels/${id}/messages`, { content })
      // The order matters: the message exists before the colleague comes and before the friend
      // goes. The colleague must find it and the friend no longer. The assistant must not either,
      // though he acts for the author.
      await write('author', `/users/${id}/channel`, { users: toUsers('colleague') })
      await write('author', `/channels/${id}/user/${friend}/remove`, {}, 'DELETE')
      const parts = ['', '/messages', '/documents'].map((part) => `/channels/${id}${part}`)
      return { doors: parts }
    },
    readers: ['author', 'colleague', 'partner'],
  },
  'a conversation': {
    async write(content) {
      // The words serve as name, message, file name, file content and part of `press`, so that it
      // is noticed if any one of them shows.
      const { id } = await write('author', '/channels', { name: content, users: [{ id: idOf('friend') }] })
      const form = new FormData()
      form.append('file', new Blob([content], { type: 'text/plain' }), `${content}.txt`)
      const { hard_name } = (await people.author.visitor.post('/attachments', form)).body
      const file = { hard_name, name: `${content}.txt`, type: 'text/plain', native: {} }
      const press = `${idOf('author')}.${content}`
      const message = await write('author', `/channels/${id}/messages?write=${press}`, { content, attachments: [file] })
      const parts = ['', '/messages', '/documents'].map((part) => `/channels/${id}${part}`)
      // The assistant is missing from both lists: elsewhere his page gets what the author gets,
      // but a conversation stays between its members.
      return {
        doors: [...parts, `/writes/${press}`, `/download/attachments/${message.attachment.id}/internal.json`],
        mark: content,
      }
    },
    readers: ['author', 'friend'],
    told: ['author', 'friend'],
  },
  'a shortcut for the shops, in a list for all': {
    async write(title) {
      // Turns { title: 'A' } into [{ key: 'title', value: 'A' }]. Each shortcut is such a list,
      // and so are the fields of the widget.
      const toFields = (values: object) => Object.entries(values).map(([key, value]) => ({ key, value }))
      // Only the shortcut names an organisational unit, so the server has to leave it out of a
      // list that has no such limit of its own.
      const shortcuts = [toFields({ title, organizationUnits: [{ value: shops.id, name: shops.name }] })]
      const widget = { type: 'shortcuts', position: 9, fields: toFields({ title: 'Raccourcis', shortcuts }) }
      await write('admin', '/homepages/widgets/configs', widget)
      return { doors: ['/homepage/widget/user/configs?position=9'] }
    },
    readers: ['author', 'friend', 'colleague', 'assistant'],
  },
  'an answer without a name': {
    async write(words) {
      const { campaigns } = started.server
      const question = { title: 'Pourquoi ?', type: { type: 'text' } }
      const survey = campaigns.all.insert({
        ...campaigns.all.find(({ type, is_event }) => type === 'survey' && !is_event)!,
        id: undefined,
        questions: [question],
        anonymous: true,
        allow_to_edit_answers: true,
        target: 0,
        status: 2,
        startDate: null,
        endDate: null,
      } as never)
      // The answer may come back to its author alone: neither the manager and the administrator in
      // the results nor the assistant who acts for him may find it.
      const answers = { id: survey.id, questions: [{ ...question, answer: words }], answer_anonymously: true }
      await write('author', '/dashboard/surveys/campaigns/submits', answers)
      const doors = ['campaign', 'stats', 'campaign/download'].map((part) => `/dashboard/surveys/${survey.id}/${part}`)
      return { doors: [...doors, `/campaign/survey/${survey.id}`, '/campaign/running?limit=false'] }
    },
    readers: ['author'],
  },
  'a few answers without names, after the end': {
    async write(words) {
      const { campaigns } = started.server
      const question = { title: 'Pourquoi ?', type: { type: 'text' }, answers: [{ title: words }] }
      const survey = campaigns.all.insert({
        type: 'survey',
        title: 'Trois avis',
        anonymous: true,
        questions: [question],
        reward: 0,
        ownerId: idOf('manager'),
        target: 0,
        status: 2,
        created_at: '2026-01-01 08:00:00',
      } as never)
      const answers = { id: survey.id, questions: [{ ...question, answer: words }], answer_anonymously: true }
      for (const who of ['author', 'friend', 'colleague'] as const)
        await write(who, '/dashboard/surveys/campaigns/submits', answers)
      // Until now the words were also the title of a choice in the question itself. The choice is
      // removed once the answers are in, so that the words remain only in those answers.
      campaigns.all.update(survey.id, { status: 3, questions: [{ ...question, answers: [] }] as never })
      const doors = ['campaign', 'stats', 'campaign/download'].map((part) => `/dashboard/surveys/${survey.id}/${part}`)
      const activities = `/campaign/all/activities/with/trophies?user=${idOf('author')}`
      return { doors: [...doors, activities, '/campaign/activities?page=1'] }
    },
    readers: ['author', 'friend', 'colleague'],
  },
  'a word about the work of a store': {
    async write(content) {
      const { missions } = started.server
      const level = missions.levelOf(started.server.people.all.get(idOf('author'))!)!
      const mission = missions.all.find(
        (one) => missions.isFor(one, level.id) && missions.statusOf(one, level.id) === null,
      )!
      const target = { campaign_id: mission.id, campaign_type: 'mission', level_id: level.id }
      const comment = await write('manager', '/campaigns/comments', { ...target, content })
      const doors = [
        `/comments/${comment.id}`,
        `/campaign/mission/${mission.id}`,
        `/dashboard/missions/${mission.id}/campaign`,
      ]
      return { doors: [...doors, '/campaign/running?type=mission&limit=false'] }
    },
    readers: ['author', 'friend', 'manager', 'admin', 'assistant'], // both work there
  },
  'a note on a lead': {
    async write(content) {
      const { leads, clients } = new Sponsorship(started.server)
      const lead = leads.find(({ ownerId }) => started.server.people.all.get(ownerId)!.enabled)!
      // Client and lead get different owners, so that the friend has to find the note through the
      // client and the author through the lead.
      clients.update(lead.clientId, { ownerId: idOf('friend') })
      leads.update(lead.id, { ownerId: idOf('author'), status: 1 })
      await write('author', '/sponsorship/lead/note', {
        sponsorshipClientLeadNote: { sponsorship_client_lead: { id: lead.id }, content },
      })
      return {
        doors: [
          `/sponsorship/lead/${lead.id}`,
          '/sponsorship/leads?status=new',
          '/sponsorship/leads?status=transferred',
        ],
      }
    },
    readers: ['author', 'friend', 'admin', 'assistant'],
  },
}

it.each(Object.entries(places))('%s is for its readers alone', async (name, { write, readers, told }) => {
  // The index makes the words different for each place. `Zinnia1` is also contained in `Zinnia10`,
  // so the places must run in their order: the second has been searched before the eleventh writes
  // anything.
  const words = `Zinnia${Object.keys(places).indexOf(name)}`
  // Emptied in place, because the listeners go on pushing to the same arrays.
  for (const { events } of Object.values(people)) events.length = 0
  const { doors, mark } = await write(words)

  const found: [Who, string[]][] = []
  for (const who of everybody) {
    const open: string[] = []
    // One open door is enough to count as a reader. The doors are kept to show where the words
    // appeared when the comparison fails.
    for (const door of [...general(words), ...doors])
      if (JSON.stringify(await read(who, door)).includes(words)) open.push(door)
    if (open.length) found.push([who, open])
  }
  expect(
    found.map(([who]) => who),
    JSON.stringify(found, null, 1),
  ).toEqual(everybody.filter((who) => readers.includes(who)))

  if (!told) return
  // A place that has `told` must return a `mark` too, since the events are searched for that and
  // not for the words.
  const isTold = async (who: Who) => {
    const { socket, events } = people[who]
    await socket.timeout(2000).emitWithAck('any event', {}) // arrives after everything that was sent before it
    return events.some((event) => new RegExp(mark!, 'i').test(event))
  }
  const heard: Who[] = []
  for (const who of everybody) if (await isTold(who)) heard.push(who)
  // Both lists follow the order of `everybody`, so the order within `told` doesn't matter.
  expect(heard).toEqual(everybody.filter((who) => told.includes(who)))
})
