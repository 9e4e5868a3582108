import { reactive, toRaw } from 'vue'
import { Broadcast } from '@/core/dispatcher'
import { isRefused, quietly, type ErrorBody } from '@/core/http'
import { later, wait, whenIdle } from '@/core/later'
import { expectMove } from '@/core/page/presses'
import { reading } from '@/core/answerShapes'
import { isGone } from '@/core/refusals'
import { Sockets } from '@/core/sockets'
import { ofPerson, onPersonChange } from '@/core/user/person'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { hasAttention } from '@/core/windowFocus'
import { act, isActing, withdraw } from '@/services/actions'
import { choose } from '@/services/choices'
import { Dispatcher } from '@/services/notifications/topics'
import { Profile } from '@/services/people/profile/profile'
import { Channel } from './channel'
import { Channels } from './channels'
import { toTime } from './dates'
import { noteMembers, type MemberChange } from './memberChanges'
import { isNewcomer, toMembersMark } from './members'
import {
  messageReactionShape,
  messageShape,
  type ChannelInfo,
  type ChannelMember,
  type ChannelMessagePage,
  type ChatMessage,
  type MessageReaction,
} from './records'

type WithUser = { user: { id: number } }

/** After a longer interruption than this many pages, the conversation is loaded anew instead of filling the gap. */
const longestGap = 10
/** In ms; the pauses before it are shorter. */
const longestReplyPause = 80_000
/** Who reads along is asked again after this, in ms. */
const membersKnownFor = 60_000

const toId = (record: { id: number | string }) => Number(record.id)

/**
 * Joins messages in the order of their ids, without duplicates. Known messages stay the same objects and are updated.
 */
export function mergeMessages(known: ChatMessage[], fresh: ChatMessage[]) {
  for (const message of fresh) message.id = toId(message)
  const newest = known.at(-1)?.id ?? 0
  if (fresh.length === 1 && fresh[0].id > newest) return [...known, fresh[0]]
  const byId = new Map(known.map((message) => [message.id, message]))
  for (const message of fresh) {
    const own = byId.get(message.id)
    if (own) Object.assign(reactive(own), message)
    else byId.set(message.id, message)
  }
  return [...byId.values()].sort((one, other) => one.id - other.id)
}

/** The conversations on the screen, so that other modules can add messages to them. */
const open = ofPerson(new Map<number, Conversation>())

interface Preloaded {
  id: number
  askedAt: number
  page: Promise<ChannelMessagePage>
  info: Promise<ChannelInfo>
  /** Messages that arrive before the screen listens. */
  said: ChatMessage[]
  stop: () => void
}

const ask = (id: number) => ({
  id,
  askedAt: Date.now(),
  page: quietly(Channel.getMessages(id)),
  info: quietly(Channel.getChannelInfo(id)),
})
let early: Preloaded | null = null
/** How long preloaded answers are used, in ms. */
const preloadedFor = 5000

function dropPreloaded() {
  if (!early) return
  early.stop()
  early = null
  Channel.resetCache() // what nobody has used grows old there
}
onPersonChange(dropPreloaded)

/** Loads a conversation that is about to open. Resolves once the answers are there. */
export async function preloadConversation(channelId: number | string) {
  const id = Number(channelId)
  if (open.has(id)) return
  if (early?.id !== id) {
    dropPreloaded()
    const said: ChatMessage[] = []
    const hear = reading(messageShape, (message) => said.push(message))
    const stopListening = Sockets.on(`post_message_${id}`, hear)
    const cancel = later(dropPreloaded, preloadedFor)
    const stopFollowing = Dispatcher.addListener('update_channel', dropPreloaded)
    const stop = () => [stopListening, stopFollowing, cancel].forEach((end) => end())
    early = { ...ask(id), said, stop }
  }
  await Promise.allSettled([early.page, early.info])
}

