/*
 * Runs the text box of a conversation against a small pretend server: `stored` holds its messages,
 * `users` its members, and `answer` decides what a POST does. A typical test opens a conversation,
 * fills `box.message`, calls `enqueue` and waits for an empty queue, then compares what was stored
 * with what is back in the box. Tests swap `answer`, `users` or the routes to bring about
 * refusals, lost answers, new readers and closed windows.
 */
import { nextTick } from 'vue'
import { beforeEach, expect, test, vi } from 'vitest'
import { Alert } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { answerRequests, refuse } from '@/core/testing'
import { t } from '@/core/translations/translate'
import { tellPersonChange } from '@/core/user/person'
import type { UserRecord } from '@/core/user/records'
import { Sockets } from '@/core/sockets'
import { User } from '@/core/user/user'
import { newMessage, takeOut, type BoxFile, type BoxMessage } from './boxMessage'
import { Channels } from './channels'
import { openConversation } from './conversation'
import { toUploads } from '@/services/files/uploads/uploads'
import { toReader } from '@/services/people/readers'
import { getOutbox } from './outbox'
import type { ChatMessage } from './records'

const file = (name: string): BoxFile => ({ name, hard_name: `stored-${name}`, type: 'image/png' })
const link = { id: 1, url: 'https://orival.test', type: 'link' }

let person = 100
/** Each test uses another conversation. */
let id = 0
let stored: ChatMessage[]
let users: { id: number; first_name?: string; last_name?: string }[]
/**
 * Gets the parsed body of a POST and returns the reply; a test replaces it to refuse a message or
 * to lose the answer.
 */
let answer: (body: { content?: string; attachments?: { name: string }[] }) => unknown
const read = (body: unknown) => JSON.parse(body as string)

beforeEach(() => {
  Config.apiUrl = '/api'
  vi.spyOn(User, 'hasRole').mockImplementation((name) => name !== 'HAS_WRITE_IDS') // sends bodies without encoding
  localStorage.clear()
  id++
  User.user = { id: ++person, roles: [] } as unknown as UserRecord
  stored = [{ id: 1, user: { id: 8 }, content: 'Avant', created_at: '2026-01-01 10:00:00' }]
  answer = store
  users = [{ id: person }, { id: 8 }]
  Channels.forget()
  Alert.alerts = []
  answerRequests({
    'GET /channels': [{ id, name: 'Cinq' }],
    [`GET /channels/${id}`]: () => ({ channel: { id, name: 'Cinq' }, users }),
    [`GET /channels/${id}/messages`]: () => ({ messages: stored, lastViewDate: '2026-01-01 10:00:00' }),
    [`POST /channels/${id}/messages`]: ({ body }: { body: unknown }) => answer(read(body)),
  })
})

/**
 * The server's side of a POST. The id is the new length of the list, so beside one message the
 * next gets 2, and `stored.length` tells how many have arrived. One attachment is enough, since
 * the box sends each file in a message of its own.
 */
function store({ content, attachments }: { content?: string; attachments?: { name: string }[] }) {
  const attachment = attachments?.[0] && { ...attachments[0], type: 'image/png' }
  const message = {
    id: stored.length + 1,
    user: { id: person },
    content,
    attachment,
    created_at: '2026-01-01 11:00:00',
  }
  stored.push(message as ChatMessage)
  return message
}

/**
 * Waits for both messages and info, because the box relies on the newest known message and on the
 * members. `leave` closes the screen while the box lives on.
 */
async function open() {
  const { conversation, leave } = openConversation(id, false)
  await vi.waitFor(() => expect(conversation.areMessagesLoaded && conversation.info).toBeTruthy())
  return { conversation, leave, box: getOutbox(id) }
}
/**
 * An empty queue doesn't mean success: a refusal empties it too, by moving everything back into
 * the box.
 */
const settled = (box: ReturnType<typeof getOutbox>) => vi.waitFor(() => expect(box.queue).toEqual([]))

