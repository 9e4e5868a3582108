import { later } from '@/core/later'
import { getGoal } from '@/core/router/moves'
import { go, Route } from '@/core/router/router'

/** What a press takes at most, in ms. */
const press = 200

/**
 * Narrows a workspace's posts to what was ticked in a list that has just closed. Often a press on a status or another view
 * has closed it: that counts first, and both hold.
 */
export const narrow = (workspaceId: number | null, getQuery: () => string[]) =>
  later(() => {
    const { name, params } = getGoal() ?? Route
    const isNarrowed = 'query' in params && Number(params.workspace) === workspaceId
    if (isNarrowed) go(name, { ...params, page: 1, unread: null, query: getQuery() })
  }, press)
