/** "1 500 €" is 1500, and "30 points" are 30. */
export const keepFigures = (typed: string) => typed.replace(/[^\d.,+-]/g, '')
