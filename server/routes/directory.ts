import { defineRoutes } from '../requests'

interface DirectoryConfig {
  id: number
  enabled: boolean
  restrictedOrganizationalUnits: { id: number }[]
}

/** Which views of the directory a person is offered. */
export default defineRoutes(({ api, store }) => {
  const configs = store.collection<DirectoryConfig>('directory_configs')
  api.get('/directory-configs/user', ({ user }) =>
    configs.filter(({ enabled, restrictedOrganizationalUnits: units }) => {
      const isMember = units.some(({ id }) => user.organizational_units.some((unit) => unit.id === id))
      return enabled && (!units.length || isMember)
    }),
  )
})
