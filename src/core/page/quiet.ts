import { Alert } from '@/core/alert/alert'
import { wait } from '@/core/later'
import { Modal } from '@/core/modal/modal'

/** Whoever has typed nothing for so long, in ms, has only left the cursor there. */
const longestPause = 30_000

const fields = 'textarea, [contenteditable=true], input:not([type=checkbox], [type=radio])'

let writtenAt = 0
let written: HTMLElement | null = null
addEventListener(
  'input',
  ({ target }) => {
    writtenAt = Date.now()
    if ((target as HTMLElement).matches(fields)) written = target as HTMLElement
  },
  true,
)
/** The editor of a text takes the place of a plain field, in which somebody may have begun. */
let successor: HTMLElement | null = null
addEventListener('focusin', ({ target, relatedTarget }) => {
  if (relatedTarget && relatedTarget === written) successor = target as HTMLElement
})
// The next page may give a field the focus, as after a sign-in.
addEventListener('submit', () => (writtenAt = 0), true)

/** Also where another field has taken over what was typed, as an editor does that comes late. */
export const isWriting = () => Date.now() < writtenAt + longestPause && Boolean(document.activeElement?.matches(fields))

/** The text field in which somebody has written last. */
export const findWritten = () => (written?.isConnected ? written : successor)

/** Nobody is in the middle of something. */
export const isQuiet = () => !document.hidden && !Modal.hasModalOpened() && !Alert.dialog && !isWriting()

/** What opens by itself waits for this: it would take the focus, and half of a sentence with it. */
export async function whenQuiet() {
  while (!isQuiet()) await wait(250)
}
