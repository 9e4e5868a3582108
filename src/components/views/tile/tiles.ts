/*
 * Holds the choices offered for a view of posts as tiles, and works out what a tile shows and
 * which pages can be reached. The functions depend on their arguments alone and change nothing.
 */
import { striptags } from '@/presentation/text'
import type { TilePost } from '@/services/posts/tile/records'
import type { Workspace } from '@/services/workspaces/records'

export const periods = ['1d', '7d', '1m', '3m', '6m', '1y', 'start']

export const orders = [
  { value: 'recent', label: 'TILE_ORDER_RECENT' },
  { value: 'view', label: 'TILE_ORDER_VIEWS' },
  { value: 'comment', label: 'TILE_ORDER_COMMENT' },
  { value: 'like', label: 'TILE_ORDER_LIKE' },
]

const imageTypes = ['gif', 'x-icon', 'jpeg', 'jpg', 'svg+xml', 'tiff', 'webp', 'png'].map((type) => `image/${type}`)

export const findCover = ({ attachments = [] }: TilePost) => attachments.find(({ type }) => imageTypes.includes(type!))

/** In place of a picture: the post's title, or what it answers. */
export function getHeading({ inputTitle, inputs = [] }: TilePost, { display_title_in_tiles }: Workspace) {
  if (display_title_in_tiles && inputTitle?.text) {
    const title = striptags(inputTitle.text)
    return title.length > 70 ? `${title.slice(0, 70)}…` : title
  }
  // Empty answers go first, so that they don't use up one of the three places.
  const values = inputs.flat().filter(Boolean)
  return values
    .slice(0, 3)
    .map((value) => `#${value.length > 12 ? `${value.slice(0, 12)}...` : value}`)
    .join(', ')
}

/** The pages around the current one: seven, or what there is. */
export function getPageNumbers(page: number, total: number) {
  // Page 2 + 4 would end at 6, hence the fixed 7 at the start.
  const last = Math.min(total, page <= 2 ? 7 : page + 4)
  // Near the end, what is missing after the page is added before it: page 9 of 10 has one page
  // after it, so 6 - 1 = 5 before, which gives 4 to 10.
  const before = total - page <= 3 ? 6 - (total - page) : 2
  const first = Math.max(1, page - before)
  return Array.from({ length: Math.max(0, last - first + 1) }, (_, index) => first + index)
}
