import { lifetime } from './lifetime'

/** A file of a draft, in the browser's database: local storage can only hold texts. */
interface KeptFile {
  /** The kind of draft, and the draft's id. */
  name: string
  id: string
  user_id: number
  file: File
}

const open = () =>
  new Promise<IDBDatabase>((resolve, reject) => {
    const request = indexedDB.open('quorvel.drafts')
    request.onupgradeneeded = () => request.result.createObjectStore('files')
    request.onsuccess = () => resolve(request.result)
    request.onerror = () => reject(request.error)
  })

async function run<Result>(act: (files: IDBObjectStore) => IDBRequest<Result>) {
  const database = await open()
  try {
    return await new Promise<Result>((resolve, reject) => {
      const request = act(database.transaction('files', 'readwrite').objectStore('files'))
      request.onsuccess = () => resolve(request.result)
      request.onerror = () => reject(request.error)
    })
  } finally {
    database.close()
  }
}

let count = 0
/**
 * Of the page: the files that it uses. Where browsers offer no locks, as in the application for iPhones, it is taken for
 * the only one that is open.
 */
const used = new Set<IDBValidKey>()

/** Nothing while somebody uses the file. */
async function takeUp<Result>(key: IDBValidKey, act: () => Promise<Result>) {
  if (navigator.locks)
    return navigator.locks.request(String(key), { ifAvailable: true }, async (lock) => (lock ? act() : undefined))
  return used.has(key) ? undefined : act()
}

/**
 * Stores a file until `isDone` resolves: true deletes it, false leaves it for a later page. The lock shows other pages
 * that this one still uses it.
 */
export async function keep(kept: KeptFile, isDone: Promise<boolean>) {
  const key = `${Date.now()} ${performance.timeOrigin} ${++count}`
  const use = async () => {
    await run((files) => files.put(kept, key))
    if (await isDone) await run((files) => files.delete(key))
  }
  used.add(key)
  await (navigator.locks ? navigator.locks.request(key, use) : use()).finally(() => used.delete(key))
}

/** Returns and removes the files that closed pages have left, of all drafts or of one, and deletes all that are too old. */
export async function recover(name: string, userId: number, id?: string) {
  await run((files) => files.delete(IDBKeyRange.upperBound(`${Date.now() - lifetime}`)))
  const found: KeptFile[] = []
  const keys = await run((files) => files.getAllKeys())
  for (const key of keys) {
    // Whoever takes up another's file, if only to look at it, hides it from them at that moment.
    const kept: KeptFile | undefined = await run((files) => files.get(key))
    if (kept?.name !== name || kept.user_id !== userId || kept.id !== (id ?? kept.id)) continue
    await takeUp(key, async () => {
      if (!(await run((files) => files.count(key)))) return
      await run((files) => files.delete(key))
      found.push(kept)
    })
  }
  return { found, isEmpty: found.length === keys.length }
}
