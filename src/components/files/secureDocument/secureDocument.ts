/*
 * Holds the one document that is being looked at, in a reactive object. `show` stores it before
 * opening the dialog, and opens nothing without one. `cancel` just closes; `reset` is what lets
 * the document go.
 */
import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import type { FileAttachment } from '@/services/files/attachment/records'

/** Shows a document that may only be looked at. */
class SecureDocumentService {
  document: FileAttachment | null = null

  show({ document }: { document?: FileAttachment | null }) {
    this.reset()
    if (!document) return
    this.document = document
    Modal.open('secure-document')
  }

  cancel() {
    Modal.close('secure-document')
  }

  getDocument() {
    return this.document
  }

  reset() {
    this.document = null
  }
}

export const SecureDocument = reactive(new SecureDocumentService()) as SecureDocumentService
