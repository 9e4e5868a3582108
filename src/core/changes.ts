/** What kept answers and lists are about. */
export type Subject =
  | 'achievements'
  | 'campaigns'
  | 'channel.message'
  | 'channels'
  | 'customTranslations'
  | 'groups'
  | 'languages'
  | 'links'
  | 'navbar-widgets'
  | 'notifications'
  | 'posts'
  | 'profileSettings'
  | 'rules'
  | 'settings'
  | 'stats'
  | 'tags'
  | 'user'
  | 'widgets'
  | 'workspace_query_subscription'
  | 'workspaces'

const followers: { subjects: Subject[]; run: () => void }[] = []

/** Runs whenever one of these has changed, through this client or a colleague. Returns its own undo. */
export function followChanges(subjects: Subject[], run: () => void) {
  const follower = { subjects, run }
  followers.push(follower)
  return () => void followers.splice(followers.indexOf(follower), 1)
}

/**
 * Tells that something has changed: kept answers about it are dropped, and what shows it loads again. A write names it
 * itself, with `changes` in its options; live events do it too.
 */
export function noteChanges(changed: Subject[]) {
  for (const { subjects, run } of [...followers]) if (subjects.some((subject) => changed.includes(subject))) run()
}
