/*
 * Holds the address of the previewed document in one reactive object. `show` clears the last
 * address first, so an empty one opens nothing and leaves null.
 */
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'

/** Shows a document in the page, without downloading it. */
class PreviewDocumentService {
  url: string | null = null

  show({ url }: { url?: string | null }) {
    this.reset()
    if (!url) return
    this.url = url
    Modal.open('preview-document')
  }

  cancel() {
    Modal.close('preview-document')
  }

  getUrl() {
    return this.url
  }

  reset() {
    this.url = null
  }
}

export const PreviewDocument = reactive(new PreviewDocumentService()) as PreviewDocumentService