/** An open conversation: its loaded messages, its members, and live events. */
export class Conversation {
  messages: ChatMessage[] = []
  info: ChannelInfo | null = null
  /** When the members were asked for, in ms; 0 once they may be others. */
  membersKnownAt = 0
  private membersAskedAt = 0
  /** Who has come and gone, as far as this browser knows. */
  memberChanges: MemberChange[] = []
  /** Later messages are unread, except those that came while somebody read along. */
  lastViewDate: string | null = null
  /** The ids of these. */
  readonly readAlong = new Set<number>()
  /** The ids of those who are typing. Whoever started last comes first. */
  private typing: number[] = []
  areMessagesLoaded = false
  hasOlder = true
  failure: ErrorBody | null = null
  /** Increases with each new message, so that the view can scroll to it. */
  arrivals = 0
  /** The person sees the newest message. */
  isAtEnd = false
  /** The number of new messages below the visible ones. */
  countBelow = 0
  /** There are messages of others that the server still counts as unread. */
  hasNews = false
  /** The last change added messages above the visible ones, or showed another conversation. */
  hasGrownAbove = true
  /** The id of the newest message at the time of opening. */
  firstNewest: number | null = null
  private stops: (() => void)[] = []
  /** Some messages may be missing: the connection opened while they were loading, or before the platform was back. */
  private isBehind = false
  private loadingOlder: Promise<boolean> | null = null
  /** How often somebody has begun to wait for replies; only the last time counts. */
  private waits = 0
  /** How often the members have been asked for, and which answer is shown. */
  private infosAsked = 0
  private infoShown = 0
  private readonly askedFor = new Set<string>()
  /** In a conversation between two people: the other one, if their account is closed. */
  private closedId = 0
  private checkedId = 0

  constructor(
    readonly id: number,
    isUnread = false,
  ) {
    this.hasNews = isUnread
  }

  get users() {
    return this.info?.users ?? []
  }

  /** Whether anybody else reads what is written here. */
  get hasReaders() {
    return this.users.some(({ id }) => !User.isMe(id) && Number(id) !== this.closedId)
  }

  get usersTyping(): ChannelMember[] {
    return this.typing.flatMap((id) => this.users.find((user) => toId(user) === id) ?? [])
  }

  /** Listens before it loads, so that no message is missed in between. */
  open() {
    const on = <Payload>(event: string, run: (payload: Payload) => void) =>
      Sockets.on(`${event}_${this.id}`, (payload: Payload & Partial<WithUser>) => {
        if (!User.isMe(payload?.user?.id)) expectMove()
        run(payload)
      })
    this.stops = [
      on(
        'post_message',
        reading(messageShape, (message) => this.receive(message)),
      ),
      on('delete_message', ({ id }: { id: number }) => this.noteDeletion(id)),
      on(
        'post_message_reaction',
        reading(messageReactionShape, (reaction) => this.hearReaction(reaction)),
      ),
      on('user_is_typing', ({ user }: WithUser) => this.startTyping(toId(user))),
      on('user_stop_typing', ({ user }: WithUser) => this.stopTyping(toId(user))),
      on('user_update_read_channel', (change: { userId: number; muted?: boolean }) => this.noteReading(change)),
      Dispatcher.addListener('update_channel', ({ channelId }) => {
        if (Number(channelId) === this.id) void this.renewInfo()
      }),
      // Somebody has removed the person, or deleted the conversation.
      Dispatcher.addListener('leave_channel', ({ channelId }) => {
        if (Number(channelId) === this.id) void this.check()
      }),
      // Also after the first connection, which may open later than the messages are loaded.
      Sockets.on('connect', () => this.catchUp()),
      Broadcast.addListener('socket:reconnected', () => {
        // There is no connection yet, or it was there before the platform.
        if (Sockets.silentSince.value || this.isBehind) void this.catchUp()
      }),
    ]
    return this.load()
  }

  close() {
    for (const stop of this.stops) stop()
    this.stops = []
    this.waits++
    Channel.resetCache() // so that the next visit loads what was written meanwhile
  }

