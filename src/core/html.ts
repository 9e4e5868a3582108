/**
 * HTML without its tags, or with something else in their place. "Ana <ana@example.org>" stays, and so does what begins
 * like a tag and never ends: a pattern that looks for the end of each "<" anew takes minutes over 100,000 of them.
 */
export const withoutTags = (html: string, instead = '') =>
  html.replace(/<(?:\/?[a-z][\w:-]*(?=[\s/>])|[!?])[^>]*(>?)/gi, (tag, end) => (end ? instead : tag))

/** Whether there is neither text nor a picture or film: an emptied editor leaves its paragraphs behind. */
export const isEmptyHtml = (html?: string | null) =>
  !html || (!/<(?:img|iframe|video|audio)\b/i.test(html) && !withoutTags(html).replaceAll('&nbsp;', '').trim())
