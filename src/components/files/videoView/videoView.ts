import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import type { FileAttachment, SecurityLevel } from '@/services/files/attachment/records'

/** A video, with the document of the shared library that holds it. */
interface ShownVideo extends FileAttachment {
  resource?: { label?: string; security_level?: SecurityLevel }
}

/** One stored video above the page. */
class VideoViewService {
  attachment: ShownVideo | null = null

  show({ attachment }: { attachment?: ShownVideo | null }) {
    this.reset()
    if (!attachment) return
    this.attachment = attachment
    Modal.open('video-view')
  }

  cancel() {
    Modal.close('video-view')
  }

  reset() {
    this.attachment = null
  }
}

export const VideoView = reactive(new VideoViewService() as object) as VideoViewService
