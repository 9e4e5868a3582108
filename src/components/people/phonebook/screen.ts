/*
 * Fetches what the phonebook states wait for, and hands on the Vue component so that one import
 * brings both. `load` picks an entry by name and runs it within stayIfFailed, so a failed filter
 * or page leaves the list standing, while a failure on the way from another screen is thrown.
 */
import type { Transition } from '@uirouter/core'
import { leaveFor, mustNotSeePeople, stayIfFailed } from '@/components/people/guards'
import type { Params } from '@/core/router/router'
import { Directory } from '@/services/people/directory/directory'
import { DirectoryConfigs } from '@/services/people/organisation/directoryConfigs'
import { Levels } from '@/services/people/organisation/levels'

export { default } from './Phonebook.vue'

const toFilters = ({ page, q: query, letter, levels }: Params) => ({ page, query, letter, levels })

/** What both phonebooks need before they show. */
export const loads = {
  // Only this entry turns people away. leaveFor never settles, so a state that awaits it stays
  // closed even when the other entries have answered.
  allLevels: () => (mustNotSeePeople() ? leaveFor('auth.posts.feed') : Levels.getLevels(null, true)),
  allLevelConfigs: () => Levels.getLevelConfigs(true),
  allEmployees: (params: Params) => Directory.getAllEmployees(toFilters(params)),
  allEmployeesV2: (params: Params) => Directory.getAllEmployeesV2(toFilters(params)),
  directoryConfigs: () => DirectoryConfigs.getDirectoryConfigForUser(),
}

export const load = (name: keyof typeof loads, params: Params, transition: Transition) =>
  stayIfFailed<unknown>(transition, async () => loads[name](params))
