import type { Sender } from '../live'
import { found, refuse } from '../answers'
import type { Store } from '../store'
import type { Files, SentFile } from './files'
import type { Links } from './links'
import { type Notices, pictureOf } from './notices'
import { type People, type Person, hasRole } from './people'

export interface Channel {
  id: number
  /** Empty as long as nobody has given it one: then it bears the names of those who read it. */
  name: string
  /** It began between two people, and others have come. */
  isGroup?: boolean
  cover: string
  ownerId: number
  members: ChannelMember[]
  /** The last one who has left: a conversation between two people keeps their name. */
  leftId?: number
}

interface ChannelMember {
  id: number
  is_admin: boolean
  pinned: boolean
  mute_until_at: string | null
  /** The member has read everything written until then. */
  updated_at: string
  /** The id of the latest message that they have read. Several messages may have the same date. */
  readId: number
  /** While their account was closed, others wrote without them: after the first message, up to the last. */
  missed?: { after: number; until?: number }[]
}

/** A copy of a forwarded message, as it was at that time. */
interface Forwarded {
  id: number
  userId: number
  content: string | null
  created_at: string
  /** A copy too: those who read it here may open it. */
  attachmentId?: number
}

export interface Message {
  id: number
  channelId: number
  userId: number
  content: string | null
  attachmentId?: number
  linkId?: number | null
  answerId?: number
  from?: Forwarded
  reactions?: { userId: number; emoji: string }[]
  created_at: string
  deleted_at?: string | null
}

/** A message as the client sends it. */
interface SentMessage {
  content?: string | null
  attachments?: SentFile[]
  link?: { id?: number | null } | null
  /** Messages: the one that it answers, and the one that it passes on. */
  answer?: number | null
  from?: number | null
}

export const messagesPerPage = 30

const newMember = (id: number, updated_at: string, readId = 0): ChannelMember => ({
  id,
  updated_at,
  readId,
  is_admin: false,
  pinned: false,
  mute_until_at: null,
})

/** Conversations, and the live events for their members. */
export class Chat {
  private readonly channelsOf: (personId: number) => Channel[]
  private readonly messagesOf: (channelId: number) => Message[]
  private readonly messagesWith: (attachmentId?: number) => Message[]
  private readonly forwardsWith: (attachmentId?: number) => Message[]

  constructor(
    private readonly store: Store,
    private readonly people: People,
    private readonly files: Files,
    private readonly links: Links,
    private readonly live: Sender,
    private readonly notices: Notices,
    private readonly now: () => string,
  ) {
    this.channelsOf = this.channels.indexedBy(({ members }) => members.map(({ id }) => id))
    this.messagesOf = this.messages.groupedBy(({ channelId }) => channelId)
    this.messagesWith = this.messages.groupedBy(({ attachmentId }) => attachmentId)
    this.forwardsWith = this.messages.groupedBy(({ from }) => from?.attachmentId)
    people.all.follow((id, before) => {
      const person = id === null ? null : people.all.get(id)
      const isSame = before?.enabled === person?.enabled && before?.full_name === person?.full_name
      if (before && person && !isSame) this.noteAccount(person)
    })
    links.allow(this.messages, (message, person) => !message.deleted_at && this.mayReadMessage(message, person))
    files.allow(({ id }, person) =>
      [...this.messagesWith(id), ...this.forwardsWith(id)].some(
        (message) => !message.deleted_at && Boolean(person && this.mayReadMessage(message, person)),
      ),
    )
  }

  get channels() {
    return this.store.collection<Channel>('channels')
  }
  get messages() {
    return this.store.collection<Message>('messages')
  }

  of(person: Person) {
    return this.channels.filter((channel) => this.mayRead(channel, person))
  }

  /** Its members, but no administrator who assists one of them. */
  mayRead({ members }: Channel, person: Person) {
    return !person.isAssisted && members.some(({ id }) => id === person.id)
  }

  isAdmin({ ownerId, members }: Channel, personId: number) {
    return ownerId === personId || members.some(({ id, is_admin }) => id === personId && is_admin)
  }

