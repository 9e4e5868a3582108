/** Which of two texts suits a number in the reader's language: French says "0 réponse", English "0 responses". */
export const byNumber = (number: unknown, one: string, several: string) =>
  new Intl.PluralRules(document.documentElement.lang || 'fr').select(Number(number) || 0) === 'one' ? one : several
