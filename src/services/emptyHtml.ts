/** Whether there is neither text nor a picture or film: an emptied editor leaves its paragraphs behind. */
export const isEmptyHtml = (html?: string | null) =>
  !html?.replace(/<(?!(?:img|iframe|video|audio)\b)[^>]*>|&nbsp;/g, '').trim()
