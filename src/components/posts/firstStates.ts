/**
 * Posts, wherever they show. `Posts` (`services/posts`) holds one object for each, with all that a card needs.
 *
 * - A card: `useCard()` (`./post/card`) gives the post, what the reader has opened, and `may(rule)`, from the rules of
 *   `services/posts/permissions`. Rare parts load on demand (`./post/rareParts`). What another feature attaches to
 *   posts registers with `extendPosts` (`./post/extensions`), what it puts between or above them with
 *   `./feed/extensions`.
 * - Another view: `createView` (`./view`). `./scope` tells where one is, and lets one write.
 * - Posts by the answers of their form: `services/posts/filters`; in the table, `components/views/table/filters`.
 * - A feed keeps its pages and its place (`./feed/feedHistory`). Only posts that come, go or move make lists stale,
 *   which is the subject "feeds" of `core/changes`. What keeps it fast stands in `docs/performance.md`.
 * - Comments on anything: `CommentList` and `CommentEditor` (`./comments`). Posts that people suggest to a data feed:
 *   `TopAmbassador` (`services/posts/suggestPost`).
 */
import type { State } from '@/core/router/states'
import { feedStates } from './feed/feedStates'
import { createView } from './view'

export const states: State[] = Object.entries(feedStates).flatMap(([view, states]) => [createView(view), ...states])
