// The two text encoders for request bodies. The result is safe in an address, so the filters of custom forms use them
// too. The local server decodes with this file.

const percentEncode = (text: string) => encodeURIComponent(text.toWellFormed())
const percentDecode = (text: string) => decodeURIComponent(text)

export const base64UrlEncode = (ascii: string) =>
  btoa(ascii)
    .replaceAll('+', '-')
    .replaceAll('/', '_')
    .replace(/={1,2}$/, '')
export const base64UrlDecode = (text: string) => atob(text.replaceAll('-', '+').replaceAll('_', '/'))

export const encodeText = (text: string) => base64UrlEncode(percentEncode(text))
export const decodeText = (text: string) => percentDecode(base64UrlDecode(text))

/** Some of an address as it was meant. What can't be decoded stays as it is: whoever gets it refuses it. */
export function decodePart(text: string) {
  try {
    return decodeURIComponent(text)
  } catch {
    return text
  }
}
