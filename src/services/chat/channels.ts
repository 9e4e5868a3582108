import { markRaw, reactive, toRaw } from 'vue'
import { getCache } from '@/core/cache'
import { followChanges } from '@/core/changes'
import { apiPath, Http, quietly, type ErrorBody, type RequestOptions } from '@/core/http'
import { list, reading } from '@/core/answerShapes'
import { wait } from '@/core/later'
import { onlyLatest } from '@/core/request'
import { Route } from '@/core/router/router'
import { Sockets } from '@/core/sockets'
import { catchUp, catchUpAtStart, stagger } from '@/core/stagger'
import { withoutAccents } from '@/core/accents'
import { ofPerson, onPersonChange } from '@/core/user/person'
import { User } from '@/core/user/user'
import { Dispatcher } from '@/services/notifications/topics'
import { ignoreOlderAnswers, Registry } from '@/services/registry'
import { hasAttention } from '@/core/windowFocus'
import { countUnread, isMuted, orderByMessage } from './list'
import { isNewcomer, toMembersMark } from './members'
import {
  channelShape,
  messageShape,
  userSuggestionShape,
  type ChannelInfo,
  type ChatChannel,
  type ChatMessage,
  type PinChange,
  type ReadChange,
  type UserSuggestion,
} from './records'

/** The list of somebody with thousands takes megabytes: it isn't loaded twice at a start. */
const fewChannels = 100
/** Names, pictures and members change without an event: after this time, in ms, the next move of the page asks again. */
const maximumAge = 600_000
const write = { changes: ['channels', 'channel.message'] } satisfies RequestOptions
const registry = new Registry<ChatChannel>()
const latest = onlyLatest()
/** People whose messages have brought the list anew. */
const asked = ofPerson(new Set<string>())

type Source = 'event' | 'topic'

/**
 * The person's conversations and their unread counts. Bars, lists and widgets all show `all`; for another order, sort a
 * copy. With each change it is a new list, so whoever goes through all of them may read the plain records (`toRaw`):
 * following thousands one by one takes ten times as long.
 */
class ChannelsService {
  all: ChatChannel[] = markRaw([])
  isLoaded = false
  hasFailed = false
  /** The request that brought the list, or that will. Without it, the list is out of date. */
  private source: { answer: Promise<ChatChannel[]>; askedAt: number } | null = null
  /** It was asked for before the live channel was there. */
  private isBehind = false
  private told: Record<Source, Map<string, number>> = { event: new Map(), topic: new Map() }
  private stops: (() => void)[] = []

  /** Every move of the page asks. Thousands of conversations are too many for a cache, and events keep them current. */
  getChannels() {
    if (this.source && Date.now() - this.source.askedAt < maximumAge) return this.source.answer
    if (!this.stops.length) this.follow()
    this.hasFailed = false
    // Whoever assists somebody reads none of their conversations, whatever the server would tell.
    const listed = User.isSwitched() ? Promise.resolve([]) : this.list()
    const answer = registry.keep(listed)
    const source = (this.source = { answer, askedAt: Date.now() })
    const show = (all: ChatChannel[]) => Object.assign(this, { all: markRaw(all), isLoaded: true })
    latest(answer, show).catch(() => {
      this.hasFailed = !this.isLoaded
      if (this.source === source) this.source = null
    })
    return answer
  }

  private async list() {
    await Promise.race([Sockets.opening, wait(500)])
    this.isBehind = Boolean(Sockets.silentSince.value)
    return Http.get('/channels', { reads: list(channelShape) })
  }

  /** Without a name it is a chat between two people: the one that there is already, if there is one. */
  async addChannel(channel: { name?: string; users: { id: number }[] }) {
    type Created = Pick<ChatChannel, 'id'>
    const findKnown = ({ status, data }: ErrorBody) =>
      status === 409 ? (data as { channel?: Created | null } | null)?.channel : null
    const answer = Http.post<Created>('/channels', channel, { ...write, doubles: Boolean(channel.name) })
    return quietly(answer, (failure) => Boolean(findKnown(failure))).catch((failure: ErrorBody) => {
      const known = findKnown(failure)
      if (known) return known
      throw failure
    })
  }

  addUsersToChannel(channelId: number, users: UserSuggestion[]) {
    return Http.post(apiPath`/users/${channelId}/channel`, { users }, { ...write, doubles: false })
  }

  findUsersByCriteria(criteria: string, excludedIds: number[] = []) {
    const params = { criteria: withoutAccents(criteria), 'excludedUserIds[]': excludedIds, forChannels: true }
    return Http.get('/users/autocomplete', { params, isTyped: true, reads: list(userSuggestionShape) })
  }

  /** The next move of the page loads the list again. */
  resetCache() {
    this.source = null
  }

  find(id: number) {
    return this.all.find((channel) => Number(toRaw(channel).id) === Number(id))
  }

  /** Pinned or not. */
  getLatest(): ChatChannel | undefined {
    return orderByMessage(this.all)[0]
  }

  /** The number of conversations with unread messages, not of the messages. */
  getTotalUnreadMessages() {
    return this.all.map(toRaw).filter((channel) => countUnread(channel) > 0 && !isMuted(channel)).length
  }

