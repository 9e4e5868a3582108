import { Config } from '@/core/config/config'
import type { FileAttachment } from './records'

type FileType = Pick<FileAttachment, 'type'> | null | undefined

// Two lists: pictures that the server can scale down, and pictures that browsers can show.
export const storedImages = ['gif', 'x-icon', 'jpeg', 'svg+xml', 'tiff', 'webp', 'png'].map((type) => `image/${type}`)
const shownImages = [...storedImages, 'image/jpg']

export const videos = ['quicktime', 'mp4', 'x-msvideo', 'webm'].map((type) => `video/${type}`)
const sounds = ['mpeg', 'wav', 'webm', 'ogg', 'mp4'].map((type) => `audio/${type}`)

const officeFormats = 'application/vnd.openxmlformats-officedocument'
const readableDocuments = [
  `${officeFormats}.presentationml.presentation`,
  `${officeFormats}.spreadsheetml.sheet`,
  `${officeFormats}.wordprocessingml.document`,
  'application/vnd.oasis.opendocument.spreadsheet',
  'application/vnd.oasis.opendocument.presentation',
  'application/vnd.oasis.opendocument.text',
  'application/vnd.ms-excel',
  'application/vnd.ms-office',
  'application/vnd.ms-powerpoint',
  'application/pdf',
  'application/msword',
]

export type FileKind = 'image' | 'video' | 'audio' | 'other'

/** How a post or a comment shows a file. */
export function getFileKind(file: FileType): FileKind {
  const type = file?.type ?? ''
  if (shownImages.includes(type)) return 'image'
  if (videos.includes(type)) return 'video'
  return sounds.includes(type) ? 'audio' : 'other'
}

/** Whether it can be shown in the document viewer. Without an online viewer, browsers can show PDF files. */
export const isReadable = (file: FileType) =>
  Config.documentViewerUrl
    ? readableDocuments.includes(file?.type ?? '')
    : file?.type === 'application/pdf' && navigator.pdfViewerEnabled !== false
