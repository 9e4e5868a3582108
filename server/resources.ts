import type { TProperties } from 'typebox'
import { toListedState } from '../src/services/comparedState'
import { found } from './answers'
import { Colour, Fields, Known, LongText, Text } from './bodies'
import { audience } from './forms'
import { checkSeen, needs, only, refuse, takes } from './requests'
import type { Server } from './server'
import type { Entity } from './store'

/**
 * Records that everybody can list and administrators change. Saving changes the record if it has an id, otherwise it
 * creates one.
 */
interface Resource {
  /** The kind of the records in `rules.ts`, and the member of the body that contains one. */
  kind: 'event' | 'tip'
  collection: string
  form: TProperties
}

const resources: Resource[] = [
  { kind: 'tip', collection: 'tips', form: { id: Known('administer tip'), description: LongText, color: Colour } },
  {
    kind: 'event',
    collection: 'events',
    form: {
      ...audience,
      id: Known('administer event'),
      name: Text,
      description: LongText,
      geolocation: Text,
      date: Text,
      color: Colour,
    },
  },
]

export function addResources(server: Server) {
  for (const resource of resources) addResource(server, resource)
}

function addResource({ api, store }: Server, { kind, collection, form }: Resource) {
  const records = store.collection<Entity>(collection)
  const saving = takes({ [kind]: Fields(form) }, only('ROLE_ADMIN', 'ROLE_SUPER_ADMIN'))
  api.get(`/${collection}`, () => records.all())
  api.post(`/${collection}`, saving, ({ body }) => {
    const { id, ...sent } = (body[kind] ?? refuse(400)) as Partial<Entity>
    return id ? found(records.update(id, sent)) : records.insert(sent)
  })
  api.delete<{ Params: { id: number } }>(
    `/${kind}/:id(\\d+)`,
    needs({ id: `administer ${kind}` }),
    ({ params, query }) => {
      checkSeen(query, toListedState(found(records.get(params.id))))
      records.remove(params.id)
    },
  )
}
