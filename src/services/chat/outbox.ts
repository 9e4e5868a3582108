import { effectScope, reactive, toRaw, watch } from 'vue'
import { Alert, isCancelled } from '@/core/alert/alert'
import { giveBack } from '@/core/alert/giveBack'
import { tell } from '@/core/alert/questions'
import { Broadcast } from '@/core/dispatcher'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { closed, isUnclear } from '@/core/sending/outcomes'
import { later, runAll, wait } from '@/core/later'
import { glance, readingTime } from '@/core/page/glance'
import { readAnew } from '@/core/sending/readAnew'
import { getSentWords, isFinal, refuseAs } from '@/core/refusals'
import { askBeforeLeaving } from '@/core/page/leaving'
import { tHtml } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { withPerson } from '@/core/user/withPerson'
import { knowsWriteIds, newWriteId, sendFresh } from '@/core/sending/writes'
import { ifReadable, keepTaken } from '@/services/actions'
import { alone } from '@/services/drafts/alone'
import { Drafts } from '@/services/drafts/drafts'
import type { DraftFiles } from '@/services/drafts/files'
import { isUpload } from '@/services/files/uploads/joinedFiles'
import type { UploadedFile } from '@/services/files/uploads/records'
import { sendFile, settleFiles, tellProblems, toUploads, withoutFile } from '@/services/files/uploads/uploads'
import { findMessage, getLatestId, isSent, postOnce } from './arrived'
import {
  getUnstored,
  isEmpty,
  isTravelling,
  joinMessages,
  newMessage,
  normalizeContent,
  splitMessage,
  takeOut,
  toMark,
  toOutgoing,
  toOwnMark,
  toStored,
  type BoxFile,
  type BoxMessage,
} from './boxMessage'
import { Channel } from './channel'
import { Channels } from './channels'
import { findConversation } from './conversation'
import { toReader } from '@/services/people/readers'
import { checkReaders } from './readers'
import type { ChatMessage, OutgoingMessage } from './records'

/** A message that is being sent. */
interface Sending {
  /** Of its note in the browser. */
  id: string
  message: BoxMessage
  /** The name of its file, which the page before hadn't uploaded. */
  file?: string
  /** The id of its write, until somebody knows what has become of it: also over a reload. */
  write?: string
  /** When it was pressed, and who read the conversation as its words were begun. */
  pressed?: { at: number; readers: string[] }
  /** The latest known message when it was sent. Absent before that, and after a refusal. */
  sentAfter?: number
}

/** Messages that have come back to the box, as long as nobody has changed it. They may have arrived all the same. */
interface Returned {
  /** In the order in which they were written. */
  entries: Sending[]
  /** What was typed below them. */
  below: BoxMessage
  /** The content of the box at that time; empty once it has been changed. */
  mark: string
}

interface StoredBox extends OutgoingMessage {
  readers?: string[] | null
  /** They stand above it. */
  outgoing: Sending[]
}
/** Outlives the window that sends it. */
interface Note extends Sending {
  channelId: number
}

const newNoteId = () => `${Date.now()} ${Math.random()}`
const inOrder = (entries: Sending[]) => entries.toSorted((one, other) => parseInt(one.id) - parseInt(other.id))
/** Whoever is about to type the next message goes on in a line of its own. */
function joinReturned(entries: Sending[], below: BoxMessage) {
  const joined = joinMessages([...entries.map(({ message }) => message), below])
  if (entries.length && joined.content && !below.content) joined.content += '\n'
  return joined
}

/** What a closed page hadn't uploaded goes on from here. */
async function recoverFiles({ files }: { files: DraftFiles }, id: number | string): Promise<BoxFile[]> {
  const uploads = toUploads((await files.recover(`${id}`)).map(({ file }) => file))
  for (const file of uploads) void sendFile(file)
  return uploads
}

const savingPause = 300
/** Older ones go back to the box: nobody remembers that they wanted to say this now. */
const longestPress = 3_600_000
const isFresh = (date: string) => Date.now() - Date.parse(date) < longestPress

