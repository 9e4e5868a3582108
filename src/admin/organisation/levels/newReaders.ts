/*
 * Compares a rule before and after a change and names who gains sight of which feeds. Either the
 * rights grew, which concerns all its levels, or levels were added, which concerns those alone;
 * with neither, the answer is null.
 */
import type { LevelRightForm, WorkspaceRights } from '@/services/people/organisation/records'
import { loadFilled, showsMore } from '@/services/newReaders/feeds'
import type { Shown } from '@/services/newReaders/question'

type Rights = Record<number, Partial<WorkspaceRights>>

const levelsOf = ({ levelsId = {} }: LevelRightForm) => Object.values(levelsId).flat()
const isMore = (given: Rights, had: Rights) =>
  Object.entries(given).some(([id, { is_readable, is_admin }]) => {
    const before = had[Number(id)]
    return (is_readable && !before?.is_readable) || (is_admin && !before?.is_admin)
  })

/** The older posts that everybody who has one of its levels comes to read by a rule. */
export async function findShownByRule(after: LevelRightForm, before?: LevelRightForm): Promise<Shown | null> {
  if (after.enable === false) return null
  const known = before?.enable ? levelsOf(before) : []
  const fresh = levelsOf(after).filter(({ id }) => !known.some((level) => Number(level.id) === Number(id)))
  const given = after.level_rights_update ?? {}
  const had = (known.length && before?.level_rights_update) || {}
  const isForAll = isMore(given, had)
  if (!isForAll && !fresh.length) return null
  const feeds = (await loadFilled()).filter((feed) => {
    // Added levels had nothing by this rule. If it already made feed 7 readable and only Sales is
    // added, feed 7 is compared with no rights and Sales is the one reader named.
    const was = fresh.length ? {} : (had[feed.id] ?? {})
    return showsMore(feed, was, given[feed.id] ?? {})
  })
  return {
    readers: (isForAll ? levelsOf(after) : fresh).map(({ name }) => name),
    things: { TREE_WORKSPACES: feeds.map(({ name }) => name) },
  }
}
