import type { FastifyRequest } from 'fastify'
import type { Server } from './server'
import { found, only, refuse } from './requests'
import type { Entity } from './store'

type Operation = 'list' | 'read' | 'save' | 'remove'

/**
 * Describes requests that only list, read, save and delete records. Saving changes the record if it has an id,
 * otherwise it creates one.
 */
export interface Resource {
  collection: string
  /** "METHOD /path" and the operation. In paths with `:id`, that is the record's id. */
  calls: Record<string, Operation>
  /** The member of the body that contains the record, if it isn't the body itself. */
  member?: string
  /** Who may save and remove. */
  editors: string[]
  /** Who may list and read; everybody who is signed in when missing. */
  readers?: string[]
}

const resources: Resource[] = [
  {
    collection: 'tips',
    member: 'tip',
    editors: ['ROLE_ADMIN', 'ROLE_SUPER_ADMIN'],
    calls: { 'GET /tips': 'list', 'POST /tips': 'save', 'DELETE /tip/:id': 'remove' },
  },
  {
    collection: 'events',
    member: 'event',
    editors: ['ROLE_ADMIN', 'ROLE_SUPER_ADMIN'],
    calls: { 'GET /events': 'list', 'POST /events': 'save', 'DELETE /event/:id': 'remove' },
  },
]

export function addResources(server: Server) {
  for (const resource of resources) addResource(server, resource)
}

/** Route files can also call this. */
function addResource({ api, store }: Server, { collection, calls, member, editors, readers }: Resource) {
  const records = store.collection<Entity>(collection)
  const idOf = (request: FastifyRequest) => (request.params as { id?: number }).id

  const operations: Record<Operation, (request: FastifyRequest) => unknown> = {
    list: () => records.all(),
    read: (request) => found(records.get(idOf(request))),
    save(request) {
      const body = request.body as Record<string, unknown>
      const sent = (member ? body[member] : body) as Partial<Entity> | undefined
      if (!sent || typeof sent !== 'object') refuse(400)
      const id = idOf(request) ?? sent.id
      return id == null ? records.insert({ ...sent, id: undefined }) : found(records.update(id, sent))
    },
    remove: (request) => void records.remove(idOf(request)!),
  }

  for (const [call, operation] of Object.entries(calls)) {
    const [method, url] = call.split(' ')
    const roles = operation === 'save' || operation === 'remove' ? editors : readers
    api.route({
      method,
      url: url.replace(':id', ':id(\\d+)'),
      handler: operations[operation],
      ...(roles && only(...roles)),
    })
  }
}
