// What the start loads once there is a first screen.
import '@/assets/styles/print.css'
export { listenToBack } from '@/core/page/back'
export { loadExternalScripts, trackPage } from '@/core/page/externalScripts'
export { askForKeysInPress } from '@/core/page/fileKeys'
export { listenToGestures } from '@/core/page/gestures'
export { lookBackWithoutChannel } from '@/core/page/lookBack'
export { repeatPictures } from '@/core/page/failedPictures'
export { leadWithinTexts } from '@/core/page/anchors'
