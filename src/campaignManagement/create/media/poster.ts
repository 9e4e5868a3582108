import { reactive } from 'vue'
import { addMissingPoster } from '@/components/files/joinDocument/posters'
import { Modal } from '@/core/modal/modal'
import { ofPerson } from '@/core/user/person'
import type { FileAttachment } from '@/services/files/attachment/records'
import { isUpload } from '@/services/files/uploads/joinedFiles'
import { getFileAddress, isVideo } from './files'

export const posterModal = 'generate_poster'

/** The video whose picture is being chosen. */
export const Poster = ofPerson(reactive({ file: null as FileAttachment | null }))

export function choosePoster(file: FileAttachment) {
  Poster.file = file
  Modal.open(posterModal)
}

/** A stored video that has no picture gets what it shows halfway. */
export function completePoster(file: FileAttachment) {
  if (isVideo(file) && !file.poster && !isUpload(file)) void addMissingPoster(file, getFileAddress(file), true)
}
