import build from '@build-config'
import { Config } from '@/core/config/config'
import { Phone } from '@/core/device/phone'
import { runAction } from '@/core/navbar/actions'
import { loadPart } from '@/core/parts'
import { RoleStore } from '@/core/roles'
import { go } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { User } from '@/core/user/user'
import { WorkspaceList } from '@/components/posts/workspaceList/workspaceList'
import { TopAmbassador } from '@/services/posts/suggestPost/suggestPost'
import { Tags } from '@/services/posts/tags/tags'
import { openExternalLink } from '@/services/widgets/externalLink'
import { Springboard } from '@/services/widgets/springboard'
import type { PickedItem } from '@/services/widgets/settings/records'
import { Tree, type View } from '@/services/workspaces/tree/tree'

/** Reads a setting of the shortcut, be it a widget or a row of a list. */
type Read = <Value = string>(key: string) => Value | undefined
/** Follows the shortcut. Returns false when it lacks what it needs, or leads where the person may not go. */
type Follow = (read: Read) => unknown

const getFirst = (read: Read, key: string) => read<PickedItem[]>(key)?.[0]
const mayEnter = ({ value }: PickedItem) => RoleStore.has(`${value}_READ`) || RoleStore.has(`${value}_WRITE`)

async function toFeed(read: Read) {
  const feeds = (read<PickedItem[]>('feed') ?? []).filter(mayEnter)
  if (!feeds.length) return false
  await Tree.getTree()
  const workspaces = feeds.flatMap(({ value }) => Tree.findWorkspaceById(Number(value)).slice(0, 1))
  const displayMode = read<View>('displayMode') ?? 'posts'
  if (workspaces.length > 1) return WorkspaceList.show({ workspaces, displayMode })
  return workspaces.length > 0 && Tree.goToWorkspace(workspaces[0].workspace_data, displayMode)
}

/** Tables and tiles show a workspace, never a whole category. */
function toCategory(read: Read) {
  const category = getFirst(read, 'category')?.value
  const state = `auth.${read('displayMode')}.category`
  return Boolean(category) && go(hasState(state) ? state : 'auth.posts.category', { category })
}

async function toSharedTag(read: Read) {
  const tag = getFirst(read, 'tag')
  return Boolean(tag) && Tags.goToTag(await Tags.getTag(tag!.value))
}

function toMissions() {
  Springboard.cancel()
  runAction('openMissions')
}

function toLink(read: Read) {
  const link = read('link')
  if (!link || !URL.canParse(link)) return false
  openExternalLink({ link, linkTarget: read('linkTarget'), popupTitle: read('popupTitle') })
}

async function toApplication(read: Read) {
  const name = read('androidPackageName')
  const store = read('playStoreLink')
  if (!name || !store) return false
  const isOpen = await Phone.openApplication(name).catch(() => false)
  if (!isOpen) Config.openUrl(store)
}

function toSubscriptions(read: Read) {
  const open = read('subscriptionTarget')
  const opened = open === 'one-opened' ? read<PickedItem[]>('subscriptionCategoryTarget') : undefined
  const categoryIds = opened?.map(({ value }) => value)
  return go('auth.profile.subscriptions', { userId: User.getUserObject()?.id, open, categoryIds })
}

const targets: Record<string, Follow> = {
  toFeed,
  toCategory,
  toSharedTag,
  toMissions,
  toLink,
  toCampaignType: (read) => go('auth.campaigns.feed', { type: read('campaignType'), status: 'running', page: 1 }),
  toAndroidPackageName: toApplication,
  toSubscriptionManagement: toSubscriptions,
  toTopAmbassador: () => User.hasRole('ROLE_TOP_AMBASSADOR') && TopAmbassador.openSuggestPost(),
}

const { extranet } = build
if (extranet) {
  const loadSigning = () => import('@/services/widgets/extranet')
  loadPart(loadSigning).catch(() => {}) // Safari opens a window only during the press, which leaves no time for that
  targets[extranet.shortcut_type] = async () =>
    (await loadPart(loadSigning)).openExtranet(extranet, User.getUserObject()?.email ?? '')
}

/** Goes where a shortcut leads, or says that it can't. The request shows a failure on the way. */
export async function followShortcut(read: Read, tellError: () => unknown) {
  const isPossible = await Promise.resolve(targets[read('shortcutType') ?? '']?.(read)).catch(() => {})
  if (isPossible === false) tellError()
}
