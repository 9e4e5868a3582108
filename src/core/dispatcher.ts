import { later } from './later'

type Name<Events> = keyof Events & string
type Listener = (data: never, name: string) => void

/**
 * Publish and subscribe by name; `Events` says what each event carries. Listeners run after the current processing, in
 * the order of their registration.
 */
export class DispatcherService<Events extends object> {
  private listeners: { name: string | null; fn: Listener }[] = []

  dispatch<Event extends Name<Events>>(name: Event, ...[data]: Events[Event] extends void ? [] : [Events[Event]]) {
    this.relay(name, data)
  }

  /** Passes on what the server sends, under whatever name. */
  relay(name: string, data: unknown) {
    for (const listener of this.listeners.filter((entry) => [name, null].includes(entry.name)))
      later(() => this.listeners.includes(listener) && listener.fn(data as never, name))
  }

  /** Returns the function that removes exactly this registration. */
  addListener<Event extends Name<Events>>(names: Event | readonly Event[], fn: (data: Events[Event]) => void) {
    return this.add([names].flat(), fn)
  }

  /** Hears every event. */
  hearAll(fn: Listener) {
    return this.add([null], fn)
  }

  private add(names: (string | null)[], fn: Listener) {
    const added = names.map((name) => ({ name, fn }))
    this.listeners.push(...added)
    return () => {
      this.listeners = this.listeners.filter((entry) => !added.includes(entry))
    }
  }
}

/** Something that somebody has pressed, until it is known what has become of it. */
export interface Begun {
  /** Settles then: with its failure, or with nothing once it is done. */
  ended: Promise<unknown>
  /** It goes to the server by itself. Without this, it is an action, whose writes tell of themselves. */
  isWrite?: boolean
  /** By that id, the server can tell what has become of it. */
  write?: string
  /** It may have arrived. */
  hasLeft?: boolean
}

interface ApplicationEvents {
  'alert:added': void
  'alert:toast:hide': void
  /** Somebody follows a notification of this date: it is about the latest comment by then. */
  'comments:sought': { created: string }
  'connection:back': void
  /** Something that was pressed waits for the line: the key of the text that says so over a dialog. */
  'connection:awaited': { text: string }
  'device:app:onstatechange': { isActive: boolean }
  'device:onesignal:onsubscribe': void
  /** Somebody was asked before they leave something, and stays. */
  'leaving:refused': void
  /** Something about it that its record doesn't tell by itself. */
  'posts:changed': { id: number }
  /** Other cards than before are on the screen. */
  'posts:seen': void
  /** A post has got the status with this id. */
  'posts:status': number
  'posts:update-tree': { workspace_id?: number }
  /** Something that was pressed is carried out: `act` (`services/actions`) and `./sending/delivery` tell of it. */
  'press:begun': Begun
  'scroll:load-more-posts': void
  'scroll:onscroll': void
  /** The page's first connection is there. What was loaded before may lack something. */
  'socket:opened': void
  /** Since when live events have been missed, in ms. Without a connection it follows a look at the window. */
  'socket:reconnected': number
  'textarea:resize': void
  'topAmbassador:formSent': void
  'topAmbassador:postSuggestedEdited': { post: { id?: number } }
}

/** Events within the application. */
export const Broadcast = new DispatcherService<ApplicationEvents>()

/** Every event of the live channel, for listeners that follow many of them. */
export const LiveEvents = new DispatcherService<object>()
