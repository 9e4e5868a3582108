/** Somebody has enlarged the page with two fingers, and sees a part of it. */
export const isZoomed = () => (window.visualViewport?.scale ?? 1) > 1.01

/**
 * An on-screen keyboard covers the page in most browsers instead of making it smaller. The space that it takes stands in
 * --keyboard-space, so that dialogs end above it.
 */
export function measureKeyboard() {
  const area = window.visualViewport
  function measure() {
    const covered = isZoomed() ? 0 : Math.round(innerHeight - area!.height - area!.offsetTop)
    document.documentElement.style.setProperty('--keyboard-space', `${Math.max(0, covered)}px`)
  }
  for (const name of ['resize', 'scroll']) area?.addEventListener(name, measure)
}