test('files go ahead one by one; the text comes last with its link and answer', async () => {
  const { box, conversation } = await open()
  const posts: unknown[] = []
  answer = (body) => (posts.push(body), store(body))
  const [answered] = conversation.messages
  Object.assign(box.message, { content: 'Voilà\n', attachments: ['a', 'b', 'c'].map(file), link, answer: answered })
  expect(box.enqueue()).toBe(true)
  // `enqueue` empties the box before it returns, without waiting for any request.
  expect(box.message.content).toBeNull()
  await settled(box)
  // The text shares a message with the last file, so three files make three posts and not four.
  // Its trailing line break is gone.
  expect(posts).toMatchObject([
    { content: null, attachments: [{ name: 'a' }], link: null },
    { content: null, attachments: [{ name: 'b' }], link: null },
    { content: 'Voilà', attachments: [{ name: 'c' }], link, answer: { id: 1 } },
  ])
  expect(conversation.messages.map(({ id }) => id)).toEqual([1, 2, 3, 4])
})

// A lone line break is normalized to nothing, whereas a space counts as content.
test.each<[string | null, boolean]>([
  [null, false],
  ['\n', false],
  [' ', true],
])('%j is sent: %s', async (content, isSent) => {
  const { box } = await open()
  box.message.content = content
  expect(box.enqueue()).toBe(isSent)
})

test('what is refused is back with all that belongs to it, before what was typed since', async () => {
  const { box } = await open()
  // Only the message with `a` gets through. The next one carries `b`, the text and the link; its
  // refusal also brings back 'Deux', which was queued behind it.
  answer = ({ attachments }) => (attachments?.[0]?.name === 'a' ? store({ attachments }) : refuse(403))
  Object.assign(box.message, { content: 'Un', attachments: ['a', 'b'].map(file), link })
  box.enqueue()
  box.message.content = 'Deux'
  box.enqueue()
  box.message.content = 'Trois'
  await settled(box)
  expect(box.message).toMatchObject({ content: 'Un\nDeux\nTrois', attachments: [{ name: 'b' }], link })
})

test('whoever has gone on gets back what a conversation no longer takes, if it is closed to them', async () => {
  const show = vi.spyOn(Alert, 'showConfirm').mockResolvedValue(undefined as never)
  answer = () => refuse(403)
  const send = async () => {
    const { box, leave } = await open()
    // Without an open conversation the box can't show by itself what has come back, so a notice
    // has to tell of it.
    leave()
    box.message.content = 'Un'
    box.enqueue()
    await settled(box)
  }
  const tell = vi.spyOn(Alert, 'showToast')
  for (const times of [1, 2]) {
    await send()
    await vi.waitFor(() => expect(tell).toHaveBeenCalledTimes(times))
    // Still one alert after the second toast: both have the same `about`, which holds the
    // conversation's id.
    expect(Alert.alerts).toMatchObject([{ title: 'Cinq', text: t('UI_MESSAGE_NOT_SENT') }])
  }
  expect(show).not.toHaveBeenCalled()
  answer = () => {
    // The info is refused only once the POST comes in, because `open` has to load it first. From
    // then on the conversation counts as closed, and the words are handed back in a dialog.
    answerRequests({ [`GET /channels/${id}`]: () => refuse(403) })
    return refuse(403)
  }
  await send()
  await vi.waitFor(() => expect(show).toHaveBeenCalled())
  expect(show.mock.calls[0][0]).toMatchObject({ text: expect.stringContaining('Un') as string })
})

test.each([2, 1])('a message whose answer alone was lost is stored and shown once, as number %i', async (count) => {
  // With 2, one earlier message remains; with 1, the conversation is empty and the lost message is
  // the first in it.
  stored.length = count - 1
  const { box, conversation } = await open()
  answer = (body) => {
    // The message is stored before the connection breaks, so the sender has to find it among the
    // messages instead of posting it again.
    store(body)
    throw new TypeError('Failed to fetch')
  }
  box.message.content = 'Un'
  box.enqueue()
  await settled(box)
  expect([stored.length, box.message.content, conversation.messages.length]).toEqual([count, null, count])

  // The live channel tells of it while an older copy is read.
  answerRequests({
    [`GET /channels/${id}`]: { channel: { id }, users },
    // The page itself comes back empty, but reading it makes `receive` deliver the message: the
    // copy can be found in the open conversation alone.
    [`GET /channels/${id}/messages`]: () => (conversation.receive(store({ content: 'Puis' })), { messages: [] }),
  })
  box.message.content = 'Puis'
  box.enqueue()
  await settled(box)
  expect([box.message.content, conversation.messages.length]).toEqual([null, count + 1])

  // Nothing more arrives: the message returns to the box, and is sent again with the next press.
  answerRequests({ [`GET /channels/${id}`]: { channel: { id }, users } })
  box.message.content = 'Deux'
  box.enqueue()
  await settled(box)
  expect(box.message.content).toBe('Deux\n') // what is typed next begins a line of its own
  // A copy of the writer's own message with a later id and these words, so that it passes for the
  // one in the box.
  box.noteArrived([...stored, { ...stored[count - 1], id: 4, content: 'Deux' }])
  expect(box.message.content).toBeNull()
})

