// What the start loads once there is a first screen.
export { loadExternalScripts, trackPage } from './externalScripts'
export { listenToGestures } from './gestures'
export { lookBackWithoutChannel } from './lookBack'
export { repeatPictures } from './pictures'
