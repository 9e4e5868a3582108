import { Modal, type Dialog } from '@/core/modal/modal'
import type { State } from '@/core/router/states'

/**
 * Each area's states and dialogs are found by themselves. A large area, in a folder of its own beside this one, has an
 * `area.ts` that names its state and loads the rest when somebody enters it.
 */
const stateFiles = import.meta.glob<{ states: State[] }>(['./*/**/states.ts', '/src/*/area.ts'], { eager: true })
const dialogFiles = import.meta.glob<{ dialogs: Dialog[] }>('./**/dialogs.ts', { eager: true })

export const states = Object.values(stateFiles).flatMap((file) => file.states)

Modal.offer(Object.values(dialogFiles).flatMap((file) => file.dialogs))
