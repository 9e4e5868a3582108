import type { FileAttachment, SecurityLevel, VideoFile } from '@/services/files/attachment/records'

export interface PlayerProps {
  src: string
  /** MIME type. */
  type?: string
  /** The resolutions of a converted video, in place of `src`. */
  files?: VideoFile[]
  /** 0 while the server still converts the video. */
  videoState?: number
  /** May be seen or heard, not downloaded. */
  readOnly?: boolean
  securityLevel?: SecurityLevel
  isAudio?: boolean
  /** The file whose picture stands for the video until it plays. */
  poster?: Partial<FileAttachment> | null
  /** Wins over the file's picture. */
  posterUrl?: string
  /** Called when the poster gives way to the video. */
  playCallback?: () => void
  /** Called once the first picture or sound is there. */
  loadCallback?: (param?: unknown) => void
  loadCallbackParam?: unknown
}
