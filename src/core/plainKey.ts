/** A key by itself. With another one held, as in Alt and the left arrow, it is the browser's: then this is empty. */
export const plainKey = ({ key, altKey, ctrlKey, metaKey, shiftKey }: KeyboardEvent) =>
  altKey || ctrlKey || metaKey || shiftKey ? '' : key
