/*
 * Stores one named target under the admin's id, covering three workspaces: garden, decor and life.
 */
import { targetsOf } from '../records/targets'
import { defineDemo } from './fill'
import { demoWorkspaces } from './workspaces'

export default defineDemo(46, ({ store }, { person }) => {
  const { garden, decor, life } = demoWorkspaces
  const workspace_ids = [garden, decor, life]
  targetsOf(store).insert({ personId: person('admin').id, name: 'Vie des rayons', workspace_ids })
})