/** It has waited for the line, or for those before it. */
const isLate = ({ pressed }: Sending) => Boolean(pressed && Date.now() - pressed.at > 5000)

/** The text box of a conversation, with the messages that are still being sent. */
class Outbox {
  message = newMessage()
  /** Messages that are being sent, the oldest first. */
  queue: Sending[] = []
  /** Those who read the conversation when somebody began to write this, by `toReader`. */
  private readers: string[] | null = null
  private returned: Returned | null = null
  private isSending = false
  /** By the id of a note: lets other windows have it. */
  private readonly ends = new Map<string, () => void>()
  /** The message as this window last shared it with the others: any other is being typed here. */
  private typed = toMark(newMessage())
  private readonly isSame = watchPerson()
  private hasLeft = false

  constructor(
    readonly channelId: number,
    private readonly drafts: Drafts<StoredBox>,
    private readonly notes: Drafts<Note>,
  ) {}

  retrieveDraft() {
    this.show(this.drafts.get(this.channelId))
    this.takeOver()
    void this.recoverFiles()
  }

  private async recoverFiles() {
    const files = await recoverFiles(this.drafts, this.channelId)
    this.message.attachments.unshift(...files)
  }

  private show(stored: StoredBox | null) {
    const { content = null, attachments = [], link = null, answer = null, outgoing = [] } = stored ?? {}
    this.readers = stored?.readers ?? null
    const below = { content, attachments, link, answer }
    this.message = joinReturned(outgoing, below)
    this.typed = toMark(this.message)
    this.returned = outgoing.length ? { entries: outgoing, below, mark: toOwnMark(this.message) } : null
    void this.showAnswered()
  }

  /** The whole message that this answers: the browser has kept its id. */
  private async findAnswered({ answer }: OutgoingMessage | BoxMessage) {
    if (!answer || answer.user) return answer
    const id = Number(answer.id)
    const known = findConversation(this.channelId)?.find(id)
    if (known) return known
    const page = await quietly(Channel.getMessages(this.channelId, id + 1)).catch(() => null)
    return page ? (page.messages.find((message) => Number(message.id) === id) ?? null) : answer
  }

  private async showAnswered() {
    const { message } = this
    const answered = await this.findAnswered(message)
    if (message.answer?.id === answered?.id) message.answer = answered
  }

  /** What has come back, unless somebody has changed it since. */
  private findReturned() {
    return this.returned?.mark === toOwnMark(this.message) ? this.returned : null
  }

  saveDraft() {
    if (this.hasLeft) return
    this.drafts.files.set(`${this.channelId}`, getUnstored(this.message))
    if (isEmpty(this.message)) {
      this.returned = null
      return this.drafts.remove(this.channelId)
    }
    const { entries, below } = this.findReturned() ?? { entries: [], below: this.message }
    const outgoing = entries.map((entry) => ({ ...entry, message: toStored(entry.message) }))
    this.drafts.set(this.channelId, { ...toStored(below), readers: this.readers, outgoing })
  }

  /** The session has ended: when its writer is back, the next box takes up the draft, and what is still to be sent. */
  leave() {
    this.saveDraft()
    this.hasLeft = true
    for (const end of this.ends.values()) end()
  }

  /**
   * Only the window that holds a note sends it: the one in which it was pressed, or the next one once that is closed.
   */
  private hold(id: string, begin = async () => true) {
    const isOver = new Promise<void>((end) => this.ends.set(id, end))
    void alone(`channel.notes ${id}`, async () => {
      if (await begin()) await isOver
      else this.ends.delete(id)
    })
  }

  private keep(entry: Sending) {
    const { id, message } = entry
    const files = getUnstored(message)
    this.notes.files.set(id, files)
    const note = { ...toRaw(entry), message: toStored(message), file: files[0]?.name }
    this.notes.set(id, { ...note, channelId: this.channelId })
  }

