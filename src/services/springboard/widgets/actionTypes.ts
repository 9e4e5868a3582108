/** What a button that lets people write a post opens: on the springboard and in the navigation bar. */
export const actionTypes: [string, string][] = [
  ['postToFeed', 'Poster dans un data feed (par défaut)'],
  ['postToCategory', 'Poster dans une catégorie'],
  ['postToAll', 'Poster une actualité'],
]
