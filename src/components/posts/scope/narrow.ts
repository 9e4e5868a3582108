import { later } from '@/core/later'
import { getGoal } from '@/core/router/moves'
import { go, Route } from '@/core/router/router'

/** What a press takes at most, in ms. */
const press = 200

/**
 * Narrows a workspace's posts to what was ticked in a list that has just closed. Often a press on a status or another view
 * has closed it: that counts first, and both hold.
 */
export function narrow(workspaceId: number | null, getQuery: () => string[]) {
  const shown = Route.params
  later(() => {
    const goal = getGoal()
    const { name, params } = goal ?? Route
    const query = getQuery()
    const isThere = String(params.query) === String(query)
    if (isThere || !('query' in params) || Number(params.workspace) !== workspaceId) return
    const replace = !goal && params !== shown // one step back leads before both
    go(name, { ...params, page: 1, unread: null, query }, { replace })
  }, press)
}
