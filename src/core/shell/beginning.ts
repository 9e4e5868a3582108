/** Where a screen begins, and what of it scrolls: an area with a menu of its own names what comes after that. */
export const findBeginning = (content: HTMLElement | null) =>
  content?.querySelector<HTMLElement>('[data-after-menu]') ?? content
