/*
 * Offers the springboard as a dialog, lets the navigation bar's actions open, toggle and configure
 * it, and loads its code ahead. Importing the module is enough to register the actions and start
 * the loading, which waits for the first screen and an idle moment.
 */
import { firstScreen } from '@/core/firstScreen'
import { whenIdle } from '@/core/later'
import type { Dialog } from '@/core/modal/modal'
import { registerActions } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { isSpringboardOffered } from '@/core/shell/springboard'
import { Springboard } from '@/services/widgets/springboard'

const loadSpringboard = () => import('./Springboard.vue')
const loadKinds = () => import('./kinds')

export const dialogs: Dialog[] = [
  { modalName: 'springboard', component: () => loadPart(loadSpringboard), isOffered: isSpringboardOffered },
]

registerActions({
  setSpringboardOptions: (options) => void Springboard.setOptions(options),
  showSpringboard: (options) => Springboard.show(options),
  toggleSpringboard: (options) => Springboard.toggle(options),
})

/** Loads the springboard ahead, so that it opens at once. */
async function prepare() {
  await firstScreen
  await whenIdle()
  // Asked after the waiting, so that nothing is loaded for somebody who isn't offered the
  // springboard.
  if (!isSpringboardOffered()) return
  await Promise.all([loadPart(loadSpringboard), loadPart(loadKinds).then(({ prepareKinds }) => prepareKinds())])
}
prepare().catch(() => {}) // whoever opens it asks again
