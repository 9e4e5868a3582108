import { Connection } from '@/core/sending/connection'
import { Broadcast } from '@/core/dispatcher'
import { Sockets } from '@/core/sockets'
import { noteOwnCut } from '@/core/stagger'

/** How long a window rests before this asks again for what it has missed, in ms. */
const rests = { focus: 30_000, visibilitychange: 30_000, pointerdown: 300_000, keydown: 300_000 }

function lookBack(rest: number) {
  const { silentSince } = Sockets
  const since = silentSince.value
  if (!since || document.hidden || Connection.isCut || Date.now() - since < rest) return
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
