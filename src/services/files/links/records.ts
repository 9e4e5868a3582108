/** A shared address with the preview that the server made of it. */
export interface Link {
  id: number
  url: string
  /** "photo" and "video" are played in place; anything else is a page. */
  type: string
  provider?: string | null
  /** The provider's HTML for embedding. */
  code?: string | null
  title?: string | null
  description?: string | null
  picture_url?: string | null
  /** What the writer can choose `picture_url` from. */
  pictures_url?: string[]
  /** Of a campaign: the copy of its picture that the server keeps. */
  attachmentId?: number | null
}
