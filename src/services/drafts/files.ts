import { LastingStore } from '@/core/storage'

/** Larger ones would take too much of the person's disk. */
const largestFile = 100_000_000
const mark = 'drafts.files'
const loadDatabase = () => import('./database')

/** The files of drafts that the server doesn't have yet, as long as the browser has room for them. */
export class DraftFiles {
  /** How to let go of each file, by the id of its draft. */
  private readonly kept = new Map<string, Map<File, (isDone: boolean) => void>>()
  private hasLeft = false

  constructor(
    private readonly name: string,
    private readonly userId?: number | null,
  ) {}

  /** Those that a draft still waits for; the others are forgotten. */
  set(id: string, files: File[]) {
    if (this.hasLeft) return
    const kept = this.kept.get(id) ?? new Map<File, (isDone: boolean) => void>()
    for (const [file, release] of kept)
      if (!files.includes(file)) {
        release(true)
        kept.delete(file)
      }
    for (const file of files)
      if (this.userId && file.size <= largestFile && !kept.has(file)) kept.set(file, this.keep(id, file, this.userId))
    this.kept.set(id, kept)
  }

  /** The person has gone: their files wait until they are back. */
  leave() {
    this.hasLeft = true
    for (const files of this.kept.values()) for (const release of files.values()) release(false)
  }

  /** What an earlier page could not send any more, with the ids of the drafts. */
  async recover() {
    if (!this.userId || !LastingStore.get(mark)) return []
    try {
      const { found, isEmpty } = await (await loadDatabase()).recover(this.name, this.userId)
      if (isEmpty) LastingStore.remove(mark)
      return found
    } catch {
      return []
    }
  }

  private keep(id: string, file: File, user_id: number) {
    let release = (_isDone: boolean) => {}
    const isDone = new Promise<boolean>((resolve) => (release = resolve))
    LastingStore.set(mark, true)
    loadDatabase()
      .then(({ keep }) => keep({ name: this.name, id, user_id, file }, isDone))
      .catch(() => {}) // no room, or no database: it lasts as long as the page
    return release
  }
}
