import { reactive } from 'vue'
import { addMissingPoster } from '@/components/files/joinDocument/posters'
import { Modal } from '@/core/modal/modal'
import type { CampaignFile } from '@/services/campaigns/creation/records'
import { getFileAddress, isVideo } from './files'

export const posterModal = 'generate_poster'

/** The video whose picture is being chosen. */
export const Poster = reactive({ file: null as CampaignFile | null })

export function choosePoster(file: CampaignFile) {
  Poster.file = file
  Modal.open(posterModal)
}

/** A video that has no picture yet gets what it shows halfway. */
export function completePoster(file: CampaignFile) {
  if (isVideo(file) && !file.poster) void addMissingPoster(file, getFileAddress(file), true)
}
