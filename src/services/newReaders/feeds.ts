import { t } from '@/core/translations/translate'
import type { UserRef, WorkspaceRule } from '@/core/user/records'
import { User } from '@/core/user/user'
import { toRights } from '@/services/people/accounts/accountForm'
import type { OrganizationalUnit } from '@/services/people/organisation/records'
import { Posts } from '@/services/posts/posts'
import { WorkspaceAdministration, workspaceSettingsShape } from '@/services/workspaces/administration'
import type { Workspace } from '@/services/workspaces/records'
import { getOffered, getOpenTo } from '@/services/workspaces/readers'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'
import { everybody, type Shown } from './question'

/** Somebody's rights, as far as they show posts. */
export type Reading = Partial<Pick<WorkspaceRule, 'is_readable' | 'is_admin'>>
type Feed = Partial<Workspace>

export const nameOf = ({ name, full_name, first_name, last_name }: Partial<UserRef>) =>
  name || full_name || `${first_name} ${last_name}`

const reads = ({ is_readable, is_admin }: Reading) => Boolean(is_readable || is_admin)

/** Posts that were written to some people, and answers that readers don't see: managers read them. */
const keepsSecrets = ({ subscription_less, workspace_form }: Feed) =>
  Boolean(
    subscription_less ||
    workspace_form?.workspace_form_inputs?.some(({ hidden, hidden_for_admin }) => hidden && !hidden_for_admin),
  )

/** Whether somebody with other rights than before reads older posts that aren't for everybody like them. */
export function showsMore(feed: Feed, before: Reading, after: Reading, isInternal = true) {
  if (after.is_admin && !before.is_admin && keepsSecrets(feed)) return true
  return (
    reads(after) &&
    !reads(before) &&
    !feed.subscription_less &&
    !getOpenTo(feed).includes(isInternal ? 'internals' : 'externals')
  )
}

const isSame = (one?: { id?: number } | null, other?: { id?: number } | null) => Number(one?.id) === Number(other?.id)

const namesOf = (feeds: Feed[]) => feeds.map(({ name }) => name!)
const toShown = (readers: string[], feeds: Feed[]): Shown => ({ readers, things: { TREE_WORKSPACES: namesOf(feeds) } })

/** The data feeds in which something stands, as they are by now. For administrators. */
export async function loadFilled() {
  const nodes = Tree.getOnlyWorkspace(await Tree.loadFullTree())
  const filled = nodes.filter(({ workspace_data }) => workspace_data.total_posts !== 0)
  return filled.flatMap(({ workspace_data }) => workspaceSettingsShape.read(workspace_data.workspace) ?? [])
}

/** The same for one of them, also for whoever looks after it. */
async function findShownIn(feed: Feed, readers: string[]) {
  if (!readers.length) return null
  if (User.hasRole('ROLE_ADMIN'))
    return toShown(
      readers,
      (await loadFilled()).filter((each) => isSame(each, feed)),
    )
  return (await Posts.getPostsCountByWorkspace(feed.id!)) ? toShown(readers, [feed]) : null
}

/** The addresses of those who read all posts of a workspace. */
async function findReaders({ id, subscription_less }: Feed) {
  const [admins, followers] = await Promise.all([
    WorkspaceAdministration.getAdmins(id!),
    subscription_less ? null : WorkspaceAdministration.getFollowerEmails(id!),
  ])
  return new Set([...admins.users, ...(followers?.users ?? [])].filter(Boolean))
}

/** The names of those who read all posts of a workspace, but not those of another one. */
export async function findOthers(feed: Feed, other: Feed) {
  if (!other.subscription_less && getOpenTo(other).length === 2) return []
  const [readers, known] = await Promise.all([feed, other].map(findReaders))
  const others = [...readers].filter((address) => !known.has(address))
  if (!others.length) return []
  const { users } = await WorkspaceAdministration.getFollowers(feed.id!)
  const names = new Map(users.map((user) => [user.email, nameOf(user)]))
  return others.map((address) => names.get(address) ?? address)
}

