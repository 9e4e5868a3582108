const label = '[\\p{L}\\p{N}_-]+'
const site = new RegExp(`^(${label}(\\.${label})+(:\\d+)?|localhost(:\\d+)?|${label})([/?#].*)?$`, 'u')

/** An address as somebody has typed it: "example.org" and "rh@example.org" lead where people expect. */
export function completeAddress(typed: string) {
  const address = typed.trim()
  if (/^[^\s:/@]+@[^\s/@]+$/.test(address)) return `mailto:${address}`
  return site.test(address) ? `https://${address}` : address
}

const part = '[\\p{L}\\p{N}][\\p{L}\\p{N}-]*'
const email = new RegExp(`^[^\\s@,;<>()]+@(${part}\\.)+${part}$`, 'u')

export const isEmail = (text: string) => email.test(text.trim())
