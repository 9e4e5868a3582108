import { idsOf } from '@/services/comparedState'
import type { AdminArticle } from './administration'

/** What the deletion of a help page or home screen rests on: its names, its category, and whom it reaches when. */
export const toHelpPageState = (page: AdminArticle) => [
  Object.entries(page.contents ?? {}).flatMap(([code, { name }]) => (name ? [[code, name]] : [])),
  idsOf(page.category ? [page.category] : []),
  Number(page.target ?? 1),
  page.startsAt || '',
  page.endsAt || '',
  Boolean(page.isFirstConnectionHomescreen),
]