test('what has arrived takes nothing from words that only begin like it', () => {
  const left = ['Ok', 'Ok\nDemain', 'Okay'].map((content) =>
    takeOut({ ...newMessage(), content: 'Ok' }, { ...newMessage(), content }),
  )
  // The words must fill the whole content or a whole line to be taken out; 'Okay' merely shares
  // its first letters and stays.
  expect(left.map(({ content }) => content)).toEqual([null, 'Demain', 'Okay'])
})

test('words leave at once for those who read along when they were begun, and for others with the next press', async () => {
  const { box, conversation } = await open()
  const zoe = { id: 10, first_name: 'Zoé' }
  const send = async (content: string) => {
    Object.assign(box.message, { content })
    box.enqueue()
    await settled(box)
    return [stored.length, box.message.content]
  }
  // Numbers in place of the strings from `toReader`. They must still match the two members, or the
  // words would come back.
  box.noteReaders([person, 8] as never) // as earlier releases have kept them
  expect(await send('À deux')).toEqual([2, null])

  box.message.content = 'Entre nous'
  users = [...users, zoe]
  await conversation.loadInfo()
  box.noteReaders(users.map(toReader)) // the screen shows her, but the words were begun before
  // Does what a reload would do: the readers are kept with the draft, so the words still count as
  // begun without Zoé.
  box.saveDraft()
  box.retrieveDraft()
  expect(await send('Entre nous')).toEqual([2, 'Entre nous\n'])
  expect(conversation.memberChanges).toMatchObject([{ after: 2, joined: [zoe], left: [] }])
  // Pressing the same words once more is enough, and the count goes from 2 to 3.
  expect(await send('Entre nous')).toEqual([3, null])

  /** An event tells of them. */
  const change = (now: typeof users) => ((users = now), conversation.loadInfo())
  await change(users.slice(0, 1))
  expect(await send('Adieu')).toEqual([4, null]) // nobody new
  // Noted after 3, the newest message when the two were found gone, although 'Adieu' has become
  // message 4 since.
  expect(conversation.memberChanges[1]).toMatchObject({ after: 3, joined: [], left: [{ id: 8 }, zoe] })

  // Their writer has brought them in.
  box.message.content = 'Bienvenue'
  await change([...users, { id: 11 }])
  // Otherwise 11 would be new to words that were begun before, and the press would be held back.
  box.addReaders([toReader({ id: 11 })])
  expect(await send('Bienvenue')).toEqual([5, null])

  const name = (first_name: string, last_name: string) => change([users[0], { id: 11, first_name, last_name }])
  await name('Ana', 'Roy')
  box.noteReaders(users.map(toReader))
  // With the same first name, the id still stands for the same person. Further down both names
  // differ, and the same id counts as one who left and another who joined.
  await name('Ana', 'Le Goff')
  expect(await send('Félicitations')).toEqual([6, null])
  // Set without `loadInfo`, unlike the changes above: the open conversation still lists Ana when
  // the words are pressed.
  users = [users[0], { id: 11, first_name: 'Paul', last_name: 'Le Gall' }] // has her account by now
  Sockets.heardSince = Date.now() // which was missed
  expect(await send('Chère Ana')).toEqual([6, 'Chère Ana\n'])
  expect(conversation.memberChanges.at(-1)).toMatchObject({
    joined: [{ first_name: 'Paul' }],
    left: [{ first_name: 'Ana' }],
  })
  expect(await send('Chère Ana')).toEqual([7, null])
})

/** Of a pasted address, until it is called. */
function awaitPreview(message: BoxMessage) {
  // A Promise runs its function at once, so `tell` is already the real resolver when it is
  // returned.
  let tell = (_link: typeof link) => {}
  message.preview = new Promise((resolve) => (tell = resolve))
  return tell
}

