/**
 * Cuts longer text and adds an ellipsis: `shorten('folder', 4)` gives `fold…`.
 */
export const shorten = (text: string, length: number) => (text.length > length ? `${text.slice(0, length)}…` : text)