  async load() {
    this.failure = null
    const preloaded = early?.id === this.id ? early : null
    const { page, info, askedAt } = preloaded ?? ask(this.id)
    dropPreloaded()
    try {
      const isShown = page.then((answer) => this.show(answer))
      await Promise.all([isShown, this.showInfo(info, askedAt, isShown)])
      for (const message of preloaded?.said ?? []) this.receive(message)
      if (this.isBehind) await this.catchUp()
    } catch (failure) {
      this.fail(failure as ErrorBody)
    }
  }

  private fail(failure: ErrorBody) {
    this.failure = failure
    if (isRefused(failure)) void Channels.renew() // the person may no longer be a member
  }

  /** After something was refused: the conversation may be gone, or closed to the person. */
  check() {
    Channel.resetCache()
    return this.load()
  }

  loadInfo() {
    return this.showInfo(quietly(Channel.readChannelInfo(this.id)))
  }

  /** An answer never takes the place of one to a later request. */
  private async showInfo(answer: Promise<ChannelInfo>, askedAt = Date.now(), areMessagesShown?: Promise<void>) {
    const number = ++this.infosAsked
    const info = await answer
    if (number < this.infoShown) return
    this.infoShown = number
    this.info = info
    this.membersKnownAt = askedAt
    Channels.noteInfo(info)
    void this.checkOther()
    await areMessagesShown
    this.memberChanges = noteMembers(this.id, info.users, askedAt, toRaw(this.messages).at(-1)?.id ?? 0)
  }

  /** Somebody else has asked who reads along. */
  async takeInfo(info: ChannelInfo, askedAt: number) {
    if (toMembersMark(info.users) !== toMembersMark(this.users)) await this.showInfo(Promise.resolve(info), askedAt)
    else this.membersKnownAt = askedAt
  }

  /** Some servers name people among the members who can't sign in any more. */
  private async checkOther() {
    const others = this.users.map(toId).filter((id) => !User.isMe(id))
    if (others.length !== 1 || others[0] === this.checkedId) return
    this.checkedId = others[0]
    await whenIdle(1000)
    const isClosed = await quietly(Profile.getUserProfile(others[0])).then(({ enabled }) => enabled === false, isGone)
    this.closedId = isClosed ? others[0] : 0
  }

  /** Somebody has come or gone, or it has another name. */
  private renewInfo() {
    this.membersKnownAt = 0
    return this.askForInfo()
  }

  private askForInfo() {
    return this.loadInfo().catch((failure: ErrorBody) => isRefused(failure) && this.fail(failure))
  }

  /** Not every server tells who has come: whoever writes reads it meanwhile, and the press waits for nothing. */
  noteTyping() {
    const askedAt = Math.max(this.membersKnownAt, this.membersAskedAt)
    if (!this.membersKnownAt || Date.now() - askedAt <= membersKnownFor) return
    this.membersAskedAt = Date.now()
    void this.askForInfo()
  }

  private meet(person: UserRef) {
    if (this.info && isNewcomer(person, this.users, this.askedFor)) void this.renewInfo()
  }

  find(id?: number | null) {
    const raw = toRaw(this.messages)
    const index = id ? raw.findLastIndex((message) => message.id === Number(id)) : -1
    return index < 0 ? undefined : this.messages[index]
  }

  /** Adds a message, whether sent from here or received. The same message may arrive twice. */
  receive(message: ChatMessage) {
    const known = this.find(message.id)
    // The second event may be older than a reaction or a deletion.
    const { reactions, deleted_at } = known ?? message
    if (!known && Sockets.silentSince.value && User.isMe(message.user.id)) void this.awaitReplies()
    if (!known) this.moveLine([message])
    this.messages = mergeMessages(toRaw(this.messages), [{ ...message, reactions, deleted_at }])
    this.stopTyping(toId(message.user))
    if (known) return
    this.meet(message.user)
    this.arrivals++
    if (User.isMe(message.user.id)) return this.noteWriting([message])
    this.hasNews = true
    if (!this.isAtEnd) this.countBelow++
  }

