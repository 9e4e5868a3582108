/*
 * Declares the directory's routes: an abstract parent that holds the address parameters, the list,
 * and the page of one user. Their data is resolved by functions of the screen module, which is
 * imported when a state first needs it.
 */
import { optional } from '@/core/router/params'
import { address, awaited, type State } from '@/core/router/states'
import { loadPart } from '@/core/parts'

/**
 * Serves both as the list's component and, through loadPart, as the source of the loading
 * functions.
 */
const screen = () => import('./screen')

/** The accounts from A to Z, for those who have no phonebook. */
export const states: State[] = [
  {
    name: 'auth.directory',
    url: '/directory?{page:int}&letter&q',
    abstract: true,
    params: { page: optional(1) },
    component: () => import('@/core/router/Container.vue'),
    isList: true,
  },
  {
    name: 'auth.directory.list',
    url: '',
    component: screen,
    isList: true,
    resolve: {
      address,
      directory: awaited(async (params, transition) => (await loadPart(screen)).getDirectory(params, transition)),
    },
  },
  {
    name: 'auth.directory.user',
    url: '/user/{id:int}',
    component: () => import('./DirectoryUser.vue'),
    resolve: {
      user: awaited(async (params) => (await loadPart(screen)).getUser(params)),
      levelConfigs: awaited(async () => (await loadPart(screen)).getLevelConfigs()),
    },
  },
]
