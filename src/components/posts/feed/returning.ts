/** So long after somebody has come back, a list may still begin anew, in ms: a phone's line often comes after its screen. */
const patience = 15_000

/** Of the page. */
let cameAt = -Infinity
/** Somebody has come back to the tab, to the application, or to a page by "back". */
export const noteReturn = () => void (cameAt = performance.now())
export const isBack = () => performance.now() < cameAt + patience
