/*
 * Reads, sets and resets the rules that hide people, and counts the people with a role. Both
 * changes are PUT requests that carry their details in the body.
 */
import { count, list, mapById, shape } from '@/core/answerShapes'
import { apiPath, Http } from '@/core/http'
import type { HidingRule } from './organisation/comparedState'

/** The rules that take people out of the directory. */
class HideListService {
  assignRoleHideListUsers(levels: object[], roles: string[], roleToApply: string) {
    return Http.put('/role/hide/list/users', { levels, roles, roleToApply })
  }

  resetRoleHideListUsers(ruleId?: number, seen?: string) {
    return Http.put('/reset/role/hide/list/users', { ruleId }, { seen })
  }

  countUsersByRoles(role: string) {
    return Http.get<Record<string, { total_users: number }>>(apiPath`/users/${role}/by/role/count`, {
      reads: mapById(shape({ total_users: count })),
    })
  }

  getBlacklistRules() {
    // The shape names no fields, so level ids may still be texts; `toHidingState` converts them
    // with Number.
    return Http.get('/blacklist/rules', { reads: list(shape<HidingRule>({})) })
  }
}

export const HideList = new HideListService()
