/*
 * Turns what the editor sends into the members of a post, and refuses what the workspace doesn't
 * accept. The stored post is first written as a form and overlaid with what was sent, so a partial
 * change passes through the same checks as a whole new post. Settings of the workspace then decide
 * which options count, and answers to its custom form are rebuilt field by field while those that
 * the writer can't see are carried over. The last part reads the options by which lists are
 * filtered and compares them with such answers.
 */
import { type Static, Type } from 'typebox'
import { decodeText } from '../../src/core/encoders'
import { isEmptyHtml } from '../../src/core/html'
import { Each, Fields, Figure, Flag, Free, Html, Id, List, type Sent, Text } from '../bodies'
import { File, Link } from '../forms'
import type { Server } from '../server'
import { dateText } from '../dates'
import type { SentFile } from './files'
import type { Person } from './people'
import { type Answer, allAnswers, storeAnswers } from './postAnswers'
import type { Post } from './posts'
import { refuse } from '../answers'
import type { FormInput, Workspace } from './workspaces'

/**
 * share looks up `id` among the documents of the resources space. Of `attachment` it uses only the
 * thumbnail switch.
 */
const SharedFiles = List(Fields({ id: Figure, attachment: File }))

/** The answer to a field of a workspace's form. Its type says which of these it is. */
const Answered = Type.Unsafe<unknown>({
  ...Free,
  items: Fields({ id: Figure, value: Text, qualification: Text }),
  properties: { address: Text, lat: Figure, lng: Figure, attachments: List(File), sharedResources: SharedFiles },
  additionalProperties: false,
})

/** A post as the editor sends it, with the switches of its options. */
export const postForm = {
  id: Figure,
  content: Html,
  mentionUserIds: List(Id('know person')),
  link: Link,
  ...Each(Id('know workspace'), 'workspace', 'workspace_id'),
  workspaces: List(Id('know workspace')),
  ...Each(Id('know folder'), 'folder', 'folder_id'),
  slot: Id('know slot'),
  ...Each(Flag, 'suggest', 'is_draft', 'has_forbidden_word', 'push', 'email_push', 'important', 'expire_at_option'),
  ...Each(Text, 'expired_at', 'backdated_at', 'postdated_at', 'outdated_at', 'planned_deleted_at'),
  event: Fields({ ...Each(Text, 'dateStart', 'dateEnd', 'title', 'organizer'), comment: Html, sendToReaders: Flag }),
  security_level: Figure,
  ...Each(Flag, 'has_feedback', 'has_feedback_action', 'has_feedback_rating'),
  ...Each(Text, 'feedback_action_text', 'feedback_reaction_text'),
  attachments: List(File),
  stacked_attachment: File,
  ...Each(Flag, 'display_attachment_in_stacked_view', 'display_attachment_full_width'),
  ...Each(Flag, 'attach_campaign', 'attach_article', 'attach_mission'),
  campaign: Id('know campaign'),
  article: Id('know article'),
  mission: Id('know mission'),
  shared_resources: SharedFiles,
  stacked_shared_resource: Fields({ attachment: File }),
  targetUsers: List(Id('know person')),
  workspace_form: Fields({
    workspace_form_inputs: List(Fields({ id: Figure, value: Answered })),
    security_level: Figure,
  }),
}
export type PostForm = Sent<typeof postForm>

/**
 * Reads a date in one of the formats that date fields send: "DD/MM/YYYY HH:mm", "DD/MM/YYYY", that of the records, or
 * ISO 8601.
 */
export function readDate(given: unknown): string | null {
  // An empty field clears the date, which differs from one that can't be read.
  if (given == null || given === '') return null
  const [, day, month, year, time] = String(given).match(/^(\d\d)\/(\d\d)\/(\d{4})(?: (\d\d:\d\d))?$/) ?? []
  // "03/04/2025 08:30" becomes "2025-04-03T08:30". The time is added even when none was sent,
  // because JavaScript reads a date alone as UTC but a date with a time as local time.
  const date = new Date(day ? `${year}-${month}-${day}T${time ?? '00:00'}` : String(given).replace(' ', 'T'))
  // Something like "45/13/2025" matches the pattern but gives no valid date, so it is refused
  // here.
  return Number.isNaN(date.getTime()) ? refuse(400) : dateText(date)
}

