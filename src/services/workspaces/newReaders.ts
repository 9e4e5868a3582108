import { Alert } from '@/core/alert/alert'
import { warning } from '@/core/alert/questions'
import { askOnce } from '@/core/sending/readAnew'
import { escapeHtml } from '@/core/translations/expressions'
import { nameSome } from '@/core/translations/nameSome'
import { punctuate } from '@/core/translations/punctuation'
import { t } from '@/core/translations/translate'
import { ifReadable } from '@/services/actions'
import type { AccountForm, WorkspaceRight } from '@/services/people/accounts/accountForm'
import { loadRights } from '@/services/people/accounts/rights'
import { Posts } from '@/services/posts/posts'
import { WorkspaceAdministration } from './administration'
import { getOffered, getOpenTo } from './readers'
import type { Workspace } from './records'
import { Tree } from './tree/tree'

/**
 * Before somebody comes to read a data feed that was closed to them, whoever saves that is asked, wherever they do. Each of
 * these functions rejects when it isn't meant, and the action ends (`act`). New is who couldn't read all of it before, and
 * couldn't join by themselves.
 */
type Feed = Partial<Workspace>

const isSame = (one?: { id?: number } | null, other?: { id?: number } | null) => Number(one?.id) === Number(other?.id)

async function ask(readers: string[], feeds: string[]) {
  const lines = Object.entries({ UI_NEW_READERS: readers, TREE_WORKSPACES: feeds }).map(
    ([label, names]) => `<li>${escapeHtml(punctuate(t(label), ':', nameSome(names)))}</li>`,
  )
  const title = t('UI_OPEN_OLDER_ONES')
  const text = `<ul>${lines.join('')}</ul>`
  const question = { title, text, classes: ['large'], button: warning('SEARCH_CONFIRM') }
  await askOnce(text, () => Alert.showConfirm(question).then(() => true))
}

/** An empty data feed has nothing to show. Where the server doesn't tell who reads it, nobody can be named. */
async function askAbout(feed: Feed, found: string[] | Promise<string[]>) {
  const readers = await ifReadable(Promise.resolve(found))
  if (!readers?.length || (await ifReadable(Posts.getPostsCountByWorkspace(feed.id!))) === 0) return
  await ask([...new Set(readers)], [feed.name!])
}

/** Where authors choose who reads a post, only managers read all. */
const readsAll = ({ subscription_less }: Feed, { is_readable, is_admin }: Partial<WorkspaceRight> = {}) =>
  Boolean(is_admin || (is_readable && !subscription_less))
const openTo = (feed: Feed) => (feed.subscription_less ? [] : getOpenTo(feed))
const offeredTo = (feed: Feed) => (feed.subscription_less ? [] : (getOffered(feed) ?? []))

/** Addresses, as its lists name them. */
type Participants = Partial<Record<'followers' | 'admins', string[]>>
/** By address, of those who were found by name. */
type Names = Record<string, string>

/** Staff lists write addresses in capitals, and spreadsheets leave a space behind them. */
const toKey = (address: string) => address.trim().toLowerCase()

function findNewcomers(feed: Feed, after: Participants, before: Participants) {
  const list = ({ admins = [], followers = [] }: Participants) =>
    [...admins, ...(feed.subscription_less ? [] : followers)].filter(Boolean)
  const known = new Set(list(before).map(toKey))
  return openTo(feed).length === 2 ? [] : list(after).filter((address) => !known.has(toKey(address)))
}

async function loadParticipants({ id, subscription_less }: Feed): Promise<Participants> {
  const [admins, followers] = await Promise.all([
    WorkspaceAdministration.getAdmins(id!),
    subscription_less ? null : WorkspaceAdministration.getFollowerEmails(id!),
  ])
  return { admins: admins.users, followers: followers?.users }
}

