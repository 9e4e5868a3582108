/** A number that soon changes, added to addresses so that the browser doesn't use an old answer. */
export const getStamp = () => Math.floor(Date.now() * 0.06)