/** What a post says and carries. */
type Said = Pick<Post, 'workspaceId' | 'content' | 'answers' | 'attachmentIds' | 'linkId' | 'attached'>

/** Turns forms into posts. Options that the workspace or the writer's rights don't allow are ignored. */
export class PostForms {
  constructor(private readonly server: Server) {}

  /**
   * The members of the post that the form changes. Members that aren't sent stay as they are. In a preview, required
   * fields may be empty.
   */
  read(sent: PostForm, workspace: Workspace, person: Person, post: Post, isPreview = false): Partial<Post> & Said {
    // Sent members win, even when they are null. Where it matters whether something was sent at
    // all, the code below asks `sent` and not `form`.
    const form = { ...this.toForm(post), ...sent }
    const { workspaces, links, people, now } = this.server
    const may = (setting: string) => Boolean(workspace[setting])
    /** What the workspace no longer offers stays with the posts that have it. */
    const ifOffered = <Name extends keyof Post>(setting: string, name: Name, read: () => Post[Name]) =>
      may(setting) ? read() : post[name]
    // A null that was sent takes the post out of its folder; only when neither name is sent does
    // the old folder stay.
    const folderId = 'folder_id' in sent || 'folder' in sent ? (sent.folder_id ?? sent.folder ?? null) : post.folderId
    // This also covers a post that moves to another workspace: its old folder belongs elsewhere,
    // so the move must bring a new folder or null.
    if (folderId && workspaces.folders.get(folderId)?.workspaceId !== workspace.id)
      refuse(409, { error: 'REFUSED_FOLDER' })
    if (may('post_must_be_in_folder') && !folderId && !isPreview) refuse(400)

    // Unknown and disabled people are dropped before the check below, so a list of nobody else
    // counts as empty.
    const targetIds = ifOffered('subscription_less', 'targetIds', () =>
      (form.targetUsers ?? []).filter((id) => people.all.get(id)?.enabled),
    )
    const needsTargets = may('subscription_less') && may('is_subscription_less_required')
    if (needsTargets && !targetIds.length && !isPreview) refuse(400)

    // If either list is sent, the files are built anew from the form; otherwise the stored ids
    // stay untouched.
    const files = !('attachments' in sent || 'shared_resources' in sent)
      ? post.attachmentIds
      : [
          ...this.server.files.take(form.attachments, person, {
            postId: post.id,
            kept: this.server.posts.filesFor(post, person),
          }),
          ...this.share(form.shared_resources, person, post),
        ]
    // Asks `sent`, so a change that leaves out the form keeps all stored answers, hidden ones
    // included.
    const isAnswered = Boolean(workspace.formId && sent.workspace_form)
    const answers = isAnswered ? this.answers(form, workspace, person, post, isPreview) : allAnswers(post)
    const allFiles = [...files, ...answers.flatMap(({ attachmentIds = [] }) => attachmentIds)]
    const chosenCover = form.stacked_attachment ?? form.stacked_shared_resource?.attachment
    // The cover must be one of the files that the post ends up with, those of its answers
    // included. If that file is removed, the post has no cover.
    const cover = this.server.files.records(allFiles).find(({ hard_name }) => hard_name === chosenCover?.hard_name)
    const link = links.all.get(links.take(form.link, person, post.linkId))
    const picture_url = form.link?.picture_url
    // Only a picture that the link's own record lists can be chosen, not just any address.
    if (link && picture_url && link.pictures_url.includes(picture_url)) links.all.update(link.id, { picture_url })
    // The level in the custom form goes before that of the post. Missing or unreadable values
    // count as 0.
    const level = Math.floor(Number(form.workspace_form?.security_level ?? form.security_level) || 0)
    // A post is at least as sensitive as its files: with a chosen level of 1 and files of 0 and 3,
    // the result below is 3. The chosen level itself is capped at 3, and the result is never below
    // 0.
    const ownLevels = allFiles.map((id) => this.server.files.attachments.get(id)?.security_level ?? 0)
    const isSlot = Boolean(form.slot)
    const postdated_at = readDate(form.postdated_at)
    // Compares strings, so dateText and now() must write dates in the same sortable format. A date
    // that has passed is stored as null.
    const isLater = Boolean(postdated_at && postdated_at > now())
    /** Whoever moderates a post says when it comes out. */
    const isReview = post.waiting_for_review && workspaces.isManager(workspace, person)
    // Without its date it would be out at once.
    if (isLater && !isPreview && !(may('post_can_be_postdated') || isSlot || isReview || post.postdated_at))
      refuse(409, { error: 'REFUSED_FORM' })

    // Settings that are off act in different ways. With ifOffered the stored value stays, the push
    // switches become false, and the feedback members are left out, so that the caller's update
    // doesn't touch them. When the custom form was sent, the content stays too, since the text is
    // then in the answers.
    return {
      workspaceId: workspace.id,
      folderId,
      targetIds,
      content: isAnswered ? post.content : (form.content ?? ''),
      answers: storeAnswers(answers),
      attachmentIds: files,
      stackedAttachmentId: cover?.id ?? null,
      linkId: link?.id ?? null,
      attached: {
        campaign: form.attach_campaign && this.mayAttach(form.campaign, person, post) ? form.campaign : undefined,
        blog_article: form.attach_article ? form.article : undefined,
        one_mission: form.attach_mission ? form.mission : undefined,
      },
      postdated_at: isLater ? postdated_at : null,
      outdated_at: ifOffered('post_can_be_outdated', 'outdated_at', () => readDate(form.outdated_at)),
      planned_deleted_at: ifOffered('post_can_be_planned_deleted', 'planned_deleted_at', () =>
        readDate(form.planned_deleted_at),
      ),
      push_at_publish: Boolean(form.push && may('allow_force_push')),
      email_push_at_publish: Boolean(form.email_push && may('allow_force_email_push')),
      important: ifOffered('allow_important_post', 'important', () => Boolean(form.important)),
      security_level: Math.max(
        0,
        ifOffered('sensitive_documents', 'security_level', () => Math.min(3, level) as Post['security_level']),
        ...ownLevels,
      ) as Post['security_level'],
      event: ifOffered('post_can_have_event', 'event', () => this.event(form.event, post)),
      ...(may('allow_feedback') && {
        has_feedback: Boolean(form.has_feedback),
        has_feedback_action: Boolean(form.has_feedback_action),
        feedback_action_text: form.feedback_action_text ?? '',
        has_feedback_rating: Boolean(form.has_feedback_rating),
        feedback_reaction_text: form.feedback_reaction_text ?? '',
      }),
      display_attachment_in_stacked_view: Boolean(form.display_attachment_in_stacked_view),
      display_attachment_full_width: Boolean(form.display_attachment_full_width),
    }
  }

