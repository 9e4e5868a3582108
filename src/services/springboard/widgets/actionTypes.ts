/** What a button for writing a post can open, on the springboard and in the navigation bar. */
export const actionTypes: [string, string][] = [
  ['postToFeed', 'Poster dans un data feed (par défaut)'],
  ['postToCategory', 'Poster dans une catégorie'],
  ['postToAll', 'Poster une actualité'],
]
