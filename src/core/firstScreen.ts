import { later } from './later'

let settle = () => {}

/** Settled once the first screen is drawn, or when that takes long: what it can do without waits until then. */
export const firstScreen = new Promise<void>((resolve) => (settle = resolve))
later(settle, 2000)

/** The first screen is about to be drawn: the frame after that one begins when it has been. */
export const announceFirstScreen = () => requestAnimationFrame(() => requestAnimationFrame(() => later(settle)))
