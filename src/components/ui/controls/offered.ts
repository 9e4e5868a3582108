/**
 * What a field offers, with the answer that it has: one that is no longer offered, or is named in another language, stays in
 * sight until somebody takes another.
 */
export const toOptions = (offered: string[] = [], chosen?: string | number | null) =>
  [...new Set(chosen ? [...offered, `${chosen}`] : offered)].map((text) => ({ name: text, value: text }))
