import { dateText, day } from '../dates'
import type { Connection } from '../routes/session'
import { defineDemo } from './fill'

/** Everyone has been here before, so that nobody is greeted as a newcomer. */
export default defineDemo(20, ({ store, people, clock }) => {
  const connections = store.collection<Connection>('connections')
  for (const daysAgo of [9, 2]) {
    for (const { id } of people.all.all()) {
      const at = dateText(new Date(clock() - daysAgo * day - id * 611_000))
      connections.insert({ personId: id, at, is_mobile: id % 3 === 0 })
    }
  }
})
