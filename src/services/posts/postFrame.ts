/**
 * The card of a post as the client draws it, with marks in place of its texts. The client leaves it in the browser, and
 * the page draws the first post with it while the client still loads. It holds nothing that anybody has written.
 */
export interface PostFrame {
  userId: number
  /** The build of the client that has drawn it. */
  build: string
  /** Of the window in which it was drawn. */
  width: number
  /** With its place on the screen and its styles: it also serves right after a release, when all files are new. */
  html: string
  /** Which text of the post each mark stands for, such as "workspace.name". */
  texts: string[]
  /** What posts may hold whose words stand in this place: with a form, for one, something else stands there. */
  members: string[]
}

export const frameKey = 'postFrame'

/** Two characters that no text has: the first one alone stands for the first letter. */
export const toTextMark = (index: number) => `${String.fromCharCode(0xe000 + index)}\uf8ff`
export const marks = /([\ue000-\ue0ff])(\uf8ff?)/g

/** Some servers write numbers and switches as texts. */
const nothing = new Set<unknown>(['0', 'false'])

/** The members in which a post holds something, also before it was read. */
export const getFilled = (post: object) =>
  Object.entries(post).flatMap(([name, value]) =>
    (Array.isArray(value) ? value.length : value && !nothing.has(value)) ? [name] : [],
  )