  /** Keeps the list up to date for as long as the person is signed in. */
  private follow() {
    const topic = `user_${Number(User.getUserObject()?.id)}_read_channel` as const
    const noteReading = (change: ReadChange) => this.noteReading(change)
    const renewal = stagger(() => this.renew())
    this.stops = [
      Sockets.on(
        'post_message',
        reading(messageShape, (message) => this.receive(message, 'event')),
      ),
      Dispatcher.addListener(
        'post_message',
        reading(messageShape, (message) => this.receive(message, 'topic')),
      ),
      Sockets.on('delete_message', (message: Deleted) => {
        this.noteDeletion(message)
        // Only the server knows whether it was among the unread ones.
        const channel = this.find(Number(message.channel?.id))
        if (channel && countUnread(channel)) renewal.ask()
      }),
      Sockets.on(topic, noteReading),
      Dispatcher.addListener(topic, noteReading),
      Dispatcher.addListener('pinned_channel', (change) => this.notePin(change)),
      Dispatcher.addListener('new_channel_invitation', () => this.renew()),
      Dispatcher.addListener('leave_channel', () => this.renew()),
      // An import of staff may close a thousand accounts at once.
      Dispatcher.addListener('update_channel', () => renewal.ask()),
      () => renewal.drop(),
      catchUp(() => this.renew()),
      catchUpAtStart(() => this.renewFew()),
    ]
  }

  /** Loads the list again, for messages of conversations that it doesn't have yet. */
  async renew() {
    this.resetCache()
    await quietly(this.getChannels()).catch(() => {})
  }

  /** Where the live channel was late. While the list is still on its way, nobody knows how long it is. */
  private async renewFew() {
    await this.source?.answer.catch(() => {})
    if (this.isBehind && this.all.length <= fewChannels) await this.renew()
  }

  forget() {
    for (const stop of this.stops) stop()
    Object.assign(this, { all: markRaw([]), isLoaded: false, hasFailed: false, source: null, stops: [] })
    latest.drop()
  }

  private receive(message: ChatMessage, source: Source) {
    const id = Number(message.channel?.id)
    if (!this.isNews(message, source)) return this.complete(message)
    const channel = this.find(id)
    if (!channel) return void this.renew() // also while the list is loading: its answer may be older than the message
    const isOnScreen = Route.name === 'auth.chat.channel' && Number(Route.params.id) === id && hasAttention()
    change(channel, {
      last_message: message.id ? message : { ...channel.last_message!, created_at: message.created_at },
      ...(!isOnScreen && !User.isMe(message.user.id) && { unread: countUnread(channel) + 1 }),
    })
    if (channel.users && isNewcomer(message.user, channel.users, asked, `${id}`)) void this.renew()
  }

  /** The open conversation has read its name and members anew. */
  noteInfo({ channel: { id, name, cover }, users }: ChannelInfo) {
    const channel = this.find(id)
    const isSame = channel?.name === name && toMembersMark(channel.users ?? []) === toMembersMark(users)
    if (channel && !isSame) change(channel, { name, cover, users })
  }

  /** Shows a message that was sent from here, or the details that only the event has, if it arrives after the topic. */
  complete(message: ChatMessage) {
    const channel = this.find(Number(message.channel?.id))
    const known = channel?.last_message
    if (channel && message.id && !(Number(known?.id) >= message.id)) change(channel, { last_message: message })
  }

  /** The server sends each message twice, as an event and as a topic. Returns whether this is the first of the two. */
  private isNews({ channel, user, created_at }: ChatMessage, source: Source) {
    const key = `${channel?.id}/${user.id}/${created_at}`
    const [own, other] = source === 'event' ? [this.told.event, this.told.topic] : [this.told.topic, this.told.event]
    const count = (own.get(key) ?? 0) + 1
    const known = other.get(key) ?? 0
    own.set(key, count)
    if (count === known) for (const map of [own, other]) map.delete(key)
    return count > known
  }

  private noteDeletion({ id, channel: holder }: Deleted) {
    getCache('channel.message').removeAll()
    const channel = holder && this.find(holder.id)
    const last = channel?.last_message
    if (channel && last && Number(last.id) === Number(id))
      change(channel, { last_message: { ...last, deleted_at: new Date().toISOString() } })
  }

  /** Called for live events, and directly after telling the server, as the live channel may not be open yet. */
  noteReading({ channelId, muted }: ReadChange) {
    const channel = this.find(channelId)
    if (!channel) return
    if (muted !== undefined) this.resetCache() // only the list tells until when
    change(channel, { unread: 0, ...(muted !== undefined && { is_muted: muted, mute_until_at: null }) })
  }

  private notePin({ channel: id, pinned }: PinChange) {
    const channel = this.find(id)
    if (channel) change(channel, { pinned })
  }
}

interface Deleted {
  id: number
  channel?: { id: number }
}

/** Changes the record and marks it as changed, so that answers to earlier requests don't overwrite it. */
function change(channel: ChatChannel, changes: Partial<ChatChannel>) {
  Object.assign(channel, changes)
  Channels.all = markRaw([...Channels.all])
  ignoreOlderAnswers(channel)
}

export const Channels = reactive(new ChannelsService()) as ChannelsService

followChanges(['channels'], () => Channels.resetCache())
onPersonChange(() => Channels.forget())
