import type { FastifyRequest } from 'fastify'
import { defineRoutes, open, refuse } from '../requests'

/** For builds in which people choose their instance: this server is the instance "demo". */
export default defineRoutes(({ api }) => {
  const describe = ({ protocol, host }: FastifyRequest) => ({
    name: 'Quorvel',
    serverUrl: `${protocol}://${host}`,
    staticUrl: `${protocol}://${host}/api/`,
    max_people_limit: 20,
  })
  api.get('/instance', open, describe)
  api.get<{ Params: { code: string } }>('/instance-lookup/:code', open, (request) =>
    request.params.code.toLowerCase() === 'demo' ? describe(request) : refuse(404),
  )
})
