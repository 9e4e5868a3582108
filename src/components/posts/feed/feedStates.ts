/*
 * Describes the feeds to the router. Each state loads the same screen on demand and then asks that
 * part for its feed, so fetching begins once the screen's code is there. Names need three parts
 * with dots between them: findFeed looks up the source by the second and third, "stacked" and
 * "tag" for auth.stacked.tag.
 */
import { awaited, type State } from '@/core/router/states'
import { loadPart } from '@/core/parts'
import { dynamic, optional } from '@/components/posts/view'

const list = optional([], { array: true })

const screen = () => import('./screen')

const createState = (name: string, url: string, params: State['params'] = {}): State => ({
  name,
  url,
  params,
  component: screen,
  isList: true,
  resolve: {
    feed: awaited(async (values, transition) => {
      const { findFeed, loadStacked } = await loadPart(screen)
      // Has to follow the screen, which hands out loadStacked; the other feeds go without this
      // part.
      if (name.startsWith('auth.stacked.')) await loadPart(loadStacked)
      return findFeed(name, values, transition)
    }),
  },
})

const category = '/category/:category'
const workspace = `${category}/workspace/:workspace`

/** The feeds of a scope, in full or condensed. */
const getPlaceStates = (view: 'posts' | 'stacked') => [
  createState(`auth.${view}.feed`, ''),
  createState(`auth.${view}.category`, `${category}?unread`),
  createState(`auth.${view}.workspace`, `${workspace}?open&unread&{status:int}&query`, {
    status: optional(0),
    query: list,
  }),
  createState(`auth.${view}.folder`, `${workspace}/folder/:folder`),
  createState(`auth.${view}.post`, `${workspace}/post/{post:int}`),
  createState(`auth.${view}.tag`, '/tag/:tag'),
]

export const feedStates = {
  posts: [
    ...getPlaceStates('posts'),
    createState('auth.posts.review', '/review?tab', { tab: optional('posts', dynamic) }),
    createState('auth.posts.scheduled', '/scheduled'),
  ],
  stacked: getPlaceStates('stacked'),
  essentials: [createState('auth.essentials.feed', '?selectedTags', { selectedTags: list })],
}
