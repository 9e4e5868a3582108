const ownPrefix = 'quorvel.own.'
const notedPrefix = 'quorvel.noted.'
/** The bar and the home page stand where the sign-in has chosen. The release before kept the names of people apart. */
const noted = [notedPrefix, 'quorvel.navbar', 'quorvel.homepage', 'quorvel.channel.members.']

function read(backend: () => Storage, key: string) {
  try {
    return backend().getItem(key)
  } catch {
    return null // storage may be forbidden: the client works without it
  }
}

function attempt(run: () => void) {
  try {
    run()
    return true
  } catch {
    return false // if storage is full or forbidden, only this value is lost
  }
}

const clear = (backend: () => Storage, ...prefixes: string[]) =>
  attempt(() => {
    for (const key of Object.keys(backend()))
      if (prefixes.some((prefix) => key.startsWith(prefix))) backend().removeItem(key)
  })

class StorageService {
  /** The last value found no room. */
  isFull = false

  constructor(
    private backend: () => Storage,
    private readonly prefix = 'quorvel.',
  ) {}

  /** Keeps keys for this tab only, or for good. The choice lasts until the page reloads. */
  keepForTabOnly(onlyTab: boolean) {
    this.backend = onlyTab ? () => sessionStorage : () => localStorage
  }

  get<Value>(key: string): Value | null {
    const text = read(this.backend, this.prefix + key)
    if (text === null) return null
    try {
      return JSON.parse(text)
    } catch {
      return text as Value
    }
  }

  /** Returns whether the value could be stored. What is only noted makes room for all else, such as drafts. */
  set(key: string, value: unknown) {
    const store = () => this.backend().setItem(this.prefix + key, JSON.stringify(value))
    this.isFull = !attempt(store) && !(this.prefix !== notedPrefix && forgetNoted() && attempt(store))
    return !this.isFull
  }

  remove(key: string) {
    attempt(() => this.backend().removeItem(this.prefix + key))
  }

  /** Calls the listener when another window of the same browser changes the key. Returns the function that stops it. */
  onChange(key: string, heard: () => void) {
    const hear = (event: StorageEvent) => {
      if (event.key === this.prefix + key || event.key === null) heard()
    }
    addEventListener('storage', hear)
    return () => removeEventListener('storage', hear)
  }
}

export const LocalStore = new StorageService(() => localStorage)
export const TabStore = new StorageService(() => sessionStorage)
/** Of this tab and its person: it outlasts a reload and a session that ends by itself, but goes with whoever signs out. */
export const OwnStore = new StorageService(() => sessionStorage, ownPrefix)
/** What the client notes by itself about whoever is signed in, and they haven't typed: it goes with their session. */
export const NotedStore = new StorageService(() => localStorage, notedPrefix)
export function forgetNoted() {
  clear(() => sessionStorage, ...noted)
  return clear(() => localStorage, ...noted)
}
/** Always lasting, whatever `LocalStore.keepForTabOnly` has chosen. */
export const LastingStore = new StorageService(() => localStorage)

/** Anybody but the person of `OwnStore` finds nothing in it. */
export function keepOwnFor(userId: number | null) {
  if (OwnStore.get('userId') === userId) return
  clear(() => sessionStorage, ownPrefix)
  OwnStore.set('userId', userId)
}
