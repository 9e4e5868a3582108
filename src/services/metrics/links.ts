/** Makes an address new, so that nothing on the way answers it from memory. */
export const getStamp = () => Math.floor(Date.now() * 0.06)
