type Texts = Record<string, string>

/** The few texts of the page itself, to say that the client could not start. */
export function readStartTexts(language = navigator.language.slice(0, 2)): Texts {
  const texts: Record<string, Texts> = JSON.parse(document.querySelector('#start-texts')?.textContent ?? '{}')
  return { ...texts.fr, ...texts[language] }
}
