/** Where one goes on from once something has closed, unless they have turned to something else meanwhile. */
export function returnFocus(target?: { focus: (options?: FocusOptions) => unknown } | null) {
  if (document.activeElement === document.body) target?.focus({ preventScroll: true })
}
