/** Why a file isn't sent at all. */
export type Refusal = 'size' | 'type'

/** A file that somebody has chosen, on its way to the server and until a record carries it. */
export interface UploadedFile {
  name: string
  /** MIME type. */
  type: string
  /** In bytes. */
  size: number
  /** The file on the person's device. */
  native: File
  refusal?: Refusal
  /** In percent. */
  progress: number
  /** Its name in the server's store: the upload has succeeded. */
  hard_name?: string
  /** What the server has stored for good, when that was asked for. */
  attachment?: { id: number }
  /** `type`, once it is stored. */
  file_type?: string
  /** The name to show. */
  custom_name?: string
  /** Status and status text of an upload that failed. */
  errorMessage?: string
  /** The stored picture of a video. */
  poster?: string
  /** The video may be seen but not downloaded. */
  read_only?: boolean
  /** Its poster is being chosen. */
  show?: boolean
  /** Its name is being changed. */
  editing?: boolean
  /** Ends the running upload. */
  $$upload?: AbortController
}