async function findPeople(before: Feed, after: Feed) {
  const [known, now] = await Promise.all([before, after].map(loadParticipants))
  const addresses = findNewcomers({ ...before, subscription_less: false }, now, known)
  if (!addresses.length) return []
  const { users } = await WorkspaceAdministration.getFollowers(after.id!)
  const names = new Map(users.map(({ email, first_name, last_name }) => [email, `${first_name} ${last_name}`]))
  return addresses.map((address) => names.get(address) ?? address)
}

/** Who can read the one, but not the other: kinds of people, user groups, and people who belong to neither. */
export async function findLetIn(before: Feed, after: Feed) {
  const [known, now] = [before, after].map(openTo)
  if (known.length === 2) return []
  const kinds = now.filter((kind) => !known.includes(kind))
  if (kinds.length === 2) return [t('QV_CREATE_CAMPAIGN_TARGET_ALL')]
  const groups = offeredTo(after).filter(
    (group) =>
      ![...known, ...now].includes(group.for_externals ? 'externals' : 'internals') &&
      !offeredTo(before).some((other) => isSame(other, group)),
  )
  const haveSamePeople = isSame(before, after) && (after.subscription_less || !before.subscription_less)
  return [
    ...kinds.map((kind) => t(kind === 'internals' ? 'ROLE_INTERNAL' : 'ROLE_EXTERNAL')),
    ...groups.map(({ name }) => name),
    ...(kinds.length || haveSamePeople ? [] : await findPeople(before, after)),
  ]
}

/** Whoever gets a data feed reads all that stands in it. */
async function findNewOwner(before: Feed, { owner, ...after }: Feed) {
  if (!owner || isSame(owner, before.owner) || openTo(before).length === 2) return []
  const own = (await loadRights(owner.id)).find((right) => isSame(right, after))
  return readsAll(before, own) ? [] : [owner.name || owner.full_name || `${owner.first_name} ${owner.last_name}`]
}

/** Other settings, or another owner. */
export async function confirmSettings(after: Feed, before?: Feed) {
  if (!before) return
  const find = async () => [...(await findLetIn(before, after)), ...(await findNewOwner(before, after))]
  await askAbout(after, find())
}

export const confirmParticipants = (feed: Feed, after: Participants, before: Participants, names: Names = {}) =>
  askAbout(
    feed,
    findNewcomers(feed, after, before).map((address) => names[address] ?? address),
  )

/** The participants of another data feed. */
export async function confirmCopy(source: Feed, { id }: Feed) {
  const target = await WorkspaceAdministration.getWorkspace(id!)
  await askAbout(target, findLetIn(target, { ...target, id: source.id }))
}

/** Posts that move to where others read. */
export const confirmMove = (source: Feed, destination: Feed) => askAbout(source, findLetIn(source, destination))

/** What one person may do in each of them, chosen one by one or copied from a colleague. */
export async function confirmRights(after: AccountForm, before?: AccountForm) {
  if (!before || before.held.includes('ROLE_ADMIN')) return
  const rights = after.to_copy ? await loadRights(after.to_copy.id) : after.rights
  const find = (some: WorkspaceRight[], about: { id: number }) => some.find((right) => isSame(right, about))
  const isMore = (right: WorkspaceRight) =>
    (['is_readable', 'is_admin'] as const).some((name) => right[name] && !find(before.rights, right)?.[name])
  if (!rights.some(isMore)) return
  const kind = after.held.includes('ROLE_INTERNAL') ? 'internals' : 'externals'
  const feeds = Tree.getOnlyWorkspace(await Tree.loadFullTree())
    .filter(({ workspace_data }) => workspace_data.total_posts !== 0)
    .map(({ workspace_data }) => workspace_data.workspace)
    .filter((feed) => !openTo(feed).includes(kind))
    .filter((feed) => readsAll(feed, find(rights, feed)) && !readsAll(feed, find(before.rights, feed)))
  if (feeds.length)
    await ask(
      [`${after.first_name} ${after.last_name}`],
      feeds.map(({ name }) => name),
    )
}
