import { needs, only, refuse } from './requests'
import type { Server } from './server'
import { found } from './answers'
import type { Entity } from './store'

/**
 * Records that everybody can list and administrators change. Saving changes the record if it has an id, otherwise it
 * creates one.
 */
interface Resource {
  /** The kind of the records in `rules.ts`, and the member of the body that contains one. */
  kind: 'event' | 'tip'
  collection: string
}

const resources: Resource[] = [
  { kind: 'tip', collection: 'tips' },
  { kind: 'event', collection: 'events' },
]

export function addResources(server: Server) {
  for (const resource of resources) addResource(server, resource)
}

function addResource({ api, store }: Server, { kind, collection }: Resource) {
  const records = store.collection<Entity>(collection)
  api.get(`/${collection}`, () => records.all())
  api.post<{ Body: Record<string, Partial<Entity> | undefined> }>(
    `/${collection}`,
    only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN'),
    ({ body }) => {
      const sent = body[kind]
      if (!sent || typeof sent !== 'object') refuse(400)
      return sent.id == null ? records.insert({ ...sent, id: undefined }) : found(records.update(sent.id, sent))
    },
  )
  api.delete<{ Params: { id: number } }>(
    `/${kind}/:id(\\d+)`,
    needs({ id: `administer ${kind}` }),
    ({ params }) => void records.remove(params.id),
  )
}
