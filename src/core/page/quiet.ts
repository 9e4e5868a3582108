import { Alert } from '@/core/alert/alert'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'

/** Whoever has typed nothing for so long, in ms, has only left the cursor there. */
const longestPause = 30_000

const fields = 'textarea, [contenteditable=true], input:not([type=checkbox], [type=radio])'

let writtenAt = 0
addEventListener('input', () => (writtenAt = Date.now()), true)
// The next page may give a field the focus, as after a sign-in.
addEventListener('submit', () => (writtenAt = 0), true)

/** Also where another field has taken over what was typed, as an editor does that comes late. */
export const isWriting = () => Date.now() < writtenAt + longestPause && Boolean(document.activeElement?.matches(fields))

/** Nobody is in the middle of something. */
export const isQuiet = () => !document.hidden && !Modal.hasModalOpened() && !Alert.dialog && !isWriting()

/** What opens by itself waits for this: it would take the focus, and half of a sentence with it. */
export async function whenQuiet() {
  while (!isQuiet()) await wait(250)
}
