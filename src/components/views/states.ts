/*
 * Declares the router states of four views of posts: folders, calendar, tables and tiles. Each
 * group begins with its createView entry, followed by states whose addresses narrow the scope from
 * the whole feed to a workspace or folder. The states of a group share one component, imported
 * when it is first needed.
 */
import { address, type State } from '@/core/router/states'
import { createView, dynamic, optional } from '@/components/posts/view'

const folders = () => import('./folders/Folders.vue')
/**
 * Without these parameters the folders are sorted by filename, ascending.
 */
const order = { orderBy: optional('filename', dynamic), orderDirection: optional('asc', dynamic) }
const category = '/category/:category'
/**
 * Includes the category, so a workspace address reads /category/:category/workspace/:workspace,
 * and folder addresses add to that.
 */
const workspace = `${category}/workspace/:workspace`

/** The posts of a scope by folder. */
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

const table = () => import('./table/Table.vue')
/**
 * Tables have no state for a category or a folder; the filters travel in the workspace's address.
 */
const tableStates: State[] = [
  createView('tables'),
  { name: 'auth.tables.feed', url: '', component: table },
  { name: 'auth.tables.workspace', url: `${workspace}?filters`, component: table },
]

const tile = () => import('./tile/Tiles.vue')
/**
 * In the workspace state, status is read as an integer and defaults to 0, and query is an array
 * even when it holds a single value or none.
 */
const tileStates: State[] = [
  createView('tile'),
  { name: 'auth.tile.feed', url: '', component: tile },
  {
    name: 'auth.tile.workspace',
    url: `${workspace}?{status:int}&query&order&since`,
    params: { status: optional(0), query: optional([], { array: true }), order: optional(''), since: optional('') },
    component: tile,
    isList: true,
    resolve: { address },
  },
]

/**
 * Joins the groups in order, so each createView entry stays ahead of the states that belong to it.
 */
export const states: State[] = [...folderStates, ...calendarStates, ...tableStates, ...tileStates]
