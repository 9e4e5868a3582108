import { reactive } from 'vue'
import { quietly } from '@/core/http'
import type { FileAttachment } from '@/services/files/attachment/records'

interface FilePage {
  files: FileAttachment[]
  limit: number
}

/** Files of one kind, page by page. A page that could not be read is asked for again. */
export function useFiles(load: (page: number) => Promise<FilePage>) {
  const state = reactive({ files: [] as FileAttachment[], hasMore: false, page: 0 })

  async function loadMore() {
    const page = state.page + 1
    const answer = await quietly(load(page)).catch(() => null)
    if (!answer || state.page >= page) return
    state.page = page
    // What was sent meanwhile has moved some of them on to this page.
    const known = new Set(state.files.map(({ id }) => id))
    state.files.push(...answer.files.filter(({ id }) => !known.has(id)))
    state.hasMore = answer.files.length > 0 && answer.files.length >= answer.limit
  }

  /** One that has just been sent. */
  function add(file: FileAttachment) {
    if (!state.files.some(({ id }) => id === file.id)) state.files.unshift(file)
  }

  loadMore()
  return { state, loadMore, add }
}
