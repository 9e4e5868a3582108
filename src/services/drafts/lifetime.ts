/** How long unused drafts are kept, in ms. */
export const lifetime = 30 * 24 * 60 * 60 * 1000
