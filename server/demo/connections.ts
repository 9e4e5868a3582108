import type { Connection } from '../session'
import { defineDemo } from './fill'

/** Everybody has signed in before, so that nobody is welcomed as a new user. */
export default defineDemo(20, ({ store, people }, { at, later }) => {
  const connections = store.collection<Connection>('connections')
  for (const daysAgo of [9, 2]) {
    for (const { id } of people.all.all()) {
      const date = later(at(-daysAgo, '07:00'), (id * 11) % 600)
      connections.insert({ personId: id, at: date, is_mobile: id % 3 === 0 })
    }
  }
})
