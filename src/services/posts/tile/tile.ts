import { Http } from '@/core/http'
import type { TileFilters, TilePage } from './records'

interface TileQuery {
  page: number
  status: number
  /** Chosen options, as `toFormFilter` writes them. */
  query: string[]
  order: string
  since: string
}

/** The posts of a workspace as tiles. The server knows what an empty order or period stands for. */
class TileService {
  getWorkspaceTileFilters(workspaceId: number) {
    return Http.get<TileFilters>(`/tile/workspace/${workspaceId}/filters`)
  }

  getTilePosts(workspaceId: number, params: TileQuery) {
    return Http.get<TilePage>(`/tile/workspace/${workspaceId}/posts`, {
      params: { ...params },
      paramSerializer: 'brackets',
    })
  }
}

export const Tile = new TileService()
