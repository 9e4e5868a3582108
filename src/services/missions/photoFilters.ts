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

/** The first ones, and the chosen one wherever it stands: a choice moves no other. */
export const shorten = (filters: Filter[], chosen: number | null, isWhole: boolean) =>
  filters.filter(({ value }, index) => isWhole || index < most || value === chosen)
export const isLong = (filters: Filter[]) => filters.length > most
