import type { CampaignType } from '../src/services/campaigns/records'
import { CampaignActivities } from './records/campaignActivities'
import { hasRole, type Person } from './records/people'
import type { Server } from './server'
import { mayAssist } from './session'
import type { Workspace } from './records/workspaces'

/** How records of a kind are found, and who may want what of them. */
export interface Kind<Subject, Wish extends string> {
  find: (id: number) => Subject | null | undefined
  rules: Record<Wish, (subject: Subject, person: Person) => boolean>
}
const kind = <Subject, Wish extends string>(
  find: Kind<Subject, Wish>['find'],
  rules: Kind<Subject, Wish>['rules'],
): Kind<Subject, Wish> => ({ find, rules })

const everybody = () => true
const administrators = (_subject: unknown, person: Person) => hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/**
 * Who may do what with which record. Routes name an entry, as in `needs({ id: 'manage workspace' })`, and so do records
 * that refer to others.
 */
export function defineRules(server: Server) {
  const { badges, blog, campaigns, chat, files, people, posts, store, workspaces } = server
  const activities = new CampaignActivities(server)
  const editsBlog = (_subject: unknown, person: Person) => blog.isEditor(person)
  const workspaceOf = ({ workspaceId }: { workspaceId: number }) => workspaces.all.get(workspaceId)

  /** Whether a person may create and change the folders of a workspace. */
  function arranges(workspace: Workspace | undefined, person: Person) {
    if (!workspace || !workspaces.mayWrite(workspace, person)) return false
    return !workspace.only_owner_folder_create || workspace.ownerId === person.id || hasRole(person, 'ROLE_ADMIN')
  }

  /** Records that only administrators change, and that have no other rules. */
  const administered = (collection: string) =>
    kind((id) => store.collection<{ id: number }>(collection).get(id), { administer: administrators })

  const campaignOf = (type?: CampaignType) =>
    kind(
      (id) => {
        const campaign = campaigns.all.get(id)
        return type && campaign?.type !== type ? null : campaign
      },
      {
        read: (campaign, person) => campaigns.mayRead(campaign, person),
        join: (campaign, person) => campaigns.isRunning(campaign) && campaigns.isMeantFor(campaign, person),
        manage: (campaign, person) => campaigns.mayManage(campaign, person),
      },
    )

  // In alphabetical order
  return {
    // What the list of activities shows: an earned badge, or what somebody has submitted to a campaign.
    activity: kind((id) => badges.earnings.get(id) ?? activities.find(id), {
      read: (activity, person) =>
        activity.personId === person.id || (!('badgeId' in activity) && activities.mayManage(activity, person)),
    }),
    article: kind((id) => blog.articles.get(id), {
      read: (article, person) => blog.isOpenTo(person) && blog.mayRead(article, person),
      visit: (article) => blog.mayRead(article, null),
      edit: editsBlog,
      administer: (_article, person) => hasRole(person, 'ROLE_ADMIN'),
    }),
    articleCategory: kind((id) => blog.categories.get(id), { edit: editsBlog }),
    badge: kind((id) => badges.all.get(id), {
      administer: administrators,
      // Only badges that somebody has earned are shown beside their name.
      wear: (badge, person) => Boolean(badges.find(badge, person)),
    }),
    brand: administered('brands'),
    campaign: campaignOf(),
    category: kind((id) => workspaces.categories.get(id), {
      read: everybody,
      administer: administrators,
    }),
    channel: kind((id) => chat.channels.get(id), {
      read: (channel, person) => chat.mayRead(channel, person),
      manage: (channel, person) => chat.mayRead(channel, person) && chat.isAdmin(channel, person.id),
    }),
    event: administered('events'),
    file: kind((id) => files.attachments.get(id), {
      // Visitors can open the files of public articles.
      read: (file, person: Person | null) => files.mayRead(file, person),
      change: (file, person) => files.mayChange(file, person),
    }),
    folder: kind((id) => workspaces.folders.get(id), {
      read: (folder, person) => workspaces.mayOpen(workspaceOf(folder)!, person),
      arrange: (folder, person) => arranges(workspaceOf(folder), person),
    }),
    message: kind((id) => chat.messages.get(id), {
      read: (message, person) => chat.mayRead(chat.channelOf(message), person),
      answer: (message, person) => !message.deleted_at && chat.mayRead(chat.channelOf(message), person),
      delete: (message, person) => message.userId === person.id && chat.mayRead(chat.channelOf(message), person),
    }),
    person: kind((id) => people.all.get(id), {
      know: everybody,
      be: ({ id }, person) => id === person.id,
      // Plain administrators can't reach the account of a super-administrator.
      administer: (subject, person) => mayAssist(person, subject),
    }),
    post: kind((id) => posts.present(id), {
      read: (post, person) => posts.mayRead(post, person),
    }),
    product: campaignOf('product'),
    recruiting: campaignOf('recruiting'),
    social: campaignOf('social'),
    submit: kind((id) => activities.find(id), {
      manage: (submit, person) => activities.mayManage(submit, person),
      own: ({ personId }, person) => personId === person.id,
    }),
    survey: campaignOf('survey'),
    tip: administered('tips'),
    workspace: kind((id) => workspaces.all.get(id), {
      open: (workspace, person) => workspaces.mayOpen(workspace, person),
      manage: (workspace, person) => workspaces.mayManage(workspace, person),
      arrange: arranges,
      administer: administrators,
    }),
  }
}
