/*
 * Builds one table that tells, for each kind of record, how to find it by its id and which wishes
 * a person may have granted. A rule is a plain function of the record and the person; most hand
 * the question to the services on `server`, and the small helpers at the top cover the common
 * answers. A finder that gives null or undefined means there is no such record, so rules are
 * written for records that exist. The types at the end are derived from the table, which makes a
 * misspelt wish a type error.
 */
import type { CampaignType } from '../src/services/campaigns/records'
import { CampaignActivities } from './records/campaignActivities'
import { isManager } from './records/campaigns'
import { Sponsorship } from './records/sponsorship'
import { getFollowRules } from './records/followRules'
import { Helpdesk } from './records/helpdesk'
import { hasRole, type Person } from './records/people'
import type { Server } from './server'
import { mayAssist } from './session'
import type { Collection } from './store'
import { pdfExportsOf } from './records/pdfExports'
import type { Post } from './records/posts'
import type { StoredSlot } from './records/slots'
import { targetsOf } from './records/targets'
import { triggersOf } from './records/triggers'
import type { StoredWidget } from './records/widgets'
import type { Workspace } from './records/workspaces'

/** How records of a kind are found, and who may want what of them. */
export interface Kind<Subject, Wish extends string> {
  /**
   * May hide a record that is stored, for instance a campaign of another type, by giving null. No
   * rule of that kind can then apply to it.
   */
  find: (id: number) => Subject | null | undefined
  /**
   * The keys are the first words of wishes: `read` in the kind `post` makes "read post".
   */
  rules: Record<Wish, (subject: Subject, person: Person) => boolean>
}
/**
 * Returns what it gets. It is there for its types: TypeScript takes the subject from the finder
 * and the exact names of the rules from the object, which `Wish` below depends on.
 */
const kind = <Subject, Wish extends string>(
  find: Kind<Subject, Wish>['find'],
  rules: Kind<Subject, Wish>['rules'],
): Kind<Subject, Wish> => ({ find, rules })

/**
 * Fits any record with a `personId`, such as likes, reactions and targets.
 */
const isTheirs = ({ personId }: { personId: number }, person: Person) => personId === person.id
const everybody = () => true
/**
 * Ignores the record, so that it can serve as a rule for every kind.
 */
const administrators = (_subject: unknown, person: Person) => hasRole(person, 'ROLE_ADMIN', 'ROLE_SUPER_ADMIN')

/**
 * Names `ROLE_ADMIN` alone, unlike `administrators`, which also names `ROLE_SUPER_ADMIN`.
 */
const ownsWorkspace = ({ ownerId }: Workspace, person: Person) => ownerId === person.id || hasRole(person, 'ROLE_ADMIN')

/**
 * Who may do what with which record. Routes name an entry, as in `needs({ id: 'manage workspace' })`, and so do records
 * that refer to others.
 */
