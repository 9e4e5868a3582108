import { see } from './decisions'
import { toListedState } from './comparedState'

/** How a record is by now, where only the whole list tells. */
export const findIn = <Kind extends { id?: number | null }>(
  load: () => Promise<Kind[]>,
  { id }: { id?: number | null },
) => load().then((records) => records.find((each) => Number(each.id) === Number(id)))

/** Like `see` (`./decisions`), for a record of which only the whole list tells how it is by now. */
export const seeIn = <Kind extends { id?: number | null }>(
  record: Kind,
  load: () => Promise<Kind[]>,
  toState: (record: Kind) => unknown = toListedState,
) => see(record, toState, { load: () => findIn(load, record) })
