import { Broadcast, type Begun } from './dispatcher'

/** What people have pressed, as long as it is being carried out. */
export const underWay = { count: 0, begunAt: -Infinity, endedAt: -Infinity }

/** Something that somebody has pressed is carried out from now on: `act` (`services/actions`) and `./sending/delivery` say so. */
export function tellBegun(begun: Begun) {
  underWay.count++
  underWay.begunAt = performance.now()
  void begun.ended.finally(() => {
    underWay.count--
    underWay.endedAt = performance.now()
  })
  Broadcast.dispatch('press:begun', begun)
}
