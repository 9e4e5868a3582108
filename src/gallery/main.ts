/*
 * Starts the gallery as a page of its own: styles first, then the platform's setup and the French
 * texts, and finally the app in #gallery.
 */
import '@fontsource/montserrat/latin-700.css'
import '@fontsource/open-sans/latin-400.css'
import '@fontsource/open-sans/latin-600.css'
import '@/assets/styles/tokens.css'
import '@/assets/styles/base.css'
import '@/assets/icons/icons.css'
import { createApp } from 'vue'
import { setUpPlatform } from '@/core/config/setup'
import { listenToEscape } from '@/core/page/gestures'
import { guardPresses } from '@/core/page/presses'
import { Translate } from '@/core/translations/translate'
import Gallery from './Gallery.vue'

setUpPlatform()
listenToEscape()
guardPresses()
// Mounting waits for both calls; if either rejects, nothing is mounted.
await Translate.use('fr')
await Translate.complete()
createApp(Gallery).mount('#gallery')
