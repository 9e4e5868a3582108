import { apiPath, Http } from '@/core/http'
import { tileFiltersShape, tilePageShape, type TileFilters, type TilePage } from './records'

interface TileQuery {
  page: number
  status: number
  /** Chosen options, as `toFormFilter` writes them. */
  query: string[]
  order: string
  since: string
}

/** The posts of a workspace as tiles. If the order or period is empty, the server uses its default. */
class TileService {
  /** Adds the lists that servers leave out when they are empty. */
  async getWorkspaceTileFilters(workspaceId: number): Promise<TileFilters> {
    const filters = await Http.get(apiPath`/tile/workspace/${workspaceId}/filters`, { reads: tileFiltersShape })
    const inputs = (filters.inputs ?? []).map((input) => ({
      ...input,
      id: Number(input.id),
      values: input.values ?? [],
    }))
    return { ...filters, inputs }
  }

  async getTilePosts(workspaceId: number, params: TileQuery): Promise<TilePage> {
    const page = await Http.get(apiPath`/tile/workspace/${workspaceId}/posts`, {
      params: { ...params },
      paramSerializer: 'brackets',
      reads: tilePageShape,
    })
    return { ...page, posts: page.posts ?? [] }
  }
}

export const Tile = new TileService()
