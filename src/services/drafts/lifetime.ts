/** How long what nobody comes back for is kept, in ms. */
export const lifetime = 30 * 24 * 60 * 60 * 1000
