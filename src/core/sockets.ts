import type { Socket } from 'socket.io-client'
import { isAndroid, isIOS } from './config/browser'
import { Config } from './config/config'
import { QVDevice } from './device/device'
import { Broadcast, LiveEvents } from './dispatcher'
import { firstScreen } from './firstScreen'
import { later } from './later'
import { User } from './user/user'

export const unixNow = () => Math.floor(Date.now() / 1000)

interface Listener {
  event: string
  receive: (...data: unknown[]) => void
}

/** The live channel: one connection a page, opened by the boot of a signed-in person. */
class SocketsService {
  socket: Socket | null = null
  /** Unix time of the last change of screen, told when connecting. */
  lastChangeTS = unixNow()
  platform: 'desktop' | 'android' | 'ios' = 'desktop'
  isMobile = false
  appVersion: string | null = null
  appBuild: string | null = null
  private opening: Promise<void> | null = null
  private life = 0
  private listeners = new Set<Listener>()

  /** Settles with the first outcome and never rejects: a dead channel holds up nobody. */
  init(): Promise<void> {
    const { life } = this
    this.opening ??= this.open(life).catch(() => {
      if (life === this.life) this.opening = null // the next boot tries again
    })
    return this.opening
  }

  /** The callback runs after the current processing. Returns its own undo. */
  on<Data extends unknown[]>(event: string, callback: (...data: Data) => void, onlyIfNone = false) {
    if (!this.opening || (onlyIfNone && this.find(event).length)) return () => {}
    const listener: Listener = {
      event,
      receive: (...data) => later(() => this.listeners.has(listener) && callback(...(data as Data))),
    }
    this.listeners.add(listener)
    this.socket?.on(event, listener.receive)
    return () => this.drop([listener])
  }

  async send(event: string, payload: unknown, acknowledgement?: (...answer: unknown[]) => void) {
    if (!this.socket) await this.opening
    this.socket?.emit(event, payload, (...answer: unknown[]) => later(() => acknowledgement?.(...answer)))
  }

  removeAllListeners(event: string) {
    this.drop(this.find(event))
  }

  async destroy() {
    const { socket } = this
    this.drop([...this.listeners])
    this.socket = null
    this.opening = null
    this.life++
    socket?.removeAllListeners()
    socket?.disconnect()
  }

  private async open(life: number) {
    await firstScreen
    await this.describeDevice()
    const { io } = await import('socket.io-client')
    if (life !== this.life) return // closed before it was open
    const { server, path } = Config.socket
    const user = User.getUserObject()
    const socket = io(server, {
      path,
      timeout: 2000,
      withCredentials: true,
      forceNew: true,
      query: {
        userId: user?.securedId || user?.id,
        isMobile: this.isMobile,
        lastChangeTS: this.lastChangeTS,
        now: unixNow(),
        platform: this.platform,
        appVersion: this.appVersion,
        appBuild: this.appBuild,
      },
    })
    this.socket = socket
    for (const { event, receive } of this.listeners) socket.on(event, receive)
    socket.onAny((event: string, data: unknown) => LiveEvents.dispatch(event, data))
    // Whether the line was cut or didn't open at first: nobody repeats what was told meanwhile.
    let hasMissed = false
    for (const event of ['disconnect', 'connect_error']) socket.on(event, () => (hasMissed = true))
    socket.on('connect', () => {
      if (hasMissed) Broadcast.dispatch('socket:reconnected')
      hasMissed = false
    })
    await new Promise<void>((resolve) => {
      socket.once('connect', resolve)
      socket.once('connect_error', () => resolve())
      later(resolve, 2000)
    })
  }

  private async describeDevice() {
    const { userAgent } = navigator
    this.isMobile = isIOS(userAgent) || isAndroid(userAgent)
    if (!this.isMobile) return
    this.platform = isIOS(userAgent) ? 'ios' : 'android'
    const device = await QVDevice.init()
    this.appVersion = device.version ?? ''
    this.appBuild = device.build ?? ''
  }

  private find(event: string) {
    return [...this.listeners].filter((listener) => listener.event === event)
  }

  private drop(listeners: Listener[]) {
    for (const listener of listeners) {
      this.listeners.delete(listener)
      this.socket?.off(listener.event, listener.receive)
    }
  }
}

export const Sockets = new SocketsService()
