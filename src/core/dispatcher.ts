import { later } from './later'

type Listener = (data: never, name: string) => void

/** Hears every topic. */
export const everything = '*'

/** Publish and subscribe by name. Listeners run after the current processing, in the order of their registration. */
export class DispatcherService {
  private listeners: { name: string; fn: Listener }[] = []

  dispatch(name: string, data?: unknown) {
    for (const listener of this.listeners.filter((entry) => [name, everything].includes(entry.name)))
      later(() => this.listeners.includes(listener) && listener.fn(data as never, name))
  }

  /** Returns the function that removes exactly this registration. */
  addListener<Data>(names: string | string[], fn: (data: Data, name: string) => void) {
    const added = [names].flat().map((name) => ({ name, fn: fn as Listener }))
    this.listeners.push(...added)
    return () => {
      this.listeners = this.listeners.filter((entry) => !added.includes(entry))
    }
  }

  removeListener<Data>(names: string | string[], fn: (data: Data) => void) {
    this.listeners = this.listeners.filter((entry) => !([names].flat().includes(entry.name) && entry.fn === fn))
  }
}

/** The topics of the server's notifications, and those that services publish. */
export const Dispatcher = new DispatcherService()

/** Events within the application, such as "scroll:load-more-posts" or "posts:update-tree". */
export const Broadcast = new DispatcherService()

/** Every event of the live channel, for listeners that follow many of them. */
export const LiveEvents = new DispatcherService()
