/** Why a file can't be uploaded. */
export type Refusal = 'size' | 'type'

/** A file that somebody has chosen, until the record that it belongs to is saved. */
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
  /** Its name in the server's storage, once it is uploaded. */
  hard_name?: string
  /** The stored attachment, if the upload asked for one. */
  attachment?: { id: number }
  /** `type`, once it is stored. */
  file_type?: string
  /** The name to show. */
  custom_name?: string
  /** Status and status text of an upload that failed. */
  errorMessage?: string
  /** The server's own words for it. */
  reason?: string
  /** The stored picture of a video. */
  poster?: string
  /** It becomes the cover of a post. */
  thumbnail?: boolean
  /** The video may be seen but not downloaded. */
  read_only?: boolean
  /** The person is choosing its poster. */
  show?: boolean
  /** The person is changing its name. */
  editing?: boolean
  /** It was taken away while it was on its way. */
  isWithdrawn?: boolean
  /** Cancels the running upload. */
  $$upload?: AbortController
}