  /** It has arrived, or its writer has it back. */
  private forget({ id }: Sending) {
    if (!this.hasLeft) this.notes.remove(id)
    this.notes.files.set(id, [])
    this.ends.get(id)?.()
    this.ends.delete(id)
  }

  /** What closed windows have left behind. */
  takeOver() {
    for (const [id, note] of this.notes.getAll())
      if (note.channelId === this.channelId && !this.ends.has(id)) this.hold(id, () => this.goOn(id))
  }

  private async goOn(id: string) {
    const note = this.notes.get(id)
    if (!note || this.hasLeft) return false
    const { date, channelId: _, ...entry } = note
    // With its id, it counts once. Without one, it may have arrived.
    if (entry.write && knowsWriteIds() && isFresh(date)) {
      this.queue.push(entry)
      void this.sendQueue()
    } else {
      await this.recoverFile(entry)
      this.putInBox([entry])
      if (knowsWriteIds()) this.tellReturned() // else its press is told of
    }
    return this.ends.has(id)
  }

  /** Returns whether the message is whole. Without its file, its words don't leave. */
  private async recoverFile(entry: Sending) {
    const { id, file } = entry
    if (!file) return true
    entry.file = undefined
    entry.message.attachments = await recoverFiles(this.notes, id)
    this.keep(entry) // this page may be closed, too
    if (entry.message.attachments.length) return true
    tellProblems([{ name: file } as UploadedFile])
    return false
  }

  get isEmpty() {
    return isEmpty(this.message)
  }

  /** Whoever begins to write does so for those who read along at that moment. */
  noteReaders(readers: string[]) {
    if (!this.readers || this.isEmpty) this.readers = readers
  }

  /** Its writer has brought them in. */
  addReaders(readers: string[]) {
    this.readers?.push(...readers)
  }

  /**
   * Returns whether the message is on its way. It waits in the conversation for its files and its preview, and the box is
   * free for the next one.
   */
  enqueue() {
    const content = normalizeContent(this.message.content)
    const { attachments } = this.message
    if (!content && !attachments.length) return false
    const refused = attachments.filter(isUpload).filter(({ refusal }) => refusal)
    tellProblems(refused)
    if (refused.length) return false // text and files belong together
    const returned = this.findReturned()
    const readers = this.readers ?? findConversation(this.channelId)?.users.map(toReader)
    const pressed = readers?.length ? { at: Date.now(), readers: [...readers] } : undefined
    const typed = returned ? returned.below : { ...toRaw(this.message), content }
    const sent = isEmpty(typed) ? [] : splitMessage(typed).map((message): Omit<Sending, 'id'> => ({ message }))
    for (const each of [...(returned?.entries ?? []), ...sent]) {
      void each.message.preview?.then((link) => link && Object.assign(each.message, { link })) // for whoever takes it back
      const entry = { ...each, id: newNoteId(), write: each.write ?? newWriteId().$$write, pressed }
      this.queue.push(entry)
      this.hold(entry.id)
      this.keep(entry)
    }
    this.returned = null
    this.message = newMessage()
    this.typed = toMark(this.message)
    this.saveDraft()
    const isBegun = this.isSending
    const ended = this.sendQueue()
    // With ids, it goes out from the next page if this one is closed. Else that page leads back here.
    if (!isBegun && !knowsWriteIds()) Broadcast.dispatch('press:begun', { ended })
    return true
  }

  /**
   * Stops a file: the words that go with it are in the box again, and what was pressed after them leaves. So does a message
   * whose file has just arrived.
   */
  takeBack(entry: Sending, file: BoxFile) {
    if (!isTravelling(file) || !this.queue.includes(entry)) return
    entry.message.attachments = withoutFile(entry.message.attachments, file)
    const [taken] = this.queue.splice(this.queue.indexOf(entry), 1).map(toRaw)
    if (isEmpty(taken.message)) this.forget(taken)
    else this.putInBox([taken])
  }

