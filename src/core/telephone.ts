/** Groups of figures, but for the four numbers of a machine. */
export function isTelephone(written: string) {
  const text = written.replace(/\p{Cf}/gu, '').trim()
  const isMachine = /^(?:(?:0|[1-9]\d{0,2})\.){3}(?:0|[1-9]\d{0,2})(?:\/.*)?$/.test(text)
  return /^\(?\+?[\d\s().\u2010-\u2015/-]+$/.test(text) && text.replace(/\D/g, '').length > 2 && !isMachine
}

/**
 * What a phone dials for a number as people write it, for calls and text messages. The "0" in "+33 (0)4 …" is for calls
 * within the country. Behind the number may stand another one, an extension, or when somebody answers: "… / 06 …",
 * "… - 06 …", "… poste 12", "… (4512)", "… 24h/24".
 */
export function toDialled(written: string) {
  const [all = ''] = /(?:[+\d]|\(\s*[+\d])(?:(?!\s\/\s|(?<!\d)\d{1,2}[hj])[^\p{L},;])*/u.exec(written) ?? []
  // No number has more than 15 figures: these are two.
  const first = all.replace(/\D/g, '').length > 15 ? (/^(?:\D*\d){9,15}?(?=\D+0|\D*\+)/.exec(all)?.[0] ?? all) : all
  // Brackets behind so many figures are a remark.
  const [own] = /^(?:\D*\d){8}[^(]*/.exec(first) ?? [first]
  const isAbroad = /^\(?\s*(?:\+|00)/.test(own)
  return (isAbroad ? own.replace(/\(\s*0\s*\)/, '') : own).replace(/[^+\d]/g, '')
}

/** A number that others can call, and no short one of the company. */
export const isWholeNumber = (text: string) => isTelephone(text) && /^\+?\d{8,15}$/.test(toDialled(text))
