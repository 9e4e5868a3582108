import { dynamic, optional } from './params'

/**
 * The address of a list: its search, order and page, and the filters that it has. A change loads the rows again without
 * making the screen anew, and back, reload and a sent link lead to the same rows.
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
