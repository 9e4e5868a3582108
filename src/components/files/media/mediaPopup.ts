import { reactive } from 'vue'
import { Modal } from '@/core/modal/modal'
import { findMedia } from './outsideVideos'

/** Plays an outside address above the page. */
class MediaPopupService {
  url = ''
  title = ''

  /** False for an address that can't be played. */
  show({ url, title = '' }: { url: string; title?: string }) {
    if (!findMedia(url)) return false
    Object.assign(this, { url, title })
    Modal.open('media-popup')
    return true
  }
}

export const MediaPopup = reactive(new MediaPopupService()) as MediaPopupService
