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
    state.files.push(...answer.files)
    state.hasMore = answer.files.length > 0 && answer.files.length >= answer.limit
  }

  loadMore()
  return { state, loadMore }
}
