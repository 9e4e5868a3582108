import { picture } from '@/core/pictures'
import { listIfSent, number, shape, text, type Shape } from '@/core/answerShapes'
import { decodeEntities } from '@/core/html'
import type { UploadedFile } from '@/services/files/uploads/records'

/** A shared address with the preview that the server made of it. */
export interface Link {
  id: number
  url: string
  /** "photo" and "video" are shown within the page; anything else is a link. */
  type: string
  provider?: string | null
  /** The provider's HTML for embedding. */
  code?: string | null
  title?: string | null
  description?: string | null
  picture_url?: string | null
  /** The pictures that the writer can choose from. */
  pictures_url?: string[]
  /** For a campaign: the server's copy of the picture. */
  attachmentId?: number | null
  /** The picture that somebody has chosen instead, until the server has it. */
  $$picture?: UploadedFile
}

/** Some servers keep what a page says of itself as its source has it: "L&#039;été". */
const words: Shape<string> = { read: (value) => decodeEntities(text.read(value)) }

export const linkShape = shape<Link>({
  id: number,
  title: words,
  description: words,
  picture_url: picture,
  pictures_url: listIfSent(picture),
})
