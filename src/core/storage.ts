const ownPrefix = 'quorvel.own.'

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

class StorageService {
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

  /** Returns whether the value could be stored. */
  set(key: string, value: unknown) {
    return attempt(() => this.backend().setItem(this.prefix + key, JSON.stringify(value)))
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
/** Always lasting, whatever `LocalStore.keepForTabOnly` has chosen. */
export const LastingStore = new StorageService(() => localStorage)

/** Anybody but the person of `OwnStore` finds nothing in it. */
export function keepOwnFor(userId: number | null) {
  if (OwnStore.get('userId') === userId) return
  attempt(() => {
    for (const key of Object.keys(sessionStorage)) if (key.startsWith(ownPrefix)) sessionStorage.removeItem(key)
  })
  OwnStore.set('userId', userId)
}