  setAtEnd(isAtEnd: boolean) {
    this.isAtEnd = isAtEnd
    if (isAtEnd) this.countBelow = 0
  }

  /** Loads the page of messages before the oldest one. Returns whether there were any. */
  loadMoreMessage() {
    const [oldest] = toRaw(this.messages)
    if (!oldest || !this.hasOlder) return Promise.resolve(false)
    return (this.loadingOlder ??= quietly(Channel.getMessages(this.id, oldest.id))
      .then(({ messages }) => {
        const older = messages.filter((message) => toId(message) < oldest.id)
        this.hasOlder = older.length > 0
        this.hasGrownAbove = this.hasOlder
        this.messages = mergeMessages(toRaw(this.messages), older)
        return this.hasOlder
      })
      .finally(() => (this.loadingOlder = null)))
  }

  /**
   * The line above what is unread stays while people read, and doesn't count what comes meanwhile. It moves on for what comes
   * to a window that nobody looks at, once all is read.
   */
  private moveLine(fresh: ChatMessage[]) {
    const isHere = hasAttention()
    if (isHere && this.isAtEnd) for (const message of fresh) this.readAlong.add(toId(message))
    if (!isHere && !this.hasNews) this.updateLastViewDate()
  }

  /** Marks everything up to now as seen. */
  updateLastViewDate() {
    if (this.areMessagesLoaded) this.lastViewDate = this.getNewestDate() ?? this.lastViewDate
  }

  /** Tells the server that all is read. */
  async markAsRead() {
    this.hasNews = false
    try {
      await quietly(Channel.putChannelUser(this.id))
      // Messages that arrived during the request are still unread.
      if (!this.hasNews) Channels.noteReading({ channelId: this.id })
    } catch (failure) {
      if (isRefused(failure as ErrorBody)) return this.fail(failure as ErrorBody)
      this.hasNews = true // so that it is tried again
    }
  }

  deleteMessage(message: ChatMessage) {
    return act(message, 'deletion', {
      send: () => withdraw(Channel.deleteMessage(message.id)),
      settle: () => (message.deleted_at = new Date().toISOString()),
    })
  }

  private show({ messages, lastViewDate }: ChannelMessagePage) {
    this.messages = mergeMessages(toRaw(this.messages), messages)
    this.firstNewest = toRaw(this.messages).at(-1)?.id ?? null
    this.lastViewDate = lastViewDate ?? null
    this.hasOlder = messages.length > 0
    this.hasNews ||= messages.some(
      ({ user, created_at }) => !User.isMe(user.id) && toTime(created_at) >= toTime(lastViewDate),
    )
    this.areMessagesLoaded = true
  }

  /**
   * Without the live channel, somebody who has written sees what was said before, and the replies of the next minutes. It is
   * asked for ever more rarely, and only while they look.
   */
  private async awaitReplies() {
    const own = ++this.waits
    await this.catchUp(true)
    for (let pause = 5000; pause <= longestReplyPause; pause *= 2) {
      await wait(pause)
      if (own !== this.waits || !Sockets.silentSince.value) return
      if (!document.hidden) await this.catchUp(true)
    }
  }

