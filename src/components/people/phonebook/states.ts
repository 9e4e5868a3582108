/*
 * Declares the two phonebook states and the details within the first. Each resolve entry imports
 * the screen module when it is needed and then calls its `load` with the entry's name, the
 * address's parameters and the transition.
 */
import { optional } from '@/core/router/params'
import { address, awaited, type State } from '@/core/router/states'
import { loadPart } from '@/core/parts'

const screen = () => import('./screen')
/**
 * A type import alone is erased, so the names are checked without pulling the screen into the
 * first download.
 */
type Load = keyof (typeof import('./screen'))['loads']

const load = (name: Load) =>
  awaited(async (params, transition) => (await loadPart(screen)).load(name, params, transition))
const filters = '?{page:int}&q&letter&levels'
/**
 * Both forms need `allLevels`, as that entry also holds the check of who may see people.
 */
const shared = { address, allLevels: load('allLevels'), allLevelConfigs: load('allLevelConfigs') }

/** The staff register, in its two forms. */
export const states: State[] = [
  {
    name: 'auth.phonebook',
    url: `/phonebook${filters}`,
    params: { page: optional(1) },
    component: screen,
    isList: true,
    resolve: { ...shared, allEmployees: load('allEmployees') },
  },
  {
    name: 'auth.phonebook.details',
    url: '/details/{userId:int}',
    // It has no resolve of its own: a child state takes its parent's data.
    component: () => import('./PhonebookDetails.vue'),
  },
  {
    name: 'auth.phonebookv2',
    url: `/phonebook/v2${filters}`,
    params: { page: optional(1) },
    component: () => import('./PhonebookV2.vue'),
    isList: true,
    resolve: { ...shared, allEmployees: load('allEmployeesV2'), directoryConfigs: load('directoryConfigs') },
  },
]
