import { isConfirmed, warning } from '@/core/alert/questions'
import { QVDevice } from '@/core/device/device'
import { Broadcast } from '@/core/dispatcher'
import { Panel } from '@/core/modal/panel'
import { askBeforeLeaving } from '@/core/page/leaving'
import { closed } from '@/core/sending/outcomes'
import { t } from '@/core/translations/translate'
import { watchPerson } from '@/core/user/person'
import { chooseFiles, type FileChoice } from '@/presentation/images/chooseFiles'
import { getLocalAddress } from '@/presentation/images/localAddress'
import type { Folder } from '@/services/workspaces/folders/records'
import type { UploadedFile } from '@/services/files/uploads/records'
import { anyExtension, type FileLimits } from '@/services/files/uploads/refusals'
import { isStored } from '@/services/files/uploads/toAttachment'
import { sendFile, settleFiles, stopUpload, toUploads } from '@/services/files/uploads/uploads'
import { defaults, toAnswer, type JoinedDocuments, type JoinOptions } from './options'
import { addMissingPoster } from './posters'
import { confirmUpload, resizePictures } from './preparation'
import { uploadWithoutDialog } from './uploadWithoutDialog'

/** Asks before chosen files are thrown away. */
export const areFilesGivenUp = () =>
  isConfirmed({ text: t('UI_DISCARD_FILES'), button: warning('UI_CLOSE'), cancelButtonLabel: t('DIALOG_CANCEL') })

/** Asks for files of the device and sends them to the server. */
class JoinDocumentService extends Panel<JoinedDocuments> {
  /** Of the current request. Compared by identity, to notice that another request has begun. */
  options = defaults
  files: UploadedFile[] = []
  selectedFolder: Folder | null = null
  /** Choices that are still being asked about or made smaller. */
  private preparing = 0

  /** Resolves with the stored files; rejects when somebody changes their mind. */
  async createPanel(options: Partial<JoinOptions> = {}) {
    // On Android the dialog also offers the camera.
    const isOnAndroid = QVDevice.getDevice().platform === 'android'
    const wanted = { ...defaults, ...options, ...(isOnAndroid && { invisible: false, invisibleAtStartup: false }) }
    if (wanted.invisible) return uploadWithoutDialog(wanted)
    this.cancel()
    this.options = wanted
    const answer = this.ask(!wanted.invisibleAtStartup)
    if (!isOnAndroid) this.uploadClick()
    return answer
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
    else if (options.invisibleAtStartup) this.cancel()
  }

  /** Takes files in, wherever they come from. */
  async upload(chosen: File[], limits: FileLimits = this.options) {
    const { options } = this
    const { confirmDialog, confirmDialogTitle, resize, save } = options
    this.preparing++
    const isWanted = !confirmDialog || (await confirmUpload(chosen, confirmDialogTitle))
    const files = toUploads(isWanted && resize ? await resizePictures(chosen, resize) : chosen, limits)
    this.preparing--
    if (options !== this.options) return
    if (!isWanted) return options.invisibleAtStartup ? this.cancel() : undefined
    if (options.holdsFiles) return this.send({ files })
    this.files.push(...files)
    if (options.invisibleAtStartup) this.open()
    options.invisibleAtStartup = false
    for (const file of files) sendFile(file, save)
  }

  delete(file: UploadedFile) {
    stopUpload(file)
    this.files = this.files.filter((each) => each !== file)
  }

  /** What keeps the files from being handed over. They may be on their way. */
  findMissing() {
    return {
      file: !this.preparing && !this.hasFiles() && 'UI_ADD_FILE_FIRST',
      upload: this.preparing > 0 && 'JOIN_DOCUMENT_FILE_UPLOAD_IN_PROGRESS_TOAST',
    }
  }

  /** Files that nobody holds yet go with the page or the session: then the next one tells it. */
  async submit() {
    const isSame = watchPerson()
    const ended = this.handOver().then(() => (isSame() ? undefined : closed))
    Broadcast.dispatch('press:begun', { ended })
    await ended
  }

  /** Once the files are there, each video with its poster, and with those that are added meanwhile. */
  private async handOver(): Promise<void> {
    const { options } = this
    const isOver = () => options !== this.options || this.preparing > 0
    const files = this.files.filter(({ refusal }) => !refusal)
    for (const file of files) if (file.errorMessage) void sendFile(file, options.save)
    if (!(await settleFiles(files)) || isOver()) return
    await Promise.all(files.filter(isStored).map((file) => addMissingPoster(file, getLocalAddress(file.native))))
    if (isOver()) return
    if (this.files.some((file) => !file.refusal && !files.includes(file))) return this.handOver()
    const stored = this.files.filter(isStored)
    if (stored.length) this.send(toAnswer(options, stored, this.selectedFolder))
  }

  hasFiles() {
    return this.files.some(({ refusal }) => !refusal)
  }

  mayClose() {
    return !this.hasFiles() || areFilesGivenUp()
  }

  protected override forget() {
    this.files.forEach(stopUpload)
    Object.assign(this, { options: defaults, files: [], selectedFolder: null })
  }
}

export const JoinDocument = new JoinDocumentService('join_document')

askBeforeLeaving({ isThere: () => JoinDocument.hasFiles(), question: 'UI_DISCARD_FILES' })