  /**
   * The reverse of read, for members whose names differ between post and form. Without an entry
   * here, an unsent member would look empty and be cleared: a change of the title of an event, for
   * example, would switch off `push`.
   */
  private toForm(post: Post): PostForm {
    // The switches are set along with the ids, because read ignores an id whose switch is off.
    const { campaign, blog_article, one_mission } = post.attached as Record<string, number | undefined>
    const cover = this.server.files.attachments.get(post.stackedAttachmentId)
    return {
      ...post,
      targetUsers: post.targetIds,
      link: post.linkId ? { id: post.linkId } : null,
      stacked_attachment: cover && { hard_name: cover.hard_name },
      push: post.push_at_publish,
      email_push: post.email_push_at_publish,
      event: post.event && { ...post.event },
      ...(campaign && { attach_campaign: true, campaign }),
      ...(blog_article && { attach_article: true, article: blog_article }),
      ...(one_mission && { attach_mission: true, mission: one_mission }),
    }
  }

  /** Readers of a post also see a campaign that hasn't begun, so only who can read it makes it known. */
  private mayAttach(id: number | null | undefined, person: Person, post: Post) {
    const { campaigns } = this.server
    const campaign = campaigns.all.get(id)
    // A campaign that the post already has may stay, even if the person who edits can't read it.
    // One that doesn't exist is left out in either case.
    return Boolean(campaign) && (id === post.attached.campaign || campaigns.mayRead(campaign!, person))
  }

