import { reactive } from 'vue'
import { Alert } from '@/core/alert/alert'
import { QVDevice } from '@/core/device/device'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'
import { Panel } from '@/core/modal/panel'
import { t } from '@/core/translations/translate'
import { chooseFiles, type FileChoice } from '@/filters/images/chooseFiles'
import type { Folder } from '@/services/workspaces/folders/records'
import type { UploadedFile } from '@/services/files/uploads/records'
import { anyExtension, type FileLimits } from '@/services/files/uploads/refusals'
import {
  isStored,
  sendFile,
  sendWithNotice,
  stopUpload,
  tellProblems,
  toUploads,
} from '@/services/files/uploads/uploads'
import { defaults, type JoinOptions } from './options'
import { addMissingPoster } from './posters'
import { confirmUpload, resizePictures } from './preparation'

export interface JoinedDocuments {
  files: UploadedFile[]
  folder?: Folder
}

/** Asks for files of the device and sends them to the server. */
class JoinDocumentService extends Panel<JoinedDocuments> {
  /** Those of the current request; another object means another request. */
  options = defaults
  files: UploadedFile[] = []
  selectedFolder: Folder | null = null

  constructor() {
    super('join_document')
  }

  /** Resolves with the stored files; rejects when somebody changes their mind. */
  async createPanel(options: Partial<JoinOptions> = {}) {
    this.cancel()
    if (Modal.isOpen(this.modalName)) await wait(0) // closing takes until then
    // On Android the dialog also offers the camera.
    const isOnAndroid = QVDevice.getDevice().platform === 'android'
    this.options = { ...defaults, ...options, ...(isOnAndroid && { invisible: false, invisibleAtStartup: false }) }
    const answer = this.ask(!this.isHidden())
    if (!isOnAndroid) this.uploadClick()
    return answer
  }

  isHidden() {
    return this.options.invisible || this.options.invisibleAtStartup
  }

  canAdd() {
    return this.options.multiple || !this.files.length
  }

  /** Opens the device's own file dialog, or its camera. */
  async uploadClick(choice: FileChoice = {}) {
    const { options } = this
    const accept = options.accept === '*' ? '' : options.accept
    const files = await chooseFiles({ accept, multiple: options.multiple, ...choice })
    if (options !== this.options) return
    if (files.length) await this.upload(files, choice.capture ? { allowedExtensions: anyExtension } : options)
    else if (this.isHidden()) this.cancel()
  }

  /** Takes files in, wherever they come from. */
  async upload(chosen: File[], limits: FileLimits = this.options) {
    const { options } = this
    const { confirmDialog, confirmDialogTitle, resize, save } = options
    const isWanted = !confirmDialog || (await confirmUpload(chosen, confirmDialogTitle))
    const files = toUploads(isWanted && resize ? await resizePictures(chosen, resize) : chosen, limits)
    if (options !== this.options) return
    if (!isWanted) return this.isHidden() ? this.cancel() : undefined
    this.files.push(...files)
    if (options.invisible) return this.uploadUnseen(files)
    if (options.invisibleAtStartup) this.open()
    options.invisibleAtStartup = false
    for (const file of files) sendFile(file, save)
  }

  delete(file: UploadedFile) {
    stopUpload(file)
    this.files = this.files.filter((each) => each !== file)
  }

  /** Every file that can be sent has arrived. */
  isSubmitAvailable() {
    return this.files.some(isStored) && this.files.every((file) => file.refusal || isStored(file))
  }

  /** Hands the files over, each video with its poster. */
  async submit() {
    const { options } = this
    const files = this.files.filter(isStored)
    await Promise.all(files.map(addMissingPoster))
    if (options !== this.options) return
    const forced = options.forceFolder && options.folders?.find(({ id }) => id === Number(options.forceFolder))
    const folder = forced || this.selectedFolder
    this.send({ files, ...(folder && { folder }) })
  }

  cancel() {
    this.files.forEach(stopUpload)
    Object.assign(this, { options: defaults, files: [], selectedFolder: null })
    super.cancel()
  }

  private async uploadUnseen(files: UploadedFile[]) {
    const { options } = this
    if (files.some(({ refusal }) => !refusal)) {
      await sendWithNotice(files, options.save)
      await wait(3000)
      if (options !== this.options) return
    }
    const isDone = files.some(isStored)
    if (isDone) Alert.showToast({ text: t('JOIN_DOCUMENT_FILE_UPLOAD_DONE_TOAST'), duration: 1500 })
    tellProblems(files)
    if (isDone) await this.submit()
    else this.cancel()
  }
}

export const JoinDocument = reactive(new JoinDocumentService()) as JoinDocumentService
