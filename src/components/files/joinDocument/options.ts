import type { ImageOptions } from '@/presentation/images/images'
import type { UploadedFile } from '@/services/files/uploads/records'
import type { Folder } from '@/services/workspaces/folders/records'
import { t } from '@/core/translations/translate'

/** What a screen can ask of the upload dialog. */
export interface JoinOptions {
  multiple: boolean
  /** Places offered for the files. */
  folders: Folder[] | null
  /** The folder that takes them, without a choice. */
  forceFolder: number | string | null
  /** Only the device's own file dialog and short notices show. */
  invisible: boolean
  /** The dialog shows once there are files in it. */
  invisibleAtStartup: boolean
  confirmDialog: boolean
  confirmDialogTitle: string
  /** The server stores each file for good and answers its `attachment`. */
  save: boolean
  /** The types that the device offers, such as "image/*". */
  accept: string
  /** In place of the usual ones, each with its dot. */
  allowedExtensions: string[] | null
  /** Whoever asks holds the files as soon as they are chosen: the system may end the application during the next photo. */
  holdsFiles: boolean
  /** Another size for pictures, before they are sent. */
  resize: ImageOptions | null
}

export interface JoinedDocuments {
  files: UploadedFile[]
  folder?: Folder
}

export const defaults: JoinOptions = {
  multiple: false,
  folders: null,
  forceFolder: null,
  invisible: false,
  invisibleAtStartup: false,
  confirmDialog: false,
  get confirmDialogTitle() {
    return t('UI_CONFIRM_UPLOAD')
  },
  save: false,
  accept: '*',
  allowedExtensions: null,
  holdsFiles: false,
  resize: null,
}

/** What the caller gets: with the folder that must take the files, or the chosen one. */
export function toAnswer({ forceFolder, folders }: JoinOptions, files: UploadedFile[], selected?: Folder | null) {
  const forced = forceFolder && folders?.find(({ id }) => id === Number(forceFolder))
  const folder = forced || selected
  return { files, ...(folder && { folder }) }
}
