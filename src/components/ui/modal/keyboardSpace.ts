import { isZoomed } from '@/core/viewport'

/**
 * An on-screen keyboard covers the page in most browsers instead of making it smaller. The space that it takes stands in
 * --keyboard-space, so that dialogs end above it.
 */
function measure({ height, offsetTop }: VisualViewport) {
  const covered = isZoomed() ? 0 : Math.round(innerHeight - height - offsetTop)
  document.documentElement.style.setProperty('--keyboard-space', `${Math.max(0, covered)}px`)
}

const area = window.visualViewport
for (const name of ['resize', 'scroll']) area?.addEventListener(name, () => measure(area))
