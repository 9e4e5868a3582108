/*
 * Fetches what the directory's pages show, once the guards have let the reader through; states.ts
 * loads it on demand and calls these functions while it resolves a state.
 */
import type { Transition } from '@uirouter/core'
import { leaveFor, mustNotSeePeople, stayIfFailed } from '@/components/people/guards'
import type { Params } from '@/core/router/router'
import { User } from '@/core/user/user'
import { Directory } from '@/services/people/directory/directory'
import { Levels } from '@/services/people/organisation/levels'
import { Search } from '@/services/search/search'

export { default } from './Directory.vue'

export async function getDirectory({ letter, page, q }: Params, transition: Transition) {
  if (mustNotSeePeople() || User.hasRole('HAS_EMPLOYEE_DIRECTORY_V2')) return leaveFor()
  // A search goes before the letter: with q set, letter is ignored.
  return stayIfFailed(transition, () => (q ? Search.getUsers(q, page) : Directory.getAllUsers(letter || null, page)))
}

export const getUser = ({ id }: Params) => (mustNotSeePeople() ? leaveFor() : Directory.getUserProfile(id))
export const getLevelConfigs = () => Levels.getLevelConfigs(true)
