import { Alert } from '@/core/alert/alert'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'

/** Whoever has typed nothing for so long, in ms, has only left the cursor there. */
const longestPause = 30_000

let written: EventTarget | null = null
let writtenAt = 0
addEventListener('input', ({ target }) => ((written = target), (writtenAt = Date.now())), true)

export const isWriting = () => document.activeElement === written && Date.now() < writtenAt + longestPause

/** Nobody is in the middle of something. */
export const isQuiet = () => !document.hidden && !Modal.hasModalOpened() && !Alert.dialog && !isWriting()

/** What opens by itself waits for this: it would take the focus, and half of a sentence with it. */
export async function whenQuiet() {
  while (!isQuiet()) await wait(250)
}
