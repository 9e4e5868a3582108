import type { FastifyRequest, RouteShorthandOptions } from 'fastify'
import type { Server } from './server'

export * from './answers'
export { takes } from './bodies'
export { needs } from './rights'
export { checkSeen } from './writes'

/** What a route file exports: it adds its addresses to `server.api` (below /api) or `server.pages` (the origin). */
export type Routes = (server: Server) => void | Promise<void>
export const defineRoutes = (routes: Routes) => routes

// Options of a route. Without any, a route is for everyone who is signed in.
export const open: RouteShorthandOptions = { config: { open: true } }
export const only = (...roles: string[]): RouteShorthandOptions => ({ config: { roles } })
/** For addresses that the browser opens: these accept the download token in the query instead of the cookie. */
export const download: RouteShorthandOptions = { config: { download: true } }

/** Reads a list from the query: one or several values, whose key may end in "[]". A missing key gives an empty list. */
export function queryList(request: FastifyRequest, key: string): string[] {
  const query = request.query as Record<string, string | string[] | undefined>
  return [query[key], query[`${key}[]`]].flat().filter((value) => value !== undefined)
}

export const queryNumbers = (request: FastifyRequest, key: string): number[] =>
  queryList(request, key)
    .flatMap((value) => value.split(','))
    .map(Number)
    .filter(Number.isFinite)

export const isTrue = (value: unknown) => value === true || value === 1 || value === 'true' || value === '1'
