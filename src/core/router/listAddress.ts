import { dynamic, optional } from './params'

/**
 * The address of a list, with its search, order, page and filters. A change loads the rows again without creating the
 * screen anew, and going back, reloading or opening a sent link shows the same rows.
 */
export const listAddress = (path: string, ...filters: string[]) => {
  const names = ['search', 'order', ...filters]
  return {
    url: `${path}?{page:int}&${names.join('&')}`,
    params: {
      page: optional(1, dynamic),
      ...Object.fromEntries(names.map((name) => [name, optional(null, dynamic)])),
    },
  }
}