export function defineRules(server: Server) {
  const {
    badges,
    blog,
    campaigns,
    chat,
    discussions,
    files,
    links,
    missions,
    organisation,
    people,
    posts,
    profiles,
    sharedDocuments: space,
    slots,
    store,
    workspaces,
  } = server
  // This and the next few are created here once and shared by all the rules below, in contrast to
  // the services taken from `server`.
  const sponsorship = new Sponsorship(server)
  const followRules = getFollowRules(store)
  const targets = targetsOf(store)
  const helpdesk = new Helpdesk(server)
  const activities = new CampaignActivities(server)
  // Depends on the person alone, so articles and their categories share it.
  const editsBlog = (_subject: unknown, person: Person) => blog.isEditor(person)
  // Gives undefined when the workspace is gone. `arranges` answers no in that case.
  const workspaceOf = ({ workspaceId }: { workspaceId: number }) => workspaces.all.get(workspaceId)

  /** Whether a person may create and change the folders of a workspace. */
  function arranges(workspace: Workspace | undefined, person: Person) {
    if (!workspace || !workspaces.mayWrite(workspace, person)) return false
    // Being the owner comes on top of the right to write and doesn't replace it: an owner or
    // administrator who can't write there has already been turned down above.
    return !workspace.only_owner_folder_create || ownsWorkspace(workspace, person)
  }

  // Managing the workspace isn't enough, as the post itself must be readable for the person too.
  const managesPost = (post: Post, person: Person) =>
    posts.mayRead(post, person) && workspaces.mayManage(posts.workspaceOf(post), person)
  // Adds the author to those who manage the post, but only while they can still read it.
  const filesPost = (post: Post, person: Person) =>
    managesPost(post, person) || (post.userId === person.id && posts.mayRead(post, person))
  // A slot has no administrators of its own; those of its track decide.
  const administersSlot = (slot: StoredSlot, person: Person) => slots.administers(slots.trackOf(slot), person)

  /** Records that only administrators change, while others may refer to them. */
  const administered = <Subject extends { id: number }>(collection: Collection<Subject>) =>
    kind((id) => collection.get(id), { administer: administrators, know: everybody })

  const campaignOf = (type?: CampaignType) =>
    kind(
      (id) => {
        const campaign = campaigns.all.get(id)
        // With a type, campaigns of other types count as not found: `campaignOf('survey')` gives
        // null for the id of a product campaign. Without a type, every campaign is accepted.
        return type && campaign?.type !== type ? null : campaign
      },
      {
        know: everybody,
        read: (campaign, person) => campaigns.mayRead(campaign, person),
        // The route tells whoever comes after its end.
        join: (campaign, person) => campaigns.mayRead(campaign, person) && campaigns.isMeantFor(campaign, person),
        // Weaker than `edit` below, which also asks that the person is a manager for this type of
        // campaign.
        manage: (campaign, person) => campaigns.mayManage(campaign, person),
        // Its delegates look after what comes in.
        edit: (campaign, person) => campaigns.mayManage(campaign, person) && isManager(person, campaign.type),
      },
    )

  // In alphabetical order
  return {
    // What the list of activities shows: an earned badge, or what somebody has submitted to a campaign.
    activity: kind((id) => badges.earnings.get(id) ?? activities.find(id), {
      // Earned badges are searched first, so an id found there is never looked up among the
      // submissions. `badgeId` tells the two apart: a badge is shown to the person who earned it,
      // a submission also to those who manage it.
      read: (activity, person) =>
        activity.personId === person.id || (!('badgeId' in activity) && activities.mayManage(activity, person)),
    }),
    article: kind((id) => blog.articles.get(id), {
      know: everybody,
      // The blog as a whole must be open to the person as well as this article.
      read: (article, person) => blog.isOpenTo(person) && blog.mayRead(article, person),
      // Asks on behalf of nobody by passing null, so the answer is the same whoever the person is.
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
    badgeCategory: administered(badges.categories),
    binder: kind((id) => space.articles.get(id), {
      read: (binder, person) => space.mayReadArticle(binder, person),
      edit: (binder, person) => space.mayEditArticle(binder, person),
    }),
    brand: administered(store.collection<{ id: number }>('brands')),
    campaign: campaignOf(),
    category: kind((id) => workspaces.categories.get(id), {
      read: everybody,
      administer: administrators,
    }),
    channel: kind((id) => chat.channels.get(id), {
      read: (channel, person) => chat.mayRead(channel, person),
      // An administrator of a channel who can't read it can't manage it either.
      manage: (channel, person) => chat.mayRead(channel, person) && chat.isAdmin(channel, person.id),
    }),
    comment: kind(
      (id) => {
        const comment = discussions.comments.get(id)
        // A comment on a post that is no longer present is treated as missing, which closes all
        // the rules below at once. Comments on other kinds of subjects aren't checked in this way.
        return comment?.kind === 'post' && !posts.present(comment.subjectId) ? null : comment
      },
      {
        read: (comment, person) => discussions.mayRead(comment, person),
        change: (comment, person) => discussions.mayChange(comment, person),
        delete: (comment, person) => discussions.mayDelete(comment, person),
        moderate: (comment, person) => discussions.mayModerate(comment, person),
      },
    ),
    directoryConfig: administered(organisation.directoryConfigs),
    employee: administered(store.collection<{ id: number }>('employees')),
    employeeImport: administered(store.collection<{ id: number }>('employee_imports')),
    event: administered(store.collection<{ id: number }>('events')),
    file: kind((id) => files.attachments.get(id), {
      // Visitors can open the files of public articles.
      read: (file, person: Person | null) => files.mayRead(file, person),
      change: (file, person) => files.mayChange(file, person),
      rename(file, person) {
        // Renaming reaches further than changing: whoever may move the post that holds the file
        // can also rename it. Without a present post, only the right to change the file counts.
        const post = posts.present(file.postId)
        return files.mayChange(file, person) || Boolean(post && filesPost(post, person))
      },
    }),
    folder: kind((id) => workspaces.folders.get(id), {
      know: everybody,
      // Expects the workspace of the folder to exist, whereas `arrange` below also copes with a
      // missing one.
      read: (folder, person) => workspaces.mayOpen(workspaceOf(folder)!, person),
      arrange: (folder, person) => arranges(workspaceOf(folder), person),
    }),
    followRule: administered(followRules),
    form: administered(workspaces.forms),
    formField: kind(
      (id) =>
        workspaces.forms.all().flatMap((form) => form.workspace_form_inputs.filter((field) => field.id === id))[0],
      { know: everybody },
    ),
    groupConfig: administered(organisation.groupConfigs),
    helpCategory: administered(helpdesk.categories),
    helpPage: kind((id) => helpdesk.articles.get(id), {
      read: (page, person) => helpdesk.isFor(person, page),
      administer: administrators,
    }),
    // The secret id of a recommendation, in the address that the recommended person was sent.
    invitation: kind((id) => sponsorship.clients.get(String(id)) ?? { id }, { answer: everybody }),
    lead: kind((id) => sponsorship.leads.get(id), {
      know: everybody,
      read: (lead, person) => sponsorship.mayRead(lead, person),
      // The owner of a lead is matched by id alone, without asking whether they may read it.
      own: ({ ownerId }, person) => ownerId === person.id,
      delete: (lead, person) => sponsorship.mayDelete(lead, person),
    }),
    level: administered(organisation.levels),
    levelConfig: administered(organisation.levelConfigs),
    levelRule: administered(organisation.levelRules),
    like: kind((id) => discussions.likes.get(id), { own: isTheirs }),
    link: kind((id) => links.all.get(id), {
      read: (link, person) => links.mayRead(link, person),
    }),
    // A survey that is presented to an audience
    liveCampaign: kind((id) => (campaigns.all.get(id)?.is_event ? campaigns.all.get(id) : null), {
      // Follows the usual rules for campaigns, but only events are found under this kind. Leaving
      // is open to everybody, so it doesn't depend on still being able to read.
      read: (campaign, person) => campaigns.mayRead(campaign, person),
      leave: everybody,
      manage: (campaign, person) => campaigns.mayManage(campaign, person),
    }),
    message: kind((id) => chat.messages.get(id), {
      read: (message, person) => chat.mayReadMessage(message, person),
      // A deleted message can't be answered, although `read` doesn't look at the deletion itself.
      answer: (message, person) => !message.deleted_at && chat.mayReadMessage(message, person),
      // Only the writer can delete a message, and only while they can still read it.
      // Administrators have no exception here.
      delete: (message, person) => message.userId === person.id && chat.mayReadMessage(message, person),
    }),
    mission: kind((id) => missions.find(id), {
      know: everybody,
      read: (mission, person) => missions.mayRead(mission, person),
      // Missions are managed like campaigns, so the mission is handed to that service as its
      // subject.
      manage: (mission, person) => campaigns.mayManage(mission, person),
    }),
    pdfExport: administered(pdfExportsOf(store)),
    person: kind((id) => people.all.get(id), {
      know: everybody,
      // Strictly the person themselves. `subscribe` is the wider rule, which lets administrators
      // act for others.
      be: ({ id }, person) => id === person.id,
      subscribe: (subject, person) => subject.id === person.id || administrators(subject, person),
      // Plain administrators can't reach the account of a super-administrator.
      administer: (subject, person) => mayAssist(person, subject),
    }),
    post: kind((id) => posts.present(id), {
      read: (post, person) => posts.mayRead(post, person),
      // Depends on the author alone, while editing and deleting below also require that the post
      // can still be read.
      own: ({ userId }, person) => userId === person.id,
      edit: (post, person) => posts.mayRead(post, person) && posts.mayEdit(post, person),
      delete: (post, person) => posts.mayRead(post, person) && posts.mayDelete(post, person),
      manage: managesPost,
      // Into another folder
      file: filesPost,
      // The summary is shown in the list of a shared tag.
      summarise: (post, person) =>
        posts.mayRead(post, person) &&
        (hasRole(person, 'ROLE_ADMIN') ||
          posts.tags.all().some((tag) => post.tagIds.includes(tag.id) && posts.managesTag(tag, person))),
    }),
    product: campaignOf('product'),
    profileField: administered(profiles.fields),
    program: administered(sponsorship.programs),
    reaction: kind((id) => posts.reactions.get(id), { own: isTheirs }),
    reactionKind: administered(workspaces.reactions),
    recommendation: kind((id) => sponsorship.clients.get(String(id)), {
      own: ({ ownerId }, person) => ownerId === person.id,
    }),
    recruiting: campaignOf('recruiting'),
    resource: kind((id) => space.resources.get(id), {
      read: (resource, person) => space.mayReadResource(resource, person),
      // A resource has no editors of its own: whoever may edit the article it belongs to may edit
      // it. That article must exist.
      edit: ({ articleId }, person) => space.mayEditArticle(space.articles.get(articleId)!, person),
    }),
    // What one may do in a workspace
    rule: kind((id) => workspaces.findRule(id), { own: isTheirs }),
    schedule: administered(slots.schedules),
    sharedFolder: kind((id) => space.categories.get(id), {
      know: everybody,
      read: (folder, person) => space.mayReadCategory(folder, person),
      // Covers the folder itself only. `change` also accepts those who manage its parent, so that
      // they can work on folders they don't manage directly.
      manage: (folder, person) => space.mayManage(folder, person),
      // The page of a folder lists those in it, and whoever manages it changes them there.
      change: (folder, person) =>
        space.mayManage(folder, person) || space.mayManage(space.categories.get(folder.parentId), person),
    }),
    slot: kind((id) => slots.all.get(id), {
      know: everybody,
      read: (slot, person) => slots.mayRead(slot, person),
      // Holding a slot is a matter of the person assigned to it, while managing it goes by the
      // track.
      hold: (slot, person) => slot.personId === person.id,
      manage: administersSlot,
      // Those who administer the track can free a slot at any time. The person holding it can do
      // so only while its status is neither "posted" nor "free", since there is nothing left for
      // them to give back otherwise.
      free: (slot, person) =>
        administersSlot(slot, person) ||
        (slot.personId === person.id && !['posted', 'free'].includes(slots.statusOf(slot))),
    }),
    social: campaignOf('social'),
    status: administered(workspaces.statuses),
    // A store that carries out missions: a level of the dimension that the platform chooses.
    store: kind((id) => missions.levels.find((level) => level.id === id), {
      review: ({ id }, person) => missions.reviews(person, id),
    }),
    submit: kind((id) => activities.find(id), {
      // Uses the same finder as the second half of `activity`, but without earned badges, so an id
      // that belongs to a badge alone isn't found here.
      manage: (submit, person) => activities.mayManage(submit, person),
      own: isTheirs,
    }),
    suggestion: kind((id) => (posts.all.get(id)?.suggested ? posts.all.get(id) : null), {
      // The finder accepts only posts marked as suggested. It looks in `posts.all`, where `post`
      // asks for one that is present.
      own: ({ userId }, person) => userId === person.id,
      accept: (post, person) => posts.answersSuggestion(post, person),
    }),
    survey: campaignOf('survey'),
    tag: kind((id) => posts.tags.get(id), {
      // `includes` compares objects, not ids, so `tagsFor` has to give the very objects that the
      // collection returns.
      read: (tag, person) => posts.tagsFor(person).includes(tag),
      // Tags marked `admin` belong to the administrators together. Any other tag can be changed
      // only by its own person, not even by an administrator.
      change: (tag, person) => (tag.admin ? administrators(tag, person) : tag.personId === person.id),
    }),
    target: kind((id) => targets.get(id), { own: isTheirs }),
    tip: administered(store.collection<{ id: number }>('tips')),
    track: kind((id) => slots.tracks.get(id), {
      // Administrators read every track, also those that `sees` wouldn't show them.
      read: (track, person) => hasRole(person, 'ROLE_ADMIN') || slots.sees(track, person),
      // Managing a track is decided by the service for that one track, while `administer` below
      // goes by the role alone.
      manage: (track, person) => slots.administers(track, person),
      administer: (_track, person) => hasRole(person, 'ROLE_ADMIN'),
    }),
    trigger: administered(triggersOf(server)),
    unit: administered(organisation.units),
    widget: kind((id) => store.collection<StoredWidget>('widgets').get(id), {
      read: everybody,
      administer: administrators,
    }),
    workspace: kind((id) => workspaces.all.get(id), {
      know: everybody,
      open: (workspace, person) => workspaces.mayOpen(workspace, person),
      // Who else reads and writes there
      meet: (workspace, person) =>
        workspaces.mayEnrol(workspace, person) ||
        (workspaces.mayOpen(workspace, person) &&
          (!workspace.hidden || workspaces.rightsOf(workspace, person).is_readable) &&
          hasRole(person, 'ROLE_INTERNAL') &&
          !hasRole(person, 'ROLE_HIDE_LIST_USERS')),
      manage: (workspace, person) => workspaces.mayManage(workspace, person),
      // Deciding who takes part is a right apart from `manage`, so routes that read or change
      // people's rights name this one.
      enrol: (workspace, person) => workspaces.mayEnrol(workspace, person),
      own: ownsWorkspace,
      // Those who manage the workspace can always export it. Where `everyone_can_export` is set,
      // reading it is enough.
      export: (workspace, person) =>
        workspaces.mayManage(workspace, person) ||
        Boolean(workspace.everyone_can_export && workspaces.mayRead(workspace, person)),
      // Asks for the right to write and has no exception for those who manage the workspace.
      // `Boolean` turns a setting that isn't filled in into a plain no.
      exportOwn: (workspace, person) => Boolean(workspace.writers_can_export) && workspaces.mayWrite(workspace, person),
      arrange: arranges,
      administer: administrators,
    }),
  }
}

/**
 * Taken from what the function returns, so a new kind or rule in the table shows up here by
 * itself. `Wish` then joins each rule with its kind, such as "exportOwn workspace", and indexing
 * with `keyof Rules` turns the result into one union of texts.
 */
export type Rules = ReturnType<typeof defineRules>
/** What somebody wants of a record: "read post", "manage workspace". */
export type Wish = { [Name in keyof Rules]: `${keyof Rules[Name]['rules'] & string} ${Name}` }[keyof Rules]
