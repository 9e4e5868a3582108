/** What areas show within the posts has to be there with them: each area's `inFeed.ts` names it, and loads the rest. */
import.meta.glob('./*/**/inFeed.ts', { eager: true })
