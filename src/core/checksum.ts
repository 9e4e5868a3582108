/** Two runs over the text with different numbers: short, and alike only for texts that are the same. */
function sum(text: string, factor: number) {
  let value = factor
  for (let index = 0; index < text.length; index++) value = Math.imul(value ^ text.charCodeAt(index), factor)
  return (value ^ (value >>> 15)) >>> 0
}

/** A short sign of a value, the same here and on the server. */
export function toChecksum(value: unknown) {
  const text = JSON.stringify(value) ?? ''
  return `${text.length.toString(36)}.${sum(text, 0x01000193).toString(36)}.${sum(text, 0x5bd1e995).toString(36)}`
}