  /** What has come back to the box and stands in the conversation has arrived, although its answer was lost. */
  noteArrived(messages: ChatMessage[]) {
    if (!this.returned) return
    const { entries, below } = this.returned
    const isThere = ({ message, sentAfter }: Sending) =>
      sentAfter !== undefined && messages.some((each) => isSent(message, sentAfter, each))
    const left = entries.filter((entry) => !isThere(entry))
    if (left.length === entries.length) return
    const isSame = Boolean(this.findReturned())
    if (isSame) this.message = joinReturned(left, below)
    else for (const { message } of entries.filter(isThere)) this.message = takeOut(message, this.message)
    this.returned = left.length ? { entries: left, below, mark: isSame ? toOwnMark(this.message) : '' } : null
  }

  /** Sends one message at a time, so that they keep their order. Returns why some have come back. */
  private async sendQueue() {
    if (this.isSending) return
    this.isSending = true
    let end: unknown
    while (this.queue.length) {
      try {
        const [sending] = this.queue
        const stored = await this.sendOne(sending)
        if (this.queue[0] === sending) this.forget(this.queue.shift()!)
        if (stored) this.addToConversation(stored)
      } catch (failure) {
        end = failure
        this.putBack(failure as ErrorBody)
      }
    }
    this.isSending = false
    this.saveDraft()
    return end
  }

  private addToConversation(stored: ChatMessage) {
    const conversation = findConversation(this.channelId)
    conversation?.receive(stored)
    conversation?.updateLastViewDate()
  }

  /** What may have arrived before the line was cut isn't sent again. */
  private async sendOne(sending: Sending) {
    const isWhole = (await this.recoverFile(sending)) && (await settleFiles(sending.message.attachments))
    if (this.queue[0] !== sending) return // its writer has it back
    if (!isWhole) {
      this.tellReturned()
      throw { message: 'cancel' } // they have been told which file it is
    }
    const message = (sending.message = await toOutgoing(sending.message))
    const { sentAfter } = sending
    message.answer = await this.findAnswered(message)
    if (sentAfter !== undefined && (!sending.write || isLate(sending))) {
      const arrived = await findMessage(this.channelId, message, sentAfter).catch(() => null)
      if (arrived) return arrived
    }
    if (!this.isSame()) throw closed // it stays a draft of whoever has written it
    sending.sentAfter = getLatestId(this.channelId)
    this.keep(sending)
    const answer = readAnew(async () => {
      if (sending.pressed) await checkReaders(this.channelId, sending.pressed)
      // The last one tells of itself: once it has left, nothing is missing.
      const isKept = Boolean(sending.write) || this.queue.length > 1
      return sendFresh(() => postOnce(this.channelId, { ...toRaw(message), $$write: sending.write }, isKept))
    })
    try {
      return await answer
    } catch (failure) {
      if (!isCancelled(failure)) sending.write = undefined
      if (!isUnclear(failure as ErrorBody)) sending.sentAfter = undefined
      throw failure
    }
  }

  /** Puts unsent messages back into the box, before what was typed since. */
  private putBack(failure: ErrorBody) {
    const entries = this.queue.splice(0).map((entry) => toRaw(entry))
    this.putInBox(entries)
    keepTaken(this, 'send', wait(isFinal(failure) ? readingTime : glance)) // nobody has read why yet
    if (failure.status === 401 || isCancelled(failure)) return // it stays with its writer
    void this.tellFailure(failure, entries)
  }

  private putInBox(entries: Sending[]) {
    const known = this.findReturned()
    const below = known?.below ?? this.message
    const all = inOrder([...(this.returned?.entries ?? []), ...entries])
    const isChanged = Boolean(this.returned && !known)
    this.message = joinReturned(isChanged ? entries : all, below)
    this.returned = { entries: all, below, mark: isChanged ? '' : toOwnMark(this.message) }
    this.readers = entries[0]?.pressed?.readers ?? this.readers
    if (isEmpty(below)) this.typed = isChanged ? '' : toMark(this.message) // whoever sends it from another window takes it from here
    this.noteArrived(findConversation(this.channelId)?.messages ?? []) // that may have been there first
    void this.showAnswered()
    this.saveDraft()
    for (const entry of entries) this.forget(entry)
  }

