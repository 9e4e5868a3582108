import { lookFor } from '@/core/simplify'

/** A store, a mission or a step by which photos are filtered. */
export interface Filter {
  value: number
  name: string
}

const most = 5

/** Filters whose name contains the text. The chosen one always stays in the list, so that it can be removed. */
export function findFilters(filters: Filter[], chosen: number | null, search: string) {
  const fits = lookFor(search)
  return filters.filter(({ value, name }) => value === chosen || fits(name))
}

/** Puts the chosen filter first, and shortens the list unless it is unfolded. */
export function shorten(filters: Filter[], chosen: number | null, isWhole: boolean) {
  const ordered = [...filters].sort((one, other) => Number(other.value === chosen) - Number(one.value === chosen))
  return isWhole ? ordered : ordered.slice(0, most)
}
export const isLong = (filters: Filter[]) => filters.length > most
