/*
 * Turns workspaces, campaigns, channels, tags, people, categories and folders into one shape, so
 * that the box can match, show and open them alike. Words to match are simplified once, when an
 * entry is made; links and navigation are functions, worked out only when called. Each item of
 * `sources` loads lists for one or more kinds, and `isOffered` tells beforehand whether this user
 * gets it. The box then filters those lists on its own. People have no source: they are asked for
 * with each query and pass through `toUserEntries`.
 */
import { toRaw } from 'vue'
import type { ComposerPreset } from '@/core/navbar/actions'
import { go, href, type Params } from '@/core/router/router'
import { hasState } from '@/core/router/states'
import { simplify } from '@/core/simplify'
import type { UserRef } from '@/core/user/records'
import { User } from '@/core/user/user'
import { getFirstLetter } from '@/presentation/text'
import { getChannelName } from '@/presentation/channelName'
import { getFoundPicture, getFullName } from '@/presentation/foundPerson'
import { addDetail, tellApart } from '@/presentation/namesakes'
import { Campaigns } from '@/services/campaigns/campaigns'
import type { Campaign } from '@/services/campaigns/records'
import { Channels } from '@/services/chat/channels'
import { orderByLatestActivity } from '@/services/chat/list'
import type { ChatChannel } from '@/services/chat/records'
import type { Tag } from '@/services/posts/tags/records'
import { Tags } from '@/services/posts/tags/tags'
import type { Category } from '@/services/workspaces/categories/records'
import type { Folder } from '@/services/workspaces/folders/records'
import { orderByPosition, removeEmptyTopLevelCategories } from '@/services/workspaces/tree/order'
import type { WorkspaceData, WorkspaceNode } from '@/services/workspaces/tree/records'
import { Tree } from '@/services/workspaces/tree/tree'
import { Workspaces } from '@/services/workspaces/workspaces'

/** In the order in which they are searched. */
export const kinds = [
  'workspaces',
  'campaigns',
  'channels',
  'tags',
  'sharedTags',
  'users',
  'categories',
  'folders',
] as const
/**
 * Follows from the list above, so a new kind is added there, and `Lists` and the loops over
 * `kinds` take it in.
 */
export type Kind = (typeof kinds)[number]

/** A picture, or an icon or letter on a colour. */
interface Sign {
  /**
   * May be empty beside an icon: a channel without a cover still has `icon-multiple-users`.
   */
  src?: string | null
  icon?: string
  letter?: string
  color?: string
  isRound?: boolean
}

/** Something that the box can find, and where it leads. */
export interface Entry {
  /**
   * Doesn't tell entries of different kinds apart, which is why the row keys in `useSearchBox` put
   * the kind before it.
   */
  id: number
  /**
   * As shown. For people it can carry a detail that `words` lacks.
   */
  name: string
  /** What a query is looked for in, simplified once. */
  words: string[]
  sign?: Sign
  getLink: () => string | null | undefined
  go: () => unknown
  /** What the composer begins with, where the reader may write. */
  preset?: ComposerPreset
}

/**
 * A text of which nothing is left drops out. An entry without any words is never found, because
 * `holds` needs at least one that fits.
 */
const toWords = (...texts: (string | null | undefined)[]) => texts.map(simplify).filter(Boolean)
/**
 * The right to write is a role for each workspace: for workspace 4 it is `4_WRITE`.
 */
const mayWrite = (workspaceId: number) => User.hasRole(`${workspaceId}_WRITE`)
/**
 * Builds the link and the navigation from the same state and parameters, so that the two can't
 * lead to different places.
 */
const lead = (state: string, params: Params) => ({ getLink: () => href(state, params), go: () => go(state, params) })

function toWorkspaceEntry({ workspace_data: data }: WorkspaceNode): Entry {
  const { id, name, icon_name, icon_color, category } = data.workspace
  // The role puts the letter first even where there is an icon; without an icon the letter is used
  // in any case.
  const hasLetter = User.hasRole('HAS_LETTERS_AS_WORKSPACE_IMAGE') || !icon_name
  return {
    id,
    name,
    words: toWords(name),
    sign: hasLetter ? { letter: getFirstLetter(name), color: icon_color } : { src: Workspaces.forgeIconUrl(icon_name) },
    getLink: () => Tree.getWorkspaceLink(data, Tree.getDefaultView(data.workspace)),
    go: () => Tree.goToWorkspace(data, Tree.getDefaultView(data.workspace)),
    preset: mayWrite(id) ? { workspace: { category: { id: category?.id }, value: id } } : undefined,
  }
}

function toCategoryEntry(category: Category): Entry {
  const { id, name, workspaces = [] } = category
  return {
    id,
    name,
    words: toWords(name),
    getLink: () => Tree.getCategoryLink(category, Tree.getFilterableView()),
    go: () => Tree.goToCategory(category, Tree.getFilterableView()),
    preset: workspaces.some((workspace) => mayWrite(workspace.id)) ? { category: { value: id } } : undefined,
  }
}

/**
 * The folder gives only its id and name here. Colour, category and the right to write are those of
 * its workspace, which the caller has to look up.
 */
