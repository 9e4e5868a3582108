/** What a button for writing a post can open, on the springboard and in the navigation bar. */
export const actionTypes: [string, string][] = [
  ['postToFeed', 'UI_POST_DATA_FEED_DEFAULT'],
  ['postToCategory', 'UI_POST_CATEGORY'],
  ['postToAll', 'UI_WRITE_POST'],
]
