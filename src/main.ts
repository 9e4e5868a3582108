import './core/start/oldBrowsers'
import '@fontsource/montserrat/latin-400.css'
import '@fontsource/montserrat/latin-700.css'
import '@fontsource/open-sans/latin-400.css'
import '@fontsource/open-sans/latin-600.css'
import '@fontsource/open-sans/latin-700.css'
import './assets/styles/cyrillic.css'
import './assets/styles/tokens.css'
import './assets/styles/base.css'
import './assets/icons/icons.css'
import { createApp } from 'vue'
import Main from './components/shell/main/Main.vue'
import UnloadedScreen from './components/shell/main/UnloadedScreen.vue'
import { states } from './components/states'
import { firstScreen, removeFirstFrame } from './core/firstScreen'
import { whenIdle } from './core/later'
import { announceOtherAreas } from './core/otherAreas'
import { registerStates } from './core/router/states'
import { setUnloadedScreen } from './core/router/views'
import { start } from './core/start/start'
import { Translate } from './core/translations/translate'

registerStates(states)
announceOtherAreas(async () => {
  await Translate.complete() // they ask for their texts as they load
  return import('./components/areas')
})
setUnloadedScreen(UnloadedScreen)
start()
createApp(Main).mount('#app')
removeFirstFrame()

// The fonts load together with the data, so that the lines of a text don't change while somebody reads.
for (const font of ['400 1em "Open Sans"', '600 1em "Open Sans"', '700 1em Montserrat']) document.fonts.load(font)
firstScreen.then(() => document.fonts.load('700 1em "Open Sans"')).catch(() => {}) // bold words, on nearly every screen
// A font that fails once stays away until the page is loaded anew: the line may be cut when the first rarer icon shows.
firstScreen
  .then(() => whenIdle())
  .then(() => document.fonts.load('1em "Quorvel icons"', '\uea00'))
  .catch(() => {})
