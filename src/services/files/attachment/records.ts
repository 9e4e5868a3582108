import { flag, id, number, shape } from '@/core/answerShapes'

/** One resolution of a converted video; its id is the picture's height. */
export interface VideoFile {
  id: number
  fileUrl: string
  resolution: { id: number }
}

export const videoFileShape = shape<VideoFile>({ id, resolution: shape({ id }) })

/** A file that the server keeps. `Attachment` knows its addresses. */
export interface FileAttachment {
  /** Missing until the record with this file is saved. */
  id?: number
  name: string
  /** The name that its uploader gave it. */
  custom_name?: string
  /** MIME type. */
  type: string
  /** Its name in the server's storage. */
  hard_name?: string
  created_at?: string
  /** May be seen but not downloaded. */
  read_only?: boolean
  /** The cover of a post, which no list of files shows. Pasted pictures are marked like one. */
  thumbnail?: boolean
  /** In the form of a post: added as its cover alone, not pasted or joined as one of its files. */
  isOnlyCover?: boolean
  /** As a cover, it fills the whole width of the card. */
  full_width?: boolean
  /** The stored picture of a video. */
  poster?: string | null
  /** State 0: still being converted. */
  video?: { state: number; streaming_playlists?: { files?: VideoFile[] }[] } | null
  /** The local file, until the record with this file is saved. */
  native?: unknown
}

export const fileShape = shape<FileAttachment>({
  id: number,
  read_only: flag,
  thumbnail: flag,
  full_width: flag,
  video: shape({ state: number }),
})

/** What people may do with the files of a post or shared document. */
export const SecurityLevels = { neutral: 0, warning: 1, tracing: 2, viewing: 3 } as const
export type SecurityLevel = (typeof SecurityLevels)[keyof typeof SecurityLevels]
