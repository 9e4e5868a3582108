import { LastingStore } from '@/core/storage'

/** Larger files would take too much of the person's disk. */
const largestFile = 100_000_000
const mark = 'drafts.files'
const loadDatabase = () => import('./database')

/** Stores the files of drafts that haven't been uploaded yet, as far as the browser has room. */
export class DraftFiles {
  /** By the id of a draft: its files, each with the function that ends its storage. */
  private readonly kept = new Map<string, Map<File, (isDone: boolean) => void>>()
  private hasLeft = false

  constructor(
    private readonly name: string,
    private readonly userId?: number | null,
  ) {}

  /** Stores the files that are not uploaded yet, and deletes the draft's other ones. */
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

  /** Keeps the files for the next visit. */
  leave() {
    this.hasLeft = true
    for (const files of this.kept.values()) for (const release of files.values()) release(false)
  }

  /** The files that an earlier page has not uploaded, with the ids of their drafts: of all, or of one. */
  async recover(id?: string) {
    if (!this.userId || !LastingStore.get(mark)) return []
    try {
      const { found, isEmpty } = await (await loadDatabase()).recover(this.name, this.userId, id)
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
      .catch(() => {}) // without room or a database, the file is lost with the page
    return release
  }
}
