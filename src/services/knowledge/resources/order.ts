import { list } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import { byPosition } from '@/services/byPosition'
import { resourceArticleShape, resourceCategoryShape } from './records'

type Positioned = { id: number; position?: number }
type Kind = 'categories' | 'articles'

/** Whether an item can move towards the end and towards the start. */
export function getMoves(item: Positioned, siblings: Positioned[]) {
  const sorted = [...siblings].sort(byPosition)
  const index = sorted.findIndex(({ id }) => id === item.id)
  return { canUp: index < sorted.length - 1, canDown: index > 0 }
}

/** These lists hold little more than names and places, and don't say so. */
const toSummaries = <Entry extends object>(entries: Entry[]) =>
  entries.map((entry) => ({ simple_data: true, ...entry }))

export const SharedDocumentsOrder = {
  getCategories: async () =>
    toSummaries(await Http.get('/all/shared/documents/categories', { reads: list(resourceCategoryShape) })),
  getArticles: async () =>
    toSummaries(await Http.get('/all/shared/documents/articles', { reads: list(resourceArticleShape) })),
  /** "up" moves towards the end. */
  move: (kind: Kind, way: 'up' | 'down', { id }: Positioned) =>
    Http.put(apiPath`/shared/documents/${kind}/${way}/${id}`, undefined, { doubles: true }),
}
