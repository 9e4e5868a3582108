/** A stored answer stays in sight until its writer takes another, also when the form no longer offers it. */
export const toOptions = (offered: string[] = [], chosen?: string | null) =>
  [...new Set([...offered, chosen])].flatMap((text) => (text ? { name: text, value: text } : []))
