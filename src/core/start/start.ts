/*
 * Runs a fixed list of steps in order when the client begins. Nothing awaits them, so texts still
 * load while later steps run. What can wait until the first screen comes last, as a part loaded
 * separately, and pictures that fail before then are kept for it.
 */
import { isCancelled } from '@/core/alert/alert'
import { Config } from '@/core/config/config'
import { setUpPlatform } from '@/core/config/setup'
import { followDays } from '@/core/moments'
import { firstScreen } from '@/core/firstScreen'
import { loadPart } from '@/core/parts'
import { setFallbackState } from '@/core/router/router'
import { Translate } from '@/core/translations/translate'
import { Session } from '@/core/user/session'
import { handleFailures } from '@/core/page/failures'
import { installGuards } from '@/core/router/guards'
import { routeInternalLinks } from '@/core/page/links'
import { scrollByKeys } from '@/core/page/scrollKeys'
import { lockOrientation } from '@/core/page/behaviour'
import { WindowTitle } from '@/core/shell/windowTitle'
import { followOtherWindows } from '@/core/page/otherWindows'
import { restoreUser } from './restore'

/** Many calls don't handle their failure: the request layer has shown it already. */
function silenceRejections() {
  addEventListener('unhandledrejection', (event) => {
    // Only an Error that is no cancelled alert still reaches the console; any other rejection is
    // kept out of it.
    const isCodeFault = event.reason instanceof Error && !isCancelled(event.reason)
    if (!isCodeFault) event.preventDefault()
  })
}

async function loadTexts() {
  try {
    await Translate.useOrFrench(Translate.getPreferredLanguage())
  } catch {
    // Without a catalogue the client goes on with its start texts, and the failure leads to a look
    // at the connection.
    Translate.useStartTexts()
    Session.checkConnectivity()
  }
  firstScreen.then(() => Translate.complete()).catch(() => {}) // the next screen asks for them again
}

/** What nobody needs before they see something. Pictures that fail until then hear of it afterwards. */
async function loadRest() {
  const failed: EventTarget[] = []
  const hold = (event: Event) => {
    if (!(event.target instanceof HTMLImageElement)) return
    // Caught on its way down, the event never reaches the picture's own handlers.
    event.stopImmediatePropagation()
    failed.push(event.target)
  }
  // Error events of pictures don't bubble, so the document hears them only while capturing.
  document.addEventListener('error', hold, true)
  await firstScreen
  const rest = await loadPart(() => import('./afterwards'))
  rest.openFilesInSession()
  rest.watchGateway()
  rest.listenToGestures()
  rest.listenToBack()
  rest.lookBackWithoutChannel()
  rest.restWhileHidden()
  rest.watchReleases()
  // Holding must end before the repeat: a picture that fails again would otherwise land in a list
  // already handed over.
  document.removeEventListener('error', hold, true)
  rest.repeatPictures(failed)
  rest.leadWithinTexts()
  rest.loadExternalScripts()
}

const steps = [
  silenceRejections,
  handleFailures,
  lockOrientation, // uses the configuration stored by the previous start
  setUpPlatform,
  () => (document.title = WindowTitle.getTitle()),
  followDays,
  loadTexts,
  () => setFallbackState(`auth.${Config.homeStateName ?? 'posts.feed'}`),
  routeInternalLinks,
  scrollByKeys,
  installGuards,
  followOtherWindows,
  restoreUser,
  loadRest,
]

export function start() {
  // A step that throws at once stops those behind it, whereas one that rejects later doesn't.
  for (const step of steps) step()
}
