import type { Server as HttpServer } from 'node:http'
import { fastifyCookie } from '@fastify/cookie'
import { type Socket, Server as SocketServer } from 'socket.io'
import { checkDepth } from './limits'
import type { People, Person } from './records/people'
import { type Sessions, actFor, isFromOtherPage, mayAssist } from './session'

interface Origin {
  person: Person
  socket: Socket
}
// eslint-disable-next-line @typescript-eslint/no-explicit-any -- each event has its own payload
type ClientEvent = (payload: any, origin: Origin) => void

type RoomOf = (personId: number) => string
const roomOf: RoomOf = (personId) => `person:${personId}`
const ownRoomOf: RoomOf = (personId) => `own:${personId}`

/** Sends events to the open pages of people. */
export class Sender {
  constructor(
    readonly io: SocketServer,
    private readonly roomOf: RoomOf,
  ) {}

  sendToUser(personId: number, event: string, payload: unknown) {
    this.sendToUsers([personId], event, payload)
  }

  sendToUsers(personIds: Iterable<number>, event: string, payload: unknown) {
    const open = [...personIds].map(this.roomOf).filter((room) => this.io.sockets.adapter.rooms.has(room))
    if (open.length) this.io.to(open).emit(event, payload) // without a room, everybody would get it
  }

  /** Sends a "notification" event with this topic. */
  notify(personIds: Iterable<number>, topic: string, notification: unknown) {
    this.sendToUsers(personIds, 'notification', { topic, notification })
  }
}

/** The live channel. Each person has one room, which all their open pages join. */
export class Live extends Sender {
  /** The same without the pages of administrators who assist them. */
  readonly inPrivate: Sender
  /** Ids of the live campaigns that are being presented right now. */
  readonly runningCampaigns = new Set<number>()
  private readonly clientEvents = new Map<string, ClientEvent>()

  constructor(
    http: HttpServer,
    private readonly sessions: Sessions,
    private readonly people: People,
  ) {
    const io = new SocketServer(http, {
      path: '/socket',
      serveClient: false,
      destroyUpgrade: false,
      allowRequest: ({ headers }, decide) => decide(null, !isFromOtherPage(headers)),
    })
    super(io, roomOf)
    this.inPrivate = new Sender(io, ownRoomOf)
    this.io.use((socket, next) => {
      const person = this.identify(socket)
      socket.data.person = person
      next(person ? undefined : new Error('Not signed in'))
    })
    this.io.on('connection', (socket) => this.welcome(socket))
    sessions.whenEnded((id) => this.disconnect(({ sessionId }) => sessionId === id))
    // Whoever has lost a role assists nobody any more.
    people.all.follow(() => this.disconnect(({ sender, person }) => sender !== person && !mayAssist(sender, person)))
  }

  /** Sets what the server does with an event from a client. It is acknowledged automatically. */
  on(event: string, handle: ClientEvent) {
    this.clientEvents.set(event, handle)
  }

  isConnected(personId: number) {
    return this.io.sockets.adapter.rooms.has(roomOf(personId))
  }

  private disconnect(isMeant: (connection: { sessionId: string; sender: Person; person: Person }) => boolean) {
    for (const socket of this.io.sockets.sockets.values()) if (isMeant(socket.data as never)) socket.disconnect(true)
  }

  close() {
    return this.io.close()
  }

  /** The cookie decides who the client is. Another `userId` in the query only counts if that person may be assisted. */
  private identify(socket: Socket): Person | null {
    const session = this.sessions.ofCookies(fastifyCookie.parse(socket.handshake.headers.cookie ?? ''))
    socket.data.sessionId = session?.id
    const sender = this.sessions.owner(session)
    socket.data.sender = sender
    const asked = String(socket.handshake.query.userId ?? '')
    if (!sender || !asked || asked === sender.securedId || asked === String(sender.id)) return sender
    const person = this.people.all.find(({ id, securedId }) => securedId === asked || String(id) === asked)
    return actFor(sender, person) ?? sender
  }

  private welcome(socket: Socket) {
    const person = socket.data.person as Person
    void socket.join([roomOf(person.id), ...(person.isAssisted ? [] : [ownRoomOf(person.id)])])
    socket.onAny((event: string, ...sent: unknown[]) => {
      const acknowledge = typeof sent.at(-1) === 'function' ? (sent.pop() as () => void) : undefined
      try {
        this.clientEvents.get(event)?.(checkDepth(sent[0] ?? {}), { person, socket })
      } catch (failure) {
        console.error(`The event "${event}" failed`, failure)
      }
      acknowledge?.()
    })
  }
}