  isEmpty({ workspaceId, content, answers, attachmentIds, linkId, attached }: Said) {
    // An attached value may be one id or a list; an empty list is no resource.
    const hasResource = Object.values(attached).some((ids) => (Array.isArray(ids) ? ids.length : ids))
    // Not counted straight from the store, which can also hold answers to fields that aren't in
    // the workspace's form.
    const given = this.server.posts.answersHere({ workspaceId, answers })
    return isEmptyHtml(content) && !given.length && !attachmentIds.length && !linkId && !hasResource
  }

  /** Whether a new or changed post must first be approved by the workspace's managers. */
  mustWait(form: PostForm, workspace: Workspace, person: Person) {
    const { workspaces } = this.server
    const isTrusted = workspaces.isManager(workspace, person)
    // A forbidden word makes even a manager's post wait, while the workspace's review rule spares
    // managers.
    return Boolean(form.has_forbidden_word || (workspace.post_must_be_reviewed && !isTrusted))
  }

  /** Copies documents of the resources space to the post, so that it keeps them when the originals are deleted. */
  private share(sent: Static<typeof SharedFiles> | undefined, person: Person, post: Post) {
    const { sharedDocuments, files } = this.server
    return (sent ?? []).flatMap(({ id, attachment }) => {
      const resource = sharedDocuments.resources.get(id)
      const file = files.attachments.get(resource?.attachmentId)
      // Documents that are unknown, have no file or can't be read by this person are skipped
      // without an error.
      if (!resource || !file || !sharedDocuments.mayReadResource(resource, person)) return []
      return files.copy(file, person, { postId: post.id, thumbnail: Boolean(attachment?.thumbnail) }).id
    })
  }

  private event(given: PostForm['event'], post: Post) {
    // Without a title there is no event, so sending an empty one removes it. Since read overlays
    // only whole members, a sent event replaces the stored one entirely and an unsent organizer or
    // comment becomes empty.
    if (!given?.title) return null
    const [dateStart, dateEnd] = [readDate(given.dateStart), readDate(given.dateEnd)]
    // An event needs both its beginning and its end, in a preview too.
    if (!dateStart || !dateEnd) refuse(400)
    return {
      title: given.title,
      dateStart,
      dateEnd,
      organizer: given.organizer ?? '',
      comment: given.comment ?? '',
      // Whoever corrects or publishes the post may not have been told of it.
      ...((given.sendToReaders ?? post.event?.sendToReaders) && { sendToReaders: true }),
    }
  }

  /**
   * Builds the whole list anew in the order of the form's fields. A visible field that is missing
   * from the sent form loses its answer; a hidden one keeps it.
   */
  private answers(form: PostForm, workspace: Workspace, person: Person, post: Post, isPreview: boolean): Answer[] {
    const inputs = this.server.workspaces.form(workspace.formId)?.workspace_form_inputs ?? []
    const sent = new Map(form.workspace_form?.workspace_form_inputs?.map(({ id, value }) => [id, value]))
    const known = allAnswers(post)
    const shown = new Set(this.server.posts.inputsFor(post, person).map(({ id }) => id))
    const answers = inputs.flatMap((input) => {
      // What somebody can't see isn't in their form, so it stays as it is.
      if (!shown.has(input.id)) return known.filter(({ inputId }) => inputId === input.id)
      // The id comes from the field and the position: three chosen values of field 18 get 180, 181
      // and 182. So the same answers keep the same ids each time the post is saved.
      return this.answer(input, sent.get(input.id), person, post).map((answer, index) => {
        return { ...answer, id: input.id * 10 + index, inputId: input.id, order: input.order }
      })
    })
    const isGiven = (input: FormInput) => answers.some(({ inputId }) => inputId === input.id)
    // Whether a field is asked at all. It is if it depends on no field of this form. Otherwise the
    // field it depends on must itself apply and have one of the wanted texts: a condition
    // "Oui|Partiel" is met by "Oui". For a collection, one matching value is enough.
    const applies = ({ input_condition, value_condition }: FormInput): boolean => {
      const controller = inputs.find(({ id }) => id === (input_condition as { id: number } | null)?.id)
      if (!controller) return true
      const wanted = String(value_condition).split('|')
      return (
        applies(controller) &&
        answers.some(({ inputId, text }) => inputId === controller.id && wanted.includes(text ?? ''))
      )
    }
    // Fields that the person can't see never count as missing, since they could do nothing about
    // them. Nor do fields whose condition isn't met.
    const missing = inputs.find(
      (input) =>
        input.require && !decorative.has(input.type) && shown.has(input.id) && applies(input) && !isGiven(input),
    )
    if (missing && !isPreview) refuse(400, { message: `${missing.label} : réponse attendue` })
    // Answers to fields that this form doesn't have are appended unchanged, or saving would lose
    // what a post brought from another form.
    return [...answers, ...known.filter(({ inputId }) => !inputs.some(({ id }) => id === inputId))]
  }

