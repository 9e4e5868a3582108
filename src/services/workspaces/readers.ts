import { flag } from '@/core/answerShapes'
import { quietly } from '@/core/http'
import { ifReadable } from '@/services/actions'
import { askUntilAnswered } from '@/services/askIfMissed'
import { findNewcomers, toReader } from '@/services/people/readers'
import { WorkspaceAdministration } from './administration'
import type { Workspace } from './records'
import { Workspaces } from './workspaces'

/** Who can read a data feed. */
export interface Readers {
  /** When that was asked, in ms. */
  at?: number
  /** Those who read it without being chosen, or may join by themselves. */
  openTo: ('internals' | 'externals')[]
  /** The others, by `toReader`, unless they are many, or the server doesn't tell who they are. */
  people?: string[]
  /** The same in drafts of earlier releases. */
  ids?: number[]
  count?: number
}

const mostNamed = 300

/** Not every answer of the server has been read as settings. */
const isOn = (feed: Partial<Workspace>, name: keyof Workspace) => Boolean(flag.read(feed[name]))

/** The user groups whose members can subscribe by themselves: without any, everybody can. Nothing where nobody can. */
export const getOffered = (feed: Partial<Workspace>) =>
  isOn(feed, 'subscription_management_read_by_user') && !isOn(feed, 'is_secret') && !isOn(feed, 'hidden')
    ? (feed.subscription_management_read_by_user_ous ?? [])
    : null

/** Whose kind reads it without being chosen, or can subscribe by themselves. */
export const getOpenTo = (feed: Partial<Workspace>) =>
  (['internals', 'externals'] as const).filter(
    (kind) =>
      isOn(feed, 'readable_by_default') ||
      isOn(feed, `readable_by_default_for_${kind}`) ||
      getOffered(feed)?.length === 0,
  )

/** Whether people from outside read it without being chosen, or some of them can subscribe by themselves. */
export const isOpenOutside = (feed: Partial<Workspace>) =>
  getOpenTo(feed).includes('externals') || Boolean(getOffered(feed)?.some((group) => flag.read(group.for_externals)))

const openings = [
  'hidden',
  'is_secret',
  'readable_by_default',
  'readable_by_default_for_internals',
  'readable_by_default_for_externals',
  'subscription_management_read_by_user',
  'subscription_management_read_by_user_ous',
] as const
/** The settings that open it to whole kinds of people, each of them: servers leave out what is off. */
export const pickOpenings = (feed: Partial<Workspace>): Partial<Workspace> =>
  Object.fromEntries(openings.map((name) => [name, feed[name]]))

async function getReaders(workspace: Workspace): Promise<Readers> {
  const { id, reader: count } = workspace
  const known = { at: Date.now(), openTo: getOpenTo(workspace), count }
  if (known.openTo.includes('internals') || Number(count) > mostNamed) return known
  const list = await quietly(WorkspaceAdministration.getFollowers(id)).catch(() => null)
  return { ...known, people: list?.users.map(toReader) }
}

/** Keeps with a text whom it is written to: those who can read the data feed when it is begun. */
export async function noteReaders(text: { feed?: Readers }, workspace: Promise<Workspace>) {
  const now = await quietly(workspace.then(getReaders)).catch(() => null)
  if (now) text.feed ??= now
}

/** Whether some can read it who couldn't. Whoever joins what they could read anyway is none of them. */
function hasNewReaders(known: Readers, now: Readers) {
  if (now.openTo.some((kind) => !known.openTo.includes(kind))) return true
  if (known.openTo.includes('internals')) return false
  const before = known.people ?? known.ids?.map(String)
  if (before && now.people) return findNewcomers(now.people, before).length > 0
  return Number(now.count) > Number(known.count)
}

/** Whether others may come: some data feeds are open to everybody anyway. */
const mayGrow = (known?: Readers): known is Readers => Boolean(known && known.openTo.length < 2)

/** Who can read it by now, if others have come since it was `known`, as far as the server tells. */
export async function findNewReaders(
  id: number,
  known?: Readers,
  read = () => askUntilAnswered(() => Workspaces.getWorkspaceInfos(id)),
) {
  if (!mayGrow(known)) return null
  const workspace = await ifReadable(quietly(read()))
  const now = workspace && !workspace.subscription_less && (await getReaders(workspace))
  return now && hasNewReaders(known, now) ? now : null
}
