/**
 * What somebody has pressed goes with its page, or with their session. So a note of it stands in the browser while the line
 * is cut or the page is hidden, and from when it is lost with the session. The next page or sign-in tells them
 * (`./reminder`).
 */
import { watch } from 'vue'
import { Connection } from '@/core/sending/connection'
import { Broadcast, type Begun } from '@/core/dispatcher'
import type { ErrorBody } from '@/core/http'
import { later } from '@/core/later'
import { ofPerson, watchPerson } from '@/core/user/person'
import { User } from '@/core/user/user'
import { openNotes, toLock } from './notes'
import { getPressed, type Pressed } from './pressed'
import { noteDone, tellUnsent } from './reminder'

/** All that follows from one press. */
interface Press {
  id: string
  pressed: Pressed
  notes: ReturnType<typeof openNotes>
  /** What isn't known to be done. */
  missing: Set<Begun>
  /** How much hasn't ended yet. */
  open: number
  /** The server has done something of it, or most likely has. */
  isStored: boolean
  /** Set while other pages leave it to this one. */
  letGo?: () => void
}

/** Of the person: those that haven't ended. */
const presses = ofPerson(new Set<Press>())
/** Other windows hear a moment later of what has been removed. */
const delay = 200

/** What may not have left. Where a server knows no ids, nobody can tell of what has: most likely, it has arrived. */
function findMissing({ missing, isStored }: Press) {
  const writes = [...missing].filter(({ isWrite }) => isWrite)
  // An action that has stored something may fail when it reads that again.
  const parts = isStored || writes.length ? writes : [...missing]
  return parts.filter(({ hasLeft, write }) => !hasLeft || write)
}

function keep(press: Press) {
  const missing = findMissing(press)
  const writes = missing.flatMap(({ write }) => write ?? [])
  if (missing.length) press.notes.set(press.id, { ...press.pressed, writes })
  else press.notes.remove(press.id)
  return missing.length > 0
}

function hold(press: Press) {
  if (!press.letGo) {
    const isOver = new Promise<void>((end) => (press.letGo = end))
    void navigator.locks?.request(toLock(press.id), () => isOver)
  }
  keep(press)
}
watch(
  () => Connection.isCut,
  (isCut) => isCut && presses.forEach(hold),
)
// A page that ends is hidden first. A phone ends it in the background, unsaid: whatever it waits for is noted by then.
document.addEventListener('visibilitychange', () => document.hidden && presses.forEach(hold))

/** What an action sends belongs to it, whatever else was pressed since. */
function findPress({ isWrite }: Begun): Press | undefined {
  const { value: pressed, id } = getPressed()
  const open = [...presses].findLast((press) => isWrite || press.id === id)
  if (open || !pressed) return open
  return { id, pressed, notes: openNotes(), missing: new Set(), open: 0, isStored: false }
}

async function follow(begun: Begun) {
  const press = findPress(begun)
  if (!press) return
  const isSame = watchPerson()
  presses.add(press)
  press.missing.add(begun)
  press.open++
  if (Connection.isCut || document.hidden) hold(press)

  const failure = (await begun.ended) as ErrorBody | undefined
  if (!failure || (failure.status !== 401 && isSame())) press.missing.delete(begun)
  if (begun.isWrite && (!failure || begun.hasLeft)) press.isStored = true
  if (--press.open) return
  presses.delete(press)
  const isLost = keep(press)
  if (press.letGo) later(press.letGo, delay)
  if (!isLost) await noteDone(press.pressed)
  else if (User.isLoggedIn()) await tellUnsent() // they are back before it has ended
}
Broadcast.addListener('press:begun', follow)

export { tellUnsent }