  /** What others wrote while they were told that somebody no longer reads it stays theirs. */
  private isMissed({ members }: Channel, { id }: Pick<Message, 'id'>, person: Pick<Person, 'id'>) {
    const { missed = [] } = members.find((member) => member.id === person.id) ?? {}
    return missed.some(({ after, until = Infinity }) => id > after && id <= until)
  }
  mayReadMessage(message: Message, person: Person) {
    const channel = this.channelOf(message)
    return this.mayRead(channel, person) && !this.isMissed(channel, message, person)
  }
  /** The messages of a conversation that a member reads. */
  private messagesFor(channel: Channel, person: Person) {
    const messages = this.messagesOf(channel.id)
    const isWhole = !this.memberOf(channel, person.id).missed?.length
    return isWhole ? messages : messages.filter((message) => !this.isMissed(channel, message, person))
  }

  /** Members whose account is closed read nothing, until it is opened again. */
  readersOf({ members }: Channel) {
    return members.filter(({ id }) => this.people.all.get(id)?.enabled)
  }

  memberOf({ members }: Channel, personId: number) {
    return found(members.find(({ id }) => id === personId))
  }

  /** A conversation between two people has the name and picture of the other person. */
  appearanceOf(channel: Channel, person: Person) {
    const { id, name, cover, members, leftId, isGroup } = channel
    if (name || isGroup) return { id, name: name || this.firstNamesIn(channel), cover }
    const other = this.people.ref(members.find((member) => member.id !== person.id)?.id ?? leftId ?? person.id)
    return { id, name: other.full_name!, cover: cover || other.image_profile_name! }
  }

  /** As people are called by now, and of those who read it by now. */
  private firstNamesIn(channel: Channel) {
    const names = this.readersOf(channel).map(({ id }) => this.people.ref(id).first_name)
    return names.join(', ')
  }

  listRecord(channel: Channel, person: Person) {
    const self = this.memberOf(channel, person.id)
    const messages = this.messagesFor(channel, person)
    const isNew = ({ id, userId, deleted_at }: Message) => id > self.readId && userId !== person.id && !deleted_at
    const last = messages.at(-1)
    return {
      ...this.appearanceOf(channel, person),
      pinned: self.pinned,
      unread: messages.slice(messages.findLastIndex(({ id }) => id <= self.readId) + 1).filter(isNew).length,
      is_muted: this.isMuted(self),
      mute_until_at: self.mute_until_at,
      users: this.readersOf(channel).map(({ id }) => this.people.ref(id)),
      last_message: last ? this.messageRecord(last, person) : null,
    }
  }

  informationRecord(channel: Channel, person: Person) {
    return {
      channel: { ...this.appearanceOf(channel, person), owner: this.people.ref(channel.ownerId) },
      users: this.readersOf(channel).map((member) => ({
        ...this.people.ref(member.id),
        is_owner: member.id === channel.ownerId,
        is_admin: member.is_admin,
        is_muted: this.isMuted(member),
        updated_at: member.updated_at,
      })),
      pinned: this.memberOf(channel, person.id).pinned,
    }
  }

  /** The newest messages, or those before a given one. */
  pageOf(channel: Channel, person: Person, before?: number) {
    const messages = this.messagesFor(channel, person)
    const end = before ? messages.findLastIndex(({ id }) => id < before) + 1 : messages.length
    const page = messages.slice(Math.max(0, end - messagesPerPage), end)
    return {
      messages: page.map((message) => this.messageRecord(message, person)),
      lastViewDate: this.memberOf(channel, person.id).updated_at,
      lastMessageId: messages.at(-1)?.id ?? 0,
    }
  }

  /** For a deleted message, the client only learns whether it was a text or a file. */
  messageRecord(message: Message, reader: Pick<Person, 'id'>): object {
    const { id, channelId, userId, content, created_at, deleted_at = null, reactions = [], from } = message
    const answered = this.messages.get(message.answerId)
    const isQuoted = answered && !this.isMissed(this.channelOf(message), answered, reader)
    const [attachment = null] = this.files.records(message.attachmentId ? [message.attachmentId] : [])
    return {
      id,
      channel: { id: channelId },
      user: this.people.ref(userId),
      content: deleted_at && content ? '…' : content,
      attachment: deleted_at && attachment ? { ...attachment, name: '', custom_name: '', hard_name: '' } : attachment,
      link: deleted_at ? null : this.links.record(message.linkId),
      answer: isQuoted ? this.messageRecord({ ...answered, answerId: undefined }, reader) : null,
      from: from && !deleted_at ? this.forwardedRecord(from) : null,
      reactions: reactions.map(({ userId, emoji }) => ({ message_id: id, user: this.people.ref(userId), emoji })),
      created_at,
      deleted_at,
    }
  }

