import { Connection } from '@/core/sending/connection'
import { Broadcast } from '@/core/dispatcher'
import { later } from '@/core/later'
import { Sockets } from '@/core/sockets'
import { noteOwnCut } from '@/core/stagger'

/** How long a window rests before this asks again for what it has missed, in ms. */
const rests = { focus: 30_000, visibilitychange: 30_000, pointerdown: 300_000, keydown: 300_000 }

function lookBack(rest: number) {
  const { silentSince, socket } = Sockets
  const since = silentSince.value
  if (!since || socket?.connected || document.hidden || Connection.isCut || Date.now() - since < rest) return
  silentSince.value = Date.now()
  noteOwnCut()
  Broadcast.dispatch('socket:reconnected', since)
}

/**
 * Where the live channel doesn't open, a window asks for what it has missed when somebody looks at it again, and now and
 * then while they use it. It never asks by the clock: thousands are open.
 */
export function lookBackWithoutChannel() {
  for (const [act, rest] of Object.entries(rests)) addEventListener(act, () => lookBack(rest), { passive: true })
}

const longestHidden = 60_000

/** A hidden window lets go of a connection that others need, and takes up what it has missed as soon as it shows. */
export function restWhileHidden() {
  let stop = () => {}
  const restLater = () =>
    (stop = later(() => {
      Sockets.rest()
      restLater() // a server that starts again connects hidden windows, too
    }, longestHidden))
  const update = () => {
    stop()
    if (document.hidden) restLater()
    else if (Sockets.resume()) noteOwnCut()
  }
  document.addEventListener('visibilitychange', update)
  update()
}