/** What somebody may do in each data feed by now. */
export async function loadRights(userId: number) {
  const [managed, rules] = await Promise.all([
    WorkspaceAdministration.getWorkspaceAdminRulesByUser(userId),
    WorkspaceAdministration.getWorkspaceRulesByUser(userId),
  ])
  return toRights(managed, rules)
}

/** Whoever gets a workspace reads all that stands in it. */
async function findNewOwner(before: Feed, { owner, ...after }: Feed) {
  if (!owner || isSame(owner, before.owner)) return []
  const own = (await loadRights(owner.id)).find((right) => isSame(right, after))
  return showsMore(after, own ?? {}, { is_admin: true }) ? [nameOf(owner)] : []
}

/** Whom other settings let in: kinds of people and user groups. Whoever could subscribe by themselves isn't new. */
export function findLetIn(before: Feed, after: Feed) {
  const [known, now] = [before, after].map(getOpenTo)
  const kinds = now.filter((kind) => !known.includes(kind))
  if (kinds.length === 2) return [everybody()]
  const isForFew = ({ for_externals }: OrganizationalUnit) =>
    ![...known, ...now].includes(for_externals ? 'externals' : 'internals')
  const groups = (getOffered(after) ?? []).filter(
    (group) => isForFew(group) && !getOffered(before)?.some((other) => isSame(other, group)),
  )
  return [
    ...kinds.map((kind) => t(kind === 'internals' ? 'ROLE_INTERNAL' : 'ROLE_EXTERNAL')),
    ...groups.map(({ name }) => name),
  ]
}

/** What a workspace shows to others once it has other settings, or another owner. */
export async function findShownBySettings(after: Feed, before?: Feed) {
  if (!before) return null
  const isOpened = before.subscription_less && !after.subscription_less
  const others = isOpened ? await findOthers({ ...before, subscription_less: false }, before) : []
  const letIn = after.subscription_less ? [] : findLetIn(before, after)
  return findShownIn(after, [...letIn, ...others, ...(await findNewOwner(before, after))])
}

const readNow = (feeds: Feed[]) => Promise.all(feeds.map(({ id }) => WorkspaceAdministration.getWorkspace(id!)))

/** What copied participants come to read. */
export async function findShownByCopy(source: Feed, target: Feed) {
  const [from, to] = await readNow([source, target])
  return findShownIn(to, await findOthers({ ...from, subscription_less: to.subscription_less }, to))
}

/** Whoever reads the destination comes to read the posts that move there: all of them, or those with these ids. */
export async function findShownByMove(source: Feed, destination: Feed, ids: string[]) {
  const [from, to] = await readNow([source, destination])
  const readers = await findOthers(to, from)
  return ids.length ? { readers, things: { UI_POSTS_TITLE: ids } } : findShownIn(from, readers)
}

/** Staff lists write addresses in capitals, and spreadsheets leave a space behind them. */
export const toAddressKey = (address: string) => address.trim().toLowerCase()

type Participants = Partial<Record<'followers' | 'admins', string[]>>

/** There can be thousands. */
function readRights({ followers, admins }: Participants) {
  const [reading, managing] = [followers, admins].map((addresses) => new Set(addresses?.map(toAddressKey)))
  return (address: string): Reading => {
    const key = toAddressKey(address)
    return { is_readable: reading.has(key), is_admin: managing.has(key) }
  }
}

/** What people come to read who are named as readers or managers of a workspace, by their addresses. */
export async function findShownToParticipants(id: number, after: Participants, before: Participants) {
  const [were, are] = [readRights(before), readRights(after)]
  // Whoever looks after it needn't be an administrator: this is what every reader may ask.
  const feed = workspaceSettingsShape.read(await Workspaces.getWorkspaceInfos(id))!
  // Colleagues read by themselves what is open to them: whoever has to be named there is from outside.
  const isNew = (address: string) => showsMore(feed, were(address), are(address), false)
  return findShownIn(feed, [...new Set([...(after.followers ?? []), ...(after.admins ?? [])])].filter(isNew))
}
