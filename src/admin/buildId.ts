declare const __BUILD_ID__: string

/** Names the build that is running: the menu and the page of variables show it. */
export const buildId = __BUILD_ID__.slice(0, 8)
