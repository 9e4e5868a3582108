/*
 * Checks what `watchRequests` tells about members of a request that a server doesn't take. Each
 * case sends the same three requests to a small Fastify app and compares the messages, order
 * included; only the options differ.
 */
import Fastify from 'fastify'
import { expect, test } from 'vitest'
import { watchRequests } from '../tests/interface/extra'

const survey = { title: 'Nos pauses', questions: [{ id: 'q1', title: 'Où ?', isOpen: true }], colour: 'vert' }

test.each([
  [
    'what every server does',
    {},
    [
      'GET /posts/all ?nonsense',
      'POST /languages ?write changed',
      'POST /dashboard/surveys/campaigns questions[].id questions[].isOpen colour',
    ],
  ],
  [
    'ids of writes',
    { knowsWriteIds: true },
    ['GET /posts/all ?nonsense', 'POST /dashboard/surveys/campaigns questions[].isOpen colour'],
  ],
  [
    'what it has answered itself',
    { knowsWriteIds: true, tellsAll: true },
    ['GET /posts/all ?nonsense', 'POST /dashboard/surveys/campaigns questions[].isOpen'],
  ],
])('a server that takes %s is told which members it does not take', async (_name, taken, expected) => {
  // A message leaves out `/api` and the query: `/api/posts/all?page=1&nonsense=2` is told as `GET
  // /posts/all ?nonsense`.
  const told: string[] = []
  const app = Fastify()
  watchRequests(
    app,
    taken,
    (extra, { method, url }) => void told.push(`${method} ${url.replace(/^\/api|\?.*/g, '')} ${extra}`),
  )
  // The answer holds `colour`, so with `tellsAll` that member of the survey is no longer told.
  app.all('/api/*', async () => ({ colour: 1 }))
  for (const [method, url, payload] of [
    ['GET', 'posts/all?page=1&nonsense=2'],
    ['POST', 'languages?write=1.2', { languages: [{ code: 'fr' }], changed: 'fr' }],
    ['POST', 'dashboard/surveys/campaigns', survey],
  ] as const)
    await app.inject({ method, url: `/api/${url}`, payload, headers: { 'sec-fetch-dest': 'empty' } })
  expect(told).toEqual(expected)
})