test('what is pressed waits for its files and its preview outside the box, and what is typed next follows it', async () => {
  const { box } = await open()
  const [photo] = toUploads([new File(['a'], 'vitrine.jpg')])
  Object.assign(box.message, { content: 'Voir https://orival.test', attachments: [photo] })
  const tell = awaitPreview(box.message)
  expect(box.enqueue()).toBe(true)
  expect(box.message).toEqual(newMessage())
  box.message.content = 'Et puis'
  box.enqueue()
  // Each round checks that nothing has left, then supplies one of the two missing things: the
  // file's stored name, then the link. The second message waits behind the first all the while.
  for (const come of [() => (photo.hard_name = 'v1'), () => tell(link)]) {
    await new Promise((resolve) => setTimeout(resolve, 20))
    expect([stored.length, box.queue.length]).toEqual([1, 2])
    come()
  }
  await settled(box)
  expect(stored.map(({ content }) => content)).toEqual(['Avant', 'Voir https://orival.test', 'Et puis'])
  expect(stored[1].attachment).toMatchObject({ name: 'vitrine.jpg', hard_name: 'v1' })
})

test('words whose file is stopped are in the box again, and what was pressed after them leaves in its order', async () => {
  const { box } = await open()
  const press = (content: string | null) => {
    const [photo] = toUploads([new File(['a'], 'vitrine.jpg')])
    photo.$$upload = new AbortController()
    // The photo without words gets a preview that resolves to null, for which `enqueue` sets no
    // link.
    Object.assign(box.message, { content, attachments: [photo], preview: Promise.resolve(content && link) })
    box.enqueue()
    return photo
  }
  const [first, second] = [press(null), press('Un')]
  for (const content of ['Deux', 'Trois']) {
    box.message.content = content
    box.enqueue()
  }
  box.message.content = 'En cours'
  // Lets the resolved previews write their links into the queued messages, so that 'Un' comes back
  // with its own.
  await nextTick()
  // The later one goes first, so that index 0 still means the first message. That one held nothing
  // but its file and vanishes without a trace in the box.
  box.takeBack(box.queue[1], second)
  box.takeBack(box.queue[0], first)
  expect(localStorage.getItem('quorvel.channel.notes')).not.toMatch(/vitrine|Un/) // a reload sends nothing of them
  expect(box.message).toMatchObject({ content: 'Un\nEn cours', attachments: [], link })
  await settled(box)
  expect(stored.map(({ content }) => content)).toEqual(['Avant', 'Deux', 'Trois'])

  box.message = newMessage()
  const late = press('Quatre')
  // The file has arrived before it is stopped, so `takeBack` does nothing and the message leaves.
  late.hard_name = 'v1'
  box.takeBack(box.queue[0], late)
  await settled(box)
  expect([stored.at(-1)!.content, box.message.content]).toEqual(['Quatre', null])
})

test('what still waits when an administrator begins to assist somebody stays a draft of its writer', async () => {
  const { box } = await open()
  box.message.content = 'Voir https://orival.test'
  const tell = awaitPreview(box.message)
  expect(box.enqueue()).toBe(true)
  // The person changes while the message still waits for its preview. `sendOne` compares them
  // after that wait and before the post, so nothing is stored.
  User.switchUser({ username: 'lea@orival.test' })
  tell(link)
  await settled(box)
  expect([stored.length, box.message.content]).toEqual([1, 'Voir https://orival.test\n'])
  User.exitSwitchUser()
})

test('a text waits for its file, and words typed in another window stay when this one has sent', async () => {
  const { box } = await open()
  // This refusal is known before the press, so the message never leaves the box. The one below
  // comes after it, when the box is already empty, and the message has to return with its file.
  const failed = { name: 'plan.pdf', progress: 0, refusal: 'size' } as unknown as BoxFile
  Object.assign(box.message, { content: 'Le plan', attachments: [failed] })
  expect([box.enqueue(), stored.length, box.message.content]).toEqual([false, 1, 'Le plan'])
  const [late] = toUploads([new File(['a'], 'plan.pdf')])
  box.message.attachments = [late]
  expect(box.enqueue()).toBe(true)
  late.refusal = 'size' // as the server has found out
  await settled(box)
  expect(box.message).toMatchObject({ content: 'Le plan\n', attachments: [{ name: 'plan.pdf' }] })
  expect(stored).toHaveLength(1)
  // Without the line break that the return had added, this differs from what the window last
  // shared, so it counts as being typed here and `take` leaves it alone.
  box.message.content = 'Le plan'
  box.message.attachments = []
  box.take(null) // the other window has sent what it held
  expect(box.message.content).toBe('Le plan')
  box.take({ ...box.message, content: 'Autre', outgoing: [] })
  expect(box.message.content).toBe('Le plan')
  expect(box.enqueue()).toBe(true)
  await settled(box)
  // Now that its own words are sent the box is empty, and the other window's draft may fill it.
  box.take({ ...box.message, content: 'Autre', outgoing: [] })
  expect(box.message.content).toBe('Autre')
})

