import { dateText, day } from '../dates'
import { toText } from '../html'
import type { Server } from '../server'
import type { StoredCampaign } from './campaigns'
import type { Person } from './people'
import type { Post } from './posts'
import { type FindOptions, TextIndex, type Words } from './textIndex'

/** The filters of a search. Days are "YYYY-MM-DD", and both are part of the period. */
export interface SearchScope {
  start?: string | null
  end?: string | null
  author?: number
  category?: number
  workspace?: number
  folder?: number
  tag?: number
  /** Finds only this post. */
  postId?: number
}

const longestTitle = 120

/** Words of two blocks never touch. */
const readBlocks = (html: string) => toText(html.replace(/<(?:p|div|[uo]l|li|tr|h\d|blockquote)\b/gi, '\n$&'))

/** Matches in the first line are more important. */
function split(text: string): Words {
  const [first] = text.split('\n', 1)
  return { title: first.slice(0, longestTitle), text: text.slice(Math.min(first.length, longestTitle)) }
}

/** Finds posts and campaigns by their texts. A person only finds what they can read. */
export class Search {
  private readonly posts: TextIndex<Post>
  private readonly campaigns: TextIndex<StoredCampaign>

  constructor(private readonly server: Server) {
    const { posts, campaigns, files, workspaces } = server
    this.posts = new TextIndex(posts.all, (post) => this.describe(post))
    this.campaigns = new TextIndex(campaigns.all, ({ title, text }) => ({ title, text: readBlocks(text ?? '') }))
    files.attachments.follow((id) => {
      const postId = files.attachments.get(id)?.postId
      if (id === null) this.posts.refill()
      else if (postId) this.posts.renew(postId)
    })
    workspaces.forms.follow(() => this.posts.refill())
  }

  /** The best matches first. */
  findPosts(person: Person, query: string, scope: SearchScope = {}, options?: FindOptions) {
    const { posts } = this.server
    const ids = scope.postId ? [scope.postId] : this.posts.find(query, options)
    const isMeant = this.toTest(scope, person)
    const mayRead = this.toReadTest(person)
    const isListed = (post: Post) => Boolean(scope.postId) || !posts.workspaceOf(post)?.no_index
    return ids.flatMap((id) => {
      const post = posts.all.get(id)
      return post && isMeant(post) && posts.isPublished(post) && isListed(post) && mayRead(post) ? [post] : []
    })
  }

  findNewestPosts(person: Person, query: string, scope: SearchScope = {}) {
    return this.findPosts(person, query, scope, { isUnordered: true }).sort(byDate)
  }

  findCampaigns(person: Person, query: string, { start, end }: SearchScope = {}) {
    const { campaigns } = this.server
    const isInPeriod = toPeriod(start, end)
    return this.campaigns.find(query).flatMap((id) => {
      const campaign = campaigns.all.get(id)
      const isFound = campaign && campaign.type !== 'mission' && campaigns.statusOf(campaign) > 1
      return isFound && isInPeriod(campaign.created_at) && campaigns.mayRead(campaign, person) ? [campaign] : []
    })
  }

  /** The date that many days ago. */
  daysAgo(count: number) {
    return dateText(new Date(this.server.clock() - count * day))
  }

  /** What can be found of a post. Answers that only some people can see are left out. */
  private describe(post: Post): Words | null {
    const { files, posts } = this.server
    if (post.deleted_at || post.drafted_at || post.suggest) return null
    const said = posts
      .answersFor(post, null)
      .flatMap(({ text, address, qualification }) => [text, address, qualification].filter(Boolean))
    return {
      ...split(
        readBlocks(
          [post.content, post.event?.title, post.event?.organizer, post.event?.comment, ...said]
            .filter(Boolean)
            .join('\n'),
        ),
      ),
      files: posts
        .filesFor(post, null)
        .map((id) => files.attachments.get(id)?.name ?? '')
        .join('\n'),
    }
  }

  private toTest({ author, category, workspace, folder, tag, start, end }: SearchScope, person: Person) {
    const { posts, workspaces } = this.server
    const { categories } = workspaces
    const within = category && [
      category,
      ...categories.filter(({ parentId }) => parentId === category).map(({ id }) => id),
    ]
    // What colleagues have tagged for themselves is for them alone.
    const isTagKnown = posts.tagsFor(person).some(({ id }) => id === tag)
    const isInPeriod = toPeriod(start, end)
    return (post: Post) =>
      (!author || post.userId === author) &&
      (!workspace || post.workspaceId === workspace) &&
      (!within || within.includes(posts.workspaceOf(post)?.categoryId)) &&
      (!folder || post.folderId === folder) &&
      (!tag || (isTagKnown && post.tagIds.includes(tag))) &&
      isInPeriod(post.created_at)
  }

  /** Returns a test for posts. Most can be read because of their workspace, so that is checked only once for each. */
  private toReadTest(person: Person) {
    const { posts, workspaces } = this.server
    const open = new Map<number, boolean>()
    return (post: Post) => {
      const workspace = posts.workspaceOf(post)
      if (!workspace) return false
      let isOpen = open.get(workspace.id)
      if (isOpen === undefined) {
        isOpen = !workspace.subscription_less && workspaces.rightsOf(workspace, person).is_readable
        open.set(workspace.id, isOpen)
      }
      return isOpen || posts.mayRead(post, person)
    }
  }
}

const byDate = (one: Post, other: Post) =>
  one.created_at === other.created_at ? other.id - one.id : one.created_at < other.created_at ? 1 : -1

/** An end without a time includes the whole day. */
function toPeriod(start?: string | null, end?: string | null) {
  const last = end && end.length <= 10 ? `${end} 23:59:59` : end
  return (date: string) => (!start || date >= start) && (!last || date <= last)
}