  /** Loads the messages of the time without a connection: the server doesn't send them again. */
  private async catchUp(isWaiting = false) {
    if (this.failure && !isRefused(this.failure)) return this.load()
    if (!this.areMessagesLoaded) return void (this.isBehind = true)
    this.isBehind = false
    Channel.resetCache()
    this.typing = []
    const newest = toRaw(this.messages).at(-1)?.id ?? 0
    const missed: ChatMessage[] = []
    let isClosed = false
    try {
      for (let pages = 0; pages < longestGap && !isClosed; pages++) {
        const { messages } = await quietly(Channel.getMessages(this.id, missed[0]?.id))
        missed.unshift(...messages)
        isClosed = !messages.length || toId(messages[0]) <= newest
      }
      await this.loadInfo()
    } catch (failure) {
      if (isRefused(failure as ErrorBody)) return this.fail(failure as ErrorBody)
      if (!isClosed) return void (this.isBehind = true)
    }
    const known = toRaw(this.messages)
    const fresh = missed.filter((message) => toId(message) > newest)
    if (!isClosed) this.hasOlder = true
    if (fresh.length) {
      this.moveLine(isWaiting ? fresh : []) // nobody has read along while the line was cut
      expectMove()
    }
    this.messages = mergeMessages(isClosed ? known : known.filter(({ id }) => id > newest), missed)
    if (!fresh.length) return
    this.arrivals++
    const news = fresh.filter(({ user }) => !User.isMe(user.id)).length
    this.hasNews ||= news > 0
    if (!this.isAtEnd) this.countBelow += news
    this.noteWriting(fresh)
  }

  /** Whoever writes a message, also in another window, has read those above it, unless it was forwarded. */
  private noteWriting(messages: ChatMessage[]) {
    const last = messages.findLast(({ user, from }) => User.isMe(user.id) && !(from && this.hasNews))
    if (last && toTime(last.created_at) > toTime(this.lastViewDate)) this.lastViewDate = last.created_at
  }

  private noteDeletion(id: number) {
    const message = this.find(id)
    if (message) message.deleted_at ??= new Date().toISOString()
  }

  /** Each person has one for each message. */
  react(message: ChatMessage, emoji: string) {
    const user = User.getUserObject()!
    return choose<string | null, unknown>(message, 'reaction', {
      from: message.reactions?.find((reaction) => User.isMe(reaction.user.id))?.emoji ?? null,
      to: emoji,
      show: (emoji) => this.putReaction({ message_id: message.id, user, emoji }),
      send: (emoji) => Channel.postReactionMessage(emoji!, message),
    })
  }

  /** The reader's own may come after their next choice. */
  private hearReaction(reaction: MessageReaction) {
    const message = this.find(reaction.message_id)
    if (message && !(User.isMe(reaction.user.id) && isActing(message, 'reaction'))) this.putReaction(reaction)
  }

  private putReaction({ emoji, ...reaction }: Omit<MessageReaction, 'emoji'> & { emoji: string | null }) {
    const message = this.find(reaction.message_id)
    if (!message) return
    const others = (message.reactions ?? []).filter(({ user }) => toId(user) !== toId(reaction.user))
    message.reactions = emoji ? [...others, { ...reaction, emoji }] : others
  }

  private startTyping(userId: number) {
    if (User.isMe(userId) || this.typing.includes(userId)) return
    this.typing = [userId, ...this.typing]
    this.meet({ id: userId })
  }

  private stopTyping(userId: number) {
    if (this.typing.length) this.typing = this.typing.filter((id) => id !== userId)
  }

  private noteReading({ userId, muted }: { userId: number; muted?: boolean }) {
    const member = this.users.find((user) => toId(user) === Number(userId))
    if (!member) return this.meet({ id: userId })
    Object.assign(member, { updated_at: this.getNewestDate() ?? member.updated_at, is_muted: muted ?? member.is_muted })
  }

  /** Until when everything is read, by the server's clock: this device's may be ahead of messages that nobody has seen. */
  private getNewestDate() {
    return toRaw(this.messages).at(-1)?.created_at
  }
}

export const findConversation = (id: number) => open.get(id)

/** Returns the conversation, a promise that resolves once it is loaded, and a function to leave it. */
export function openConversation(id: number, isUnread: boolean) {
  const conversation = reactive(new Conversation(id, isUnread)) as Conversation
  open.set(id, conversation)
  const isThere = conversation.open()
  const leave = () => {
    conversation.close()
    if (open.get(id) === conversation) open.delete(id)
    // While a conversation is open, the list doesn't count its messages, even those that were not yet visible.
    if (conversation.countBelow) Channels.renew()
  }
  return { conversation, isThere, leave }
}