test('a message that has come back goes from this box once another window has sent it', async () => {
  const { box } = await open()
  answer = () => refuse(500)
  box.message.content = 'Encore'
  box.enqueue()
  await vi.waitFor(() => expect(box.message.content).toBe('Encore\n'))
  // Nobody has changed the box since the message returned, so it still equals what was last
  // shared, and null empties it.
  box.take(null)
  expect(box.message.content).toBeNull()
})

test('what a closed window has left is back in its order, above what was typed, without what has arrived', async () => {
  tellPersonChange()
  const { box, leave } = await open()
  box.message.content = 'Un'
  box.enqueue()
  await settled(box)
  box.message.content = 'Quatre'
  box.saveDraft()
  leave()
  // Stands for a closed page: the old box is left, and `getOutbox` below builds a new one from
  // what the browser has stored.
  tellPersonChange()

  // The number that begins each id gives the order: 0, 1, 2. Only 'Un' has a `sentAfter`, so it
  // alone may have arrived. None has a `write`, so they go to the box instead of being sent.
  const notes = ['Un', 'Deux', 'Trois'].map((content, index) => ({
    id: `${index} 0.5`,
    message: { content, attachments: [] },
    sentAfter: index ? undefined : 1,
    channelId: id,
    user_id: person,
    date: new Date().toISOString(),
  }))
  const byId = Object.fromEntries(notes.map((note) => [note.id, note]))
  localStorage.setItem('quorvel.channel.notes', JSON.stringify(byId))
  const next = getOutbox(id)
  // A note is removed only after its words are in the box and in the draft, so an empty store
  // means that all three have been taken over.
  await vi.waitFor(() => expect(localStorage.getItem('quorvel.channel.notes')).toBe('{}'))
  expect(next.message.content).toBe('Un\nDeux\nTrois\nQuatre') // the conversation is still loading
  // 'Un' was stored with id 2, which comes after its `sentAfter` of 1, so it is taken out.
  next.noteArrived(stored)
  expect(next.message.content).toBe('Deux\nTrois\nQuatre')
  // The draft keeps returned messages as entries apart from the words typed below. Hence three
  // messages leave after the reload, and not one text of three lines.
  next.saveDraft()
  next.retrieveDraft()
  expect(next.enqueue()).toBe(true)
  await settled(next)
  expect(stored.slice(1).map(({ content }) => content)).toEqual(['Un', 'Deux', 'Trois', 'Quatre'])
})

test('a draft waits for its person alone, with its files, and keeps nothing that others have written', async () => {
  const { box, conversation } = await open()
  Object.assign(box.message, { content: 'Brouillon', attachments: [file('a')], answer: conversation.messages[0] })
  box.saveDraft()
  const { [id]: draft } = JSON.parse(localStorage.getItem('quorvel.channel.drafts')!)
  expect(draft).toMatchObject({ content: 'Brouillon', date: expect.stringMatching(/Z$/) })
  expect(draft.answer).toEqual({ id: 1 })
  box.message = { content: null, attachments: [], link: null }
  box.retrieveDraft()
  expect(box.message).toMatchObject({ content: 'Brouillon', attachments: [{ hard_name: 'stored-a' }] })
  // Only the id was kept, so the text is looked up afterwards, here in the open conversation.
  await vi.waitFor(() => expect(box.message.answer).toMatchObject({ content: 'Avant' }))
  box.message = { content: null, attachments: [], link: null }
  // Saving an empty box removes its draft instead of storing an empty one.
  box.saveDraft()
  expect(JSON.parse(localStorage.getItem('quorvel.channel.drafts')!)).not.toHaveProperty(`${id}`)
})
