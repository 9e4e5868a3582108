// The two text encoders of the request-body wrapper. The result is safe in an address,
// so the filter strings of custom forms use the same pair. The local server decodes with this file.

const percentEncode = (text: string) => encodeURIComponent(text.toWellFormed())
const percentDecode = (text: string) => decodeURIComponent(text)

export const base64UrlEncode = (ascii: string) =>
  btoa(ascii).replaceAll('+', '-').replaceAll('/', '_').replace(/=+$/, '')
export const base64UrlDecode = (text: string) => atob(text.replaceAll('-', '+').replaceAll('_', '/'))

export const encodeText = (text: string) => base64UrlEncode(percentEncode(text))
export const decodeText = (text: string) => percentDecode(base64UrlDecode(text))
