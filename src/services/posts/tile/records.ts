/*
 * Describes the filters and the pages of tiles that a workspace shows, as interfaces with shapes
 * beside them. tile.ts passes tileFiltersShape and tilePageShape as `reads` to its two requests,
 * and a page describes its posts through tilePostShape. Afterwards tile.ts puts an empty list
 * where the inputs, their values or the posts are still missing.
 */
import { count, flag, id, list, listIfSent, needed, number, records, shape, text } from '@/core/answerShapes'
import { fileShape, type FileAttachment } from '@/services/files/attachment/records'
import type { WorkspacePostStatus } from '@/services/posts/postStatus/records'

/** The filters for the tiles of a workspace. */
export interface TileFilters {
  /**
   * May be missing even after loading: getWorkspaceTileFilters fills in `inputs` and their
   * `values`, but passes this on as it is.
   */
  postStatuses?: Pick<WorkspacePostStatus, 'id' | 'label' | 'color' | 'tile_order'>[]
  /** Used when no period is chosen. */
  defaultPeriod: string
  inputs: {
    id: number
    label: string
    label_render: string
    values: string[]
    /** All options are shown at once. */
    unfolded_filter: boolean
  }[]
}

export const tileFiltersShape = shape<TileFilters>({
  postStatuses: listIfSent(shape({ id, label: text, tile_order: number })),
  inputs: list(shape({ id, label: text, values: list(text), unfolded_filter: flag })),
})

export interface TilePost {
  id: number
  attachments?: FileAttachment[]
  /**
   * Lists of plain texts, unlike the `inputs` of TileFilters, which are objects with an id and a
   * label.
   */
  inputs?: string[][]
  /** HTML. */
  inputTitle?: { text: string } | null
  textInputs?: { text: string }[]
  /** The colour of the status. */
  color?: string | null
  statusLabel?: string
  likesCount: number
  userLikedThePost: boolean
  post_reactions?: Record<number, { count: number }>
  commentsCount: number
  viewsCount: number
}

const tilePostShape = shape<TilePost>({
  id,
  attachments: listIfSent(fileShape),
  inputs: listIfSent(list(text)),
  textInputs: records,
  likesCount: count,
  userLikedThePost: flag,
  commentsCount: count,
  viewsCount: count,
})

export interface TilePage {
  posts: TilePost[]
  totalPages: number
  totalItems: number
}

export const tilePageShape = shape<TilePage>({
  posts: needed(list(tilePostShape)),
  totalPages: count,
  totalItems: count,
})