  private forwardedRecord({ attachmentId, ...from }: Forwarded) {
    const [attachment = null] = this.files.records(attachmentId ? [attachmentId] : [])
    return { ...from, user: this.people.ref(from.userId), attachment }
  }

  /** The files of a conversation, the newest first. */
  filesOf(channel: Channel, person: Person, arePictures: boolean) {
    const ids = this.messagesFor(channel, person).flatMap((message) => (message.deleted_at ? [] : filesIn(message)))
    return this.files.records(ids.reverse()).filter(({ type }) => type.startsWith('image/') === arePictures)
  }

  create(owner: Person, others: number[], name: string) {
    const members = [owner.id, ...others].map((id) => newMember(id, this.now()))
    members[0].is_admin = true
    const channel = this.channels.insert({ name, cover: '', ownerId: owner.id, members })
    if (name) this.invite(channel, owner, others)
    return channel
  }

  /** New members see all earlier messages, which count as read. */
  addMembers(channel: Channel, sender: Person, ids: number[]) {
    const fresh = [...new Set(ids)].filter((id) => !channel.members.some((member) => member.id === id))
    for (const id of fresh) found(this.people.all.get(id))
    const lastId = this.messagesOf(channel.id).at(-1)?.id
    channel.members.push(...fresh.map((id) => newMember(id, this.now(), lastId)))
    channel.isGroup ||= channel.members.length > 2
    this.change(channel)
    this.invite(channel, sender, fresh)
  }

  /** Whoever has it open sees at once who reads along, and what it is called. */
  change(channel: Channel, changes: Partial<Channel> = {}) {
    this.channels.update(channel.id, changes)
    this.live.notify(this.idsOf(channel), 'update_channel', { channelId: channel.id })
  }

  removeMember(channel: Channel, personId: number) {
    channel.members = channel.members.filter(({ id }) => id !== personId)
    channel.leftId = personId
    this.dismiss(channel, [personId])
    if (!channel.members.length) return this.removeChannel(channel)
    this.replaceOwner(channel, personId)
    this.change(channel)
  }

  /** An administrator or the first member takes over the conversation. */
  private replaceOwner(channel: Channel, personId: number) {
    const others = this.readersOf(channel).filter(({ id }) => id !== personId)
    const heir = others.find(({ is_admin }) => is_admin) ?? others.at(0)
    if (channel.ownerId !== personId || !heir) return
    heir.is_admin = true
    channel.ownerId = heir.id
  }

  private noteAccount(person: Person) {
    for (const channel of this.channelsOf(person.id)) {
      this.noteAbsence(channel, person)
      if (!person.enabled) this.replaceOwner(channel, person.id)
      this.change(channel)
    }
  }

  private noteAbsence(channel: Channel, { id, enabled }: Person) {
    const member = this.memberOf(channel, id)
    const lastId = this.messagesOf(channel.id).at(-1)?.id ?? 0
    const last = member.missed?.at(-1)
    const isAway = last && last.until === undefined
    if (enabled && isAway) last.until = lastId
    else if (!enabled && !isAway) member.missed = [...(member.missed ?? []), { after: lastId }]
  }

  removeChannel(channel: Channel) {
    for (const message of [...this.messagesOf(channel.id)]) {
      this.files.removeAll(filesIn(message))
      this.messages.remove(message.id)
    }
    this.channels.remove(channel.id)
    this.dismiss(channel, this.idsOf(channel))
  }

  /** Its name is for its members alone: the notification that has brought somebody there goes with them. */
  private dismiss({ id }: Channel, personIds: number[]) {
    this.notices.takeBack(personIds, ({ channelId }) => channelId === id)
    this.live.notify(personIds, 'leave_channel', { channelId: id })
  }

  write(channel: Channel, author: Person, sent: SentMessage) {
    const content = sent.content || null
    const [attachmentId] = this.files.take(sent.attachments?.slice(0, 1), author, {})
    if (sent.attachments?.length && !attachmentId) refuse(400)
    const source = this.messages.get(sent.from)
    if (!content && !attachmentId && !source) refuse(400)
    const answered = this.messages.get(sent.answer)
    const last = this.messagesOf(channel.id).at(-1)?.id ?? 0
    const message = this.messages.insert({
      channelId: channel.id,
      userId: author.id,
      content,
      attachmentId,
      linkId: this.links.take(sent.link, author),
      answerId: answered?.channelId === channel.id ? answered.id : undefined,
      from: source && this.forward(toForwarded(source), author),
      created_at: this.now(),
    })
    this.callPartners(channel, author, last)
    // Whoever writes a message has read those above it, unless it was forwarded from another page.
    if (!source) this.markRead(channel, author)
    const record = this.messageRecord(message, author)
    for (const member of channel.members) {
      const told = message.answerId ? this.messageRecord(message, member) : record
      this.live.sendToUser(member.id, 'post_message', told)
      this.live.sendToUser(member.id, `post_message_${channel.id}`, told)
      this.live.notify([member.id], 'post_message', told)
    }
    return record
  }

