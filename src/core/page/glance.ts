/** Sooner than this, nobody has seen what has come or changed, and a press is for what lay there before; in ms. */
export const glance = 400
/** How long people take to read what has become of their press, in ms. */
export const readingTime = 2000
