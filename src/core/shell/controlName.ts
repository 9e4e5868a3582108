/** What a control is called, to find it again in a screen that has been made anew. */
export const getControlName = (element: Element | null) =>
  element?.getAttribute('aria-label') ||
  (element as HTMLInputElement | null)?.labels?.[0]?.textContent?.trim() ||
  element?.textContent?.trim() ||
  null
