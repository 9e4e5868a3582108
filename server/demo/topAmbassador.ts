import type { Target } from '../routes/topAmbassador'
import { defineDemo } from './fill'
import { demoWorkspaces } from './workspaces'

export default defineDemo(46, ({ store }, { person }) => {
  const { garden, decor, life } = demoWorkspaces
  const workspace_ids = [garden, decor, life]
  store
    .collection<Target>('top_ambassador_targets')
    .insert({ personId: person('admin').id, name: 'Vie des rayons', workspace_ids })
})