  /**
   * Gives the answers to one field without ids, which the caller adds. An empty list means that
   * nothing is stored for the field. The figure 0 isn't empty and is kept.
   */
  private answer({ type }: FormInput, value: unknown, person: Person, post: Post): Partial<Answer>[] {
    if (value == null || value === '' || type === 'page') return []
    // For types that expect a list, anything else counts as an empty one.
    const list = (Array.isArray(value) ? value : []) as { id?: number; value?: string; qualification?: string | null }[]
    switch (type) {
      case 'collection':
        return list.map(({ value: text, qualification }) => ({ text, qualification }))
      case 'recipients':
        // All chosen people share one answer, whereas a collection has one answer for each value.
        return list.length ? [{ recipientIds: list.flatMap(({ id }) => id ?? []) }] : []
      case 'file':
      case 'files': {
        const { attachments, sharedResources } = value as {
          attachments?: SentFile[]
          sharedResources?: Static<typeof SharedFiles>
        }
        // Files of the form and fresh copies of shared documents end up in one answer, in that
        // order.
        const attachmentIds = [
          ...this.server.files.take(attachments, person, {
            postId: post.id,
            kept: this.server.posts.filesFor(post, person),
          }),
          ...this.share(sharedResources, person, post),
        ]
        return attachmentIds.length ? [{ attachmentIds }] : []
      }
      case 'position': {
        const { address, lat, lng } = value as { address?: string; lat?: number; lng?: number }
        // The address decides: coordinates without one give no answer, while an address without
        // coordinates is kept.
        return address ? [{ address, latitude: lat ?? null, longitude: lng ?? null }] : []
      }
      case 'numeric':
        return [{ number: Number(value) }]
      case 'date':
        return [{ date: readDate(value) }]
      default:
        return [{ text: String(value) }]
    }
  }
}

/** Fields without an answer. The client sends them back with the answers. */
export const decorative = new Set(['title', 'image', 'separator', 'line_space'])

/** A chosen option of a form's field, by which a list is filtered. */
function readOption(text: string) {
  // Split before decoding, so an encoded comma inside an option doesn't cut it.
  const [inputId, option] = text.split(',')
  try {
    // Numbers come with a mark, so that a text isn't taken for one.
    return { inputId: Number(inputId), option: decodeText(decodeURIComponent(option)).replace(/^number___/, '') }
  } catch {
    // Broken percent signs, for example, make decoding throw; the request is then refused as
    // malformed.
    return refuse(400)
  }
}

/** Returns a test for the answers that a reader can see: each field must have one of the options chosen for it. */
export function matchesOptions(texts: string[]) {
  // Options are grouped by field: A and B chosen for field 13 and C for field 18 let through posts
  // with A or B in the one and C in the other. They are read once, when the test is made, so a
  // malformed one is refused before any post is looked at. With no options, every post passes.
  const chosen = new Map<number, string[]>()
  for (const { inputId, option } of texts.filter(Boolean).map(readOption)) {
    chosen.set(inputId, [...(chosen.get(inputId) ?? []), option])
  }
  return (answers: Answer[]) =>
    [...chosen].every(([inputId, options]) =>
      answers.some((answer) => {
        // Takes the first kind of value that the answer has. `??` lets a figure of 0 count as
        // given.
        const given = answer.text ?? answer.number ?? answer.date ?? answer.address
        return answer.inputId === inputId && options.includes(String(given))
      }),
    )
}