function toFolderEntry(folder: Folder, { workspace }: WorkspaceData): Entry {
  const { id, name } = folder
  return {
    id,
    name,
    words: toWords(name),
    sign: { icon: 'icon-folder', color: workspace.icon_color },
    getLink: () => Tree.getFolderLink(folder, workspace, Tree.getFilterableView()),
    go: () => Tree.goToFolder(folder, workspace, Tree.getFilterableView()),
    preset: mayWrite(workspace.id)
      ? { workspace: { category: { id: workspace.category?.id }, value: workspace.id } }
      : undefined,
  }
}

const toCampaignEntry = (campaign: Campaign): Entry => ({
  id: campaign.id,
  name: campaign.title,
  words: toWords(campaign.title),
  sign: { src: Campaigns.getCampaignImage(campaign), icon: Campaigns.getCampaignTypeIcon(campaign) },
  ...lead('auth.campaigns.campaign', { type: campaign.type, id: campaign.id }),
})

/**
 * A conversation without a name shows the full names of its members, joined by commas. First and
 * last names are separate words, and they find a named channel as well.
 */
const toChannelEntry = ({ id, name, cover, users = [] }: ChatChannel): Entry => ({
  id,
  name: name ? getChannelName({ id, name }) : users.map(getFullName).join(', '),
  // Whoever types a whole name means that person.
  words: toWords(name, ...users.flatMap(({ first_name, last_name }) => [first_name, last_name])),
  sign: { src: cover && User.forgeAvatarUrl(cover), icon: 'icon-multiple-users', isRound: true },
  ...lead('auth.chat.channel', { id }),
})

const toTagEntry = (tag: Tag, icon: string): Entry => ({
  id: tag.id,
  name: tag.name,
  words: toWords(tag.name),
  sign: { icon, color: tag.color },
  // The link needs only the id, while `goToTag` gets the whole tag.
  getLink: () => href('auth.posts.tag', { tag: tag.id }),
  go: () => Tags.goToTag(tag),
})

/**
 * Serves both `tellApart` and the lookup in its result; with two different keys the details would
 * not be found.
 */
const toKey = ({ id }: UserRef) => String(id)

/**
 * Compares only the people of this one call, so the same person can have a detail in one result
 * and none in another. The detail goes into the name but not into `words`.
 */
export function toUserEntries(users: UserRef[]): Entry[] {
  const details = tellApart(users, { nameOf: getFullName, keyOf: toKey })
  return users.map((user) => ({
    id: user.id,
    name: addDetail(getFullName(user), details.get(toKey(user))),
    words: toWords(getFullName(user)),
    sign: { src: getFoundPicture(user), icon: 'icon-single-man', isRound: true },
    getLink: () => User.getProfileLink(user),
    go: () => User.goToProfileLink(user),
  }))
}

/**
 * One reading of the tree fills three kinds. `toRaw` takes the reactive wrapper off first, and a
 * missing tree counts as an empty object. Empty top-level categories go before the rest is put in
 * order.
 */
async function loadTree() {
  const tree = orderByPosition(removeEmptyTopLevelCategories(toRaw((await Tree.getTree()) ?? {})))
  const nodes = Tree.getOnlyWorkspace(tree)
  // Keys are made numbers here and in the lookup below, since a `Map` takes 5 and '5' for two
  // different keys.
  const dataOf = new Map(nodes.map(({ workspace_data: data }) => [Number(data.workspace.id), data]))
  return {
    workspaces: nodes.map(toWorkspaceEntry),
    categories: Tree.getOnlyCategory(tree).map(toCategoryEntry),
    folders: Tree.getOnlyFolder(tree).flatMap((folder) => {
      const workspaceData = dataOf.get(Number(folder.workspace_id))
      // A folder whose workspace isn't among the nodes is left out: `flatMap` makes nothing of the
      // empty list.
      return workspaceData ? [toFolderEntry(folder, workspaceData)] : []
    }),
  }
}

/**
 * A source names only the kinds it loads. The box merges them into what it has, so the other kinds
 * keep their lists.
 */
type Lists = Partial<Record<Kind, Entry[]>>

/** What the browser searches by itself, each load on its own; a role decides whether there is any of it. */
export const sources: { role?: string; state?: string; load: () => Promise<Lists> }[] = [
  {
    role: 'HAS_CHANNELS',
    state: 'auth.chat.channel',
    // Order matters here: filtering keeps it, and only the first few matches show until the group
    // is unfolded.
    load: async () => ({ channels: orderByLatestActivity(await Channels.getChannels()).map(toChannelEntry) }),
  },
  {
    role: 'HAS_QV',
    state: 'auth.campaigns.campaign',
    load: async () => ({
      campaigns: (await Campaigns.getAllRunning(1, 'all', false)).campaigns.map(toCampaignEntry),
    }),
  },
  {
    role: 'SHOW_TAGS',
    // Tags with `admin` set are left out; `sharedTags` comes from a call of its own, under another
    // role.
    load: async () => ({
      tags: (await Tags.getTags()).filter(({ admin }) => !admin).map((tag) => toTagEntry(tag, 'icon-shield')),
    }),
  },
  {
    role: 'HAS_ADMIN_TAGS',
    load: async () => ({ sharedTags: (await Tags.getAdminTags()).map((tag) => toTagEntry(tag, 'icon-pin')) }),
  },
  { load: loadTree },
]

/**
 * A condition that a source doesn't name counts as met, so the tree, which has neither role nor
 * state, is always offered.
 */
export const isOffered = ({ role, state }: (typeof sources)[number]) =>
  (!role || User.hasRole(role)) && (!state || hasState(state))
