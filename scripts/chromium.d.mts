/**
 * Types for `chromium.mjs`: the finders return a path, or undefined without a browser.
 */
export function findChromium(): string | undefined
export function findTestBrowser(): string | undefined
export function installTestBrowser(): Promise<void>
