const prefix = 'quorvel.'

function read(backend: () => Storage, key: string) {
  try {
    return backend().getItem(prefix + key)
  } catch {
    return null // storage may be forbidden: the client works without it
  }
}

function attempt(run: () => void) {
  try {
    run()
    return true
  } catch {
    return false // a full or forbidden storage loses the value, nothing else
  }
}

class StorageService {
  constructor(private backend: () => Storage) {}

  /** From now on, and until the page reloads, keys are kept for this tab only, or for good. */
  keepForTabOnly(onlyTab: boolean) {
    this.backend = onlyTab ? () => sessionStorage : () => localStorage
  }

  get<Value>(key: string): Value | null {
    const text = read(this.backend, key)
    if (text === null) return null
    try {
      return JSON.parse(text)
    } catch {
      return text as Value
    }
  }

  /** Returns whether there was room for it. */
  set(key: string, value: unknown) {
    return attempt(() => this.backend().setItem(prefix + key, JSON.stringify(value)))
  }

  remove(key: string) {
    attempt(() => this.backend().removeItem(prefix + key))
  }

  /** Tells what another window of the same browser writes. Returns its undo. */
  onChange(key: string, heard: () => void) {
    const hear = (event: StorageEvent) => {
      if (event.key === prefix + key || event.key === null) heard()
    }
    addEventListener('storage', hear)
    return () => removeEventListener('storage', hear)
  }
}

export const LocalStore = new StorageService(() => localStorage)
export const TabStore = new StorageService(() => sessionStorage)
/** For the keys that must outlive the choice of `LocalStore.keepForTabOnly`. */
export const LastingStore = new StorageService(() => localStorage)