  /** For whoever has gone on: the box says it itself. */
  private tellReturned() {
    if (!findConversation(this.channelId)) void this.tellNotSent('UI_MESSAGE_NOT_SENT')
  }

  /** One notice for each conversation, under its name. */
  private async tellNotSent(key: string) {
    if (!Channels.isLoaded) await quietly(Channels.getChannels()).catch(() => {})
    if (!this.isSame()) return
    const { name } = Channels.find(this.channelId) ?? {}
    Alert.showToast({ title: name, text: tHtml(key), about: ['unsent', this.channelId] })
  }

  /** Whether its writer can no longer read the conversation. */
  private async isClosed() {
    const info = await ifReadable(Channel.readChannelInfo(this.channelId)).catch(() => undefined)
    return info === null
  }

  private async tellFailure(failure: ErrorBody, entries: Sending[]) {
    const words = getSentWords(failure)
    const conversation = isRefused(failure) ? findConversation(this.channelId) : null
    // Whoever has gone on can't come back to the box.
    if (isRefused(failure) && !conversation && (await this.isClosed()))
      return this.isSame() && giveBack(refuseAs('UI_CONVERSATION_GONE'), this.message.content ?? '')
    if (words) tell(words, 5000)
    await conversation?.check()
    // An open conversation says itself that it has ended, beside what was typed.
    if (words || conversation?.failure) return
    const isAnswer = isRefused(failure) && entries.some(({ message }) => message.answer)
    await this.tellNotSent(isAnswer ? 'UI_ANSWERED_MESSAGE_GONE' : 'UI_MESSAGE_NOT_SENT')
  }

  /**
   * Takes over the draft of another window that has written, sent or discarded it. Words that are being typed here stay:
   * somebody may write two messages in two windows.
   */
  take(stored: StoredBox | null) {
    if (this.message.attachments.some(isTravelling)) return
    if (isEmpty(this.message) || toMark(this.message) === this.typed) this.show(stored)
  }
}

export type { Outbox }

const getOwn = withPerson(
  () => {
    const boxes = new Map<number, Outbox>()
    const drafts = new Drafts<StoredBox>('channel.drafts')
    const notes = new Drafts<Note>('channel.notes')
    const stops = [
      drafts.follow((id, draft) => boxes.get(Number(id))?.take(draft)),
      notes.follow((_id, note) => note && navigator.locks && boxes.get(note.channelId)?.takeOver()),
    ]
    return { boxes, drafts, notes, stopFollowing: () => runAll(stops) }
  },
  ({ boxes, drafts, notes, stopFollowing }) => {
    stopFollowing()
    boxes.forEach((box) => box.leave())
    for (const { files } of [drafts, notes]) files.leave()
  },
)

/** The text box of a conversation, with its draft. There is one object for each conversation. */
export function getOutbox(channelId: number): Outbox {
  const { boxes, drafts, notes } = getOwn()
  const known = boxes.get(channelId)
  if (known) return known
  const box = reactive(new Outbox(channelId, drafts, notes)) as Outbox
  boxes.set(channelId, box)
  box.retrieveDraft()
  // In a scope of its own, so that drafts are saved even when the screen is closed.
  effectScope(true).run(() => {
    let cancel = () => {}
    const save = () => {
      cancel()
      cancel = later(() => box.saveDraft(), savingPause)
    }
    watch(() => toMark(box.message), save)
  })
  return box
}

const saveAll = () => getOwn().boxes.forEach((box) => box.saveDraft())
// A phone may stop a page in the background at any time.
document.addEventListener('visibilitychange', saveAll)
addEventListener('pagehide', saveAll)

askBeforeLeaving({
  isThere: () =>
    [...getOwn().boxes.values()].some(
      ({ queue, message }) => queue.length || message.content || message.attachments.length,
    ),
  keep: saveAll,
})
