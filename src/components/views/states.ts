import type { State } from '@/core/router/states'
import { createView, dynamic, optional } from '@/components/posts/view'

const folders = () => import('./folders/Folders.vue')
const order = { orderBy: optional('filename', dynamic), orderDirection: optional('asc', dynamic) }
const category = '/category/:category'
const workspace = `${category}/workspace/:workspace`

/** The posts of a place by folder. */
const folderStates: State[] = [
  createView('folders'),
  { name: 'auth.folders.feed', url: '', component: folders },
  { name: 'auth.folders.category', url: category, component: folders },
  {
    name: 'auth.folders.workspace',
    url: `${workspace}?orderBy&orderDirection`,
    params: order,
    component: folders,
  },
  {
    name: 'auth.folders.folder',
    url: `${workspace}/folder/:folder?orderBy&orderDirection`,
    params: order,
    component: folders,
  },
]

const calendar = () => import('./calendar/Calendar.vue')
const calendarStates: State[] = [
  createView('calendar'),
  { name: 'auth.calendar.feed', url: '', component: calendar },
  { name: 'auth.calendar.category', url: category, component: calendar },
  { name: 'auth.calendar.workspace', url: workspace, component: calendar },
  { name: 'auth.calendar.folder', url: `${workspace}/folder/:folder`, component: calendar },
]

export const states: State[] = [...folderStates, ...calendarStates]