  /** The file comes along, for the members of the other conversation. */
  private forward({ attachmentId, ...from }: Forwarded, author: Person): Forwarded {
    const [copy] = this.files.take(this.files.records(attachmentId ? [attachmentId] : []) as SentFile[], author, {})
    return { ...from, attachmentId: copy }
  }

  channelOf({ channelId }: Message) {
    return this.channels.get(channelId)!
  }

  removeMessage(message: Message) {
    const { id } = message
    const channel = this.channelOf(message)
    if (!message.deleted_at) this.messages.update(id, { deleted_at: this.now() })
    this.tell(channel, 'delete_message', { id, channel: { id: channel.id } })
    this.tell(channel, `delete_message_${channel.id}`, { id })
    return { id, deleted_at: message.deleted_at }
  }

  /** Each person has one reaction for each message: the latest. */
  react(message: Message, person: Person, emoji: string) {
    const channel = this.channelOf(message)
    const others = (message.reactions ?? []).filter(({ userId }) => userId !== person.id)
    this.messages.update(message.id, { reactions: [...others, { userId: person.id, emoji }] })
    const reaction = { message_id: message.id, user: this.people.ref(person), emoji }
    this.tell(channel, `post_message_reaction_${channel.id}`, reaction)
    this.live.notify(this.idsOf(channel), 'post_message_reaction', reaction)
    return reaction
  }

  markRead(channel: Channel, person: Person) {
    const member = this.memberOf(channel, person.id)
    Object.assign(member, { updated_at: this.now(), readId: this.messagesOf(channel.id).at(-1)?.id ?? 0 })
    this.channels.update(channel.id)
    this.tellRead(channel, person)
  }

  mute(channel: Channel, person: Person, until: string | null) {
    this.memberOf(channel, person.id).mute_until_at = until
    this.channels.update(channel.id)
    this.tellRead(channel, person, Boolean(until))
  }

  idsOf({ members }: Channel) {
    return members.map(({ id }) => id)
  }

  tell(channel: Channel, event: string, payload: unknown) {
    this.live.sendToUsers(this.idsOf(channel), event, payload)
  }

  private tellRead(channel: Channel, { id }: Person, muted?: boolean) {
    const change = muted === undefined ? {} : { muted }
    const own = { channelId: channel.id, ...change }
    this.live.sendToUser(id, `user_${id}_read_channel`, own)
    this.live.notify([id], `user_${id}_read_channel`, own)
    this.tell(channel, `user_update_read_channel_${channel.id}`, { userId: id, ...change })
  }

  private invite(
    { id: channelId, name }: Channel,
    sender: Person,
    ids: number[],
    deed = `vous a ajouté à ${name ? `la discussion « ${name} »` : 'une discussion'}`,
  ) {
    this.notices.give(ids, 'new_channel_invitation', {
      type: 'channel',
      title: `${sender.full_name} ${deed}`,
      channelId,
      image: pictureOf(sender),
    })
  }

  /** The bar of partners has no chat: a notification leads them to the first words that they haven't read. */
  private callPartners(channel: Channel, author: Person, last: number) {
    const isPartner = (id: number) => id !== author.id && !hasRole(this.people.all.get(id), 'ROLE_INTERNAL')
    const hears = (member: ChannelMember) => (member.readId ?? 0) >= last && !this.isMuted(member)
    const ids = channel.members.filter((member) => isPartner(member.id) && hears(member)).map(({ id }) => id)
    this.invite(channel, author, ids, 'vous a écrit')
  }

  private isMuted({ mute_until_at }: ChannelMember) {
    return Boolean(mute_until_at && mute_until_at > this.now())
  }
}

const filesIn = ({ attachmentId, from }: Message) => [attachmentId, from?.attachmentId].flatMap((id) => id ?? [])

/** If a message was forwarded several times without a comment, this returns the original. */
function toForwarded({ id, userId, content, created_at, attachmentId, from }: Message): Forwarded {
  return !content && !attachmentId && from ? from : { id, userId, content, created_at, attachmentId }
}
