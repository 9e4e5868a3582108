import { runAll } from './later'

/**
 * What kept answers and lists are about. "posts" is anything about them; "feeds" is which posts a list holds, and "tiles"
 * what a table or tile says of one, as far as this client has changed it. "everything" follows when live events were
 * missed.
 */
export type Subject =
  | 'achievements'
  | 'campaigns'
  | 'channel.message'
  | 'channels'
  | 'everything'
  | 'feeds'
  | 'languages'
  | 'levels'
  | 'links'
  | 'notifications'
  | 'posts'
  | 'rights'
  | 'rules'
  | 'settings'
  | 'stats'
  | 'tags'
  | 'tiles'
  | 'tree'
  | 'user'
  | 'widgets'
  | 'workspaces'

const followers: { subjects: Subject[]; run: (changed: Subject[]) => unknown }[] = []

/** Runs whenever one of these has changed, through this client or a colleague. Returns its own undo. */
export function followChanges(subjects: Subject[], run: (changed: Subject[]) => unknown) {
  const follower = { subjects, run }
  followers.push(follower)
  return () => void followers.splice(followers.indexOf(follower), 1)
}

/**
 * Tells that something has changed: kept answers about it are dropped, and what shows it loads again. A write names it
 * itself, with `changes` in its options; live events do it too.
 */
export function noteChanges(changed: Subject[]) {
  const isMeant = (subject: Subject) => changed.includes(subject) || changed.includes('everything')
  const concerned = followers.filter(({ subjects }) => subjects.some(isMeant))
  runAll(
    concerned.map(
      ({ run }) =>
        () =>
          run(changed),
    ),
  )
}
